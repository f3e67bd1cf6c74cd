#pragma once

#include <vector>

#include "engine/core/component.h"
#include "engine/core/object.h"
#include "tables/rows/common_rows.h"

class GameItemMsg;
class UIRewardItem;

// What the player takes home from a match, with an extra for the best of all and for tasks done on the way. A tap
// reports the match and leaves it; after a league match the change of rank comes first.
class GameRewardController : public Component {
private:
	void Awake() override;
	void FindBest();
	void CountTaskRewards();
	void ShowRewards();
	void CreateItem(int count, int all);
	void Tapped();
	Routine Leave();
	Routine LeaveLesson();

	Ref<Object> itmeObj1, itmeObj2;  // templates of an item in a short row, and of one in a long list
	std::vector<Ref<UIRewardItem>> Items;
	std::vector<ValReward> l_reward;
	Ref<GameItemMsg> gameItemMsg;
	bool isClose = false;  // tapped: on the way out
	bool isMvp = false;
	int num = 0;  // so many of the last rewards are for tasks
};
