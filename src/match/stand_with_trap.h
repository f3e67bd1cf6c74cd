#pragma once

#include "engine/canvas/graphic.h"

// Lets a model flash while its role stands in a trap.
class StandWithTrap : public Component {
public:
	void StartEffect();
	void StopEffect();

private:
	void Awake() override;
	Routine ChangeShader();

	Ref<Image> image;
};
