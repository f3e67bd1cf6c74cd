#pragma once

#include <map>
#include <memory>

#include "framework/pages/ui_page.h"
#include "growth/astrogy_reward.h"
#include "growth/box_item.h"

class HomeGuide;

// The Observatory: star boxes that have been caught, and the points for opening them.
class AstrologyUIPage2 : public UIPage {
public:
	AstrologyUIPage2();
	~AstrologyUIPage2() override;
	void Awake(Object& go) override;
	void Refresh() override;
	void CatchUp() override;
	void Setdata();  // asks the server again

	static HomeGuide* lesson();  // about star boxes, while it runs
	enum LessonStep { Welcome = 2, OpenOne = 4, WayOut = 6 };

	std::map<int, JsonBOX> BoxNum;  // what the player has, by item
	Ref<AstrogyReward> astrogyReward;

private:
	class Controller;
	void LoadAllBoxes();
	void PickForLesson();
	void ShowLuckyStars();
	void Helps();
	void Close();

	int startnum = 0;  // lucky stars today
	bool hasPicked = false;  // the box that the lesson is about
	std::unique_ptr<Controller> m_controller;
};
