#pragma once

#include <random>
#include <vector>

#include "engine/canvas/graphic.h"

// Small lights and bits that are born on an object's rectangle, fly a little and fade: sparkles on a reward, a burst
// when a chest opens, lights that drift over the lobby. Each value given as two numbers is drawn between them.
class Particles : public Graphic {
public:
	Particles();
	void emit(int count);
	size_t count() const { return flying.size(); }
	static inline float abundance = 1;  // how many there are of all kinds, as the player likes it; 0 for none
	// How strong it is: of those born from now on.
	void setLife(Vec2 seconds) { life = seconds; }
	void setWidth(Vec2 units) { width = units; }

	void draw(Painter& painter) override;

	FIELDS(Particles, Graphic, picture, burst, rate, life, width, speed, direction, spread, gravity, endWidth, fadeTo,
	       stay)

private:
	struct Particle {
		Vec2 place, speed;
		float age, life, width;
	};
	void OnEnable() override;
	void Update() override;
	float between(Vec2 range);

	SpritePtr picture;                                      // none: a soft light
	int burst = 0;                                          // so many at once when it is shown
	float rate = 0;                                         // so many a second after that
	Vec2 life {.6f, 1.2f}, width {10, 24}, speed {20, 60};  // seconds; canvas units
	float direction = 90, spread = 360;                     // degrees: up, and all around it
	Vec2 gravity;                                           // changes the speed by this each second
	float endWidth = .3f;                                   // part of its width it has at the end
	Color fadeTo {1, 1, 1, 0};                              // times its colour, at the end

	bool stay = false;  // where they were born, while the object moves on: a trail

	std::vector<Particle> flying;
	Vec2 seen;       // where the object was in the world
	float owed = 0;  // parts of a particle
	std::minstd_rand dice {7};
};
