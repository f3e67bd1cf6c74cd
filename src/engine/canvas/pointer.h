#pragma once

#include "engine/core/component.h"
#include "engine/core/math.h"

// What a finger or the mouse does, in world units and in canvas units of the reference screen.
struct PointerEvent {
	Vec2 world, screen;
	Vec2 delta;  // of the screen position since the last event
	double time = 0;
	Object* pressed = nullptr;
};

enum class PointerStep { Down, Up, Click, Enter, Exit, BeginDrag, Drag, EndDrag };

// A component that feels the pointer when a graphic that catches it, on its object or below, is hit. Each step goes
// to the nearest object upwards that wants it: a button in a list is clicked, while the list is dragged.
struct PointerHandler {
	virtual ~PointerHandler() = default;
	virtual bool wants(PointerStep step) const = 0;
	virtual void feel(PointerStep step, const PointerEvent& event) = 0;
};

// For drags, presses, releases and long presses of objects that aren't widgets.
class PointerTarget : public Component, public PointerHandler {
public:
	Signal<const PointerEvent&> onDown, onUp, onClick, onEnter, onExit, onBeginDrag, onDrag, onEndDrag;

private:
	const Signal<const PointerEvent&>& of(PointerStep step) const;
	bool wants(PointerStep step) const override { return !of(step).empty(); }
	void feel(PointerStep step, const PointerEvent& event) override { of(step).fire(event); }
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
