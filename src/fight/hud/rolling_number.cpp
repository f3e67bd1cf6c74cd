/*
 * Moves the shown number from `from` to `to` within `length` seconds, with `passed` as the clock;
 * once that runs out, Update does nothing.
 */
#include "hud/rolling_number.h"

#include <numbers>

#include "engine/core/app.h"

void RollingNumber::Show(int value) {
	if (value == to) {
		if (passed >= length) write(value);  // the first time, the template's text stands there
		return;
	}
	float part = std::min(passed / length, 1.f);
	from = at(part);
	to = value;
	passed = 0;
}

void RollingNumber::Jump(int value) {
	from = to = value;
	passed = length;
	object().setScale(1);
	write(value);
}

void RollingNumber::Update() {
	if (passed >= length) return;
	passed += App::instance().deltaTime();
	// Fast at first, then slower: at half the time a run from 0 to 100 already shows 75, while the
	// swelling peaks at 1.28.
	float part = std::min(passed / length, 1.f), eased = 1 - (1 - part) * (1 - part);
	write(at(eased));
	object().setScale(1 + .28f * std::sin(part * std::numbers::pi_v<float>));
}

int RollingNumber::at(float part) const {
	return int(std::lround(from + (double(to) - from) * part));
}

void RollingNumber::write(int value) {
	if (text) text->setText(std::to_string(value));
}
