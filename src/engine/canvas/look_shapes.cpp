#include <cmath>
#include <cstdio>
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

float distanceToLine(const Corners& places, Vec2 p) {
	float best = 1e18f;
	for (size_t i = 1; i < places.size(); ++i) {
		Vec2 e = places[i] - places[i - 1], w = p - places[i - 1];
		Vec2 b = w - e * std::clamp(w.dot(e) / std::max(e.dot(e), 1e-9f), 0.f, 1.f);
		best = std::min(best, b.dot(b));
	}
	return std::sqrt(best);
}

// "0,0/10,5/20,0!": a curve through all these places, with a corner at those marked "!".
struct Curve {
	std::vector<Vec2> places;
	Rect bounds;

	Curve(std::string_view via, bool closed) {
		std::vector<std::pair<Vec2, bool>> knots;
		for (size_t cut; !via.empty(); via.remove_prefix(std::min(via.size(), cut))) {
			cut = std::min(via.find('/'), via.size());
			Vec2 p;
			std::sscanf(std::string(via.substr(0, cut)).c_str(), "%f,%f", &p.x, &p.y);
			knots.emplace_back(p, cut > 0 && via[cut - 1] == '!');
			++cut;
		}
		int count = int(knots.size()), parts = closed ? count : count - 1;
		auto knot = [&](int i) { return knots[size_t(closed ? (i + count) % count : std::clamp(i, 0, count - 1))]; };
		auto slope = [&](int i) { return knot(i).second ? Vec2 {} : (knot(i + 1).first - knot(i - 1).first) * .5f; };
		constexpr int steps = 7;
		for (int i = 0; i < parts; ++i)
			for (int k = 0; k < steps; ++k) {
				float t = float(k) / steps, u = t * t, v = u * t;
				places.push_back(knot(i).first * (2 * v - 3 * u + 1) + slope(i) * (v - 2 * u + t) +
				                 knot(i + 1).first * (3 * u - 2 * v) + slope(i + 1) * (v - u));
			}
		if (!closed && count) places.push_back(knots.back().first);
		if (places.empty()) return;
		bounds = {places[0], places[0]};
		for (auto& p : places)
			bounds = {{std::min(bounds.min.x, p.x), std::min(bounds.min.y, p.y)},
			          {std::max(bounds.max.x, p.x), std::max(bounds.max.y, p.y)}};
	}
};

// How far a place is from the edge: negative inside.
class Outline {
public:
	Outline(const Look::Layer& layer, const Curve& curve, Vec2 half, float round) : half(half), round(round) {
		round = std::min({round, half.x, half.y});
		if (!curve.places.empty()) {
			if (layer.kind == "line") kind = Kind::Line;
			this->round = layer.kind == "line" ? round : 0;
			Vec2 span = curve.bounds.size() * .5f, room = half - Vec2 {this->round, this->round};
			Vec2 grow {room.x / std::max(span.x, .1f), room.y / std::max(span.y, .1f)};
			for (auto& p : curve.places) corners.push_back((p - curve.bounds.center()) * grow);
			return;
		}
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
		return (kind == Kind::Line ? distanceToLine(corners, p) : distanceTo(corners, p)) - round;
	}

private:
	enum class Kind { Rect, Ellipse, Corners, Line } kind = Kind::Corners;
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
	      way(layer.has("radial")   ? "radial"
	          : layer.has("across") ? "across"
	                                : "fill"),
	      gradient(layer.text(way)) {}
	bool any() const { return !gradient.empty(); }
	Color at(Vec2 p) const {
		if (way[0] == 'r') return gradient.at(Vec2 {p.x / half.x, p.y / half.y}.length());
		return gradient.at(way[0] == 'a' ? .5f + p.x / half.x / 2 : .5f - p.y / half.y / 2);
	}

private:
	Vec2 half;
	std::string_view way;
	Gradient gradient;
};

// One shape with everything that is said of it. Lengths are grown to the picture's size when it is made.
class Shape {
public:
	Shape(const Look::Layer& layer, const Easel& e, const Curve& curve, Vec2 middle, Vec2 half, float round)
	    : easel(e),
	      half(half),
	      middle(middle),
	      back(Affine::from(middle, layer.number("turn"), {1, 1}).inverse()),
	      turned(layer.has("turn")),
	      atop(layer.has("atop")),
	      opacity(layer.number("alpha", 1)),
	      gloss(layer.number("gloss")),
	      shadow(grown(layer, "shadow")),
	      glow(grown(layer, "glow")),
	      stroke(grown(layer, "stroke")),
	      lip(grown(layer, "lip")),
	      shine(grown(layer, "shine")),
	      dusk(grown(layer, "dusk")),
	      outer(layer, curve, half, round),
	      body(layer, curve, {half.x, std::max(half.y - lip.width / 2, .1f)}, round),
	      filling(layer, half),
	      edge(layer.text("stroke").substr(0, layer.text("stroke").find('/'))) {
		if (shadow.shift == 0) shadow.shift = shadow.width / 3;
	}
	bool known() const { return outer.known(); }

	void paint() const {
		float around = std::max(shadow.width * 1.6f + std::fabs(shadow.shift), glow.width * 1.6f) + 2;
		Vec2 span = (turned ? Vec2 {1, 1} * half.length() : half) + Vec2 {around, around};
		easel.each({middle - span, middle + span}, [&](int x, int y, Vec2 place) {
			Vec2 p = back.apply(place);
			float d = outer.distance(p);
			paintAround(x, y, p, d);
			if (coverage(d) <= 0) return;
			paintBody(x, y, p, d);
			if (stroke.width > 0)
				lay(x, y, edge.at(.5f - p.y / half.y / 2), coverage(d) * (1 - coverage(d + stroke.width)));
		});
	}

private:
	Effect grown(const Look::Layer& layer, std::string_view name) const {
		Effect e = Effect::of(layer, name);
		return {e.color, e.width * easel.zoom, e.shift * easel.zoom};
	}
	float coverage(float distance) const { return std::clamp(.5f - distance * easel.density, 0.f, 1.f); }
	void lay(int x, int y, Color c, float part) const {
		if (atop) part *= easel.sheet.at(x, y).a;
		if (part > 0 && c.a > 0) easel.sheet.over(x, y, Sheet::of(c) * (part * opacity));
	}

	void paintAround(int x, int y, Vec2 p, float d) const {
		if (shadow.width > 0)
			lay(x, y, shadow.color, smooth(.5f - outer.distance(p + Vec2 {0, shadow.shift}) / (shadow.width * 2)));
		if (glow.width > 0 && d > -1) {
			float fall = std::clamp(1 - d / (glow.width * 1.5f), 0.f, 1.f);
			lay(x, y, glow.color, fall * fall);
		}
	}

	void paintBody(int x, int y, Vec2 p, float d) const {
		float inside = coverage(d);
		if (lip.width > 0) {  // seen below the body, which lies higher
			lay(x, y, lip.color, inside);
			p.y -= lip.width / 2;
			d = body.distance(p);
			inside = coverage(d);
		}
		if (filling.any()) lay(x, y, filling.at(p), inside);
		if (gloss > 0) {  // light on the upper half, as on a sweet
			float up = (p.y / half.y + 1) / 2, within = smooth((-d / easel.zoom - 3) / 2);
			if (up > .52f) lay(x, y, {1, 1, 1, gloss}, within * inside * (.35f + .65f * (up - .52f) / .48f));
		}
		if (shine.width <= 0 && dusk.width <= 0) return;
		// Light from above: a bright upper edge and a dark lower one.
		float slope = body.distance(p + Vec2 {0, .5f}) - body.distance(p - Vec2 {0, .5f});
		const Effect& rim = slope > 0 ? shine : dusk;
		if (rim.width > 0) lay(x, y, rim.color, inside * std::fabs(slope) * smooth(1 + d / rim.width));
	}

	const Easel& easel;
	Vec2 half, middle;
	Affine back;
	bool turned, atop;
	float opacity, gloss;
	Effect shadow, glow, stroke, lip, shine, dusk;
	Outline outer, body;
	Filling filling;
	Gradient edge;
};

}  // namespace

float distanceTo(const std::vector<Vec2>& corners, Vec2 p) {
	float best = 1e18f, sign = 1;
	for (size_t i = 0, j = corners.size() - 1; i < corners.size(); j = i++) {
		Vec2 e = corners[j] - corners[i], w = p - corners[i];
		Vec2 b = w - e * std::clamp(w.dot(e) / std::max(e.dot(e), 1e-9f), 0.f, 1.f);
		best = std::min(best, b.dot(b));
		bool above = p.y >= corners[i].y;
		bool below = p.y < corners[j].y;
		bool left = e.x * w.y > e.y * w.x;
		if (above == below && below == left) sign = -sign;
	}
	return sign * std::sqrt(best);
}

bool paintShape(const Look::Layer& layer, const Easel& e) {
	Vec2 half = layer.has("size") ? layer.pair("size") * e.zoom * .5f : e.size * .5f - layer.pair("inset") * e.zoom;
	if (layer.kind != "rect" && !layer.has("size") && !layer.has("fit")) half.x = half.y = std::min(half.x, half.y);
	bool isLine = layer.kind == "line";
	float round = layer.number(isLine ? "width" : "round", isLine ? 8 : 0) * e.zoom * (isLine ? .5f : 1);
	Vec2 middle = layer.pair("at") * e.stretch;
	Curve curve(layer.text("via"), !isLine);
	if (!curve.places.empty()) {  // it says itself where and how large it is
		half = curve.bounds.size() * e.zoom * .5f + (isLine ? Vec2 {round, round} : Vec2 {});
		middle += curve.bounds.center() * e.zoom;
	}
	Shape shape(layer, e, curve, middle, {std::max(half.x, .1f), std::max(half.y, .1f)}, round);
	if (!shape.known()) return false;
	shape.paint();
	return true;
}
