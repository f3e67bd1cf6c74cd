#pragma once

#include <string>

#include "engine/core/component.h"

// What a spell sounds like where it comes up, for whoever has his mage near enough to see it. Templates of spells
// without a cue of their own carry one.
class SkillSound : public Component {
public:
	std::string clip;
	FIELDS(SkillSound, Component, clip)

private:
	void OnEnable() override { isNew = true; }
	void Update() override;  // by then it has its place

	bool isNew = false;
};
