#pragma once

#include "engine/core/component.h"
#include "engine/core/object.h"

class GameItemMsg;

// What the player takes home from a match, with an extra for the best of all and for tasks done on the way. A tap
// reports the match and leaves it; after a league match the change of rank comes first.
class GameRewardController : public Component {
private:
	void Awake() override;
	void FindBest();
	void CountTaskRewards();
	void ShowRewards();
	void Tapped();
	Routine Leave();
	void LeaveLesson();

	Ref<GameItemMsg> gameItemMsg;
	bool isClose = false;  // tapped: on the way out
	bool isMvp = false;
	int num = 0;  // so many of the last rewards are for tasks
};
