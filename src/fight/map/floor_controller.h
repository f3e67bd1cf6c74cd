#pragma once

#include "match/layers.h"

// The layer of the ground itself.
class FloorController : public Component, public FloorLayer {
public:
	void DestroyAll() override {
		PATCHABLE(FloorController::DestroyAll, this);
		object().destroyChildren();
	}
};
