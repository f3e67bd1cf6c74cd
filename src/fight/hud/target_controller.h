#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/canvas/graphic.h"
#include "engine/motion/animator.h"

struct valTaskBattlefield;

// A task for the time of one match, in three steps with a reward each. The server counts.
class TargetController : public Component {
public:
	void SetDate(const std::string& task);    // as the start message has it
	void SetDate2(int tasklev, int tasknum);  // the server's count
	std::string GetDate() const;              // "step:reward row:all done", for the rewards after the match

private:
	void Awake() override;
	void ShowTask();
	void All();
	void ShowReward();
	void ShowCount();
	Routine Jindu();
	int goal(int step) const;
	float progress() const;  // how far the bar goes at this step

	Ref<Image> icon, jindu;
	Ref<Text> rewardNum, text;
	Ref<Animator> lights;
	std::array<Ref<Object>, 3> liang, an;  // the steps' markers, lit and dark
	const valTaskBattlefield* task = nullptr;
	std::vector<int> goals;
	int targetLev = 1, targetNum = 0, RewardId = 0, done = 0;
	bool isleveup = false;  // the bar is on its way to the next step
};
