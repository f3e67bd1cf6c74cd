/*
 * Keeps a list of short-lived quads in the object's own space. Being enabled clears it and emits
 * the burst; Update() moves and ages what flies, drops what is spent and only then emits more, so
 * new ones start unmoved. draw() derives size and colour from the part of its life each has behind
 * it.
 */
#include "engine/motion/particles.h"

#include <algorithm>

#include "engine/canvas/look.h"
#include "engine/canvas/painter.h"
#include "engine/core/app.h"
#include "engine/core/object.h"
#include "engine/platform/device.h"

namespace {
const std::string softLight = "circle radial:#ffffff>#ffffffaa>#ffffff44>#ffffff00";
}

Particles::Particles() {
	hit = false;
}

void Particles::OnEnable() {
	flying.clear();
	seen = object().worldPosition();
	emit(int(std::lround(float(burst) * abundance)));
}

float Particles::between(Vec2 range) {
	return range.x + (range.y - range.x) * std::uniform_real_distribution<float>(0, 1)(dice);
}

void Particles::emit(int count) {
	Rect area = object().localRect();
	for (int i = 0; i < count; ++i) {
		float angle = (direction + between({-spread / 2, spread / 2})) * 0.0174533f;
		Vec2 place {between({area.min.x, area.max.x}), between({area.min.y, area.max.y})};
		Vec2 way = Vec2 {std::cos(angle), std::sin(angle)} * between(speed);
		// draw() divides by the life, so it must stay above zero.
		flying.push_back({place, way, 0, std::max(between(life), 0.01f), between(width)});
	}
	if (count > 0) changed();
}

void Particles::Update() {
	float seconds = App::instance().deltaTime();
	if (!flying.empty()) changed();
	if (stay) {
		// The old position as seen from the new one: after a move of 10 to the right, about (-10,
		// 0) for an unturned, unscaled object. Adding it leaves the particles where they were in
		// the world.
		Vec2 behind = object().toLocal(std::exchange(seen, object().worldPosition()));
		for (auto& p : flying) p.place += behind;
	}
	for (auto& p : flying) {
		p.age += seconds;
		p.speed += gravity * seconds;
		p.place += p.speed * seconds;
	}
	std::erase_if(flying, [](auto& p) { return p.age >= p.life; });
	int quality = Device::qualityLevel();
	// Thins only the steady rate; the burst in OnEnable() depends on `abundance` alone.
	float share = quality == 0 ? .3f : quality < 5 ? .65f : 1;
	owed = std::min(owed + rate * share * abundance * seconds, 100.f);  // no flood after a long pause
	emit(int(owed));
	// The fraction is carried over: 2.3 owed emits 2 and keeps 0.3, so low rates work at any frame
	// rate.
	owed -= std::floor(owed);
}

void Particles::draw(Painter& painter) {
	// Painted once and then shown at any size.
	static constexpr float side = 64;
	const std::string& look = picture ? picture->look : softLight;
	AtlasRegion region = painter.pictures().get("particle|" + look, [&] {
		return Look::of(look).paint({side, side}, picture ? picture->size : Vec2 {side, side}, 1).finish();
	});
	for (auto& p : flying) {
		float part = p.age / p.life;
		auto until = [&](float end) { return 1 + (end - 1) * part; };
		Vec2 half = Vec2 {float(region.width), float(region.height)} * (p.width * until(endWidth) / side / 2);
		Color color = tint * Color {until(fadeTo.r), until(fadeTo.g), until(fadeTo.b), until(fadeTo.a)};
		// Fades in from 0.16 at birth to full after about 0.1 seconds.
		if (!stay) color.a *= std::min(1.f, (p.age + .02f) * 8);
		painter.quad(region, {p.place - half, p.place + half}, color, color, surface.name == "additive");
	}
}
