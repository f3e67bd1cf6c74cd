#pragma once

#include "framework/scene_controller.h"

// The choice of graphics quality, offered once.
class TuningSceneContorller : public SceneController {
public:
	void LoadMain() override;
};
