#pragma once

#include "devserver/match/role.h"

namespace duel {

class Match;

// How a mage gets better during a match: levels, passive skills, the task.
class Growth {
public:
	explicit Growth(Match& match) : match(match) {}

	void dress(Role& role);            // what the lineup gives
	bool gain(Role& role, int score);  // true for a new level, which heals
	void lose(Role& role, int score);
	void measure(Role& role);  // its numbers by its level
	void choose(Role& role, int passive);
	void offer(Role& role);  // once more, to a client that has come back

	enum Deed { Gathered = 1, Killed, BrokeBox, SpellHit, HitBoss };
	void progress(Role& role, Deed deed);

private:
	void makeOffer(Role& role);
	Match& match;
};

}  // namespace duel
