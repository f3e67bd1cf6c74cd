/*
 * Fires the animator's trigger on waking, then destroys the object once the animation has run
 * through, or at the second update if there is no animator.
 */
#include "match/buff_ending_controller.h"

void BuffEndingController::Awake() {
	PATCHABLE(BuffEndingController::Awake, this);
	animator = object().get<Animator>();
	if (animator) animator->setTrigger("onTrigger");
}

void BuffEndingController::Update() {
	PATCHABLE(BuffEndingController::Update, this);
	if (std::exchange(hasBegun, true) && (!animator || animator->normalizedTime() >= 1)) object().destroy();
}
