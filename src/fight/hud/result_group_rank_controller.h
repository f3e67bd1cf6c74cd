#pragma once

#include <array>

#include "engine/core/component.h"
#include "engine/core/object.h"

// The first thing after a match: where the player's group came in. From here on to the figures or to the rewards.
class ResultGroupRankController : public Component {
private:
	void Awake() override;
	void OnEnable() override;
	void Update() override;
	void ShowPlace(int place);

	std::array<Ref<Object>, 3> places;  // first, second, third
	int showType = 0;                   // what was tapped: 1 the figures, 2 the rewards
};
