#pragma once

#include "engine/core/component.h"

// What the spell in hand does, now and at its next level, for as long as its button is held.
class SkillTipController : public Component {
public:
	void SetData(int magicId, int level);

private:
	void Awake() override;
};
