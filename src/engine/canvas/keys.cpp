/*
 * Keeps one flag per held key, which set and releaseAll write and axis reads as a direction;
 * opposite keys held together give 0.
 */
#include "engine/canvas/keys.h"

#include <array>

#include "engine/canvas/pointer.h"

static std::array<bool, Keys::Count> held {};

void Keys::set(Key key, bool down) {
	held[key] = down;
}

void Keys::releaseAll() {
	held = {};
}

float Keys::axis(std::string_view name) {
	if (InputHold::active()) return 0;
	auto between = [](Key low, Key high) { return float(held[high]) - float(held[low]); };
	return name == "Horizontal" ? between(Left, Right) : name == "Vertical" ? between(Down, Up) : 0;
}
