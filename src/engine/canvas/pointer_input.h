#pragma once

#include "engine/canvas/pointer.h"
#include "engine/canvas/scene_view.h"
#include "engine/core/object.h"

// Turns the pointer's places into presses, clicks and drags of what lies under it.
class PointerInput {
public:
	void press(const PointerEvent& at);
	void move(const PointerEvent& at);
	void release(const PointerEvent& at);
	bool isDown() const { return down; }
	const PointerEvent& last() const { return latest; }

	// The nearest object upwards with a component that wants that step.
	static Object* handlerOf(Object* from, PointerStep step);
	// The pressed button gives way quickly and comes back softly.
	void advance(float seconds);
	const Squeeze& squeeze() const { return squeezed; }

private:
	static constexpr float dragStart = 10;  // canvas units a finger may tremble
	void tell(Object* target, PointerStep step);
	void hover(Object* hit);
	void endDrag();

	PointerEvent latest;
	Vec2 pressedAt;
	Ref<Object> under;  // the finger, where it was put down
	Ref<Object> pressed, clicking, dragging, hovered;
	Squeeze squeezed;
	bool down = false, isDragging = false;
};
