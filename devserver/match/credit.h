#pragma once

#include "devserver/match/matches.h"

// Puts what a match brought on a player's account and into the record of past matches. What only that record knows is
// added to the result.
void credit(Player& player, int gameType, SocketServers::Json& result);
