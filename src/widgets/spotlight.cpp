#include "widgets/spotlight.h"

#include <cmath>

#include "engine/canvas/scene_view.h"
#include "engine/canvas/screen.h"
#include "engine/core/app.h"
#include "framework/resources/resource_mgr.h"

namespace {

Ref<Spotlight> shown;

// Whether `a` is drawn over `b`, when neither is part of the other.
bool isAbove(const Object& a, const Object& b) {
	std::vector<const Object*> wayToA, wayToB;
	for (auto* o = &a; o; o = o->parent()) wayToA.insert(wayToA.begin(), o);
	for (auto* o = &b; o; o = o->parent()) wayToB.insert(wayToB.begin(), o);
	size_t i = 0;
	while (i < wayToA.size() && i < wayToB.size() && wayToA[i] == wayToB[i]) ++i;
	return i < wayToA.size() && i < wayToB.size() && wayToA[i]->siblingIndex() > wayToB[i]->siblingIndex();
}

bool isIn(const Object* o, const Object& whole) {
	while (o && o != &whole) o = o->parent();
	return o;
}

// On the edge between two pixels: the dark parts that meet there would shine or show twice elsewhere.
Vec2 onPixels(const Object& cover, Vec2 at) {
	auto* screen = Screen::current();
	if (!screen) return at;
	Vec2 size = screen->size();
	float scale = std::min(size.x / Canvas::reference.x, size.y / Canvas::reference.y);
	Vec2 pixel = screen->worldToCanvas(cover.toWorld(at)) * scale + size / 2;
	pixel = {std::round(pixel.x), std::round(pixel.y)};
	return cover.toLocal(screen->canvasToWorld((pixel - size / 2) / scale));
}

}  // namespace

Spotlight* Spotlight::current() {
	return shown.get();
}

void Spotlight::end() {
	if (shown) shown->object().destroy();
	shown = nullptr;
}

Spotlight& Spotlight::pointAt(Object& target, Look look) {
	end();
	Object* canvas = App::instance().findByTag("MainCanvas");
	Object& parent = look.over ? *look.over : canvas ? *canvas : target.top();
	Object* cover = ResourceMgr::Instance().CreateGameObject("common/spotlight", parent);
	auto& light = (cover ? *cover : parent.addChild("spotlight")).getOrAdd<Spotlight>();
	light.aim = target;
	light.look = look;
	shown = light;
	light.object().at("arrow").setActive(look.arrow);
	for (auto side : {"dark/left", "dark/right", "dark/above", "dark/below"})
		light.object().at<Image>(side).setCatchesPointer(look.blocks), light.object().at(side).setActive(look.darkens);
	light.LateUpdate();
	return light;
}

// Whether the player can do what the light asks of him. Something may have opened over the target, and what can't be
// tapped for now mustn't keep everything else from him.
bool Spotlight::isFree(Vec2 middle) const {
	if (!object().localRect().contains(middle)) return false;
	Object* hit = hitTree(App::instance().root(), object().toWorld(middle));
	if (hit && isAbove(*hit, object())) return true;
	auto* button = aim->getInParents<Selectable>();
	if (!button) button = aim->getInChildren<Selectable>();
	if (button) return button->isInteractable() && isIn(hit, button->object());
	return !hit || !isAbove(*hit, *aim);
}

void Spotlight::LateUpdate() {
	if (!aim || !aim->isActiveInTree()) return object().destroy();
	Object& cover = object();
	Object* more = aim->find("lit");
	Object& lit = more && more->isActive() ? *more : *aim;
	Rect target = lit.localRect();
	Vec2 a = cover.toLocal(lit.toWorld(target.min)), b = cover.toLocal(lit.toWorld(target.max));
	Vec2 size = look.size.value_or(Vec2 {std::fabs(b.x - a.x), std::fabs(b.y - a.y)});
	Vec2 middle = (a + b) / 2 + look.shift;

	constexpr float patience = .4f;  // a button that waits for an answer is free again soon
	blocked = isFree(middle) ? 0 : blocked + App::instance().deltaTime();
	for (auto part : cover.children()) part->setActive(blocked < patience && (look.arrow || part->name() != "arrow"));

	Rect all = cover.localRect(), hole {onPixels(cover, middle - size / 2), onPixels(cover, middle + size / 2)};
	auto fill = [&](std::string_view side, Rect part) {
		Object& dark = cover.at(side);
		dark.setSize({std::max(0.f, part.size().x), std::max(0.f, part.size().y)});
		dark.setLocalPosition(part.center());
	};
	fill("dark/left", {all.min, {hole.min.x, all.max.y}});
	fill("dark/right", {{hole.max.x, all.min.y}, all.max});
	fill("dark/below", {{hole.min.x, all.min.y}, {hole.max.x, hole.min.y}});
	fill("dark/above", {{hole.min.x, hole.max.y}, {hole.max.x, all.max.y}});
	fill("dark/edge", {hole.min - Vec2 {6, 6}, hole.max + Vec2 {6, 6}});

	// The arrow stands outside the light, wherever it points from.
	constexpr float length = 110;
	float degrees = look.turn, turn = degrees * 3.14159265f / 180;
	Vec2 from {-std::sin(turn), std::cos(turn)}, reach = from * size / 2 + from * length;
	if (!all.contains(middle + reach) && all.contains(middle - reach)) from = -from, degrees += 180;
	Object& arrow = cover.at("arrow");
	arrow.setRotation(degrees);
	arrow.setLocalPosition(middle + from * size / 2 + look.move);
}
