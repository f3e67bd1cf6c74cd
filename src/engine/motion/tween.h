#pragma once

#include <functional>

#include "engine/canvas/graphic.h"
#include "engine/core/object.h"

enum class Ease { Linear, OutQuad, InQuad, InOutSine, OutBack, OutBounce };

// Changes something step by step over game seconds, without a component of its own. Ends silently when its
// target is gone. The setters may be chained:
//
//	Tween::moveBy(toast, {0, 300}, 1.5f);
//	Tween::fade(icon, 1, 1).after(0.4f).then([] { SoundPlay::share_reward(); });
class Tween {
public:
	static Tween& moveTo(Object& target, Vec2 position, float seconds);  // anchored position
	static Tween& moveBy(Object& target, Vec2 by, float seconds);
	static Tween& scaleTo(Object& target, Vec2 scale, float seconds);
	static Tween& rotateTo(Object& target, float degrees, float seconds);
	static Tween& fade(Graphic& target, float alpha, float seconds);
	static Tween& color(Graphic& target, Color to, float seconds);
	static Tween& value(Trackable& owner, float from, float to, float seconds, std::function<void(float)> set);

	Tween& after(float delay);                            // waits first; the start value is read when it begins
	Tween& ease(Ease ease);                               // OutQuad unless told otherwise
	Tween& repeat(int times, bool backAndForth = false);  // so many runs in all; -1 for ever
	Tween& then(std::function<void()> end);               // not called when the target is gone or it was stopped

	static void stop(const Trackable& target);  // all of that target, where they are

private:
	friend class Tweens;
	Tween() = default;
	static Tween& start(Trackable& target, float seconds, std::function<void(float)> apply);
	// Reads the start value at the first step, then writes what lies between it and the end.
	template <class V, class Read, class Write>
	static Tween& between(Trackable& target, float seconds, Read read, Write write, V end, bool relative = false);
	bool advance(double now);  // false when it has played out

	Ref<Trackable> target;
	std::function<void(float)> apply;  // from 0, the start value, to 1
	std::function<void()> end;
	double begins = 0;  // game time
	float length = 0;
	int runs = 1;
	bool swing = false, stopped = false;
	Ease curve = Ease::OutQuad;
};
