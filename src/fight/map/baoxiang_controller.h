#pragma once

#include "engine/contacts/collider.h"
#include "engine/motion/animator.h"
#include "match/layers.h"

class GameController;

// A box that wants to be broken. The server counts its hit points and lets things fall out; in the tutorial, where
// there is none, the first spell breaks it and it has a fixed load of crystals.
class BaoxiangController : public Component, public Box, public ContactListener {
public:
	void Explode(float hold) override;
	void HurtData(const CrystalData& drop) override;

private:
	void Awake() override;
	void OnCollisionEnter(Collider& other) override;
	void breakOpen();
	void dropCrystals();
	int placementId() const;
	Routine Des();
	Routine GameFalse();

	Ref<Animator> animator;
	Ref<GameController> gameController;
	CrystalData hurtDatas;
	bool isBroken = false;
};
