#pragma once

#include "engine/canvas/pointer.h"

// The joystick on the screen: a knob that the thumb drags inside a ring. It hands out a direction that only changes
// when the thumb has turned by more than 20 degrees, so that a trembling hand runs straight.
class JoyControl : public Component, public PointerHandler {
public:
	float horizontal = 0, vertical = 0;

private:
	void Start() override;
	void OnHide() override;
	bool wants(PointerStep step) const override;
	void feel(PointerStep step, const PointerEvent& event) override;
	void On_Begin();
	void On_End();
	void On_Move();
	void stop();

	Ref<Object> rect_Viewport, joy, pointerObj;
	Vec2 pressedAt;  // on the screen
	int iR = 0;
	bool isMove = false;
	float rot = -370;
};
