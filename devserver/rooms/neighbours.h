#pragma once

#include <string_view>
#include <vector>

#include "devserver/rooms/mage.h"

// Fellow pupils of the College, for those who play alone: every player follows them, can invite those who are free,
// and is invited by them now and then.
struct Neighbour {
	Mage mage;
	Whereabouts whereabouts = Whereabouts::Free;  // while he isn't with a player
	int win = 0, lose = 0;
};

const std::vector<Neighbour>& neighbours();
const Neighbour* neighbour(std::string_view uid);  // none for anybody else
