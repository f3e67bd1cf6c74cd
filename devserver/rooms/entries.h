#pragma once

#include "devserver/players.h"

// Some modes cost an entry, which counts when their match begins: a few are free each day, then they cost coins, more
// each time. Whoever asks holds the players' lock.
int entriesToday(Player& player, int type);
bool canEnter(Player& player, int type);
void payEntry(Player& player, int type);
