#pragma once

#include "devserver/players.h"

// A season of the league is a month. When it has ended, everybody who fought in it begins the next one with a tenth
// fewer points, and a letter brings him what his rank was worth: now, or when he comes back.
void endSeason(Players& players, Player& here);
