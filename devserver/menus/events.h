#pragma once

#include "devserver/players.h"

// The online reward as signing in and the lobby tell of it: how long it takes until the next one.
nlohmann::json onlineReward(Player& player, bool signsIn = false);
