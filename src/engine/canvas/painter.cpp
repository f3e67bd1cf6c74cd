#include "engine/canvas/painter.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/look_painters.h"
#include "engine/canvas/screen.h"
#include "engine/canvas/theme.h"
#include "engine/core/app.h"
#include "engine/core/clock.h"
#include "engine/platform/device.h"

namespace {

// In steps, so that a button that is pressed or a page that pops up needn't be painted anew.
float roundedDensity(const Affine& m) {
	float exact = std::sqrt(std::fabs(m.a * m.d - m.b * m.c));
	if (exact < 1e-4f) return 1;
	Vec2 screen = Screen::current() ? Screen::current()->size() : Canvas::reference;
	float base = std::min(screen.x / Canvas::reference.x, screen.y / Canvas::reference.y);
	float steps = std::round(std::log2(exact / base) * 2);
	if (steps < 0) steps = std::ceil(steps / 2) * 2;
	return base * std::exp2(std::clamp(steps, -6.f, 4.f) / 2);
}

const std::string& lookOf(const Theme::Style& style, Pose pose) {
	const std::string& wanted = pose == Pose::Pressed    ? style.pressed
	                            : pose == Pose::Disabled ? style.disabled
	                            : pose == Pose::On       ? style.on
	                                                     : style.normal;
	return wanted.empty() ? style.normal : wanted;
}

Color dimmed(Color c) {
	return {c.r * .62f, c.g * .6f, c.b * .68f, c.a * .85f};
}

uint8_t byte(float part) {
	return uint8_t(std::clamp(part, 0.f, 1.f) * 255 + .5f);
}

}  // namespace

void Painter::begin(Vec2 size, double forTexts) {
	if (others) receive();
	atlas.beginDrawing();
	list.clear();
	corners.clear();
	clips.assign(1, {0, 0, int(size.x), int(size.y)});
	limit = forTexts;
	deadline = 0;
	complete = true;
	covered = ordered = false;
}

// At least for one text a drawing.
bool Painter::hasTime() {
	if (limit <= 0) return true;
	double now = Clock::realSeconds();
	if (deadline == 0) deadline = now + limit;
	if (now <= deadline) return true;
	return complete = false;
}

void Painter::enter(const Affine& toPixels, Pose pose) {
	matrix = toPixels;
	stance = pose;
	sharpness = roundedDensity(toPixels);
}

void Painter::pushClip(Rect area) {
	Vec2 low {1e9f, 1e9f}, high {-1e9f, -1e9f};
	for (Vec2 p : {area.min, area.max, Vec2 {area.min.x, area.max.y}, Vec2 {area.max.x, area.min.y}}) {
		Vec2 q = matrix.apply(p);
		low = {std::min(low.x, q.x), std::min(low.y, q.y)};
		high = {std::max(high.x, q.x), std::max(high.y, q.y)};
	}
	const Clip& now = clips.back();
	clips.push_back({std::max(now.x0, int(std::lround(low.x))), std::max(now.y0, int(std::lround(low.y))),
	                 std::min(now.x1, int(std::lround(high.x))), std::min(now.y1, int(std::lround(high.y)))});
}

bool Painter::sees(Rect area) const {
	const Clip& c = clips.back();
	if (c.x0 >= c.x1 || c.y0 >= c.y1) return false;
	Vec2 middle = matrix.apply(area.center()), half = area.size() * .5f;
	float wide = std::fabs(matrix.a * half.x) + std::fabs(matrix.c * half.y);
	float high = std::fabs(matrix.b * half.x) + std::fabs(matrix.d * half.y);
	return middle.x + wide > float(c.x0) && middle.x - wide < float(c.x1) && middle.y + high > float(c.y0) &&
	       middle.y - high < float(c.y1);
}

void Painter::snap(Vec2 place) {
	if (std::fabs(matrix.b) > 1e-4f || std::fabs(matrix.a - sharpness) > sharpness * .002f) return;
	Vec2 p = matrix.apply(place);
	matrix.tx += std::round(p.x) - p.x;
	matrix.ty += std::round(p.y) - p.y;
}

// --- what graphics ask for ---

void Painter::fill(Rect area, Color color, const Material& material) {
	if (color.a <= 0 || !sees(area)) return;
	if (material.name == "grey") color.r = color.g = color.b = color.r * .3f + color.g * .59f + color.b * .11f;
	AtlasRegion white = atlas.white();
	Patch inner {area, {{1, 1}, {3, 3}}};
	patch(white, inner, {color, color, color, color}, material.name == "additive");
	if (material.name == "flow") flow(white, inner, 0, 1, material);
}

void Painter::quad(const AtlasRegion& region, Rect area, Color top, Color bottom, bool additive) {
	Patch whole {area, {{0, 0}, {float(region.width), float(region.height)}}};
	patch(region, whole, {top, top, bottom, bottom}, additive);
}

void Painter::picture(const Sprite& sprite, Rect area, Color color, const Material& material, const Image* how) {
	if (stance == Pose::Disabled)
		color = dimmed(color);
	else if (stance == Pose::Pressed)
		color = Color {.86f, .86f, .86f, 1} * color;
	look(sprite.look, sprite.isStyle ? area.size() : sprite.size, area, color, material, how);
}

void Painter::style(std::string_view name, Rect area, Color color, const Material& material, const Image* how) {
	auto* style = Theme::style(name);
	if (!style) return fill(area, color, material);
	if (stance == Pose::Disabled && style->disabled.empty()) color = dimmed(color);
	// A bar gets shorter instead of being cut, so that its end stays round.
	float wide = area.size().x, high = area.size().y;
	if (how && how->fillWay() == Image::Fill::Horizontal && how->fillAmount() < 1 && wide * how->fillAmount() >= high) {
		area.max.x = area.min.x + wide * how->fillAmount();
		how = nullptr;
	}
	normal = &style->normal;
	look(lookOf(*style, stance), area.size(), area, color, material, how);
	normal = nullptr;
}

// --- looks: painted once, then copied from the atlas ---

void Painter::look(const std::string& text, Vec2 native, Rect area, Color color, const Material& material,
                   const Image* how) {
	Vec2 size = area.size();
	if (color.a <= 0 || size.x < .5f || size.y < .5f || !sees({area.min - size * .5f, area.max + size * .5f})) return;
	auto fill = how ? how->fillWay() : Image::Fill::None;
	float part = fill == Image::Fill::None ? 1 : how->fillAmount();
	if (part <= 0) return;

	// Frames are painted narrow and stretched in the middle.
	float slice = Look::of(text).sliceWidth(), painted = size.x;
	bool sliced = slice > 0 && size.x > slice * 2 + 8 && fill != Image::Fill::Radial;
	if (sliced) native.x = painted = slice * 2 + 8;
	float fine = Device::qualityLevel() == 0 ? .7f : 1;  // pictures; letters stay crisp
	float sharp = std::min(sharpness * fine, 2000 / std::max(size.x, size.y));
	LookOrder order {text, material.name == "grey" ? 'g' : ' ', {painted, size.y}, native, sharp};
	// Slow devices get less scenery. Small pictures of a scene, as on buttons, keep theirs.
	order.plain = Device::qualityLevel() == 0 && native.x >= 1000 && native.y >= 500;
	auto [region, span] = paintedLook(order);
	if (!region.page) {
		auto [top, bottom] = Look::of(text).ground();
		float rim = std::min(slice, size.y) / 8;  // its corners may be round
		Patch middle {{area.min + Vec2 {rim, rim}, area.max - Vec2 {rim, rim}}, {{1, 1}, {3, 3}}};
		if (part == 1 && top.a + bottom.a > 0)
			patch(atlas.white(), middle, {top * color, top * color, bottom * color, bottom * color}, false);
		return;
	}
	AtlasRegion light;
	if (material.name == "flow") order.kind = 'w', light = paintedLook(order).region;

	Vec2 whole {float(region.width), float(region.height)};
	Vec2 half = (span + Vec2 {size.x - painted, 0}) * .5f;
	Patch all {{area.center() - half, area.center() + half}, {{0, 0}, whole}};
	bool additive = material.name == "additive";
	Affine before = matrix;
	snap({all.area.min.x, all.area.max.y});
	if (fill == Image::Fill::Radial && part < 1) {
		sweep(region, all, color, part, additive);
	} else {
		for (Patch p : cutUp(all, sliced ? std::floor(whole.x / 2 - 1) : 0, whole.x / span.x)) {
			if (part < 1 && !keepPart(p, area, fill, part)) continue;
			patch(region, p, {color, color, color, color}, additive);
			float from = (p.area.min.x - area.min.x) / size.x, to = (p.area.max.x - area.min.x) / size.x;
			if (light.page) flow(light, p, from, to, material);
		}
	}
	matrix = before;
}

Painter::Painted Painter::paintedLook(LookOrder& order) {
	key.clear();
	fmt::format_to(std::back_inserter(key), "{}|{}|{:.0f}|{:.0f}|{:.0f}", order.text, order.kind,
	               order.size.x * order.sharp, order.size.y * order.sharp, order.native.y * order.sharp);
	if (order.plain) key += "|plain";
	auto sized = [&](const AtlasRegion& region) {
		return Painted {region, Vec2 {float(region.width), float(region.height)} / order.sharp};
	};
	if (auto* region = atlas.find(key)) return sized(*region);
	if (!others) return sized(atlas.get(key, [&] { return order.paint(); }));
	order.key = key;
	order.isSeen = limit <= 0;
	complete &= covered;
	lacking.push_back(order);
	Painted like = standIn(order);
	// Of a landscape a blurred one comes first.
	constexpr float large = 300'000, blur = 8;
	if (!like.region.page && order.size.x * order.size.y * order.sharp * order.sharp > large) {
		lacking.push_back(order);
		lacking.back().sharp /= blur;
		lacking.back().key += "|blurred";
	}
	return like;
}

void Painter::end() {
	if (others) ordered = others->order(std::exchange(lacking, {}));
}

static std::string nameOf(const std::string& look, char kind) {
	return look + '|' + kind;
}

// The same look at another size, with its colours, or of a button that isn't pressed.
Painter::Painted Painter::standIn(const LookOrder& order) {
	auto find = [&](const std::string& look, char kind) -> Painted {
		auto like = known.find(nameOf(look, kind));
		auto* region = like == known.end() ? nullptr : atlas.find(like->second.key);
		if (!region) return {};
		Vec2 size = Vec2 {float(region->width), float(region->height)} / like->second.sharp;
		Vec2 from = like->second.size;
		return {*region, {size.x * order.size.x / from.x, size.y * order.size.y / from.y}};
	};
	Painted found = find(order.text, order.kind);
	if (!found.region.page && order.kind == 'g') found = find(order.text, ' ');
	if (!found.region.page && normal && order.kind != 'w') found = find(*normal, ' ');
	return found;
}

// What the others have finished, but no more than a frame can take in.
void Painter::receive() {
	constexpr int pixels = 1 << 19;
	for (auto& [order, width, height, texture, picture] : others->take(pixels)) {
		if (texture)
			atlas.put(order.key, width, height, std::move(texture));
		else
			atlas.put(order.key, std::move(picture));
		known[nameOf(order.text, order.kind)] = {order.key, order.size, order.sharp};
	}
}

// Both ends as they are and the middle stretched; `cut` is the width of an end in pixels, 0 leaves it whole.
const std::vector<Painter::Patch>& Painter::cutUp(const Patch& all, float cut, float sharp) {
	pieces.assign(1, all);
	if (cut <= 0) return pieces;
	pieces.assign(3, all);
	pieces[0].area.max.x = pieces[1].area.min.x = all.area.min.x + cut / sharp;
	pieces[1].area.max.x = pieces[2].area.min.x = all.area.max.x - cut / sharp;
	pieces[0].source.max.x = pieces[1].source.min.x = cut;
	pieces[1].source.max.x = pieces[2].source.min.x = all.source.max.x - cut;
	return pieces;
}

// Cuts off what lies beyond that part of the area, from the left or from below. False when nothing is left.
bool Painter::keepPart(Patch& p, Rect area, Image::Fill way, float part) {
	float Vec2::*axis = way == Image::Fill::Vertical ? &Vec2::y : &Vec2::x;
	float limit = area.min.*axis + area.size().*axis * part, start = p.area.min.*axis, end = p.area.max.*axis;
	if (start >= limit) return false;
	if (end <= limit) return true;
	float kept = (limit - start) / (end - start);
	p.area.max.*axis = limit;
	if (way == Image::Fill::Vertical)
		p.source.min.y = p.source.max.y - p.source.size().y * kept;
	else
		p.source.max.x = p.source.min.x + p.source.size().x * kept;
	return true;
}

// A slanted band of light that wanders from left to right over what is painted there.
void Painter::flow(const AtlasRegion& region, const Patch& whole, float from, float to, const Material& material) {
	auto value = [&](std::string_view name, float missing) {
		auto found = material.values.find(name);
		return found == material.values.end() ? missing : found->second;
	};
	auto tint = material.colors.find("_FlowlightColor");
	Color color = tint == material.colors.end() ? Color {} : tint->second;
	float power = std::min(1.f, value("_Power", .1f) * 6), speed = value("_MoveSpeed", 10);
	float place = float(std::fmod(App::instance().time() * speed / 15, 2.4)) - .4f;
	constexpr int steps = 16;
	auto strength = [&](float x, float slant) {
		float far = std::fabs(x - slant - place) / .22f;
		return color.withAlpha(color.a * power * (far < 1 ? (1 - far) * (1 - far) * (1 + 2 * far) : 0));
	};
	for (int i = 0; i < steps; ++i) {
		float a = float(i) / steps, b = float(i + 1) / steps;
		float x0 = from + (to - from) * a, x1 = from + (to - from) * b;
		Color colors[4] {strength(x0, .12f), strength(x1, .12f), strength(x1, -.12f), strength(x0, -.12f)};
		if (colors[0].a + colors[1].a + colors[2].a + colors[3].a <= 0) continue;
		Patch p = whole;
		p.area.min.x = whole.area.min.x + whole.area.size().x * a;
		p.area.max.x = whole.area.min.x + whole.area.size().x * b;
		p.source.min.x = whole.source.min.x + whole.source.size().x * a;
		p.source.max.x = whole.source.min.x + whole.source.size().x * b;
		patch(region, p, colors, true);
	}
}

// A part of the picture like a clock's face, from twelve o'clock on.
void Painter::sweep(const AtlasRegion& region, const Patch& whole, Color color, float part, bool additive) {
	openBatch(region.page, additive);
	Vec2 source {float(region.x), float(region.y)}, size = whole.area.size(), middle = whole.area.center();
	auto put = [&](Vec2 p) {  // -1 to 1
		Vec2 at = source + Vec2 {(p.x + 1) / 2 * whole.source.max.x, (1 - p.y) / 2 * whole.source.max.y};
		corner(middle + p * size * .5f, at, color);
	};
	auto edge = [](float turn) {
		float r = turn * 6.2831853f;
		Vec2 d {std::sin(r), std::cos(r)};
		return d / std::max(std::fabs(d.x), std::fabs(d.y));
	};
	float stops[] {0, .125f, .375f, .625f, .875f, 1};
	for (int i = 0; i < 5 && stops[i] < part; ++i) {
		put({0, 0});
		put(edge(stops[i]));
		put(edge(std::min(stops[i + 1], part)));
	}
	list.back().count = corners.size() - list.back().first;
}

// --- triangles ---

void Painter::openBatch(AtlasPage* page, bool additive) {
	atlas.use(*page);
	if (!list.empty() && list.back().page == page && list.back().additive == additive &&
	    list.back().clip == clips.back())
		return;
	list.push_back({page, additive, clips.back(), corners.size(), 0});
}

void Painter::corner(Vec2 place, Vec2 source, Color c) {
	Vec2 p = matrix.apply(place);
	corners.push_back({p.x, p.y, byte(c.r), byte(c.g), byte(c.b), byte(c.a), source.x, source.y});
}

// Colours: upper left, upper right, lower right, lower left.
void Painter::patch(const AtlasRegion& region, const Patch& p, const Color (&colors)[4], bool additive) {
	openBatch(region.page, additive);
	Vec2 o {float(region.x), float(region.y)}, a = o + p.source.min, b = o + p.source.max;
	Vec2 places[4] {{p.area.min.x, p.area.max.y}, p.area.max, {p.area.max.x, p.area.min.y}, p.area.min};
	Vec2 sources[4] {a, {b.x, a.y}, b, {a.x, b.y}};
	for (int i : {0, 1, 2, 0, 2, 3}) corner(places[i], sources[i], colors[i]);
	list.back().count = corners.size() - list.back().first;
}
