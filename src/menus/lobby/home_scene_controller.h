#pragma once

#include "framework/scene_controller.h"

// The lobby's scene, on the "Home" root. All its pages go when it is left, and the first one is opened anew on every
// way in. Its count of seconds goes on in every scene.
class HomeSceneController : public SceneController {
public:
	static inline Ref<HomeSceneController> instance;

	void LoadMain() override;

	int times = 0;  // seconds until the online reward can be taken

private:
	void Awake() override { instance = this; }
	Routine TimesGoons();
};
