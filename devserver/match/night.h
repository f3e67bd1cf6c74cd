#pragma once

#include "devserver/match/role.h"

namespace duel {

class Match;

// Last Light's own guest: halfway through the night somebody comes who puts out lanterns, and everybody in the way.
class Night {
public:
	explicit Night(Match& match) : match(match) {}

	static constexpr int snuffer = 1;  // the id that clients expect
	void step();

private:
	Match& match;
	bool hasCome = false;
};

}  // namespace duel
