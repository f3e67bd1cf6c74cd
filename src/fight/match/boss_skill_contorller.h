#pragma once

#include "engine/motion/animator.h"

// An attack of the boss: it goes when its animation has played once.
class BossSkillContorller : public Component {
private:
	void Start() override;
	void Update() override;

	Ref<Animator> animator;
};
