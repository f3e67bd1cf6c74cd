/*
 * Draws a canvas's images and texts through a Painter. An image is its picture, else a style of
 * the theme, else a plain rectangle that the fill amount shortens. A text keeps its laid out
 * letters from frame to frame: relayout drops them, and draw makes them anew when they are gone or
 * when the size, density or atlas generation differs. Letters are laid out in pixels while the
 * canvas counts in units, so draw divides by the density.
 */
#include "engine/canvas/graphic.h"

#include "engine/canvas/painter.h"
#include "engine/canvas/text_layout.h"
#include "engine/canvas/theme.h"
#include "engine/core/object.h"

std::string (*languageText)(std::string_view key) = nullptr;

// --- images ---

void Image::setNativeSize() {
	if (picture) object().setSize(picture->size);
}

void Image::setFillAmount(float part) {
	part = std::clamp(part, 0.f, 1.f);
	if (fill == Fill::None) fill = Fill::Horizontal;
	if (amount == part) return;
	amount = part;
	changed();
}

void Image::draw(Painter& painter) {
	Rect area = object().localRect();
	if (!picture) {
		if (!style.empty()) return painter.style(style, area, tint, surface, this);
		if (fill == Fill::Horizontal) area.max.x = area.min.x + area.size().x * amount;
		if (fill == Fill::Vertical) area.max.y = area.min.y + area.size().y * amount;
		return painter.fill(area, tint, surface);
	}
	// The smaller ratio keeps the whole picture inside: 200 by 100 in a room of 100 by 100 gives
	// min(.5, 1), so it is drawn 100 by 50 around the middle. A side of zero must not reach the
	// division.
	if (keepAspect && picture->size.x > 0 && picture->size.y > 0) {
		Vec2 room = area.size(), middle = area.center();
		float scale = std::min(room.x / picture->size.x, room.y / picture->size.y);
		area = {middle - picture->size * (scale / 2), middle + picture->size * (scale / 2)};
	}
	painter.picture(*picture, area, tint, surface, this);
}

// --- texts ---

void Text::OnFieldsSet() {
	if (!key.empty() && languageText) content = languageText(key);
	relayout();
}

TextSetting Text::setting(float density) const {
	TextSetting s;
	s.text = content;
	s.font = font;
	s.size = fontSize * density;
	s.lineSpacing = lineSpacing;
	s.room = object().size() * density;
	s.align = align;
	s.rise = rise;
	s.fit = fit;
	s.plain = plain;
	// One pixel at least, so that small text keeps its outline. Size 26 at density 2 gives 3.9 +
	// .6, which is cut to 4.
	s.outline = outline ? std::max(1, int(fontSize * density * .075f + .6f)) : 0;
	return s;
}

std::string Text::asTyped(std::string_view words) {
	std::string out;
	for (char c : words) {
		out += c;
		if (c == '<') out += '\r';  // which is never drawn, and makes this no tag
	}
	return out;
}

Vec2 Text::preferredSize() const {
	// Measured at two pixels a unit, then halved back to canvas units.
	return measure(setting(2)) * .5f;
}

void Text::draw(Painter& painter) {
	Rect area = object().localRect();
	if ((content.empty() && !caret) || tint.a <= 0) return;
	// Overflowing letters may lie far outside the rectangle, so this test can't tell whether they
	// are seen.
	if (fit != Fit::Overflow && !painter.sees({area.min - Vec2 {20, 20}, area.max + Vec2 {20, 20}})) return;
	float density = painter.density();
	Atlas& atlas = painter.pictures();
	if (!letters || letters->room != area.size() || letters->density != density ||
	    letters->atlasAge != atlas.generation()) {
		// With no time left nothing is drawn; the letters stay outdated, so the next draw tries
		// again.
		if (!painter.hasTime()) return;
		letters = std::make_shared<TextLayout>(layOut(setting(density), atlas));
		letters->room = area.size();
		letters->density = density;
		letters->atlasAge = atlas.generation();
	}
	Vec2 corner {area.min.x, area.max.y};
	painter.snap(corner);
	// Places count down from the upper left corner while the canvas counts up, hence the minus.
	auto put = [&](const AtlasRegion& region, Vec2 place, Color top, Color bottom) {
		Vec2 upper = corner + Vec2 {place.x, -place.y} / density;
		Vec2 size = Vec2 {float(region.width), float(region.height)} / density;
		painter.quad(region, {{upper.x, upper.y - size.y}, {upper.x + size.x, upper.y}}, top, bottom,
		             surface.name == "additive");
	};
	bool grey = surface.name == "grey", dim = painter.pose() == Pose::Disabled;
	auto final = [&](Color c) {
		c.a *= tint.a;
		if (grey) c.r = c.g = c.b = c.r * .3f + c.g * .59f + c.b * .11f;
		return dim ? Color {c.r * .75f, c.g * .75f, c.b * .78f, c.a * .8f} : c;
	};
	auto inRoom = [&](Rect r) {
		return Rect {corner + Vec2 {r.min.x, -r.max.y} / density, corner + Vec2 {r.max.x, -r.min.y} / density};
	};
	if (caret)
		for (auto& line : letters->marked) painter.fill(inRoom(line), tint.withAlpha(.3f));
	if (shadow) {
		float drop = std::max(1.f, std::round(fontSize * density * .07f));
		Color dark = final({.05f, .02f, .14f, .55f});
		// Shadows, outlines and fills each get a pass of their own, so that no letter's shadow or
		// outline covers its neighbour's fill.
		for (auto& l : letters->letters)
			if (!l.colored)
				put(outline ? l.outline : l.fill, (outline ? l.outlinePlace : l.place) + Vec2 {0, drop}, dark, dark);
	}
	if (outline)
		for (auto& l : letters->letters)
			if (!l.colored) put(l.outline, l.outlinePlace, final(outlineColor), final(outlineColor));
	auto& look = Theme::font(font);
	for (auto& l : letters->letters) {
		if (l.colored) {
			put(l.fill, l.place, final({}), final({}));
			continue;
		}
		// Alpha 1 here, because final multiplies by the tint's alpha; taking it twice would fade
		// the text too much.
		Color base = l.tinted ? l.color : Color {tint.r, tint.g, tint.b, 1};
		put(l.fill, l.place, final(base * look.top), final(base * look.bottom));
	}
	if (!caret) return;
	Rect line = inRoom(letters->caret);
	float less = line.size().y * .12f;
	painter.fill({line.min + Vec2 {0, less}, line.max + Vec2 {2.5f, -less}}, tint.withAlpha(1));
}
