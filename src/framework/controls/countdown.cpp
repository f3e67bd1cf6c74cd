/*
 * Counts down to a UTC deadline, writes the remaining time to a text whenever the whole second
 * changes, and at zero hides its object and fires ended.
 */
#include "framework/controls/countdown.h"

#include "engine/core/object.h"
#include "framework/utils/time_utils.h"

void CountDown::Begin(Milliseconds left) {
	until = Clock::utcMs() + left;
	shown = -1;
	object().setActive(true);
	Update();
}

Milliseconds CountDown::left() const {
	return std::max<Milliseconds>(0, until - Clock::utcMs());
}

void CountDown::Update() {
	if (until == 0) return;
	// Rounds up: 1 ms left still shows 1 second, and 0 comes only at the deadline.
	int seconds = int((left() + 999) / 1000);
	if (seconds == shown) return;
	shown = seconds;
	if (auto* text = object().get<Text>()) text->setText(prefix + TimeUtils::FormatTime(seconds, 2));
	if (seconds > 0) return;
	// Cleared before the signal, so that a handler may call Begin again and keep its new deadline.
	until = 0;
	object().setActive(false);
	ended.fire();
}
