#pragma once

#include "framework/scene_controller.h"

// Puts the start page on screen, and counts the login countdown down. The first time in a run it loads the patch
// script, which the update has just brought.
class LoginSceneController : public SceneController {
public:
	void LoadMain() override;

private:
	void Awake() override;
	void StartIE();
	Routine TimesForever();

	bool isAwake = false;  // the patch script has been loaded
};
