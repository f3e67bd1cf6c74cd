#pragma once

#include <cstdint>

// Wall and real time. All tests begin at one moment (tests/isolate.cpp); most switch to a manual clock, which only
// App::step moves: no test sleeps.
using Milliseconds = int64_t;

namespace Clock {
// Milliseconds since 1970 UTC.
Milliseconds utcMs();
// How far the device's local time is ahead of UTC.
Milliseconds zoneOffsetMs();
// Seconds that never jump, from any start.
double realSeconds();

void setUtc(Milliseconds now);  // time goes on from there
void useManual(Milliseconds utcStart);
void useSystem();
void advance(double seconds);
}  // namespace Clock
