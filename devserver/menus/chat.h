#pragma once

#include "devserver/devserver.h"

// The city's chat: everybody reads everybody, and the newest lines outlive a restart. A line may bring a lucky cat
// along, with which each reader may play once.

// Pupils of the College say something now and then, while somebody is there to read it, and sometimes share a cat.
void chatter(DevServer& servers, int everyMs = 180'000);

// A game with the cat is over after so many taps. Each one that was accepted is paid once.
nlohmann::json endCatGame(Player& player, int taps);
