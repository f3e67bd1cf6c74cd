#pragma once

#include "framework/scene_controller.h"

// The first thing a player sees.
class LogoSceneController : public SceneController {
public:
	void LoadMain() override;
};
