#include <cmath>
#include <functional>

#include "engine/canvas/look_layer.h"

namespace {

using Corners = std::vector<Vec2>;
constexpr float pi = 3.14159265f;

Corners ring(int count, std::function<float(int)> radius, float start = pi / 2) {
	Corners out;
	for (int i = 0; i < count; ++i) {
		float turn = start + float(i) * 2 * pi / float(count), r = radius(i);
		out.push_back({std::cos(turn) * r, std::sin(turn) * r});
	}
	return out;
}

// Corners within -1 to 1 on both axes.
Corners cornersOf(const Look::Layer& layer) {
	static const std::map<std::string, Corners, std::less<>> fixed {
	    {"triangle", {{0, 1}, {-1, -1}, {1, -1}}},
	    {"diamond", {{0, 1}, {-1, 0}, {0, -1}, {1, 0}}},
	    {"arrow", {{-1, .35f}, {.1f, .35f}, {.1f, 1}, {1, 0}, {.1f, -1}, {.1f, -.35f}, {-1, -.35f}}},
	    {"chevron", {{-.35f, 1}, {.15f, 1}, {.75f, 0}, {.15f, -1}, {-.35f, -1}, {.25f, 0}}},
	    {"check", {{-1, .1f}, {-.65f, .45f}, {-.25f, .05f}, {.65f, .9f}, {1, .55f}, {-.25f, -.7f}}},
	    {"plus",
	     {{-.3f, 1},
	      {-.3f, .3f},
	      {-1, .3f},
	      {-1, -.3f},
	      {-.3f, -.3f},
	      {-.3f, -1},
	      {.3f, -1},
	      {.3f, -.3f},
	      {1, -.3f},
	      {1, .3f},
	      {.3f, .3f},
	      {.3f, 1}}},
	    {"bolt", {{.2f, 1}, {-.7f, -.1f}, {-.1f, -.1f}, {-.3f, -1}, {.7f, .25f}, {.1f, .25f}}},
	    {"shield",
	     {{-.9f, .8f},
	      {0, 1},
	      {.9f, .8f},
	      {.88f, .1f},
	      {.72f, -.35f},
	      {.42f, -.72f},
	      {0, -1},
	      {-.42f, -.72f},
	      {-.72f, -.35f},
	      {-.88f, .1f}}},
	    {"ribbon", {{-1, 1}, {1, 1}, {.86f, 0}, {1, -1}, {-1, -1}, {-.86f, 0}}},
	    {"flag", {{-1, 1}, {1, 1}, {1, -1}, {0, -.62f}, {-1, -1}}},
	    {"gem", {{-.55f, .8f}, {.55f, .8f}, {1, .3f}, {0, -1}, {-1, .3f}}},
	};
	if (auto found = fixed.find(layer.kind); found != fixed.end()) return found->second;
	int count = std::clamp(int(layer.number("points", 5)), 3, 60);
	if (layer.kind == "star") {
		float inner = layer.number("inner", .48f);
		return ring(count * 2, [&](int i) { return i % 2 ? inner : 1.f; });
	}
	if (layer.kind == "polygon") return ring(count, [](int) { return 1.f; });
	if (layer.kind == "heart") {
		Corners out;
		for (int i = 0; i < 36; ++i) {
			float t = float(i) * 2 * pi / 36, s = std::sin(t);
			out.push_back(
			    {s * s * s, (13 * std::cos(t) - 5 * std::cos(2 * t) - 2 * std::cos(3 * t) - std::cos(4 * t)) / 16});
		}
		return out;
	}
	return {};
}

// How far a place is from the edge: negative inside.
class Outline {
public:
	Outline(const Look::Layer& layer, Vec2 half, float round) : half(half), round(round) {
		round = std::min({round, half.x, half.y});
		if (layer.kind == "rect") {
			kind = Kind::Rect;
			this->round = round;
		} else if (layer.kind == "circle")
			kind = Kind::Ellipse;
		else {
			corners = cornersOf(layer);
			for (auto& c : corners) c = c * (half - Vec2 {round, round});
		}
	}
	bool known() const { return kind != Kind::Corners || !corners.empty(); }

	float distance(Vec2 p) const {
		if (kind == Kind::Rect) {
			Vec2 q {std::fabs(p.x) - half.x + round, std::fabs(p.y) - half.y + round};
			Vec2 out {std::max(q.x, 0.f), std::max(q.y, 0.f)};
			return out.length() + std::min(std::max(q.x, q.y), 0.f) - round;
		}
		if (kind == Kind::Ellipse) {
			if (half.x == half.y) return p.length() - half.x;
			Vec2 near {p.x / half.x, p.y / half.y}, slope {near.x / half.x, near.y / half.y};
			float k = near.length();
			return k < 1e-4f ? -std::min(half.x, half.y) : k * (k - 1) / slope.length();
		}
		return distanceTo(corners, p) - round;
	}

private:
	enum class Kind { Rect, Ellipse, Corners } kind = Kind::Corners;
	Vec2 half;
	float round;
	Corners corners;
};

float smooth(float part) {
	part = std::clamp(part, 0.f, 1.f);
	return part * part * (3 - 2 * part);
}

// The filling at a place measured from the shape's middle: "fill" from top to bottom, "across" from left to
// right, "radial" from the middle outwards.
class Filling {
public:
	Filling(const Look::Layer& layer, Vec2 half)
	    : half(half),
	      way(layer.has("radial")   ? 2
	          : layer.has("across") ? 1
	                                : 0),
	      gradient(layer.text(way == 2   ? "radial"
	                          : way == 1 ? "across"
	                                     : "fill")) {}
	bool any() const { return !gradient.empty(); }
	Color at(Vec2 p) const {
		if (way == 2) return gradient.at(Vec2 {p.x / half.x, p.y / half.y}.length());
		return gradient.at(way == 1 ? .5f + p.x / half.x / 2 : .5f - p.y / half.y / 2);
	}

private:
	Vec2 half;
	int way;
	Gradient gradient;
};

}  // namespace

float distanceTo(const std::vector<Vec2>& corners, Vec2 p) {
	float best = 1e18f, sign = 1;
	for (size_t i = 0, j = corners.size() - 1; i < corners.size(); j = i++) {
		Vec2 e = corners[j] - corners[i], w = p - corners[i];
		Vec2 b = w - e * std::clamp(w.dot(e) / std::max(e.dot(e), 1e-9f), 0.f, 1.f);
		best = std::min(best, b.dot(b));
		bool above = p.y >= corners[i].y, below = p.y<corners[j].y, left = e.x * w.y> e.y * w.x;
		if ((above && below && left) || (!above && !below && !left)) sign = -sign;
	}
	return sign * std::sqrt(best);
}

bool paintShape(const Look::Layer& layer, const Easel& e) {
	float z = e.zoom;
	Vec2 inset = layer.pair("inset") * z;
	Vec2 half = layer.has("size") ? layer.pair("size") * z * .5f : e.size * .5f - inset;
	if (layer.kind != "rect" && !layer.has("size") && !layer.has("fit")) half.x = half.y = std::min(half.x, half.y);
	half = {std::max(half.x, .1f), std::max(half.y, .1f)};
	Outline shape(layer, half, layer.number("round") * z);
	if (!shape.known()) return false;

	Vec2 middle = layer.pair("at") * e.stretch;
	Affine back = Affine::from(middle, layer.number("turn"), {1, 1}).inverse();
	Effect shadow = Effect::of(layer, "shadow"), glow = Effect::of(layer, "glow"), stroke = Effect::of(layer, "stroke");
	Effect lip = Effect::of(layer, "lip"), shine = Effect::of(layer, "shine"), dusk = Effect::of(layer, "dusk");
	Filling filling(layer, half);
	Gradient edge(layer.text("stroke").substr(0, layer.text("stroke").find('/')));
	float gloss = layer.number("gloss"), opacity = layer.number("alpha", 1);

	float around = std::max(shadow.width * 1.6f + std::fabs(shadow.shift), glow.width * 1.6f) * z + 2;
	float extent = layer.has("turn") ? half.length() : 0;
	Vec2 span = Vec2 {std::max(half.x, extent), std::max(half.y, extent)} + Vec2 {around, around};
	float lipHeight = lip.width * z;
	Vec2 raise {0, lipHeight / 2};
	Outline body(layer, {half.x, std::max(half.y - lipHeight / 2, .1f)}, layer.number("round") * z);

	auto coverage = [&](float d) { return std::clamp(.5f - d * e.density, 0.f, 1.f); };
	e.each({middle - span, middle + span}, [&](int x, int y, Vec2 place) {
		Vec2 p = back.apply(place);
		float d = shape.distance(p);
		auto lay = [&](Color c, float part) {
			if (part > 0 && c.a > 0) e.sheet.over(x, y, Sheet::of(c) * (part * opacity));
		};
		if (shadow.width > 0) {
			float w = shadow.width * z,
			      s = shape.distance(p + Vec2 {0, (shadow.shift ? shadow.shift : shadow.width / 3) * z});
			lay(shadow.color, smooth(.5f - s / (w * 2)));
		}
		if (glow.width > 0 && d > -1) {
			float fall = std::clamp(1 - d / (glow.width * z * 1.5f), 0.f, 1.f);
			lay(glow.color, fall * fall);
		}
		float inside = coverage(d);
		if (inside <= 0) return;
		if (lipHeight > 0) {
			lay(lip.color, inside);
			p = p - raise;
			d = body.distance(p);
			inside = coverage(d);
		}
		if (filling.any()) lay(filling.at(p), inside);
		if (gloss > 0) {  // light on the upper half, as on a sweet
			float top = (p.y / half.y + 1) / 2;
			float within = smooth((-d / z - 3) / 2);
			lay({1, 1, 1, gloss}, within * inside * (top > .52f ? .35f + .65f * (top - .52f) / .48f : 0));
		}
		// Light from above: a bright upper edge and a dark lower one.
		if (shine.width > 0 || dusk.width > 0) {
			float slope = body.distance(p + Vec2 {0, .5f}) - body.distance(p - Vec2 {0, .5f});
			if (shine.width > 0 && slope > 0) lay(shine.color, inside * slope * smooth(1 + d / (shine.width * z)));
			if (dusk.width > 0 && slope < 0) lay(dusk.color, inside * -slope * smooth(1 + d / (dusk.width * z)));
		}
		if (stroke.width > 0) {
			float outer = shape.distance(back.apply(place));
			float line = coverage(outer) * (1 - coverage(outer + stroke.width * z));
			lay(edge.at(.5f - back.apply(place).y / half.y / 2), line);
		}
	});
	return true;
}
