#pragma once

#include "engine/core/component.h"
#include "engine/core/object.h"

class GameController;
class RoleBarController;

// The opponent of a training battle. It follows the player and throws something now and then, until he is down to a
// tenth of his hit points. Switched off and on again, it begins anew.
class GuideAIController : public Component {
private:
	void OnEnable() override { Startd(); }
	void Update() override;
	void Startd();
	Routine Follow();
	Vec2 aroundWalls(Vec2 way);

	Ref<RoleBarController> roleBarController;
	Ref<GameController> gameController;
	Vec2 moveVec;        // its way since it last looked where the player is
	Vec2 detour;         // along something that is in the way
	float distance = 0;  // to him, in world units
	float hp = 0;        // of the player, at which it leaves him alone
	int64_t startTime = 0;
	int time = 0;  // between two attacks, in ms
	bool ismove = false;
};
