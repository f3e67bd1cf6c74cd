/*
 * Turns the steps of a drag into horizontal and vertical, which GameController::FixedUpdate reads:
 * a direction of length 1, or zero at rest. Down notes where the thumb landed, BeginDrag sets
 * isMove, Drag moves the knob and works out the direction, and EndDrag or hiding resets it all.
 * Between drags, rot holds a value that no angle comes near.
 */
#include "match/joy_control.h"

#include "engine/core/object.h"
#include "engine/core/patch.h"

void JoyControl::Start() {
	PATCHABLE(JoyControl::Start, this);
	rect_Viewport = object().at("Viewport");
	joy = rect_Viewport->at("Joy");
	pointerObj = object().at("pointer");
	pointerObj->setActive(false);
	iR = int(rect_Viewport->size().x) / 2;
}

bool JoyControl::wants(PointerStep step) const {
	return step == PointerStep::Down || step == PointerStep::BeginDrag || step == PointerStep::Drag ||
	       step == PointerStep::EndDrag;
}

void JoyControl::feel(PointerStep step, const PointerEvent& event) {
	switch (step) {
		case PointerStep::Down:
			pressedAt = event.screen;
			break;
		case PointerStep::BeginDrag:
			On_Begin();
			break;
		case PointerStep::Drag:
			if (!isMove) break;
			joy->setPosition(event.screen - pressedAt);
			On_Move();
			break;
		default:
			On_End();
	}
}

void JoyControl::On_Begin() {
	PATCHABLE(JoyControl::On_Begin, this);
	isMove = true;
}

void JoyControl::On_End() {
	PATCHABLE(JoyControl::On_End, this);
	isMove = false;
	stop();
	if (joy) joy->setPosition({});
}

void JoyControl::On_Move() {
	PATCHABLE(JoyControl::On_Move, this);
	Vec2 knob = joy->position();
	// Within a tenth of the radius the role stands still. Both are integers: an iR of 105 gives a
	// limit of 10.
	if (knob.length() < float(iR / 10)) return stop();
	Vec2 way = knob.normalized();
	if (knob.length() > float(iR)) joy->setPosition(way * float(iR));
	float degrees = std::atan2(way.x, way.y) * 57.29578f;  // from straight up, to the right
	pointerObj->setActive(true);
	pointerObj->setRotation(45 - degrees);
	// After stop(), rot is -370, at least 190 away from any angle between -180 and 180, so the
	// first direction of a drag passes at once.
	if (std::abs(degrees - rot) <= 20) return;
	horizontal = way.x;
	vertical = way.y;
	rot = degrees;
}

void JoyControl::stop() {
	horizontal = vertical = 0;
	rot = -370;
	if (pointerObj) pointerObj->setActive(false);
}

// A drag may never end for an object that is no longer there.
void JoyControl::OnHide() {
	On_End();
}
