#pragma once

#include <optional>

#include "engine/core/clock.h"

// What the device's clock, which shows local time, is ahead of the server's. Once measured, it follows when the clocks
// change in spring and autumn.
class ClockDifference {
public:
	ClockDifference() = default;
	ClockDifference(Milliseconds measured) : inUtc(measured - Clock::zoneOffsetMs()) {}
	operator Milliseconds() const { return inUtc ? *inUtc + Clock::zoneOffsetMs() : 0; }

private:
	std::optional<Milliseconds> inUtc;
};

// The few facts of a match that the framework itself looks at. The match's shared state (MapDataContent) derives
// from this, so that everyone else reads and writes them there.
struct MatchFlags {
	static inline ClockDifference timeDeffer;
	static inline bool isConntctIng = false;  // a reconnection runs, or the disconnected dialog is up
	static inline bool isGame = false;        // from the match start message until its end
};
