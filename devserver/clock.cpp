#include "devserver/clock.h"

#include <atomic>
#include <chrono>
#include <ctime>

namespace {

std::atomic<int64_t> ahead = 0;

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
	using namespace std::chrono;
	return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count() + ahead;
}
void ServerClock::setAhead(int64_t ms) {
	ahead = ms;
}
std::string ServerClock::today() {
	return written(now(), "%F");
}
int64_t ServerClock::dayNumber() {
	auto parts = local(now());
	using namespace std::chrono;
	return sys_days(year(parts.tm_year + 1900) / (parts.tm_mon + 1) / parts.tm_mday).time_since_epoch().count();
}
int ServerClock::weekday() {
	int day = local(now()).tm_wday;
	return day ? day : 7;
}
std::string ServerClock::text(int64_t ms) {
	return written(ms, "%F %T");
}
