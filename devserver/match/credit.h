#pragma once

#include <optional>

#include "devserver/match/matches.h"

// Puts what a match brought on a player's account and into the record of past matches. What only that record knows is
// added to the result. He began it with so many league points: a season that has ended since took some of them.
void credit(Player& player, int gameType, SocketServers::Json& result, std::optional<int> pointsBefore = {});
