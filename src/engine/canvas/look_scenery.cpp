#include <random>

#include "engine/canvas/look_layer.h"

bool paintScenery(const Look::Layer& layer, const Easel& e) {
	if (layer.kind != "stars") return false;
	std::minstd_rand dice(unsigned(layer.number("seed", 7)) + 1);
	auto roll = [&] { return float(dice() % 10000) / 10000; };
	for (int i = 0, count = int(layer.number("count", 120)); i < count; ++i) {
		Vec2 at {(roll() - .5f) * e.size.x, (roll() - .5f) * e.size.y};
		float r = .6f + roll() * roll() * 2.2f, light = .3f + roll() * .7f;
		e.each({at - Vec2 {r * 3, r * 3}, at + Vec2 {r * 3, r * 3}}, [&](int x, int y, Vec2 p) {
			float far = (p - at).length() / (r * 3);
			if (far < 1) e.sheet.add(x, y, Sheet::of({1, .95f, .85f, 1}) * ((1 - far) * (1 - far) * (1 - far) * light));
		});
	}
	return true;
}
