#pragma once

#include "engine/canvas/graphic.h"
#include "engine/core/object.h"

// Banners and hints fade with all that lies directly on them.
inline void fadeChildren(const Object& banner, float alpha) {
	for (Object* child : banner.children())
		if (auto* graphic = child->get<Graphic>()) graphic->setAlpha(alpha);
}
