#pragma once

#include <cstdint>
#include <string>

// The servers' time. Everything that opens, ends or renews by the clock asks here, so that tests can set it
// forward for all of it at once.
struct ServerClock {
	static constexpr int64_t minute = 60'000, hour = 60 * minute, day = 24 * hour;  // ms

	static int64_t now();          // ms since 1970 UTC
	static void set(int64_t now);  // time goes on from there
	static void setAhead(int64_t ms);

	static std::string today();  // "2026-12-25" where the servers run
	static int64_t dayNumber();  // days since 1970, to reckon with
	static int64_t dayNumber(const std::string& date);
	static std::string date(int64_t dayNumber);
	static int64_t midnight(int64_t dayNumber);  // with which it begins, as now() counts: some days have 23 hours
	static int weekday();                        // 1 Monday to 7 Sunday
	static std::string text(int64_t ms);         // "2026-12-25 18:30:00"
};
