#include "match_fixture.h"

namespace duel {

// Bots play whole matches among themselves: the course has to look like one that people play.
TEST_F(MatchTest, BotsGoRoundTraps) {
	for (auto name : {"me001", "me004", "me005", "me006", "me007"}) {
		Arena arena(name, 2);
		for (auto& [id, trap] : arena.builds) {
			if (trap.type != Build::Trap) continue;
			Vec middle = trap.middle() + toMiddle - toFeet;
			for (Vec side : {Vec {150, 0}, Vec {0, 150}}) {
				Vec at = middle - side, goal = middle + side;
				if (!arena.isFree(at) || !arena.isFree(goal) || arena.isTrap(at) || arena.isTrap(goal)) continue;
				for (Vec corner : arena.way(at, goal)) {
					for (float part : {.2f, .4f, .6f, .8f, 1.f})
						EXPECT_FALSE(arena.isTrap(at + (corner - at) * part)) << name << " " << id;
					at = corner;
				}
				EXPECT_EQ(at, goal);
			}
		}
	}
}

// Neither the map nor a clock helps the last two of Last Light to find each other.
TEST_F(MatchTest, TheLastRivalComesHurtAndPastTheSnuffer) {
	begin({mage("a", 1), mage("b", 2, true)}, LastLight, "me001", 1);
	match->begin -= 300'000;  // late in the night
	auto &player = *match->role("a"), &rival = *match->role("b");
	player.at = {150, 150}, rival.at = {3300, 1900};
	auto apart = [&] { return distance(player.at, rival.at); };
	for (int second = 0; second < 60 && apart() > 700; ++second) {
		rival.hp = rival.maxHp / 2;
		run(1);
	}
	EXPECT_LT(apart(), 700);
}

TEST_F(MatchTest, BotsFightALivelyMatchToItsEnd) {
	struct Case {
		int side, groups, type;
		double fewest, most;  // seconds between two deaths
	};
	for (auto [side, groups, type, fewest, most] :
	     {Case {3, 2, 29, 10, 35}, {3, 3, League, 4, 20}, {9, 2, 31, 2, 10}}) {
		std::vector<Fighter> fighters;
		for (int i = 0; i < side * groups; ++i) fighters.push_back(mage("b" + std::to_string(i), 1 + i % groups, true));
		begin(fighters, type, "");
		SCOPED_TRACE(std::to_string(side) + " a side on " + match->arena.name);
		run(250);
		ASSERT_TRUE(match->isOver());
		int deaths = 0, levels = 0, most_kills = 0;
		for (auto& role : match->roles) {
			deaths += role->deaths;
			levels += role->level;
			most_kills = std::max(most_kills, role->kills);
			EXPECT_GT(role->crystals, 5) << role->id << " stood around";
			EXPECT_GT(role->hits, 5) << role->id << " hit nobody";
		}
		EXPECT_LT(most_kills, std::max(4, deaths * 2 / 3)) << "one did it all";
		EXPECT_GE(levels / side / groups, 6);

		constexpr int others = 4;  // one match may be wilder than the next
		for (int i = 1; i <= others; ++i) {
			begin(fighters, type, match->arena.name, uint32_t(i));
			run(250);
			for (auto& role : match->roles) deaths += role->deaths;
		}
		double between = 240.0 * (1 + others) / deaths;
		EXPECT_GT(between, fewest);
		EXPECT_LT(between, most);
	}
}

}  // namespace duel
