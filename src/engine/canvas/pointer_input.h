#pragma once

#include <cstdint>
#include <map>

#include "engine/canvas/pointer.h"
#include "engine/canvas/scene_view.h"
#include "engine/core/object.h"

class PointerInput;
using Fingers = std::map<std::int64_t, PointerInput>;

// Turns the places of one finger, or of the mouse, into presses, clicks and drags of what lies under it. What one
// finger presses or drags feels no other: a second thumb on the joystick changes nothing.
class PointerInput {
public:
	explicit PointerInput(const Fingers& all) : all(all) {}
	void press(const PointerEvent& at);
	void move(const PointerEvent& at);
	void release(const PointerEvent& at);
	void cancel();                    // lets go without a click
	void leave() { hover(nullptr); }  // is over nothing any more
	bool isDown() const { return down; }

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
	bool isTaken(const Object* o) const;  // by another finger

	const Fingers& all;
	PointerEvent latest;
	Vec2 pressedAt;
	Ref<Object> under;  // the finger, where it was put down
	Ref<Object> pressed, clicking, dragging, hovered;
	Squeeze squeezed;
	bool down = false, isDragging = false;
};
