#pragma once

#include "framework/scene_controller.h"

// The opening story. When the program starts it also makes what every scene relies on: the connection to the game
// servers, the main looper and the global context.
class MoviesceneContorller : public SceneController {
public:
	void LoadMain() override;

private:
	void Awake() override;
};
