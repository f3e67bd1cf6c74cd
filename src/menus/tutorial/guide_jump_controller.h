#pragma once

#include "engine/core/component.h"

// Ends the lesson about pets and heroes when a light there has been left alone for a while, and leads back to the
// lobby. Reading takes as long as it takes.
class GuideJumpController : public Component {
private:
	void OnEnable() override { cd = 0; }
	void Update() override;
	bool isReading() const;
	Ref<Object> lit;
	float cd = 0;  // seconds for which the light has waited without a touch
};
