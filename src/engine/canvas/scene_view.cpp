/*
 * Lays the tree of objects out for the painter and finds what lies under a point in it. Painting
 * goes from a parent to its children in sibling order and hands down the squeeze of a pressed
 * button and its pose. The search goes the opposite way, so that what is painted last is found
 * first. Both pass over inactive and destroyed objects with all that is below them.
 */
#include "engine/canvas/scene_view.h"

#include <algorithm>

#include "engine/canvas/screen.h"
#include "engine/canvas/theme.h"
#include "engine/canvas/widgets.h"
#include "engine/core/log.h"

namespace {

struct Viewer {
	Painter& painter;
	const Affine toPixels;
	const std::span<const Squeeze> squeezes;
	const Object* cover;

	float depthOf(const Object& o) const {
		float depth = 0;
		for (auto& squeeze : squeezes)
			if (squeeze.object == &o) depth = std::max(depth, squeeze.depth);
		return depth;
	}

	// `bent` is the change of all below a pressed button.
	void draw(const Object& o, const Affine& bent, Pose pose) const {
		if (!o.isActive() || o.isDestroyed()) return;
		if (&o == cover) painter.beginCover();
		Affine now = bent;
		if (float depth = depthOf(o); depth > 0) {
			// The middle, in pixels, stays in place while the rest shrinks towards it: at depth 1
			// with the middle at 200, a point at 300 comes to 300 * .95 + 10 = 295. Starting from
			// `bent` lets a squeeze within another add to it.
			Vec2 middle = (bent * toPixels * o.worldTransform()).apply(o.localRect().center());
			float size = 1 - .05f * depth;
			now = Affine {size, 0, 0, size, middle.x * (1 - size), middle.y * (1 - size)} * bent;
		}
		const Mask* mask = nullptr;
		// A pass of its own, since the pose must be known before the first graphic is drawn,
		// whatever the order of the components. Children inherit it unless a Selectable of theirs
		// sets another.
		for (auto& part : o.components()) {
			if (!part->isEnabled()) continue;
			if (auto* s = dynamic_cast<const Selectable*>(part.get()))
				pose = poseOf(*s, o);
			else if (auto* m = dynamic_cast<const Mask*>(part.get()))
				mask = m;
		}
		Affine place = now * toPixels * o.worldTransform();
		for (auto& part : o.components())
			if (auto* g = dynamic_cast<Graphic*>(part.get()); g && g->isEnabled()) {
				painter.enter(place, pose);
				guarded(o.name(), [&] { g->draw(painter); });
			}
		// Pushed after the object's own graphics, so that the clip cuts the children only.
		if (mask) {
			painter.enter(place, pose);
			painter.pushClip(o.localRect());
		}
		for (size_t i = 0; i < o.childCount(); ++i) draw(*o.child(i), now, pose);
		if (mask) painter.popClip();
	}

	// The chosen tab can't be tapped again, but isn't switched off: its style has one look for both.
	static bool isChosen(const Object& o) {
		auto* image = o.get<Image>();
		auto* style = image ? Theme::style(image->styleName()) : nullptr;
		return style && !style->on.empty() && style->on == style->disabled;
	}

	Pose poseOf(const Selectable& s, const Object& o) const {
		if (!s.hasFeedback()) return Pose::Normal;
		if (!s.isInteractable()) return isChosen(o) ? Pose::On : Pose::Disabled;
		if (depthOf(o) > 0) return Pose::Pressed;
		return s.isOn() ? Pose::On : Pose::Normal;
	}
};

}  // namespace

Affine worldToPixels(Vec2 size) {
	Camera* camera = Camera::main();
	// The tighter side decides. At the reference size and zoom 1 a world unit takes 100 pixels.
	float scale = std::min(size.x / Canvas::reference.x, size.y / Canvas::reference.y) * 100;
	Vec2 eye, shift;
	if (camera) {
		scale *= camera->zoom;
		eye = camera->object().worldPosition();
		shift = camera->viewport.min * size;
	}
	// Pixels count downwards and the world upwards, hence the turned signs of y.
	return {scale, 0, 0, -scale, size.x / 2 - eye.x * scale + shift.x, size.y / 2 + eye.y * scale - shift.y};
}

void drawTree(const Object& root, Vec2 size, std::span<const Squeeze> squeezes, Painter& painter, const Object* cover) {
	constexpr double aQuarterFrame = 1 / 240.;
	painter.begin(size, cover ? aQuarterFrame : 0);
	Viewer {painter, worldToPixels(size), squeezes, cover}.draw(root, {}, Pose::Normal);
	painter.end();
}

Object* hitTree(const Object& o, Vec2 world) {
	if (!o.isActive() || o.isDestroyed()) return nullptr;
	auto inside = [&] { return o.localRect().contains(o.toLocal(world)); };
	bool catches = false;
	for (auto& part : o.components()) {
		if (!part->isEnabled()) continue;
		if (auto* filter = dynamic_cast<const HitFilter*>(part.get())) {
			if (!filter->acceptsHit(world)) return nullptr;
		} else if (dynamic_cast<const Mask*>(part.get()) && !inside())
			return nullptr;
		if (auto* g = dynamic_cast<const Graphic*>(part.get())) catches |= g->catchesPointer();
	}
	// Children come before the object and may be hit outside its rectangle, unless a mask cuts
	// them off.
	for (size_t i = o.childCount(); i-- > 0;)
		if (Object* found = hitTree(*o.child(i), world)) return found;
	return catches && inside() ? const_cast<Object*>(&o) : nullptr;
}
