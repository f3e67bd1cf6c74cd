#pragma once

#include "engine/canvas/graphic.h"

// The end of the watch mode: score, the bests of the day and of all time, and what there is to take home. Those who
// have died see it at once and it fills when the result comes; they need not wait for that.
class MagicWatchmaModeOver : public Component {
private:
	void Awake() override;
	void Update() override;
	void ShowResult();
	void HistoryScore(bool isHight);
	void ShowRewards();
	void Close();

	bool isShow = false, isClose = false;
};
