#pragma once

#include "engine/core/component.h"
#include "engine/core/object.h"

class LoadSceneController;
class SceneController;

// The root of the client, on the main canvas. A "scene" is one of the children made here, each with its controller;
// the engine's own tree never changes otherwise. Creating it starts the whole client with the Logo scene.
class StartCS : public Component {
public:
	// Makes the main canvas with its scene roots in the app's tree and starts.
	static StartCS& Launch();

	Ref<Object> Logo, UpdateTable, Movie, Login, Loading, Home, Game, Tuning, GuideGame, cam;
	Ref<LoadSceneController> loadSceneController;

	// The controller of a scene id; none for a scene that isn't in this build yet.
	SceneController* controller(int scene) const;
	Object* root(int scene) const;

	static bool IsPad();
	Ref<Object> pgame;  // any object that a control of the start scene shows and hides
	void RBtn();

private:
	void Awake() override;
	void attachControllers();
};
