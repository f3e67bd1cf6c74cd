/*
 * Plays whole matches between bots on the server's rules alone, in steps of 50 ms without waiting,
 * and measures how they behave. For each kind of match it adds up six runs, with seeds 1 to 6, and
 * then compares idle time and kills with limits.
 */
#include <gmock/gmock.h>

#include "devserver/match/match.h"

namespace {

struct Nowhere : duel::Outlet {
	void game(const std::string&, const std::string&) override {}
	void push(const std::string&, const std::string&, const duel::Json&) override {}
	void settle(const duel::Role&, int, duel::Json&) override {}
};

// Bots among themselves: they find one another soon, fight to the death and never stand about.
TEST(Bots, FightInsteadOfStandingAround) {
	struct Case {
		int type, teams, each;
	};
	for (auto [type, teams, each] : {Case {1, 3, 3}, Case {29, 2, 3}, Case {31, 2, 9}, Case {33, 9, 1}}) {
		SCOPED_TRACE(type);
		int fighters = teams * each, kills = 0, moments = 0, idle = 0;
		constexpr int matches = 6, tick = 50;
		for (uint32_t seed = 1; seed <= matches; ++seed) {
			MatchPlan plan {.roomNum = "1", .type = type};
			// Dealing them out in turn gives teams of equal size, as fighters is a multiple of
			// teams.
			for (int i = 0; i < fighters; ++i)
				plan.fighters.push_back(
				    {.uid = std::to_string(i), .skin = 1 + i % 12, .group = 1 + i % teams, .isBot = true});
			Nowhere outlet;
			duel::Match match(std::move(plan), outlet, 0, seed);
			std::map<int, std::pair<duel::Vec, int>> stood;  // where, and for how long
			while (!match.isOver()) {
				match.step(tick);
				// The time before the match begins would count as standing about.
				if (match.now <= match.begin) continue;
				for (auto& role : match.roles) {
					auto& [at, ms] = stood[role->id];
					bool isFree = !role->isGone && match.combat.canAct(*role) && match.now >= role->nextAttack;
					// Counts only while the role could act and attack but hasn't moved since the
					// last step. Anything else sets it back to 0, so idle grows from 550 ms on.
					ms = isFree && role->at == at ? ms + tick : 0;
					at = role->at;
					moments += isFree;
					idle += ms > 500;
				}
			}
			for (auto& role : match.roles) kills += role->kills;
		}
		// Less than two percent of the moments in which a bot was free to act.
		EXPECT_LT(idle, moments / 50);
		// Nine fighters in six matches need more than 6 * 9 * 1.5 = 81 kills, or more than 37.8 in
		// LastLight.
		EXPECT_GT(kills, matches * fighters * (type == duel::LastLight ? 0.7 : 1.5));
	}
}

}  // namespace
