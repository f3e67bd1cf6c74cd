/*
 * Sorts pointer events into clicks and long presses. A press starts the clock, Update fires
 * onLongPress once when the threshold is passed, and letting go or leaving the object ends the
 * press. longPressTriggered stays set until the next press, so a click that arrives after the
 * release is still held back.
 */
#include "framework/controls/long_press.h"

#include "engine/core/app.h"

void LongPressOrClickEventTrigger::Awake() {
	auto& pointer = object().getOrAdd<PointerTarget>();
	pointer.onDown.add(this, &LongPressOrClickEventTrigger::down);
	pointer.onUp.add(this, &LongPressOrClickEventTrigger::up);
	pointer.onExit.add(this, &LongPressOrClickEventTrigger::up);
	pointer.onClick.add(this, &LongPressOrClickEventTrigger::click);
}

void LongPressOrClickEventTrigger::down(const PointerEvent&) {
	if (!isRunning()) return;
	timePressStarted = App::instance().time();
	isPointerDown = true;
	longPressTriggered = false;
}

void LongPressOrClickEventTrigger::Update() {
	if (!isPointerDown || longPressTriggered) return;
	if (App::instance().time() - timePressStarted <= durationThreshold) return;
	longPressTriggered = true;
	onLongPress.fire();
}

void LongPressOrClickEventTrigger::up(const PointerEvent&) {
	// Clears the flag as it reads it, so leaving the object and then letting go fires onPickUp
	// just once.
	bool wasDown = std::exchange(isPointerDown, false);
	if (wasDown && longPressTriggered) onPickUp.fire();
}

void LongPressOrClickEventTrigger::click(const PointerEvent&) {
	if (isRunning() && !longPressTriggered) onClick.fire();
}
