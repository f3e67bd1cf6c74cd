#include "framework/utils/time_utils.h"

#include <fmt/core.h>

#include <chrono>
#include <cstdio>

#include "engine/core/patch.h"
#include "framework/state/match_flags.h"

namespace {
constexpr int64_t ticksPerMs = 10'000, ticksAt1970 = 621'355'968'000'000'000;
}

Milliseconds TimeUtils::utcNowMs() {
	PATCHABLE(TimeUtils::utcNowMs);
	return Clock::utcMs();
}

Milliseconds TimeUtils::GetUtcTime() {
	PATCHABLE(TimeUtils::GetUtcTime);
	return Clock::utcMs() + Clock::zoneOffsetMs();
}

Milliseconds TimeUtils::GetServerTime() {
	PATCHABLE(TimeUtils::GetServerTime);
	return GetUtcTime() - MatchFlags::timeDeffer;
}

int TimeUtils::weekday() {
	PATCHABLE(TimeUtils::weekday);
	using namespace std::chrono;
	return int(std::chrono::weekday(floor<days>(sys_time<milliseconds>(milliseconds(GetUtcTime())))).c_encoding());
}

int TimeUtils::dayOfMonth() {
	PATCHABLE(TimeUtils::dayOfMonth);
	std::chrono::sys_time<std::chrono::milliseconds> now {std::chrono::milliseconds(GetUtcTime())};
	return int(unsigned(std::chrono::year_month_day(std::chrono::floor<std::chrono::days>(now)).day()));
}

std::optional<Milliseconds> TimeUtils::parseDateTime(std::string_view text) {
	PATCHABLE(TimeUtils::parseDateTime, text);
	using namespace std::chrono;
	int y, h = 0, min = 0, s = 0;
	unsigned m, d;
	std::string dashed(text);
	std::ranges::replace(dashed, '/', '-');  // designers write both
	if (std::sscanf(dashed.c_str(), "%d-%u-%u %d:%d:%d", &y, &m, &d, &h, &min, &s) < 3) return std::nullopt;
	year_month_day date {year(y), month(m), day(d)};
	if (!date.ok()) return std::nullopt;
	auto time = sys_days(date) + hours(h) + minutes(min) + std::chrono::seconds(s);
	return milliseconds(time.time_since_epoch()).count();
}

int64_t TimeUtils::msToTicks(Milliseconds ms) {
	return ms * ticksPerMs;
}

int64_t TimeUtils::utcMsToUtcTicks(Milliseconds utcMs) {
	return msToTicks(utcMs) + ticksAt1970;
}

std::string TimeUtils::FormatTime(int seconds, int type) {
	PATCHABLE(TimeUtils::FormatTime, seconds, type);
	if (type == 2) return FormatTime2(seconds);
	return type == 1 ? FormatTime1(seconds) : "00:00:00";
}

std::string TimeUtils::FormatTime1(int seconds) {
	PATCHABLE(TimeUtils::FormatTime1, seconds);
	return fmt::format("{:02}:{:02}", seconds / 60, seconds % 60);
}

std::string TimeUtils::FormatTime2(int seconds) {
	PATCHABLE(TimeUtils::FormatTime2, seconds);
	return fmt::format("{:02}:{:02}:{:02}", seconds / 3600, seconds % 3600 / 60, seconds % 60);
}
