#pragma once

#include <span>

#include "engine/canvas/painter.h"
#include "engine/core/object.h"

// How the world lies on the screen, seen by the main camera.
Affine worldToPixels(Vec2 screenSize);

// A button that gives way under a finger, and how far, 0 to 1.
struct Squeeze {
	Ref<Object> object;
	float depth = 0;
};

// Draws everything active in sibling order. The texts that a cover hides may be set in later frames.
void drawTree(const Object& root, Vec2 screenSize, std::span<const Squeeze> squeezes, Painter& painter,
              const Object* cover = nullptr);

// The topmost object at a place of the world whose graphic catches the pointer, behind no mask or filter.
Object* hitTree(const Object& root, Vec2 world);
