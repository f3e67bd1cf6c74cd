/*
 * Turns the start message of a match into the static state that its other parts read. InitData
 * parses the whole message into a StartMessage, clears the last match through InitGame, moves the
 * parsed values in, adds numbers from the tables and then tells the listeners. InitStaticData
 * follows later and relies on the mapId set there. GameClose drops the result and usually the
 * room. The look-ups at the end search players, bots and table rows.
 */
#include "match_state/map_data_content.h"

#include <charconv>
#include <nlohmann/json.hpp>
#include <optional>
#include <stdexcept>

#include "engine/core/json.h"
#include "engine/core/patch.h"
#include "framework/state/global_variables.h"
#include "framework/state/saved_data.h"
#include "framework/utils/message_values.h"
#include "framework/utils/text.h"
#include "tables/global_configure_table.h"

using Json = nlohmann::ordered_json;

namespace {

// Servers send lists and objects as texts of their own; a plain value reads the same.
std::string textOf(const Json& value) {
	// A string comes out without its quotes, so 12 and "12" give the same text, and an object
	// becomes its JSON text. Broken UTF-8 is replaced, because dump would otherwise throw on it.
	return value.is_string() ? value.get<std::string>() : value.dump(-1, ' ', false, Json::error_handler_t::replace);
}

std::string need(const Json& message, const char* key) {
	auto value = message.find(key);
	if (value == message.end()) throw std::runtime_error(fmt::format("the start message has no {}", key));
	return textOf(*value);
}

// The key serves only to name the culprit in the error.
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
	auto object = MessageValues::parse<Json>(text);
	if (!object.is_object()) throw std::runtime_error(fmt::format("start message, {}: no object", key));
	for (auto& [id, value] : object.items())
		if constexpr (std::is_same_v<T, int>) {
			// out[id] makes the entry with 0 before the text is read, so a value that isn't a
			// number stays in the map as 0 instead of throwing.
			auto number = textOf(value);
			std::from_chars(number.data(), number.data() + number.size(), out[id]);
		} else
			out[id] = readAs<T>(textOf(value), key);
	return out;
}

// The whole text has to be a number: "17x", an empty text and "-1" all throw rather than being
// read in part.
Milliseconds readTime(const std::string& text) {
	Milliseconds time = 0;
	auto [rest, error] = std::from_chars(text.data(), text.data() + text.size(), time);
	constexpr Milliseconds latest = 1LL << 53;  // what is left until then is counted from it
	if (error != std::errc() || rest != text.data() + text.size() || time < 0 || time > latest)
		throw std::runtime_error("the start message's endTime is no time");
	return time;
}

// Everything that a start message says, read before anything of the last match is forgotten.
struct StartMessage {
	explicit StartMessage(const Json& message);

	const MapEntity* map = nullptr;
	Milliseconds endTime = 0;
	// Without a value, InitData leaves the number in the room as it is.
	std::optional<std::string> roomNum;
	std::vector<PlayerRecord> players;
	// Shares its record with the entry in players, so InitData can still use it after that list
	// has been moved away.
	PlayerRecord own;  // the local player's
	std::vector<BuildMapEntity> builds;
	std::map<std::string, int> magicStage;
	std::map<std::string, Coordinate> crystal;
	std::map<std::string, BoxReloadGoods> items;
	std::vector<SyncData> paints;
	// Stays empty in a tutorial match.
	std::vector<std::string> goneBoxes;
	BossData boss;
};

// endTime, map and playerInfo are required. Other keys may be missing, but a list or record that
// is there and can't be read throws as well.
StartMessage::StartMessage(const Json& message) : endTime(readTime(need(message, "endTime"))) {
	auto name = need(message, "map");
	map = GlobalConfigureTable::mapEntities.find<&MapEntity::name>(name);
	if (!map) throw std::runtime_error(fmt::format("the start message's map {} is unknown", name));
	for (auto& player : readAs<std::vector<PlayerData>>(need(message, "playerInfo"), "playerInfo")) {
		players.push_back(std::make_shared<PlayerData>(std::move(player)));
		// Should the uid occur twice, the first record counts as the player's own.
		if (!own && players.back()->uid == SavedData::s_instance->m_user.m_uid) own = players.back();
	}
	if (!own) throw std::runtime_error("the start message doesn't have the player");

	// Hands the reader the value as text; for a missing key it isn't called, and the field keeps
	// its default.
	auto with = [&](const char* key, auto read) {
		if (auto value = message.find(key); value != message.end()) read(textOf(*value), key);
	};
	// Appends, since magicList and boxList both end up in builds.
	auto placements = [this](const std::string& text, std::string_view key) {
		auto more = readAs<std::vector<BuildMapEntity>>(text, key);
		builds.insert(builds.end(), more.begin(), more.end());
	};
	with("roomNum", [this](const std::string& text, auto) { roomNum = text; });
	with("magicList", placements);
	with("boxList", placements);
	with("magicStage", [this](const std::string& text, auto key) { magicStage = readById<int>(text, key); });
	with("crystal", [this](const std::string& text, auto key) { crystal = readById<Coordinate>(text, key); });
	with("footprint", [this](const std::string& text, auto key) { paints = readAs<std::vector<SyncData>>(text, key); });
	with("boss", [this](const std::string& text, auto key) {
		if (text.size() > 2) boss = readAs<BossData>(text, key);  // "{}" for none
	});
	with("items", [this](const std::string& text, auto key) { items = readById<BoxReloadGoods>(text, key); });
	// Everything after this return is skipped in a tutorial, so keys that lessons need have to be
	// read above it.
	if (MapDataContent::isGuide) return;
	with("box", [this](const std::string& text, auto) {
		for (auto id : splitText(text, ',')) goneBoxes.emplace_back(id);
	});
}

}  // namespace

void MapDataContent::InitData(const Json& message) {
	PATCHABLE(MapDataContent::InitData, message);
	// Has to stay first: if it throws, nothing of the last match has been touched.
	StartMessage start(message);
	// Called once the new message is known to be readable, while the last match's data is still
	// there.
	if (beforeStart) beforeStart();

	// Must come before the assignments below, as it empties the same containers.
	InitGame();
	auto& room = SavedData::s_instance->room;
	map = start.map;
	mapId = map->name;
	players = std::move(start.players);
	mapBuilds = std::move(start.builds);
	magicStage = std::move(start.magicStage);
	crystal = std::move(start.crystal);
	itemsGoods = std::move(start.items);
	paints = std::move(start.paints);
	box = std::move(start.goneBoxes);
	bossData = start.boss;
	// Whoever hides already, when the player comes back into a match.
	constexpr int visible = 1;
	// Queued as if the server had just reported it, so the change takes the same way as one during
	// the match: a player with invisible 2 gets an entry, one with 1 doesn't.
	for (auto& player : players)
		if (player->invisible > visible) statusAttributeList.push({{player->id}, player->invisible});
	room.endTime = start.endTime;
	if (start.roomNum) room.roomNum = *start.roomNum;
	room.group = start.own->group;

	constexpr int flashDistance = 26, magnetPet = 5;
	// A missing row leaves the former number in place, because InitGame doesn't reset these.
	if (auto* row = GlobalConfigureTable::NumDic.find(flashDistance)) flashDist = float(row->num);
	if (auto* row = GlobalConfigureTable::GetNum("pengQi_xiaoHao")) paintCost = row->num;
	if (auto* row = GlobalConfigureTable::GetPetInfo(PetId)) scorePetID = row->num;
	auto* pet = start.own->pet ? GlobalConfigureTable::GetPetInfo(start.own->pet) : nullptr;
	// Only a pet of the magnet type adds to the range: with magnetRang 100 and a num of "50" it is
	// 150, with another pet or none it stays 100. A num that doesn't begin with a number adds 0.
	realMagnetRang = magnetRang + (pet && pet->type == magnetPet ? std::atoi(pet->num.c_str()) : 0);
	// May therefore be null, which readers have to allow for.
	valGameType = GlobalConfigureTable::valGameTypes.find(room.type);  // lessons have none
	// Listeners already find players, map and room filled in.
	if (onStart) onStart();
	if (isGuide) {  // the last lesson may have been left half way
		GlobalVariables::num = GlobalVariables::boxId = GlobalVariables::isAdd = 0;
		GlobalVariables::guidefirst = GlobalVariables::isTriggerEnter = GlobalVariables::isRevive = false;
	}
	GlobalVariables::loadFromSceneId = 5;
	GlobalVariables::loadToSceneId = isGuide ? 8 : 6;
}

// Resets what belongs to one match, but leaves map, valGameType, the room and isGuide alone. A new
// list or queue has to be named in forget too, or its entries show up in the next match.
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
	measuredDeffer.reset();
	bossData = {};
	gameInitOver = isReceiveResult = isResult = isReEntry = false;
	nextNotice = true;
	comboNum = combotime = PlayerRank = 0;  // the best combo waits until it has been reported
	logInfo("InitGame");
}

// Does far less than InitGame: players, queues and map data stay readable until the next match
// begins.
void MapDataContent::GameClose() {
	PATCHABLE(MapDataContent::GameClose);
	result.reset();
	strongUid.clear();
	// Somebody may have been let into a friend's room during a lesson.
	auto& room = SavedData::s_instance->room;
	// Outside a lesson the room is always reset. In a lesson that happens only while it still is
	// the lesson's own, so a friend's room survives.
	if (!isGuide || room.roomNum == lessonRoom) room = {};
	if (onClose) onClose();
}

// At most one tip of a type waits: while one of type 3 is in the list, another of type 3 is
// dropped, whatever else it holds. The others keep the order in which they came.
void MapDataContent::AddTip(TipData tip) {
	PATCHABLE(MapDataContent::AddTip, tip);
	for (auto& waiting : tips)
		if (waiting.type == tip.type) return;
	tips.push_back(std::move(tip));
}

// Call it once for each match, after InitData: it appends, so a second call would double the map's
// buildings.
void MapDataContent::InitStaticData() {
	PATCHABLE(MapDataContent::InitStaticData);
	auto own = GlobalConfigureTable::MapBuildData(mapId);
	mapBuilds.insert(mapBuilds.end(), own.begin(), own.end());
	// Larger y is drawn first, and at equal y smaller x: (5,10), (2,10), (0,30) become (0,30),
	// (2,10), (5,10). Being stable, the sort keeps the message's pieces ahead of the map's own at
	// the same place.
	std::stable_sort(mapBuilds.begin(), mapBuilds.end(),
	                 [](auto& a, auto& b) { return a.y != b.y ? a.y > b.y : a.x < b.x; });
}

// The list owns the record together with other holders, so don't keep the bare pointer beyond the
// match; InitGame lets go of it.
PlayerData* MapDataContent::GetPlayer(int id) {
	PATCHABLE(MapDataContent::GetPlayer, id);
	for (auto& player : players)
		if (player->id == id) return player.get();
	return nullptr;
}

// False also for a bot that another client drives, since only this client's are listed.
bool MapDataContent::GetIsAI(int id) {
	PATCHABLE(MapDataContent::GetIsAI, id);
	return std::find(AiIDList.begin(), AiIDList.end(), id) != AiIDList.end();
}

// --- rows that two keys find ---

namespace {

// Goes through the rows in table order, so the first fit wins; null when there is none. The
// pointer leads into the table itself.
template <class Rows, class Fits>
auto* firstRow(const Rows& rows, Fits fits) {
	auto found = std::find_if(rows.begin(), rows.end(), fits);
	return found != rows.end() ? &*found : nullptr;
}

}  // namespace

// Both keys have to match exactly: a level without a row gives null, not the nearest level.
const ValMagicEffect* MapDataContent::GetMagicEffect(int magicId, int level) {
	PATCHABLE(MapDataContent::GetMagicEffect, magicId, level);
	return firstRow(GlobalConfigureTable::magicEffects,
	                [&](auto& row) { return row.magicid == magicId && row.level == level; });
}

const ValMagicUp* MapDataContent::GetMagicUpByLevel(int magicId, int level) {
	PATCHABLE(MapDataContent::GetMagicUpByLevel, magicId, level);
	return firstRow(GlobalConfigureTable::magicUps,
	                [&](auto& row) { return row.magicid == magicId && row.magiclevel == level; });
}

const ValBuffUp* MapDataContent::GetBuffUpByBuff(int buffId, int level) {
	PATCHABLE(MapDataContent::GetBuffUpByBuff, buffId, level);
	return firstRow(GlobalConfigureTable::buffUps,
	                [&](auto& row) { return row.buffid == buffId && row.level == level; });
}

const ValMagicRemark* MapDataContent::GetRemarkByMagicId(int magicId) {
	PATCHABLE(MapDataContent::GetRemarkByMagicId, magicId);
	return firstRow(GlobalConfigureTable::remarks, [&](auto& row) { return row.magicid == magicId; });
}

// The effect column is text, so the id is turned into text once, in the capture, and compared as a
// whole: 12 finds "12" but not "12,13".
const ValMagicCaltar* MapDataContent::GetMagicCaltarByMagic(int magicId) {
	PATCHABLE(MapDataContent::GetMagicCaltarByMagic, magicId);
	return firstRow(GlobalConfigureTable::magicCaltars,
	                [effect = std::to_string(magicId)](auto& row) { return row.effect == effect; });
}
