#include "match_state/map_data_content.h"

#include <charconv>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "engine/core/json.h"
#include "engine/core/patch.h"
#include "framework/state/global_variables.h"
#include "framework/state/saved_data.h"
#include "tables/global_configure_table.h"

using Json = nlohmann::ordered_json;

namespace {

// Servers send lists and objects as texts of their own; a plain value reads the same.
std::string textOf(const Json& value) {
	return value.is_string() ? value.get<std::string>() : value.dump(-1, ' ', false, Json::error_handler_t::replace);
}

std::string need(const Json& message, const char* key) {
	auto value = message.find(key);
	if (value == message.end()) throw std::runtime_error(fmt::format("the start message has no {}", key));
	return textOf(*value);
}

template <class T>
T readAs(const std::string& text, std::string_view key) {
	T value;
	std::string error;
	if (!readJson(text, value, &error)) throw std::runtime_error(fmt::format("start message, {}: {}", key, error));
	return value;
}

// An object with ids for keys.
template <class T>
std::map<std::string, T> readById(const std::string& text, std::string_view key) {
	std::map<std::string, T> out;
	auto object = Json::parse(text, nullptr, false);
	if (!object.is_object()) throw std::runtime_error(fmt::format("start message, {}: no object", key));
	for (auto& [id, value] : object.items())
		if constexpr (std::is_same_v<T, int>) {
			auto number = textOf(value);
			std::from_chars(number.data(), number.data() + number.size(), out[id]);
		} else
			out[id] = readAs<T>(textOf(value), key);
	return out;
}

Milliseconds readTime(const std::string& text) {
	Milliseconds time = 0;
	auto [rest, error] = std::from_chars(text.data(), text.data() + text.size(), time);
	if (error != std::errc() || rest != text.data() + text.size())
		throw std::runtime_error("the start message's endTime is no number");
	return time;
}

// What the local player's own record decides.
void readOwnPlayer() {
	auto& saved = *SavedData::s_instance;
	for (auto& player : MapDataContent::players) {
		if (player->uid != saved.m_user.m_uid) continue;
		auto* pet = player->pet ? GlobalConfigureTable::GetPetInfo(player->pet) : nullptr;
		constexpr int magnetPet = 5;
		MapDataContent::realMagnetRang =
		    MapDataContent::magnetRang + (pet && pet->type == magnetPet ? std::atoi(pet->num.c_str()) : 0);
		saved.room.group = player->group;
		return;
	}
}

void readWhatLiesOnTheMap(const Json& message) {
	auto with = [&](const char* key, auto read) {
		if (auto value = message.find(key); value != message.end()) read(textOf(*value), key);
	};
	auto placements = [](const std::string& text, std::string_view key) {
		auto more = readAs<std::vector<BuildMapEntity>>(text, key);
		MapDataContent::mapBuilds.insert(MapDataContent::mapBuilds.end(), more.begin(), more.end());
	};
	with("magicList", placements);
	with("boxList", placements);
	with("magicStage",
	     [](const std::string& text, auto key) { MapDataContent::magicStage = readById<int>(text, key); });
	with("crystal",
	     [](const std::string& text, auto key) { MapDataContent::crystal = readById<Coordinate>(text, key); });
	with("footprint",
	     [](const std::string& text, auto key) { MapDataContent::paints = readAs<std::vector<SyncData>>(text, key); });
	with("boss", [](const std::string& text, auto key) {
		if (text.size() > 2) MapDataContent::bossData = readAs<BossData>(text, key);  // "{}" for none
	});
	with("items",
	     [](const std::string& text, auto key) { MapDataContent::itemsGoods = readById<BoxReloadGoods>(text, key); });
	if (!MapDataContent::isGuide)
		with("box", [](const std::string& text, auto) {
			for (size_t from = 0, to; from <= text.size(); from = to + 1) {
				to = std::min(text.find(',', from), text.size());
				MapDataContent::box.push_back(text.substr(from, to - from));
			}
		});
}

}  // namespace

void MapDataContent::InitData(const Json& message) {
	PATCHABLE(MapDataContent::InitData, message);
	auto mapName = need(message, "map");
	auto endTime = readTime(need(message, "endTime"));
	auto everyone = readAs<std::vector<PlayerData>>(need(message, "playerInfo"), "playerInfo");

	constexpr int flashDistance = 26;
	if (auto* row = GlobalConfigureTable::NumDic.find(flashDistance)) flashDist = float(row->num);
	if (auto* row = GlobalConfigureTable::GetNum("pengQi_xiaoHao")) paintCost = row->num;
	if (auto* row = GlobalConfigureTable::GetPetInfo(PetId)) scorePetID = row->num;

	InitGame();
	mapId = mapName;
	for (auto& player : everyone) players.push_back(std::make_shared<PlayerData>(std::move(player)));
	auto& room = SavedData::s_instance->room;
	room.endTime = endTime;
	if (message.contains("roomNum")) room.roomNum = textOf(message["roomNum"]);
	readOwnPlayer();
	readWhatLiesOnTheMap(message);
	if (auto* row = GlobalConfigureTable::mapEntities.find<&MapEntity::name>(mapId)) map = row;
	if (auto* row = GlobalConfigureTable::valGameTypes.find(room.type)) valGameType = row;
	if (onStart) onStart();
	GlobalVariables::loadFromSceneId = 5;
	GlobalVariables::loadToSceneId = isGuide ? 8 : 6;
}

void MapDataContent::InitGame() {
	PATCHABLE(MapDataContent::InitGame);
	isGame = true;
	mapId.clear();
	auto forget = [](auto&... containers) { (containers.clear(), ...); };
	forget(players, mapBuilds, magicStage, crystal, itemsGoods, box, paints);
	forget(moveList, aiList, playerHurtList, bossHurtList, boxHurtList, bossSkillList, bufferList, somethingDataList,
	       reviveList, flashList, statusAttributeList, battleDataList, bossList, invincibleList, passiveList,
	       newBoxRefreshList, newBoxDownList, crystalList, crystalMineList, addPlayerList, magicList, addMagic,
	       footPrintList, petEffectList, chatMsgList, noticeList, boxCrystalDataList, tips, AiIDList, strongUid);
	result.reset();
	bossData = {};
	gameInitOver = isReceiveResult = isResult = isReEntry = false;
	nextNotice = true;
	comboNum = comboNumMax = combotime = PlayerRank = 0;
	logInfo("InitGame");
}

void MapDataContent::GameClose() {
	PATCHABLE(MapDataContent::GameClose);
	result.reset();
	strongUid.clear();
	SavedData::s_instance->room = {};
	if (onClose) onClose();
}

void MapDataContent::AddTip(TipData tip) {
	PATCHABLE(MapDataContent::AddTip, tip);
	for (auto& waiting : tips)
		if (waiting.type == tip.type) return;
	tips.push_back(std::move(tip));
}

void MapDataContent::InitStaticData() {
	PATCHABLE(MapDataContent::InitStaticData);
	auto own = GlobalConfigureTable::MapBuildData(mapId);
	mapBuilds.insert(mapBuilds.end(), own.begin(), own.end());
	std::stable_sort(mapBuilds.begin(), mapBuilds.end(),
	                 [](auto& a, auto& b) { return a.y != b.y ? a.y > b.y : a.x < b.x; });
}

PlayerData* MapDataContent::GetPlayer(int id) {
	PATCHABLE(MapDataContent::GetPlayer, id);
	for (auto& player : players)
		if (player->id == id) return player.get();
	return nullptr;
}

bool MapDataContent::GetIsAI(int id) {
	PATCHABLE(MapDataContent::GetIsAI, id);
	return std::find(AiIDList.begin(), AiIDList.end(), id) != AiIDList.end();
}

namespace {
template <class Row>
const Row* atLevel(const List<Row>& rows, int Row::*key, int id, int Row::*levelKey, int level) {
	for (auto& row : rows)
		if (row.*key == id && row.*levelKey == level) return &row;
	return nullptr;
}
}  // namespace

const ValMagicEffect* MapDataContent::GetMagicEffect(int magicid, int level) {
	PATCHABLE(MapDataContent::GetMagicEffect, magicid, level);
	return atLevel(GlobalConfigureTable::magicEffects, &ValMagicEffect::magicid, magicid, &ValMagicEffect::level, level);
}

const ValMagicUp* MapDataContent::GetMagicUpByLevel(int magicId, int magicLevel) {
	PATCHABLE(MapDataContent::GetMagicUpByLevel, magicId, magicLevel);
	return atLevel(GlobalConfigureTable::magicUps, &ValMagicUp::magicid, magicId, &ValMagicUp::magiclevel, magicLevel);
}

const ValBuffUp* MapDataContent::GetBuffUpByBuff(int buffid, int level) {
	PATCHABLE(MapDataContent::GetBuffUpByBuff, buffid, level);
	return atLevel(GlobalConfigureTable::buffUps, &ValBuffUp::buffid, buffid, &ValBuffUp::level, level);
}
