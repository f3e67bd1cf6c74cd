#pragma once

#include "engine/canvas/graphic.h"
#include "engine/core/component.h"
#include "tables/rows/common_rows.h"

class GameItemMsg;

// One thing the player just got, as reward pop-ups and the end of a match show it: it waits for its turn, pops up with
// a few sparks, and shines when it has five stars. Its widgets are those of common/reward_item.
class UIRewardItem : public Component {
public:
	// `count` is its place in the row, from 0. A tap fills the panel, or opens the item page when there is none.
	// It appears after that many seconds, or when it is its turn in a row.
	void Refresh(const ValReward& val, int count, GameItemMsg* gameItemMsg = nullptr, float after = 0);
	// Called for entries of a list and of a short row once all are there. For patches: they change nothing.
	void BigSix();
	void MiniSix();

	ValReward data;

private:
	void Update() override;
	void FadeIn(float delay);
	void PopUp();

	Ref<Image> icon;
	bool shines = false;
};
