#pragma once

#include "engine/core/component.h"

// Leaves the opening story, at its end or when the player skips it.
class SkipPlot : public Component {
private:
	void Start() override;
	void Load();
};
