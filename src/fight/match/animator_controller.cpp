/*
 * Waits until the animation's normalized time reaches 1, then hides or destroys the object;
 * without an animator it stays.
 */
#include "match/animator_controller.h"

void AnimatorController::Awake() {
	PATCHABLE(AnimatorController::Awake, this);
	animator = object().get<Animator>();
}

void AnimatorController::Update() {
	PATCHABLE(AnimatorController::Update, this);
	if (!animator || animator->normalizedTime() < 1) return;
	constexpr int shownAgain = 1;
	if (type == shownAgain)
		object().setActive(false);
	else
		object().destroy();
}
