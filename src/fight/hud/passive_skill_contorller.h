#pragma once

#include "engine/core/component.h"

class ChangePassiveSkill;
class SelfPassiveSkill;

// The knacks that a duellist gains on the way: the server offers three at a time, the player takes one, and it counts
// when the server says so. There are places for three, which open at levels 3, 5 and 8.
class PassiveSkillContorller : public Component {
	void Awake() override;
	void Update() override;
	void TakeNews();
	void Restore();
	void PassiveEffect(int id);
	bool isTooLate() const;

	Ref<ChangePassiveSkill> changePassiveSkill;
	Ref<SelfPassiveSkill> selfPassiveSkill;
	bool isHave = false;  // what the start message brought is in its places
};
