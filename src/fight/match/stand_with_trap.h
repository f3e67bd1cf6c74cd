#pragma once

#include "engine/canvas/graphic.h"

// Lets a model flash while its role stands in a trap, whenever it is the one that shows.
class StandWithTrap : public Component {
public:
	void StartEffect();
	void StopEffect();

private:
	void Awake() override;
	void OnEnable() override;
	void OnHide() override;
	Routine ChangeShader();

	Ref<Image> image;
	bool isStanding = false;
};
