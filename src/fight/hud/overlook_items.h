#pragma once

#include <array>

#include "hud/rolling_number.h"

// The watch mode's three things to collect, and how many the player has of each. A tap tells what one is for.
class OverlookItems : public Component {
public:
	void SetGoodsNum(int counter, int added);

private:
	void Awake() override;
	void CountOwn(const std::string& items);
	void ShowPiblicTip(int row, Vec2 at);

	struct Counter {
		Ref<RollingNumber> text;
		int item = 0, count = 0;
	};
	std::array<Counter, 3> counters;
};
