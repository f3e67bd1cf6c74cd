/*
 * Reckons time as the machine's clock plus two offsets that all threads share. Dates and weekdays
 * follow the local time zone, while day numbers count calendar days from 1970, so the next day is
 * one more however many hours this one has.
 */
#include "devserver/clock.h"

#include <atomic>
#include <chrono>
#include <cstdio>
#include <ctime>

namespace {

// Two offsets, so that set() and setAhead() don't undo each other: after set(t) with ahead at
// 5000, now() starts from t + 5000.
std::atomic<int64_t> shift = 0, ahead = 0;

int64_t wallClock() {
	using namespace std::chrono;
	return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

std::tm local(int64_t ms) {
	std::time_t time = ms / 1000;
	std::tm parts {};
	localtime_r(&time, &parts);
	return parts;
}

std::string written(int64_t ms, const char* format) {
	char text[32];
	auto parts = local(ms);
	std::strftime(text, sizeof text, format, &parts);
	return text;
}

}  // namespace

int64_t ServerClock::now() {
	return wallClock() + shift + ahead;
}
void ServerClock::set(int64_t now) {
	shift = now - wallClock();
}
void ServerClock::setAhead(int64_t ms) {
	ahead = ms;
}
std::string ServerClock::today() {
	return written(now(), "%F");
}
int64_t ServerClock::dayNumber() {
	return dayNumber(today());
}
int64_t ServerClock::dayNumber(const std::string& date) {
	int y = 1970;
	unsigned m = 1, d = 1;
	std::sscanf(date.c_str(), "%d-%u-%u", &y, &m, &d);
	using namespace std::chrono;
	return sys_days(year(y) / int(m) / int(d)).time_since_epoch().count();
}
std::string ServerClock::date(int64_t dayNumber) {
	std::time_t time = dayNumber * 86'400;
	std::tm parts {};
	gmtime_r(&time, &parts);
	char text[32];
	std::strftime(text, sizeof text, "%F", &parts);
	return text;
}
int64_t ServerClock::midnight(int64_t dayNumber) {
	std::tm parts {};
	// mktime() carries surplus days over: day 31 asks for January 32nd and gets February 1st. With
	// -1 it works out by itself whether summer time holds.
	parts.tm_year = 70, parts.tm_mday = int(dayNumber) + 1, parts.tm_isdst = -1;
	return int64_t(std::mktime(&parts)) * 1000;
}
int ServerClock::weekday() {
	int day = local(now()).tm_wday;
	return day ? day : 7;
}
std::string ServerClock::text(int64_t ms) {
	return written(ms, "%F %T");
}
