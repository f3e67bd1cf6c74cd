#pragma once

#include "engine/contacts/collider.h"
#include "engine/motion/animator.h"

// Grass that rustles when somebody comes or goes. Hiding in it is the role's business.
class CaoController : public Component, public ContactListener {
	void Awake() override { anim = object().get<Animator>(); }
	void OnTriggerEnter(Collider& other) override { rustle(other, 1); }
	void OnTriggerExit(Collider& other) override { rustle(other, 2); }
	void rustle(const Collider& other, int into) {
		if (anim && other.object().tag() == "foot") anim->setInt("Into", into);
	}

	Ref<Animator> anim;
};
