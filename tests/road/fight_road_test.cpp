/*
 * Plays matches on the local servers with frames paced by the wall clock, from the lobby into the
 * fight and out again. A test enters the lobby first, because a match is started for the uid that
 * signing up leaves in SavedData. Then playUntil steps the client until a condition holds, and the
 * outcome is read from static match data and from widgets found by path. The controller is looked
 * up anew at each use, since a reconnect may put another one in its place.
 */
#include "engine/canvas/keys.h"
#include "engine/motion/animator.h"
#include "framework/state/saved_data.h"
#include "framework/utils/time_utils.h"
#include "match/game_controller.h"
#include "match/role_bar_controller.h"
#include "tests/picture.h"
#include "tests/road/road_fixture.h"
#include "widgets/league_rank.h"

namespace {

using Match = MapDataContent;

// From the lobby into a fight on the local servers, in real time.
class FightRoadTest : public WholeRoadTest {
protected:
	// Hands the plan to the sockets' queue instead of starting the match in place. The uid is
	// copied at the call, so the task doesn't read the client's state when it runs. Bots get 2 and
	// 1 in turn: ten fighters mean nine bots, five with 2 and four with 1.
	void startMatch(int fighters, int type = 1) {
		std::string uid = SavedData::s_instance->m_user.m_uid;
		server.sockets.later(0, [this, uid, fighters, type] {
			MatchPlan plan {"4711", type, 3, "me001", {}};
			Fighter me;
			me.uid = uid, me.nickname = "Juniper", me.skin = 1, me.magicBook = 51, me.attackSkin = 41;
			plan.fighters.push_back(me);
			for (int i = 1; i < fighters; ++i) plan.fighters.push_back(server.matches.bot(1 + i % 2));
			server.matches.start(std::move(plan));
		});
	}
	using Time = std::chrono::steady_clock;
	static double since(Time::time_point start) { return std::chrono::duration<double>(Time::now() - start).count(); }

	// Frames as a player gets them, 60 a second, until it holds. The slowest of each kind is kept.
	template <class F>
	bool playUntil(F holds, double limit = 20) {
		auto begin = Time::now(), last = begin;
		while (!holds()) {
			if (since(begin) > limit) return false;
			auto start = Time::now();
			// A frame gets the time since the last one began, at most a tenth of a second: after a
			// stall of 0.4 s the game moves on by 0.1.
			client->app.step(std::min(since(last), .1));
			last = start;
			// Milliseconds of the step alone; the sleep that fills up the frame comes after it.
			frames.push_back(since(start) * 1000);
			std::this_thread::sleep_until(start + std::chrono::microseconds(16600));
		}
		return true;
	}
	GameController* game() {
		Object* map = find("Game/map_fight(Clone)");
		return map ? map->get<GameController>() : nullptr;
	}
	bool isFighting() { return game() && game()->mainController && !isShown("Loading/LoadingUIPage(Clone)"); }

	// Runs to the nearest enemy.
	void seekTrouble() {
		// To be called while isFighting holds, because the controller is used without a check.
		auto& all = game()->playersDic;
		// A zero way stands for no enemy yet. If none is found it stays zero and no key is
		// pressed.
		Vec2 here = game()->mainPlayer->localPosition(), way;
		for (auto& [id, object] : all) {
			auto* role = object ? object->get<RoleBarController>() : nullptr;
			if (!role || role->GetData().group == game()->mainData->group || role->GetData().hp <= 0) continue;
			Vec2 there = object->localPosition() - here;
			if (way == Vec2() || there.length() < way.length()) way = there;
		}
		// The keys of the last frame go up first, or Left could stay down beside Right.
		Keys::releaseAll();
		// Up to 100 off counts as reached on that axis: a way of (250, -60) holds Right alone.
		if (std::abs(way.x) > 100) Keys::set(way.x > 0 ? Keys::Right : Keys::Left, true);
		if (std::abs(way.y) > 100) Keys::set(way.y > 0 ? Keys::Up : Keys::Down, true);
	}

	std::vector<double> frames;  // ms
};

TEST_F(FightRoadTest, AMatchBeginsAtOnceAndOutlivesACutConnection) {
	enterLobby();
	startMatch(10);
	ASSERT_TRUE(playUntil([] { return Match::isGame; }));
	auto begun = Time::now();
	frames.clear();
	ASSERT_TRUE(playUntil([&] { return isFighting(); }));
	double entry = since(begun);
	// Sorting from the back puts the slowest frame at index 0.
	std::sort(frames.rbegin(), frames.rend());
	RecordProperty("secondsToTheFight", std::to_string(entry));
	printf("to the fight: %.2f s, slowest frames %.0f, %.0f, %.0f ms\n", entry, frames[0], frames[1], frames[2]);
	EXPECT_LT(entry, 3);  // half a second on an idle machine
	savePicture(client->screen, "road_fight_begins");

	auto me = [&]() -> PlayerData& { return *game()->mainData; };
	// The comma steers before each check. The player must be hurt but alive, so that kept wounds
	// can be told from a fresh start with full hit points.
	ASSERT_TRUE(playUntil([&] { return seekTrouble(), me().hp < me().maxHp && me().hp > 0; }, 90));
	Keys::releaseAll();
	int players = int(Match::players.size());
	auto* before = game();
	server.sockets.disconnectAll();
	// The old fight has to be gone or replaced first; otherwise the next wait would be content
	// with the one from before the cut.
	ASSERT_TRUE(playUntil([&] { return !isFighting() || game() != before; }));
	ASSERT_TRUE(playUntil([&] { return isFighting(); }));
	EXPECT_TRUE(Match::isReEntry);
	EXPECT_EQ(int(Match::players.size()), players);
	EXPECT_LT(me().hp, me().maxHp) << "wounds are kept; the others may have added some";
	savePicture(client->screen, "road_fight_again");
	EXPECT_TRUE(playUntil([&] { return Match::somethingDataList.empty() && me().hp <= me().maxHp; }));
}

TEST_F(FightRoadTest, AnEndThatWasMissedIsToldToWhoeverComesBack) {
	enterLobby();
	server.matches.seconds = 4;
	SavedData::s_instance->room.type = Match::WatchRoom;  // no clock there would ask for the result
	startMatch(6, Match::WatchRoom);
	ASSERT_TRUE(playUntil([&] { return isFighting() && Match::gameInitOver; }));
	// Counts down to the end of the match and falls below zero after it. Listening stops shortly
	// before the end and resumes once the end has passed.
	auto left = [] { return SavedData::s_instance->room.endTime - TimeUtils::GetServerTime(); };
	ASSERT_TRUE(playUntil([&] { return left() < 600; }));
	server.sockets.setListening(false);
	ASSERT_TRUE(playUntil([&] { return left() < -200; }));
	// Shows that the result hasn't come before listening resumes, so the wait below can't be met
	// by an earlier one.
	EXPECT_FALSE(Match::isReceiveResult);
	server.sockets.setListening(true);
	EXPECT_TRUE(playUntil([&] { return Match::isReceiveResult; }));
	EXPECT_TRUE(playUntil(
	    [&] { return isShown("Game/map_fight(Clone)/UIPanel/GameUI(Clone)/ResultUIMofashouwangzhe(Clone)"); }));
}

TEST_F(FightRoadTest, TheNextPlayerFindsNothingOfTheLastOne) {
	enterLobby();
	std::string first = SavedData::s_instance->m_user.m_uid;
	startMatch(6);
	ASSERT_TRUE(playUntil([&] { return isFighting() && Match::gameInitOver; }));
	// From here to the new list entry, values are planted that differ from what the checks after
	// leaving and after the next sign-up expect. Without them a reset that did nothing would pass.
	Match::comboNumMax = 30;
	GlobalVariables::guide = 11;  // a lesson in which searches can't be left
	LeagueRank::change = LeagueRank::Won;
	SavedData::s_instance->awakenLv[1] = 3;
	ListenDataContent::testList.append();
	server.sockets.kick();
	const std::string overTheFight = "Game/map_fight(Clone)/UIPanel/DisconnectedUIPage(Clone)/content/btn_cancel";
	ASSERT_TRUE(playUntil([&] { return isShown(overTheFight); }));
	GlobalVariables::quite = 1;
	// Clicked directly, with no frame in between: the three checks that follow expect the match,
	// the list and the room to be cleared within the click itself.
	find(overTheFight)->get<Button>()->click();
	EXPECT_FALSE(Match::isGame);
	EXPECT_TRUE(ListenDataContent::testList.empty());
	EXPECT_EQ(SavedData::s_instance->room.roomNum, "");

	signUpAs("Thimble Agatha");
	ASSERT_TRUE(arrivesInLobby());
	EXPECT_NE(SavedData::s_instance->m_user.m_uid, first);
	EXPECT_TRUE(SavedData::s_instance->awakenLv.empty());
	EXPECT_EQ(Match::comboNumMax, 0);
	EXPECT_NE(GlobalVariables::guide, 11);
	EXPECT_EQ(LeagueRank::change, LeagueRank::None);
	EXPECT_EQ(GlobalVariables::quite, 0);
}

TEST_F(FightRoadTest, TwoDuelsFromThePlayButtonToTheWayHome) {
	server.rooms.setPace({.newcomer = 20, .start = 40});
	server.matches.seconds = 7;
	enterLobby();
	const std::string screen = "Game/map_fight(Clone)/UIPanel/GameUI(Clone)/";
	auto starMoves = [&] {
		for (int i = 1; i <= 3; ++i)
			if (find(fmt::format("{}/ranking_duanwei/main_zs_aixin_0{} (1)", lobby, i))->get<Animator>()->isEnabled())
				return true;
		return false;
	};
	auto& user = SavedData::s_instance->m_user;
	// Writes the points on the server's side, under the lock that guards its players.
	auto hasPoints = [&](int points) {
		std::lock_guard hold(server.players.lock);
		server.players.byUid(user.m_uid)->state["userData"]["section"] = points;
	};
	for (int fight : {1, 2}) {
		// The assignment passes its value on, so client and server both begin the duel at 0
		// points.
		hasPoints(user.section = 0);
		ASSERT_TRUE(tap(lobby + "/btn_main/btn_rongyaoduijue/main_dh_rongyaoduijue")) << fight;
		ASSERT_TRUE(tap("Home/RoomUIDaodanguiB(Clone)/awaken_dh_jinjiea"));
		ASSERT_TRUE(playUntil([&] { return isFighting() && Match::gameInitOver; }));
		ASSERT_EQ(SavedData::s_instance->room.type, 1);
		EXPECT_FALSE(isShown(screen + "result_group_rank"));
		ASSERT_TRUE(playUntil([&] { return isShown(screen + "bg_rank/item_0"); }));
		EXPECT_TRUE(isShown(screen + "mini_map/team(Clone)"));
		Object& feed = *find(screen + "broadcast");
		// Counted beforehand, so that banners already there aren't taken for the new one.
		size_t quiet = feed.childCount();
		Match::noticeList.push({"Nell", "Sable", 2, 1, 0});  // the match may end under its banner
		EXPECT_TRUE(playUntil([&] { return feed.childCount() > quiet; }, 3));
		savePicture(client->screen, fmt::format("road_duel_{}", fight));

		ASSERT_TRUE(playUntil([&] { return isShown(screen + "result_group_rank"); }));
		// Whatever the bots made of it, it was worth a star.
		auto rank = LeagueRank::of(0);
		// The same points go to the server and into the result the client already holds, so that
		// both tell of the same gain. For a rank that starts at 0 and spans 100, say, they would
		// be 25.
		hasPoints(rank->score + rank.span / 4);
		std::ranges::find(Match::result->userList, user.m_uid, &FightData::uid)->section = rank->score + rank.span / 4;
		ASSERT_TRUE(tap(screen + "result_group_rank/btn_reward"));
		ASSERT_TRUE(playUntil([&] { return isShown(screen + "PublicUIRewardPage(Clone)/collider"); }));
		client->app.run(.5);
		client->screen.tap(Vec2 {0, -320});  // below the rewards, which tell about themselves
		ASSERT_TRUE(tap(screen + "RankingUI/ranking_ban_heimu"));
		ASSERT_TRUE(playUntil([&] { return isShown(lobby); }));
		EXPECT_TRUE(playUntil([&] { return starMoves() && !isShown("Loading/LoadingUIPage(Clone)"); }, 5));
		EXPECT_FALSE(find("Game")->childCount());
	}
}

}  // namespace
