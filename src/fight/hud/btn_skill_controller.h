#pragma once

#include <array>

#include "engine/canvas/graphic.h"

struct PlayerData;

// The button of the spell in hand: which one it is, its level, and around it a ring of the uses that are left.
class BtnSkillController : public Component {
public:
	void UpdateMagicInfo(const PlayerData& playerData);

private:
	void Awake() override;
	void Draw(const PlayerData& playerData);

	Ref<Object> noskill, level;
	Ref<Image> skill, skillLevelImg;
	std::array<Ref<Image>, 3> powers;                  // a ring for each level
	int magicCount = 0, magicLev = 0, magicSkill = 0;  // as shown
};
