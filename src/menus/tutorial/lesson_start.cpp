/*
 * Sets up a lesson as a match from local tables and works out which chapters are done. startLesson
 * reads everything that may be missing first, then changes the shared room and match state, hands
 * the message to Match::InitData and switches the scene last.
 */
#include "tutorial/lesson_start.h"

#include <nlohmann/json.hpp>

#include "engine/core/json.h"
#include "framework/scene_switch.h"
#include "framework/utils/text.h"
#include "match_state/map_data_content.h"
#include "widgets/own_player.h"

using G = GlobalVariables;
using Match = MapDataContent;
using Json = nlohmann::ordered_json;

std::set<int> finishedLessons() {
	std::set<int> done;
	// After skipping, the list counts, so chapters may be done in any order; an entry that is no
	// number becomes 0. Otherwise a stage of 3 gives 1, 2 and 3.
	if (G::guidetype == G::skipped)
		for (auto chapter : splitText(G::guides, ',')) done.insert(parseInt(chapter).value_or(0));
	else
		for (int chapter = 1; chapter <= std::min<int>(G::guide, G::StrongerSpells); ++chapter) done.insert(chapter);
	return done;
}

static Vec2 startOf(int chapter) {
	auto row = std::ranges::find(GlobalConfigureTable::valguides, chapter, &ValGuide::guide);
	auto numbers = row == GlobalConfigureTable::valguides.end() ? std::vector<std::string_view>()
	                                                            : splitText(row->coord_start, ',');
	// Exactly two numbers are needed: "12,30" gives (12, 30). A missing row has none and throws as
	// well.
	if (numbers.size() != 2) throw std::runtime_error(fmt::format("lesson {} has no place to start", chapter));
	return {float(parseInt(numbers[0]).value_or(0)), float(parseInt(numbers[1]).value_or(0))};
}

void startLesson(int chapter) {
	constexpr int ownRole = 1000, opponentRole = 1001, pace = 150;
	bool isBasic = chapter < G::FirstBox;
	auto players = GlobalConfigureTable::LoadResource<PlayerData>("val_playerdata");
	if (players.size() < 2) throw std::runtime_error("the lessons have no players");
	auto& me = players[0];
	// Throws before any shared state has been touched.
	Vec2 start = startOf(chapter);
	me.uid = OwnPlayer::user().m_uid;
	me.nickname = OwnPlayer::user().m_nickname;
	me.head = OwnPlayer::user().m_head;
	me.id = ownRole;
	// The table counts in hundreds: 12 becomes 1200.
	me.x = int(start.x) * 100, me.y = int(start.y) * 100;
	me.v = pace;
	me.state.clear();
	players[1].x = 218'000, players[1].y = 215'200;
	players[1].id = opponentRole;
	players[1].v = pace;
	// Lessons from the first box on are played without the opponent.
	players.resize(isBasic ? 2 : 1);

	Json message {{"map", isBasic ? "me002" : "me003"}, {"playerInfo", writeJson(players)}, {"endTime", 1000}};
	if (chapter == G::Walk) {
		// The size before each insertion is the key, giving "0", "1" and so on. The object then
		// travels as a string.
		Json crystals = Json::object();
		for (auto& at : GlobalConfigureTable::LoadResource<ValCoordinate>("val_coordinate"))
			crystals[std::to_string(crystals.size())] = Json::parse(writeJson(at));
		message["crystal"] = crystals.dump();
	}
	auto& room = OwnPlayer::room();
	// A copy, to be put back if InitData throws.
	auto before = room;
	room.roomNum = Match::lessonRoom;
	room.group = 1;
	room.type = 2;
	G::currentguide = chapter;
	Match::isGuide = true;
	try {
		Match::InitData(message);
	} catch (...) {
		Match::isGuide = false;
		room = before;
		throw;
	}
	SceneSwitch::Load(SceneSwitch::Home, SceneSwitch::GuideGame);
}
