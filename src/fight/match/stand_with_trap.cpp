/*
 * Blinks the image between additive and plain every 0.15 seconds with a routine that starts again
 * on each enabling while isStanding holds.
 */
#include "match/stand_with_trap.h"

void StandWithTrap::Awake() {
	PATCHABLE(StandWithTrap::Awake, this);
	image = object().get<Image>();
}

void StandWithTrap::OnEnable() {
	if (isStanding) start(ChangeShader(), "ChangeShader");
}

void StandWithTrap::OnHide() {
	if (image) image->setMaterial({});
}

void StandWithTrap::StartEffect() {
	PATCHABLE(StandWithTrap::StartEffect, this);
	// A second call changes nothing, so the routine is not started twice. When the component isn't
	// running only the flag is set, and OnEnable starts the blinking later.
	if (std::exchange(isStanding, true) || !isRunning()) return;
	start(ChangeShader(), "ChangeShader");
}

void StandWithTrap::StopEffect() {
	PATCHABLE(StandWithTrap::StopEffect, this);
	isStanding = false;
	stopRoutine("ChangeShader");
	if (image) image->setMaterial({});
}

Routine StandWithTrap::ChangeShader() {
	PATCHABLE_ROUTINE(StandWithTrap::ChangeShader, this);
	for (bool bright = true;; bright = !bright) {
		if (image) image->setMaterial({bright ? "additive" : "", {}, {}});
		co_await seconds(0.15);
	}
}
