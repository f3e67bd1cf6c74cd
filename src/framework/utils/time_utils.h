#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/core/clock.h"

// The game's clocks, and how times are written.
struct TimeUtils {
	static Milliseconds utcNowMs();       // since 1970 UTC
	static Milliseconds GetUtcTime();     // the device's own wall clock, time zone included, since 1970
	static Milliseconds GetServerTime();  // the servers' time: UTC, once they have told it
	static int weekday();                 // today's, 0 Sunday to 6 Saturday, where the player is
	static int dayOfMonth();              // today's, 1 to 31, where the player is
	// "2026-06-01 18:00:00" as tables write it, on the clock of GetUtcTime. The time may be missing; none for anything
	// that doesn't begin with a date.
	static std::optional<Milliseconds> parseDateTime(std::string_view text);
	static int64_t msToTicks(Milliseconds ms);
	static int64_t utcMsToUtcTicks(Milliseconds utcMs);  // 100-nanosecond steps since the year 1

	static std::string FormatTime(int seconds, int type);  // type 2: hours, 1: minutes, else all zeros
	static std::string FormatTime1(int seconds);           // "mm:ss", with more than 59 minutes if need be
	static std::string FormatTime2(int seconds);           // "hh:mm:ss"
};
