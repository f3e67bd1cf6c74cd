#pragma once

#include "devserver/players.h"

// Adds to what "/getdata" answers: whether a star box is ready, or none is opening though he has some.
void addStarBoxNews(Player& player, nlohmann::json& state);
