/*
 * Effects that advance by themselves each frame or physics step, a pulsing colour and a camera
 * viewport jolted at random, and a hit test that turns down points inside a rectangle.
 */
#include "widgets/screen_effects.h"

#include "engine/core/app.h"
#include "engine/core/patch.h"
#include "engine/core/random.h"

void ToastAlpha::Start() {
	mat = object().get<Graphic>();
	if (mat) mat->setColor({0, 0, 0, 0});
}

void ToastAlpha::Update() {
	if (!mat) return;
	alpha += (isFadeIn ? .5f : -.5f) * App::instance().deltaTime();
	mat->setColor({1, 1, 0, alpha});
	if (alpha > 1) isFadeIn = false;
	if (alpha < 0) isFadeIn = true;
}

void UIPageShake::rearm(float seconds) {
	shakeTime = seconds;
	fps = 20;
	// Starts part of the way to the 1 / 20 = 0.05 s between moves, so the first move comes after
	// about 0.02 s.
	frameTime = 0.03f;
	shakeDelta = 0.005f;
}

void UIPageShake::FixedUpdate() {
	if (!isshakeCamera || !cam) return;
	constexpr float step = float(App::physicsStep);
	shakeTime -= step;
	if (shakeTime <= 0) {
		// Without this the last random shift would stay.
		cam->viewport = {{0, 0}, {1, 1}};
		isshakeCamera = false;
		return rearm(1);
	}
	frameTime += step;
	if (frameTime <= 1 / fps) return;
	frameTime = 0;
	Vec2 shift {Random::between(-shakeDelta, shakeDelta), Random::between(-shakeDelta, shakeDelta)};
	cam->viewport = {shift, shift + Vec2 {1, 1}};
}

bool HoleMask::acceptsHit(Vec2 world) const {
	return !isRunning() || !object().localRect().contains(object().toLocal(world));
}
