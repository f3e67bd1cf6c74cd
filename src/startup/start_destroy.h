#pragma once

#include "engine/core/component.h"
#include "engine/core/object.h"

// For what is only there while the game lights up.
class StartDestroy : public Component {
	void Start() override { object().destroyAfter(2); }
};
