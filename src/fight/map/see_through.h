#pragma once

#include <utility>
#include <vector>

#include "engine/canvas/graphic.h"

class GameController;

// Lets the local player's mage shine through what stands before it: whoever plays here always finds himself.
class SeeThrough : public Component {
public:
	// Where a mage is hidden by these pictures, from this object's place.
	void Cover(Object& pictures, Rect hidden);
	// The same for a building, which may hide no more than the name and the life bar over a mage's head.
	void CoverBar();

private:
	void Update() override;

	Rect area;
	std::vector<std::pair<Ref<Image>, float>> parts;  // with their own alpha
	float shown = 1;
	Ref<GameController> game;
};
