#pragma once

#include "match/game_controller.h"

// Whether who plays here hears what happens to something on the map: as far as one sees.
inline bool isHeard(const Object& thing) {
	constexpr float far = 700;  // map units
	auto* game = thing.getInParents<GameController>();
	return game && game->mainPlayer && (game->mainPlayer->localPosition() - thing.localPosition()).length() < far;
}
