#pragma once

#include <map>
#include <memory>

#include "devserver/match/mind.h"

namespace duel {

// Steers everybody whom no player steers.
class Bots {
public:
	explicit Bots(Match& match) : match(match) {}

	void step(int ms);
	void hurt(Role& role, int by);  // somebody did that to it

private:
	Match& match;
	std::map<int, std::unique_ptr<Mind>> minds;
};

}  // namespace duel
