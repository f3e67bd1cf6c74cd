#pragma once

#include <map>
#include <string_view>

struct ValTalent;

int talentItem(const ValTalent& talent);                   // by which servers know it
std::map<int, int> talentLevels(std::string_view learnt);  // by item, from a lineup's "1019:3:15;1001:1:10"

// Whether some talent is open to the player that isn't fully grown, and he has the points and coins for its next level:
// what the red dots on the way to the talents tell.
bool canGrowTalent();
