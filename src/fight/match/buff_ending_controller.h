#pragma once

#include "engine/motion/animator.h"

// Lets a buff's effect go with an animation: ice that breaks.
class BuffEndingController : public Component {
private:
	void Awake() override;
	void Update() override;

	Ref<Animator> animator;
	bool hasBegun = false;  // in the frame after it was told to
};
