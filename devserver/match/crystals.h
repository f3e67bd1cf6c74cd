#pragma once

#include <map>
#include <string>
#include <vector>

#include "devserver/match/role.h"

namespace duel {

class Match;

// What lies around and makes a mage grow. Clients place what falls by a rule that all share, so the same rule here
// tells what lies where.
class Crystals {
public:
	explicit Crystals(Match& match) : match(match) {}

	struct Crystal {
		Vec at;
		int score = 0;
		bool isFlame = false;  // raises the spell in hand
	};
	std::map<int, Crystal> lying;

	void scatter(int count);  // before the fight
	void step(int ms);
	// From a mage, the boss (any value: clients take it from their tables) or a box.
	void drop(int from, Vec at, int value, int flames, float radius = 75);
	void dropFrom(Role& role, int value, int flames);
	bool pick(Role& role, const std::vector<int>& ids);  // true when one of them has refilled its spell
	float reachOf(const Role& role) const;

private:
	void earn(Role& role, int score, const std::vector<int>& ids);  // tells everybody
	void payForHits();
	void place(Vec at, int value, int seed, int flames, float radius);
	void openMine();
	void gatherForBots();
	Match& match;
	int lastId = 0;
	Time nextMine = 0, nextGathering = 0;
	size_t mine = 0;
	Vec mineAt;
	Time spillAt = 0;
};

}  // namespace duel
