#pragma once

#include "engine/motion/animator.h"

// Ends an effect when its animation has played once: type 1 is hidden and can be shown again, any other is destroyed.
class AnimatorController : public Component {
public:
	void SetData(int type) { this->type = type; }

private:
	void Awake() override;
	void Update() override;

	Ref<Animator> animator;
	int type = 0;
};
