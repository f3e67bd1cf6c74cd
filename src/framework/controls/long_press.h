#pragma once

#include "engine/canvas/pointer.h"
#include "engine/core/component.h"

// Tells a long press from a click. A press that was long never clicks; letting go of it fires onPickUp.
class LongPressOrClickEventTrigger : public Component {
public:
	Signal<> onLongPress, onClick, onPickUp;
	float durationThreshold = 0.6f;

	FIELDS(LongPressOrClickEventTrigger, Component, durationThreshold)

private:
	void Awake() override;
	void Update() override;
	void OnDisable() override { isPointerDown = false; }
	void down(const PointerEvent&);
	void up(const PointerEvent&);
	void click(const PointerEvent&);

	bool isPointerDown = false, longPressTriggered = false;
	double timePressStarted = 0;
};
