#pragma once

#include "engine/core/clock.h"

// The few facts of a match that the framework itself looks at. The match's shared state (MapDataContent) derives
// from this, so that everyone else reads and writes them there.
struct MatchFlags {
	static inline Milliseconds timeDeffer = 0;	// device clock minus server clock
	static inline bool isConntctIng = false;	// a reconnection runs, or the disconnected dialog is up
	static inline bool isGame = false;			// from the match start message until its end
};
