#pragma once

#include <map>

#include "devserver/match/role.h"

namespace duel {

class Match;

// Comes when half of the fight is over, strikes where somebody stands and can be worn down together.
class Boss {
public:
	explicit Boss(Match& match) : match(match) {}

	static constexpr int id = 300;
	int hp = 0;
	Vec at;
	Vec middle() const { return at + Vec {130, 80}; }
	bool isThere() const { return hp > 0; }
	bool isHitAt(Vec place) const { return isThere() && distance(place, middle()) < 115; }

	void step();
	void hit(Role& role, int damage, int spell);

private:
	void strike();
	Match& match;
	bool hasCome = false;
	Time nextStrike = 0, landsAt = 0, leavesAt = 0;
	Vec target;
	bool isAngry = false;
	int dropped = 0;
};

}  // namespace duel
