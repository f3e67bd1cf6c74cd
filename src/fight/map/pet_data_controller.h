#pragma once

#include "engine/core/component.h"
#include "match/layers.h"

class RoleBarController;

// A pet that follows its owner, looks where he looks and fades when he does.
class PetDataController : public Component, public Pet {
public:
	void SetId(int id);  // of the owner's role
	void ShowEffect() override;

private:
	void Update() override;
	Vec2 step(Vec2 way, float seconds);
	void SyncInvisible();
	void Transparent(float alpha);

	int id = 0;
	Ref<RoleBarController> player;
	bool isMove = false;  // it has fallen behind
	float shownAlpha = 1;
};
