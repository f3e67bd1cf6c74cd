/*
 * Rolls a displayed whole number towards its target and lets the text swell meanwhile; Jump sets
 * it at once.
 */
#include "hud/rolling_number.h"

#include <numbers>

#include "engine/core/app.h"

void RollingNumber::Show(int value) {
	if (value == to) return;
	float part = std::min(passed / length, 1.f);
	from += int(float(to - from) * part);
	to = value;
	passed = 0;
}

void RollingNumber::Jump(int value) {
	from = to = value;
	// Counts as a finished roll, so Update leaves the number alone.
	passed = length;
	object().setScale(1);
	write(value);
}

void RollingNumber::Update() {
	if (passed >= length) return;
	passed += App::instance().deltaTime();
	// Fast first, then slower: half the time gives 0.75, so 0 to 100 shows 75.
	float part = std::min(passed / length, 1.f), eased = 1 - (1 - part) * (1 - part);
	write(from + int(std::lround(float(to - from) * eased)));
	object().setScale(1 + .28f * std::sin(part * std::numbers::pi_v<float>));
}

void RollingNumber::write(int value) {
	if (text) text->setText(std::to_string(value));
}
