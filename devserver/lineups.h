#pragma once

#include "devserver/players.h"

// Heroes in their outfits, and the quick lineups they stand in. The servers' rules of who may fight in what.

int heroIn(int outfit);  // 0 for what is no outfit
int outfitOf(int hero);  // the one that he was born in
int heroToTry();         // whom anybody may take along today
bool owns(const Player& player, int hero);
bool mayTake(const Player& player, int hero);  // his own, or today's to try

nlohmann::json* lineup(Player& player, int number);  // null when there is none
bool use(Player& player, int number);                // makes it the one in use
bool wear(Player& player, int outfit);               // by the hero whose it is; false when either isn't the player's

// As many lineups as the level allows; whoever was there to try goes home when his day is over.
void keepLineups(Player& player);
