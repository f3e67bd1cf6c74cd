#pragma once

#include <functional>
#include <vector>

#include "engine/core/component.h"
#include "engine/core/object.h"
#include "tables/rows/common_rows.h"

class GameItemMsg;
class UIRewardItem;

// What the player just got, one thing after the other, with sparks and a sound: up to six in a row, more in a list.
// The reward pop-up, the end of a match and the mail's attachments put one on their page; its widgets are those of
// common/reward_reveal: "content/items1/item", "content/items2/Content/item", "content/bg/reward_text_dianjirenyi".
class RewardReveal : public Component {
public:
	void Show(const std::vector<ValReward>& rewards, GameItemMsg* details = nullptr);  // beside what is there
	bool isOver() const { return over; }  // the first ones have appeared: a tap may close it
	const std::vector<Ref<UIRewardItem>>& items() const { return shown; }

	std::function<void(Object& entry, size_t index)> dress;  // marks an entry before it appears: "MVP", "Extra"

	float pace = .2f, lead = 1;  // seconds from one to the next, and before the first

	FIELDS(RewardReveal, Component, pace, lead)

private:
	void Awake() override;
	Routine End(double after);
	Ref<Object> inRow, inList;  // what entries are copied from
	std::vector<Ref<UIRewardItem>> shown;
	double turn = 0;  // the last one's, in game time
	bool over = false;
};
