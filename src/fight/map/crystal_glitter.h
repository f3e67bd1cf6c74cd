#pragma once

#include <random>

#include "engine/canvas/graphic.h"

// Lets crystals near the local player flash up, now this one and now that. One picture for all of them: three hundred
// crystals cost no more than ten.
class CrystalGlitter : public Graphic {
public:
	CrystalGlitter() { hit = false; }
	void draw(Painter& painter) override;

private:
	struct Flash {
		Vec2 at;
		float age, width;
	};
	void Update() override;
	Object* pick();  // a crystal in sight, if the dice find one

	std::vector<Flash> flashes;
	float next = 0;  // seconds
	std::minstd_rand dice {11};
};
