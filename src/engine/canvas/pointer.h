#pragma once

#include "engine/core/component.h"
#include "engine/core/math.h"

// What a finger or the mouse does, in world units and in canvas units of the reference screen.
struct PointerEvent {
	Vec2 world, screen;
	Vec2 delta;	 // of the screen position since the last event
	double time = 0;
	Object* pressed = nullptr;
};

// Makes an object feel the pointer. It needs a graphic that catches it, on itself or on a child.
// Buttons have what they need already; this is for drags, presses, releases and long presses.
class PointerTarget : public Component {
public:
	Signal<const PointerEvent&> onDown, onUp, onClick, onEnter, onExit, onBeginDrag, onDrag, onEndDrag;
};

// Decides whether a point inside an object's rectangle counts as a hit, for it and everything below it.
struct HitFilter {
	virtual ~HitFilter() = default;
	virtual bool acceptsHit(Vec2 world) const = 0;
};

// While one exists the player's taps and keys do nothing: the game waits for an answer that the next step needs.
class InputHold {
public:
	InputHold() { ++count; }
	~InputHold() { --count; }
	InputHold(const InputHold&) = delete;
	static bool active() { return count > 0; }

private:
	static inline int count = 0;
};
