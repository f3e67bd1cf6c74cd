#pragma once

#include "engine/core/component.h"

// Ends the lesson about pets and heroes when the player has left the page alone for a while, and leads back to the
// lobby.
class GuideJumpController : public Component {
private:
	void OnEnable() override { cd = 0; }
	void Update() override;
	float cd = 0;  // seconds without a touch
};
