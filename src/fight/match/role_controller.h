#pragma once

#include "engine/motion/animator.h"

// Ends the attack when a model's attack has played out or was cut short: until then its role neither walks nor
// attacks again.
class RoleAttackBehaviour : public Component {
private:
	void Awake() override;
	void OnStateExit(std::string_view state);
};

// What the animations of a mage's model call.
class RoleController : public Component {
public:
	void AttackOver();

private:
	void Awake() override;
	Ref<Animator> anim;
};
