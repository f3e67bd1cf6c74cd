/*
 * Runs the real fight scene without a server and checks both directions of its traffic. What the
 * client wants to say is read from the recorded actions and requests; what a server would say is
 * pushed as a message or put straight into the queues of MapDataContent. The queues are worked off
 * in step(), so tests fill them first, step, and then look at the roles and objects of the scene.
 */
#include "match/buff_controller.h"
#include "tests/match/fight_fixture.h"

namespace {

using Match = MapDataContent;

std::string hex(std::string_view bytes) {
	std::string out;
	for (unsigned char byte : bytes) out += fmt::format("{:02X}", byte);
	return out;
}

TEST_F(FightTest, TellsTheServerWhereItsRolesAre) {
	fight({mage(1, "me", 1, {900, 900}), mage(2, "bot", 1, {1200, 900}, {{"isAI", 1}}), mage(3, "you", 1, {500, 900})});
	EXPECT_TRUE(Match::gameInitOver);
	// The last package of positions, whatever else was told.
	auto positions = [&] {
		std::string last = "none";
		// A package of four bytes is the bare head, which is sent when there are no positions. In
		// longer ones the kind stands at index 9, after four bytes of head, three of room number
		// and two of id. The size is asked first because at() would throw on the bare head.
		for (auto& action : client().actions)
			if (action.size() == 4 || action.at(9) == char(KeyNum::SyncPos)) last = hex(action);
		client().actions.clear();
		return last;
	};
	step();
	// Room 123456 is 01E240, the role is 1, the kind 0A, and 900 goes out in hundredths as 90000,
	// which is 00015F90.
	EXPECT_EQ(positions(), "0600000E01E24000010A00015F9000015F90");
	// The client now speaks for the bot as well.
	Match::AiIDList = {2};
	step(4);
	// Two hex digits stand for a byte: a head of 4 and two records of 14 make 32 bytes, or 64
	// digits.
	EXPECT_EQ(positions().size(), 2 * (4u + 2 * 14));
	Match::AiIDList.clear();
	// The dead report no position, which leaves the bare head.
	role(1).GetData().hp = 0;
	step(4);
	EXPECT_EQ(positions(), "06000000");

	// take() also empties the record, so each of these questions concerns just the frames since
	// the one before.
	EXPECT_EQ(client().take(KeyNum::Invincible), "");
	step(120);
	EXPECT_NE(client().take(KeyNum::Invincible), "") << "everything has been loaded";
	step(150);
	EXPECT_EQ(client().take(KeyNum::Invincible), "") << "said once";
	EXPECT_THAT(errors, testing::IsEmpty());
}

TEST_F(FightTest, CrystalsAreReportedTogether) {
	fight({mage(1, "me", 1, {900, 900}, {{"magicCount", 1}}), mage(2, "bot", 2, {1200, 900})});
	Match::AiIDList = {2};
	// The ids of the crystals picked up, which the request joins with commas under the owner's
	// uid.
	role(1).GetExpList() = {"17", "18"};
	role(2).GetExpList() = {"4"};
	step(13);
	ASSERT_EQ(client().asked.size(), 1u);
	auto& asked = client().asked[0];
	EXPECT_EQ(asked.route, "area.playHandler.crystal");
	EXPECT_EQ(asked.message.dump(), R"({"me":"17,18","bot":"4","roomNum":"123456"})");
	// The code comes as text, and crystalItem is JSON written inside a string. The bot was given
	// no magicCount, so its level has to stay at 0 although the answer names it.
	asked.answer({{"code", "200"}, {"crystalItem", R"([{"uid":"me","magicLev":3},{"uid":"bot","magicLev":3}])"}});
	EXPECT_EQ(role(1).GetData().magicLev, 3);
	EXPECT_EQ(role(1).GetData().magicCount, 5);
	EXPECT_EQ(role(2).GetData().magicLev, 0) << "holds no skill";
}

TEST_F(FightTest, KeysSteerAsLongAsTheyAreHeld) {
	fight({mage(1, "me", 1, {900, 900})});
	step(5);
	auto place = [&] { return role(1).object().localPosition(); };
	Vec2 before = place();
	Keys::set(Keys::Right, true);
	step(10);
	Vec2 held = place();
	EXPECT_GT(held.x, before.x + 10);
	Keys::releaseAll();
	// A few frames to come to rest; from then on the place must not change at all.
	step(3);
	Vec2 released = place();
	step(20);
	EXPECT_EQ(place(), released);

	// While the client reconnects, a held key must not move the player.
	MainLooper::instance()->reConnect = true;
	Keys::set(Keys::Up, true);
	step(10);
	EXPECT_EQ(place(), released);
	MainLooper::instance()->reConnect = false;
}

TEST_F(FightTest, BuildsWhatTheMapHasUpToTheFirstUnknown) {
	int box = 0, plain = 0;
	// Takes the first building of either kind from the tables, so that the test doesn't depend on
	// their ids.
	for (auto& type : GlobalConfigureTable::builds) {
		if (type.typeid_ == 1 && !box) box = type.id;
		if (type.typeid_ == 2 && !plain) plain = type.id;
	}
	JsonObject placements = JsonObject::array();
	auto place = [&](int id, int kind, int y) {
		placements.push_back({{"id", id}, {"buildId", kind}, {"x", 3}, {"y", y}});
	};
	place(9001, box, 900);
	place(9002, box, 899);
	place(9003, plain, 898);
	place(9004, 777777, 897);
	place(9005, box, 896);
	// The "box" entry lists boxes that are gone already, so 9002 is not built. 9003 is no box, and
	// 9005 comes after the unknown kind, which leaves 9001 alone.
	fight({mage(1, "me", 1, {900, 900})}, "me001", {{"boxList", placements.dump()}, {"box", "1,9002"}});
	std::vector<int> boxes;
	for (auto& [id, object] : game->boxList) boxes.push_back(id);
	EXPECT_EQ(boxes, std::vector {9001});
	// Until a boss is announced, he waits off the map.
	EXPECT_EQ(game->boss->localPosition(), (Vec2 {-1000, -1000}));
	EXPECT_EQ(game->GetPlayer(9001), game->boxList[9001].get());
	EXPECT_EQ(game->GetPlayer(9002), nullptr);

	// A boss takes its place among the buildings.
	Match::bossList.push({{40}, 90000, 7600000, 500});
	step();
	EXPECT_EQ(game->bossController->uid, "40");
	EXPECT_EQ(game->bossController->GetData()->hp, 500);
	for (float height : {81500.f, 80900.f, 80000.f}) {
		Match::bossList.push({{40}, 90000, height * 100, 500});
		step();
		float last = 1e6;
		// The children have to run from the highest y to the lowest, also after the boss has
		// moved; players are left out of this.
		for (Object* standing : game->buildPanel->children())
			if (standing->tag() != "Player") {
				EXPECT_LE(standing->localPosition().y, last) << height;
				last = standing->localPosition().y;
			}
	}
}

TEST_F(FightTest, WhoComesBackDeadIsAskedWhetherToRise) {
	std::vector players {mage(1, "me", 1, {900, 900}, {{"hp", 0}, {"state", {7}}}), mage(2, "you", 2, {1200, 900})};
	// Calls enterFight itself, because fight() has no way to mark the start as a return.
	enterFight({{"map", "me001"},
	            {"endTime", TimeUtils::GetServerTime() + 300'000},
	            {"roomNum", "123456"},
	            {"playerInfo", JsonObject(players)}},
	           true);
	step(3);
	EXPECT_TRUE(game->uiPanel->at("GameUI(Clone)/bg_death").isActiveInTree());
	EXPECT_THAT(errors, testing::IsEmpty());
}

TEST_F(FightTest, TargetsAreLockedAndSwitched) {
	int box = 0;
	for (auto& type : GlobalConfigureTable::builds)
		if (type.typeid_ == 1 && !box) box = type.id;
	// The range holds for either axis by itself: "a" is 300 away on both and still within reach,
	// though 424 in a straight line, while "far" misses by 1.
	int usual = std::exchange(Match::lockRang, 300);
	JsonObject boxes = JsonObject::array({{{"id", 9001}, {"buildId", box}, {"x", 110}, {"y", 100}}});
	fight({mage(1, "me", 1, {9000, 9000}), mage(2, "friend", 1, {9010, 9000}), mage(3, "a", 2, {9300, 8700}),
	       mage(4, "b", 2, {9100, 9000}), mage(5, "hidden", 2, {9100, 9000}, {{"invisible", 3}}),
	       mage(6, "far", 2, {9301, 9000}), mage(7, "dead", 2, {9000, 9000}, {{"hp", 0}})},
	      "me001", {{"boxList", boxes.dump()}});
	game->boxList[9001]->setLocalPosition({9200, 9000});
	Vec2 here {9000, 9000};
	auto lock = [&](bool change) {
		game->changeLock = change;
		Object* found = game->GetEnemy(here);
		game->changeLock = false;
		return found ? game->GetKey(*found) : "";
	};
	EXPECT_EQ(lock(false), "b") << "the nearest one";
	EXPECT_EQ(lock(true), "a") << "at the very corner of the range";
	EXPECT_EQ(lock(true), "9001");
	EXPECT_EQ(lock(true), "a") << "and round again";
	// The mark stands beside the target, shifted by {28, 11} from the place of "a".
	EXPECT_EQ(game->lockEffect->localPosition(), (Vec2 {9328, 8711}));

	Object& target = role(3).object();
	// True means that the target is lost: hidden, out of range or null.
	EXPECT_FALSE(game->CheckEnemy(here, &target));
	role(3).GetData().invisible = 3;
	EXPECT_TRUE(game->CheckEnemy(here, &target));
	EXPECT_TRUE(game->CheckEnemy(here, &role(6).object()));
	EXPECT_TRUE(game->CheckEnemy(here, nullptr));
	// With "b" dead and "a" hidden, the box is the one target left.
	role(4).GetData().hp = 0;
	EXPECT_EQ(lock(false), "") << "boxes are never locked by themselves";
	EXPECT_FALSE(game->lockEffect->isActive());
	Match::lockRang = usual;
}

TEST_F(FightTest, PushesReachTheQueues) {
	fight({mage(1, "me", 1, {900, 900}), mage(2, "you", 2, {1200, 900})});
	auto say = [&](const char* route, JsonObject push) { client().push(route, std::move(push)); };
	// Type and info are each accepted as text or as plain JSON; either way info ends up as text in
	// the queue.
	say("syncStatus", {{"type", "4"}, {"info", "{\"a\":1}"}});
	say("syncStatus", {{"type", 6}, {"info", {{"b", 2}}}});
	say("syncStatus", {{"type", 3}, {"info", "c"}});
	say("items", {{"type", 3}, {"addMagic", "d"}});
	say("items", {{"type", 6}, {"footprint", "e"}});
	// Without a footprint nothing is queued, as the size of 1 below shows.
	say("items", {{"type", 6}});
	say("single", {{"type", 4}});
	say("chat", {{"type", "4"}, {"uid", "you"}, {"content", "a: b; c"}});
	say("chat", {{"type", "1"}, {"uid", "you"}, {"content", "lobby"}});
	say("addField", {{"info", mage(3, "late", 2, {900, 900}).dump()}});
	EXPECT_EQ(Match::crystalList.front(), "{\"a\":1}");
	EXPECT_EQ(Match::magicList.front(), "{\"b\":2}");
	EXPECT_EQ(Match::addMagic.front(), "d");
	ASSERT_EQ(Match::footPrintList.size(), 1u);
	EXPECT_EQ(Match::petEffectList.size(), 1u);
	ASSERT_EQ(Match::chatMsgList.size(), 1u);
	EXPECT_EQ(Match::chatMsgList.front().content, "a: b; c");
	errors.clear();
	step();
	EXPECT_EQ(Match::players.size(), 3u);
	EXPECT_TRUE(game->GetRole(3));

	say("gameOver", {{"userList", R"([{"uid":"me","kill":4}])"}});
	// A second end must not replace the result of the first.
	say("gameOver", {{"userList", "[]"}});
	EXPECT_EQ(Match::result->userList.at(0).kill, 4);
	EXPECT_FALSE(Match::isGame || Match::gameInitOver);
	// Closing the game also takes its listeners away, so the flags cleared below have to stay
	// cleared.
	Match::GameClose();
	EXPECT_EQ(SavedData::s_instance->room.roomNum, "");
	Match::isResult = Match::isReceiveResult = false;
	say("gameOver", {});
	EXPECT_FALSE(Match::isResult) << "nobody listens any more";
}

// What the magic book gives comes in one package with the revival, which ends all earlier buffs.
TEST_F(FightTest, TheRisenKeepWhatTheyAreGivenThen) {
	fight({mage(1, "me", 1, {900, 900}), mage(2, "you", 2, {1200, 900})});
	constexpr int guard = 4;
	auto& risen = role(2);
	risen.Death();
	// Both records wait for the same step. The revival has to be handled first, or it would wipe
	// out the buff that came with it.
	MoveData& revival = Match::reviveList.append();
	revival.rId = 2;
	BufferData& buff = Match::bufferList.append();
	buff.otherId = 2;
	buff.buffer = guard;
	buff.bufferLv = 1;
	buff.overTime = TimeUtils::GetServerTime() + 10'000;
	step();
	EXPECT_FALSE(risen.isIn(RoleState::DIE));
	EXPECT_EQ(risen.GetBuffController().GetBuffList().size(), 1u);
}

TEST_F(FightTest, TheViewFollowsThePlayer) {
	GlobalVariables::guidefirst = true;  // by a lesson that was left
	fight({mage(1, "me", 1, {2000, 1200})});
	auto view = [&] { return game->uiPanel->localPosition(); };
	step(3);
	// The view rests at the player's place plus {40, 100}.
	EXPECT_EQ(view(), (Vec2 {2040, 1300})) << "at once over a long way";
	role(1).object().setLocalPosition({2300, 1200});
	step(3);
	// Over a short way it glides: three frames cover less than 110 of the 300 to go.
	EXPECT_TRUE(view().x > 2040 && view().x < 2150);
	step(120);
	EXPECT_NEAR(view().x, 2340, 1);
	GlobalVariables::guidefirst = false;
}

TEST_F(FightTest, SettingsOpenOverTheFight) {
	SavedContext::setup("test");  // the sound that they set
	fight({mage(1, "me", 1, {2000, 1200})});
	game->GetWindowController().Setting();
	step(30);
	EXPECT_TRUE(game->uiPanel->at("set_xitong(Clone)").isActiveInTree());
	save("fight_settings");
	EXPECT_THAT(errors, testing::IsEmpty());
}

}  // namespace
