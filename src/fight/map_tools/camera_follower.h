#pragma once

#include "engine/core/component.h"

// Moves the preview's view with the keys that steer a role in a match.
class CameraFollower : public Component {
public:
	int speed = 20;  // world units a second
	FIELDS(CameraFollower, Component, speed)

private:
	void Start() override;
	void Update() override;
};
