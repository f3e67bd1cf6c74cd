#include "engine/core/clock.h"

#include <atomic>
#include <chrono>
#include <ctime>

namespace {
std::atomic<bool> manual = false;
std::atomic<int64_t> manualUs = 0;  // microseconds since 1970 UTC

Milliseconds sinceBoot() {
	timespec t {};
	clock_gettime(CLOCK_BOOTTIME, &t);
	return Milliseconds(t.tv_sec) * 1000 + t.tv_nsec / 1'000'000;
}

// The wall clock is read once: whoever sets it in the middle of a fight doesn't shift what the fight is waiting for.
// From then on time goes by, also while the device sleeps.
std::atomic<Milliseconds>& boot() {
	using namespace std::chrono;
	static std::atomic<Milliseconds> at =
	    duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count() - sinceBoot();
	return at;
}

}  // namespace

namespace Clock {

Milliseconds utcMs() {
	return manual ? manualUs / 1000 : boot() + sinceBoot();
}

Milliseconds zoneOffsetMs() {
	std::time_t now = utcMs() / 1000;
	std::tm local {};
	localtime_r(&now, &local);
	return Milliseconds(local.tm_gmtoff) * 1000;
}

double realSeconds() {
	using namespace std::chrono;
	if (manual) return double(manualUs) * 1e-6;
	return duration<double>(steady_clock::now().time_since_epoch()).count();
}

void setUtc(Milliseconds now) {
	boot() = now - sinceBoot();
}

void useManual(Milliseconds utcStart) {
	manualUs = utcStart * 1000;
	manual = true;
}

void useSystem() {
	manual = false;
}

void advance(double seconds) {
	if (manual) manualUs += int64_t(seconds * 1e6 + 0.5);
}

}  // namespace Clock
