/*
 * Clears a model's "attack" flag when the animator leaves that state: the behaviour hears the exit
 * and calls AttackOver on the RoleController beside it.
 */
#include "match/role_controller.h"

void RoleAttackBehaviour::Awake() {
	PATCHABLE(RoleAttackBehaviour::Awake, this);
	if (auto* anim = object().get<Animator>()) anim->onStateExit.add(this, &RoleAttackBehaviour::OnStateExit);
}

void RoleAttackBehaviour::OnStateExit(std::string_view state) {
	PATCHABLE(RoleAttackBehaviour::OnStateExit, this, state);
	if (auto* role = object().get<RoleController>(); role && state == "attack") role->AttackOver();
}

void RoleController::Awake() {
	PATCHABLE(RoleController::Awake, this);
	anim = object().get<Animator>();
	// The listener is added here, so a model needs only this component.
	object().getOrAdd<RoleAttackBehaviour>();
}

void RoleController::AttackOver() {
	PATCHABLE(RoleController::AttackOver, this);
	if (anim) anim->setBool("attack", false);
}
