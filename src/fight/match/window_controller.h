#pragma once

#include "engine/core/component.h"
#include "match/layers.h"

class GameController;

// The match's window: the battle screen with its tips and settings. It follows the local player's role over the map,
// and the camera with it.
class WindowController : public Component {
public:
	BattleScreen* GetGameUIController() const { return gameUIController; }
	Object* GetGameUI() const { return gameUI.get(); }
	void Setting();
	void LookAt(Object* role) { watched = role; }  // none: the local player's again
	void SetNextTip() { nextTip = true; }          // a tip has risen far enough for the next one

private:
	void Awake() override;
	void Update() override;
	void FixedUpdate() override;
	Object* makeSettings();

	Ref<Object> gameUI, tipPanel, setPanel, watched;
	Vec2 velocity;
	BattleScreen* gameUIController = nullptr;
	Ref<GameController> gameController;
	bool nextTip = true;
};
