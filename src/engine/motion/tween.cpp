/*
 * Moves values over game time. Tween::start() adds a tween to the Tweens part and returns a
 * reference, on which after(), ease(), repeat() and then() set the rest. Once a frame each tween
 * turns the time since its beginning into an eased part of the way and applies it; finished,
 * failed and stopped ones, and those whose target is gone, are then removed.
 */
#include "engine/motion/tween.h"

#include <numbers>

#include "engine/core/app.h"

// The tweens of the running game.
class Tweens {
public:
	explicit Tweens(App& app) : app(app) {
		app.onPhase(Phase::Tweens, [this] { advance(); });
	}

	Tween& add() {
		// Each tween has its own allocation, so references to it stay good when a callback adds
		// others and the vector grows.
		running.emplace_back(new Tween);
		running.back()->begins = app.time();
		return *running.back();
	}

	void stop(const Trackable& target) {
		// Only marks them: a callback may call this while advance() walks the list, which erases
		// afterwards.
		for (auto& t : running)
			if (t->target == &target) t->stopped = true;
	}

private:
	void advance() {
		// Those started by an end callback join in the next frame.
		for (size_t i = 0, count = running.size(); i < count; ++i) {
			Tween& t = *running[i];
			bool goesOn = false;  // not after a failure
			if (!t.stopped && t.target) guarded("tween", [&] { goesOn = step(t); });
			if (!goesOn) t.stopped = true;
		}
		std::erase_if(running, [](auto& t) { return t->stopped; });
	}

	bool step(Tween& t) const {
		if (t.advance(app.time())) return true;
		// The last value is already applied here; if applying it stopped the tween, the end isn't
		// told.
		if (t.end && !t.stopped) t.end();
		return false;
	}

	App& app;
	std::vector<std::unique_ptr<Tween>> running;
};

namespace {

// Four parabolas that meet at 1, with low points at 0, 0.75, 0.9375 and 0.984375, so each bounce
// is shallower.
float bounce(float t) {
	constexpr float n = 7.5625f;
	if (t < 1 / 2.75f) return n * t * t;
	if (t < 2 / 2.75f) return t -= 1.5f / 2.75f, n * t * t + .75f;
	if (t < 2.5f / 2.75f) return t -= 2.25f / 2.75f, n * t * t + .9375f;
	return t -= 2.625f / 2.75f, n * t * t + .984375f;
}

float eased(Ease ease, float t) {
	float left = 1 - t;
	switch (ease) {
		case Ease::Linear:
			return t;
		case Ease::OutQuad:
			return 1 - left * left;
		case Ease::InQuad:
			return t * t;
		case Ease::InOutSine:
			return .5f - .5f * std::cos(std::numbers::pi_v<float> * t);
		case Ease::OutBack:
			// Overshoots before it settles: about 1.09 at t = 0.5, exactly 1 at the end.
			return 1 - left * left * (2.70158f * left - 1.70158f);
		case Ease::OutBounce:
			return bounce(t);
	}
	return t;
}

Color operator+(Color a, Color b) {
	return {a.r + b.r, a.g + b.g, a.b + b.b, a.a + b.a};
}
Color operator-(Color a, Color b) {
	return {a.r - b.r, a.g - b.g, a.b - b.b, a.a - b.a};
}
Color operator*(Color a, float f) {
	return {a.r * f, a.g * f, a.b * f, a.a * f};
}
}  // namespace

bool Tween::advance(double now) {
	double passed = now - begins;
	if (passed < 0) return true;
	// Counts runs, with their fraction. With length 2, two runs and swing, 2.5 seconds give 1.25:
	// run 1, a quarter in, played backwards, so 0.75 is eased. At the end `within` is exactly 1,
	// so the final value is met in full. A negative `runs` never ends, and a length of 0 isn't
	// divided by.
	double part = length > 0 ? passed / length : runs < 0 ? 0 : runs;
	bool over = runs >= 0 && part >= runs - 1e-6;
	double run = over ? runs - 1 : std::floor(part);
	float within = over ? 1 : float(part - run);
	bool back = swing && std::fmod(run, 2) == 1;
	apply(eased(curve, back ? 1 - within : within));
	return !over;
}

Tween& Tween::start(Trackable& target, float seconds, std::function<void(float)> apply) {
	Tween& t = App::instance().part<Tweens>().add();
	t.target = target;
	t.length = seconds;
	t.apply = std::move(apply);
	return t;
}

template <class V, class Read, class Write>
Tween& Tween::between(Trackable& target, float seconds, Read read, Write write, V end, bool relative) {
	// The start is read at the first step, not at the call, so a delayed tween sets out from where
	// the target is by then. From 10 to 30, `end` becomes 20 and half way writes 20.
	return start(target, seconds, [=, from = V(), begun = false](float part) mutable {
		if (!begun) {
			begun = true;
			from = read();
			if (!relative) end = end - from;  // from here on it is the way to go
		}
		write(from + end * part);
	});
}

Tween& Tween::moveTo(Object& target, Vec2 position, float seconds) {
	// A raw pointer will do, as Tweens checks the tween's target before each step.
	Object* o = &target;
	return between(
	    target, seconds, [o] { return o->position(); }, [o](Vec2 p) { o->setPosition(p); }, position);
}

Tween& Tween::moveBy(Object& target, Vec2 by, float seconds) {
	Object* o = &target;
	return between(
	    target, seconds, [o] { return o->position(); }, [o](Vec2 p) { o->setPosition(p); }, by, true);
}

Tween& Tween::scaleTo(Object& target, Vec2 scale, float seconds) {
	Object* o = &target;
	return between(
	    target, seconds, [o] { return o->scale(); }, [o](Vec2 s) { o->setScale(s); }, scale);
}

Tween& Tween::rotateTo(Object& target, float degrees, float seconds) {
	Object* o = &target;
	return between(
	    target, seconds, [o] { return o->rotation(); }, [o](float r) { o->setRotation(r); }, degrees);
}

Tween& Tween::fade(Graphic& target, float alpha, float seconds) {
	Graphic* g = &target;
	return between(
	    target, seconds, [g] { return g->alpha(); }, [g](float a) { g->setAlpha(a); }, alpha);
}

Tween& Tween::color(Graphic& target, Color to, float seconds) {
	Graphic* g = &target;
	return between(
	    target, seconds, [g] { return g->color(); }, [g](Color c) { g->setColor(c); }, to);
}

Tween& Tween::value(Trackable& owner, float from, float to, float seconds, std::function<void(float)> set) {
	return between(
	    owner, seconds, [from] { return from; }, std::move(set), to);
}

Tween& Tween::after(float delay) {
	// Counted from the tween's creation; several calls add up.
	begins += delay;
	return *this;
}

Tween& Tween::ease(Ease ease) {
	curve = ease;
	return *this;
}

Tween& Tween::repeat(int times, bool backAndForth) {
	// Each direction is a run of its own: there and back takes 2.
	runs = times;
	swing = backAndForth;
	return *this;
}

Tween& Tween::then(std::function<void()> end) {
	// Replaces an earlier callback. It isn't called for a tween that is stopped, fails or loses
	// its target.
	this->end = std::move(end);
	return *this;
}

void Tween::stop(const Trackable& target) {
	if (App::exists()) App::instance().part<Tweens>().stop(target);
}
