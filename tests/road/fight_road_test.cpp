#include "engine/canvas/keys.h"
#include "framework/state/saved_data.h"
#include "match/game_controller.h"
#include "match/role_bar_controller.h"
#include "tests/road/road_fixture.h"

namespace {

using Match = MapDataContent;

// From the lobby into a fight on the local servers, in real time.
class FightRoadTest : public WholeRoadTest {
protected:
	void startMatch(int fighters) {
		std::string uid = SavedData::s_instance->m_user.m_uid;
		server.sockets.later(0, [this, uid, fighters] {
			MatchPlan plan {"4711", 1, 3, "me001", {}};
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
			client->app.step(std::min(since(last), .1));
			last = start;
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
		auto& all = game()->playersDic;
		Vec2 here = game()->mainPlayer->localPosition(), way;
		for (auto& [id, object] : all) {
			auto* role = object ? object->get<RoleBarController>() : nullptr;
			if (!role || role->GetData().group == game()->mainData->group || role->GetData().hp <= 0) continue;
			Vec2 there = object->localPosition() - here;
			if (way == Vec2() || there.length() < way.length()) way = there;
		}
		Keys::releaseAll();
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
	std::sort(frames.rbegin(), frames.rend());
	RecordProperty("secondsToTheFight", std::to_string(entry));
	printf("to the fight: %.2f s, slowest frames %.0f, %.0f, %.0f ms\n", entry, frames[0], frames[1], frames[2]);
	EXPECT_LT(entry, 3);  // half a second on an idle machine
	client->screen.savePng(Assets::contentFolder() + "/../pages/road_fight_begins.png");

	auto me = [&]() -> PlayerData& { return *game()->mainData; };
	ASSERT_TRUE(playUntil([&] { return seekTrouble(), me().hp < me().maxHp && me().hp > 0; }, 90));
	Keys::releaseAll();
	int hp = me().hp, players = int(Match::players.size());
	auto* before = game();
	server.sockets.disconnectAll();
	ASSERT_TRUE(playUntil([&] { return !isFighting() || game() != before; }));
	ASSERT_TRUE(playUntil([&] { return isFighting(); }));
	EXPECT_TRUE(Match::isReEntry);
	EXPECT_EQ(int(Match::players.size()), players);
	EXPECT_NEAR(me().hp, hp, me().maxHp / 2);
	client->screen.savePng(Assets::contentFolder() + "/../pages/road_fight_again.png");
	EXPECT_TRUE(playUntil([&] { return Match::somethingDataList.empty() && me().hp <= me().maxHp; }));
}

}  // namespace
