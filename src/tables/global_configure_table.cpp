/*
 * Fills the static collections from the bundle "data" and looks rows up in them. LoadResource
 * hands each asset to readAsset, which throws when the bundle, the asset or its content fails.
 * InitTexts loads just four collections ahead of the update; InitTable later fills these again
 * with the others, then sets the match's numbers and the buff type of each row in buffUps.
 * Look-ups by id return a pointer into a collection, or null.
 */
#include "tables/global_configure_table.h"

#include <charconv>
#include <limits>

#include "engine/canvas/graphic.h"
#include "engine/core/patch.h"
#include "framework/resources/ab_manager.h"
#include "framework/state/data_errors.h"
#include "tables/match_numbers.h"

using Registry = GlobalConfigureTable;

namespace {

struct MatchNumber {
	std::string_view key;
	int& value;
};
// A key added here must have a row in val_num, or InitStaticData throws and the whole load counts
// as failed. The references write straight into MatchNumbers.
const MatchNumber matchNumbers[] = {
    {"fenShu_SJ1", MatchNumbers::Integral[0]},   {"fenShu_SJ2", MatchNumbers::Integral[1]},
    {"fenShu_SJ3", MatchNumbers::Integral[2]},   {"xiaoHao_SX", MatchNumbers::spCost},
    {"pengQi_xiaoHao", MatchNumbers::paintCost}, {"ciXi", MatchNumbers::magnetRang},
    {"lingDi", MatchNumbers::lockRang},          {"lianJi", MatchNumbers::comboTime},
};

// The text look-ups return references, so an empty answer needs an object that outlives the call.
const std::string none;

}  // namespace

void Registry::readAsset(std::string_view name, void* rows, const ListType& type) {
	auto data = ABManager::NameToAB.find("data");
	if (data == ABManager::NameToAB.end() || !data->second)
		throw DataCorruptException(fmt::format("table {}: the bundle data isn't open", name));
	auto asset = data->second->load<TextAsset>(name);
	if (!asset) throw DataCorruptException(fmt::format("table {} is missing", name));
	std::string error;
	// Only type knows what elements the vector behind rows has. LoadResource passes the two as a
	// pair; a mismatch would write through the wrong type.
	if (!readTable(asset->text, rows, type, error))
		throw DataCorruptException(fmt::format("table {}: {}", name, error));
}

void Registry::InitTable() {
	PATCHABLE(GlobalConfigureTable::InitTable);
	InitDic();
	InitStaticData();
}

void Registry::InitTexts() {
	PATCHABLE(GlobalConfigureTable::InitTexts);
	// May be set before the table is there: until then GetLanguageValue finds no row and answers
	// the empty text.
	languageText = [](std::string_view key) { return GetLanguageValue(key); };
	langaugeDic.assign(LoadResource<ValLanguage>("val_language"));
	codes.assign(LoadResource<ValCode>("val_code"));
	loadingDic.assign(LoadResource<ValLoading>("val_loading"));
	BGDic.assign(LoadResource<ValBackground>("val_background"));
}

void Registry::InitDic() {
	PATCHABLE(GlobalConfigureTable::InitDic);
	loadDictionaries();
	// A key left out of the asset is read as the empty text, so this catches such a row.
	if (langaugeDic.contains("")) throw DataCorruptException("table val_language: a row has no key");
	languageText = [](std::string_view key) { return GetLanguageValue(key); };
}

void Registry::InitStaticData() {
	PATCHABLE(GlobalConfigureTable::InitStaticData);
	loadLists();
	for (auto& number : matchNumbers) {
		auto* row = GetNum(number.key);
		if (!row) throw DataCorruptException(fmt::format("table val_num has no {}", number.key));
		number.value = row->num;
	}
	for (auto& row : buffUps.rows) {
		auto* buff = buffs.find(row.buffid);
		if (!buff) throw DataCorruptException(fmt::format("table val_buff has no {}", row.buffid));
		row.buffType = buff->type;
	}
}

std::vector<BuildMapEntity> Registry::MapBuildData(const std::string& name) {
	PATCHABLE(GlobalConfigureTable::MapBuildData, name);
	return LoadResource<BuildMapEntity>(name);
}

const std::string& Registry::GetLanguageValue(std::string_view key) {
	PATCHABLE(GlobalConfigureTable::GetLanguageValue, key);
	auto* row = langaugeDic.find(key);
	return row ? row->language : none;
}

const std::string& Registry::GetLink(std::string_view key) {
	PATCHABLE(GlobalConfigureTable::GetLink, key);
	auto* row = LinkDic.find(key);
	return row ? row->link : none;
}

const DateVal* Registry::GetGlobalById(int type, int id) {
	PATCHABLE(GlobalConfigureTable::GetGlobalById, type, id);
	static const List<DateVal>* const categories[] = {&globals,   &globalmaterials, &enchanters, &collects,
	                                                  &portraits, &PhotoFrames,     &Jurisdics,  &BattlefieldList};
	// The order follows ItemKind, which starts at 1: type 3 takes index 2, the enchanters. 0 and 9
	// answer null before the array is touched.
	return type >= 1 && type <= 8 ? categories[type - 1]->find(id) : nullptr;
}

const ValCode* Registry::GetCodeById(int id) {
	PATCHABLE(GlobalConfigureTable::GetCodeById, id);
	return codes.find(id);
}

const ValNum* Registry::GetNum(std::string_view key) {
	PATCHABLE(GlobalConfigureTable::GetNum, key);
	return nums.find<&ValNum::key>(key);
}

const ValLev* Registry::GetLevById(int id) {
	PATCHABLE(GlobalConfigureTable::GetLevById, id);
	return vallevs.find(id);
}

const ValOpen* Registry::GetOpenById(int gametypeId) {
	PATCHABLE(GlobalConfigureTable::GetOpenById, gametypeId);
	return valopens.find<&ValOpen::gametypeId>(gametypeId);
}

const ValOpen* Registry::GetOpenBybuttonId(int buttonId) {
	PATCHABLE(GlobalConfigureTable::GetOpenBybuttonId, buttonId);
	return valopens.find<&ValOpen::buttonId>(buttonId);
}

const ValRewardInfo* Registry::GetRewardInfo(int id) {
	PATCHABLE(GlobalConfigureTable::GetRewardInfo, id);
	return valrewardinfos.find(id);
}

const ValAchieve* Registry::GetAchieveInfo(int id) {
	PATCHABLE(GlobalConfigureTable::GetAchieveInfo, id);
	return valachieves.find(id);
}

const ValProfiteer* Registry::GetProfiteerInfo(int id) {
	PATCHABLE(GlobalConfigureTable::GetProfiteerInfo, id);
	return valprofiteers.find(id);
}

const ValPet* Registry::GetPetInfo(int id) {
	PATCHABLE(GlobalConfigureTable::GetPetInfo, id);
	// Pets are sought by the second number in sid, not by the row's id: 1204 finds the row with
	// 3:1204.
	return valpets.find<secondOfSid<ValPet>>(id);
}

const ValAttackSound* Registry::GetAttackSound(int id) {
	PATCHABLE(GlobalConfigureTable::GetAttackSound, id);
	return valattacksounds.find<secondOfSid<ValAttackSound>>(id);
}

int Registry::GetLevel(int score) {
	PATCHABLE(GlobalConfigureTable::GetLevel, score);
	// Rows have to be sorted by rising res, as the loop stops at the first one above the score.
	// With levels 1, 2, 3 from 0, 100, 250, a score of 120 gives 2. Below the first row its level
	// still holds; an empty table gives 0.
	int level = valRoleBattles.empty() ? 0 : valRoleBattles[0].level;
	for (auto& row : valRoleBattles) {
		if (score < row.res) break;
		level = row.level;
	}
	return level;
}

int Registry::GetGuideStep(int guide) {
	PATCHABLE(GlobalConfigureTable::GetGuideStep, guide);
	return int(std::count_if(valguides.begin(), valguides.end(), [&](auto& row) { return row.guide == guide; }));
}

const ValGuide* Registry::GetGuide(int guide, int step) {
	PATCHABLE(GlobalConfigureTable::GetGuide, guide, step);
	// This probe row gets its key from the same function as the stored rows: guide 2, step 3 gives
	// 2 * 2^32 + 3 = 8589934595.
	ValGuide wanted;
	wanted.guide = guide, wanted.step = step;
	return valguides.find<guideAndStep>(guideAndStep(wanted));
}

const ValGuide* Registry::GetGuideById(int id) {
	PATCHABLE(GlobalConfigureTable::GetGuideById, id);
	return valguides.find(id);
}

const ValGuide_dialogue* Registry::GetGuide_dialogue(int id) {
	PATCHABLE(GlobalConfigureTable::GetGuide_dialogue, id);
	return valguide_dialogues.find(id);
}

const ValGuideIntroduce* Registry::GetGuideIntroduce(int id) {
	PATCHABLE(GlobalConfigureTable::GetGuideIntroduce, id);
	return valguideintroduces.find(id);
}

int secondNumber(const std::string& sid) {
	constexpr int nothing = std::numeric_limits<int>::min();
	size_t colon = sid.find(':');
	if (colon == std::string::npos) return nothing;
	// Without a second colon find gives npos, the largest value, so the size is taken. From 5:12:7
	// the 12 is read.
	size_t end = std::min(sid.find(':', colon + 1), sid.size());
	int number = 0;
	auto [rest, error] = std::from_chars(&sid[colon + 1], &sid[end], number);
	// The part must be one int and nothing else: 5: is empty, 5:12a leaves a rest, and a number
	// too large for int sets error.
	return error == std::errc() && rest == &sid[end] ? number : nothing;
}

std::string codeText(int code) {
	if (auto* row = GlobalConfigureTable::GetCodeById(code); row && !row->text.empty()) return row->text;
	// Reached for a code without a row or with an empty text. If this text is empty too, code 77
	// still gives "Something went wrong (77)".
	const std::string& general = GlobalConfigureTable::GetLanguageValue("code_unknown");
	return fmt::format("{} ({})", general.empty() ? "Something went wrong" : general, code);
}
