/*
 * Draws short star flashes over crystals around the local player. Update ages the flashes, drops
 * the finished ones and at intervals asks pick for a crystal; draw paints those that are left,
 * swelling and fading with their age.
 */
#include "map/crystal_glitter.h"

#include "engine/canvas/look.h"
#include "engine/canvas/painter.h"
#include "match/game_controller.h"

namespace {
constexpr float flashTime = .55f, between = .07f;
}

Object* CrystalGlitter::pick() {
	Object& ground = *object().parent();
	auto* game = ground.parent()->get<GameController>();
	if (!game || !game->mainPlayer) return nullptr;
	Vec2 eye = game->mainPlayer->localPosition();
	for (int tries = 0; tries < 12; ++tries) {
		// The glitter itself is a child of the ground, so the count is never zero. Twelve misses
		// end the search, and this round goes without a flash.
		Object* found = ground.child(dice() % ground.childCount());
		Vec2 way = found->localPosition() - eye;
		if (found->layer() == "expMask" && std::abs(way.x) < 700 && std::abs(way.y) < 400) return found;
	}
	return nullptr;
}

void CrystalGlitter::Update() {
	float seconds = App::instance().deltaTime();
	for (auto& flash : flashes) flash.age += seconds;
	std::erase_if(flashes, [](auto& f) { return f.age >= flashTime; });
	if ((next -= seconds) > 0) return;
	next = between;
	Object* crystal = pick();
	if (!crystal) return;
	Vec2 size = crystal->size();
	auto part = [&] { return float(dice() % 1000) / 1000 - .5f; };
	Vec2 spot = Vec2 {part() * size.x * .5f, part() * size.y * .4f + size.y * .12f};
	// A flash keeps a place, not the crystal, so it can run out even when that is picked up
	// meanwhile. A crystal 40 wide gets a star of 20 + 24 = 44.
	flashes.push_back({crystal->localPosition() + spot, 0, std::min(20 + size.x * .6f, 54.f)});
}

void CrystalGlitter::draw(Painter& painter) {
	static constexpr float side = 64;
	if (flashes.empty()) return;
	AtlasRegion star = painter.pictures().get("crystal glitter", [] {
		Vec2 size {side, side};
		return Look::of("circle size:34 radial:#ffffff@.55>#ffffff@0; star points:4 inner:.14 size:60 fill:#ffffff")
		    .paint(size, size, 1)
		    .finish();
	});
	for (auto& flash : flashes) {
		float shine = std::sin(flash.age / flashTime * 3.14159f);
		Vec2 half = Vec2 {flash.width, flash.width} * (.5f * (.4f + .6f * shine));
		Color color = Color {}.withAlpha(shine);
		painter.quad(star, {flash.at - half, flash.at + half}, color, color, true);
	}
}
