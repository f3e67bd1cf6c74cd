/*
 * Destroys the object once its animation has played, or on the first update if it has no animator.
 */
#include "match/boss_skill_contorller.h"

void BossSkillContorller::Start() {
	PATCHABLE(BossSkillContorller::Start, this);
	animator = object().get<Animator>();
}

void BossSkillContorller::Update() {
	PATCHABLE(BossSkillContorller::Update, this);
	if (!animator || animator->normalizedTime() >= 1) object().destroy();
}
