#pragma once

#include "engine/canvas/widgets.h"
#include "engine/motion/animator.h"

class DailyTask;

// A game with the lucky cat: for a few seconds every tap throws coins. It begins whenever it is shown, and the servers
// pay for the taps.
class DailyTaskHDCat : public Component {
public:
	void SetThis(DailyTask& page);

private:
	void OnEnable() override;
	void OnHide() override;
	void Update() override;
	Routine Timer();
	void CDown(float seconds);
	void Shake();      // it is over
	void GameFalse();  // and goes
	void Tapped();
	void GetItem(std::string_view coin);
	Routine PointUpTime();
	Animator& biscuit() const { return object().at<Animator>("QuestUIMainZhaocaimao"); }

	Ref<DailyTask> dailyTask;
	float timeLeft = 0, time = 0;  // seconds
	int clickCount = 1;
	bool isOver = false;  // reported, but still to be seen
	uint64_t leaving = 0;
};

// A coin on its way. Now and then one shines, which means nothing.
class DailyTaskHDCatItem : public Component {
	void Awake() override;
	void FixedUpdate() override;
	Vec2 speed;  // canvas units a second
};
