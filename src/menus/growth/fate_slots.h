#pragma once

#include <vector>

#include "engine/canvas/widgets.h"
#include "engine/core/component.h"
#include "growth/hero_bonus.h"

// A hero's fate: seven places, of which each level of awakening fills one. A tap on one tells what it gives; what is
// filled can be changed.
class FateSlots : public Component {
public:
	void Show(const std::vector<HeroBonus>& bonuses);
	const HeroBonus* chosen() const;  // none when that place is empty
	int place() const { return SelectNum; }

private:
	void Awake() override;
	void Choose(int place);
	std::vector<HeroBonus> bonuses;
	int SelectNum = 0;
};
