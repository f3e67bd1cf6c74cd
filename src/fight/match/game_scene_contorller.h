#pragma once

#include "framework/scene_controller.h"

// The scene of a match: the fight map with its driver, built when it is entered.
class GameSceneContorller : public SceneController {
public:
	void LoadMain() override;
};

// The same for the battles of the tutorial.
class GuideGameSceneContorller : public GameSceneContorller {};
