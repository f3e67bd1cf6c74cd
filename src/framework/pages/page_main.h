#pragma once

#include "engine/core/component.h"

// On the lobby's scene root: opens the first page there.
class PageMain : public Component {
public:
	void Init();
};
