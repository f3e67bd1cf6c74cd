#pragma once

#include <memory>
#include <string>

#include "framework/framework.h"
#include "startup/splash_controller.h"

// An older way from launch to the game: a page that goes straight on to the opening story. It can also ask for the
// published version; nothing in this game starts that.
class SplashUIPage : public UIPage {
public:
	SplashUIPage();
	~SplashUIPage() override;

	Routine Timer();  // tips while the player waits

	class Controller;
	std::shared_ptr<Controller> m_controller;
	std::shared_ptr<SplashController> m_SplashController;
	int PlatformID = 0;

private:
	void Awake(Object& go) override;
};

// A notice that stays up for a few seconds before the splash page.
class LoadNoticeUIPage : public UIPage {
public:
	LoadNoticeUIPage();

private:
	void Awake(Object& go) override;
	void Refresh() override;
	Routine Timer();
	void LoadNoticeEnd();

	RoutineId timer {};
	int fream = 0;  // seconds
};
