#pragma once

#include "engine/core/component.h"

// Asks how many a side when friends rent an arena, and opens their room. It lies over the lobby.
class DaoDanGuiPlane : public Component {
private:
	void Awake() override;
	void Open(int type);
};
