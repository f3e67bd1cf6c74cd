#pragma once

#include "engine/canvas/pointer.h"
#include "engine/canvas/screen.h"
#include "engine/canvas/widgets.h"
#include "engine/core/component.h"

// Fades a yellow picture in and out, about four seconds a pulse.
class ToastAlpha : public Component {
public:
	float alpha = 0;
	bool isFadeIn = true;

private:
	void Start() override;
	void Update() override;
	Ref<Graphic> mat;
};

// Shakes a camera while `isshakeCamera` is set, which it clears at the end: two seconds the first time, then one.
class UIPageShake : public Component {
public:
	Ref<Camera> cam;
	bool isshakeCamera = false;

	FIELDS(UIPageShake, Component, cam, isshakeCamera)

private:
	void Start() override { rearm(2); }
	void FixedUpdate() override;
	void rearm(float seconds);
	float shakeTime = 0;   // left
	float fps = 20;        // moves a second
	float frameTime = 0;   // since the last one
	float shakeDelta = 0;  // the farthest, in parts of the screen
};

// A hole in a cover: taps inside its rectangle reach what lies below the cover.
class HoleMask : public Mask, public HitFilter {
	bool acceptsHit(Vec2 world) const override;
};
