#pragma once

#include "engine/core/component.h"

// The button that sprays the player's sign on the ground. Whoever has brought none sees so.
class BtnPaintController : public Component {
	void Awake() override;
};
