#include <cmath>

#include "engine/canvas/look_layer.h"

// Grounds seen from above. Each repeats without a seam after `period` units, in both directions; pictures that differ
// in their `seed` only still fit side by side, since a rim as wide as two stones is the same in all of them.
namespace {

float smooth(float from, float to, float value) {
	float t = std::clamp((value - from) / (to - from), 0.f, 1.f);
	return t * t * (3 - 2 * t);
}

Color mix(Color a, Color b, float part) {
	return {a.r + (b.r - a.r) * part, a.g + (b.g - a.g) * part, a.b + (b.b - a.b) * part, a.a + (b.a - a.a) * part};
}

// Lighter or darker: -1 to 1.
Color lit(Color c, float light) {
	return light > 0 ? mix(c, Color {1, .97f, .88f, c.a}, light) : mix(c, Color {.04f, .02f, .12f, c.a}, -light);
}

// Throws a number for each cell of a grid that begins again after its last one.
class Lattice {
public:
	Lattice(int columns, int rows, float seed, int rim = 2)
	    : columns(std::max(columns, 1)), rows(std::max(rows, 1)), rim(rim), seed(uint32_t(seed)) {}

	float operator()(int x, int y, uint32_t salt = 0) const {
		x = ((x % columns) + columns) % columns;
		y = ((y % rows) + rows) % rows;
		bool inner = x >= rim && x < columns - rim && y >= rim && y < rows - rim;
		uint32_t h = 2654435769u + uint32_t(x) * 374761393u + uint32_t(y) * 668265263u + salt * 2246822519u;
		if (inner) h += seed * 3266489917u;
		h = (h ^ (h >> 13)) * 1274126177u;
		h = (h ^ (h >> 15)) * 2246822519u;
		return float((h ^ (h >> 16)) & 0xffff) / 65535.f;
	}

private:
	int columns, rows, rim;
	uint32_t seed;
};

// Soft patches, 0 to 1, of about that size.
class Patches {
public:
	Patches(float period, float size, float seed)
	    : count(std::max(1, int(std::round(period / size)))),
	      step(period / float(count)),
	      throws(count, count, seed, 1) {}
	float at(Vec2 p, uint32_t salt = 0) const {
		Vec2 q = p / step;
		int x = int(std::floor(q.x)), y = int(std::floor(q.y));
		float fx = smooth(0, 1, q.x - float(x)), fy = smooth(0, 1, q.y - float(y));
		float low = throws(x, y, salt) + (throws(x + 1, y, salt) - throws(x, y, salt)) * fx;
		float top = throws(x, y + 1, salt) + (throws(x + 1, y + 1, salt) - throws(x, y + 1, salt)) * fx;
		return low + (top - low) * fy;
	}

private:
	int count;
	float step;
	Lattice throws;
};

// What all grounds are told.
struct Ground {
	Ground(const Look::Layer& layer, const Easel& e)
	    : easel(e),
	      period(layer.number("period", 360)),
	      seed(layer.number("seed")),
	      atop(layer.has("atop")),
	      opacity(layer.number("alpha", 1)),
	      fill(layer.text("fill", "#777777>#999999")),
	      gap(layer.color("gap", {.1f, .08f, .16f, 1})),
	      patches(period, layer.number("patches", 120), seed) {}

	// The colour for each place, whose 0,0 is the lower left corner of one period.
	template <class F>
	void paint(F&& color) const {
		easel.each(easel.area(), [&](int x, int y, Vec2 place) {
			float part = opacity * (atop ? easel.sheet.at(x, y).a : 1);
			if (part <= 0) return;
			Vec2 p = place / easel.zoom + Vec2 {period, period} * 2.5f;
			easel.sheet.over(x, y, Sheet::of(color(p)) * part);
		});
	}

	const Easel& easel;
	float period, seed;
	bool atop;
	float opacity;
	Gradient fill;
	Color gap;
	Patches patches;
};

// The two cells nearest to a place, in a grid of scattered points.
struct Cells {
	float border;  // how far the place is from the next cell, in cells
	Vec2 off;      // from its own cell's point
	float tone;    // a throw of that cell
};
Cells cellsAt(Vec2 q, const Lattice& throws, float scatter) {
	int cx = int(std::floor(q.x)), cy = int(std::floor(q.y));
	float best = 1e9f, next = 1e9f;
	Cells out {};
	Vec2 own, other;
	for (int y = cy - 1; y <= cy + 1; ++y)
		for (int x = cx - 1; x <= cx + 1; ++x) {
			Vec2 point {float(x) + .5f + (throws(x, y, 1) - .5f) * scatter,
			            float(y) + .5f + (throws(x, y, 2) - .5f) * scatter};
			Vec2 off = q - point;
			float far = off.dot(off);
			if (far < best) {
				next = best, other = own;
				best = far, own = point;
				out.off = off, out.tone = throws(x, y, 3);
			} else if (far < next) {
				next = far, other = point;
			}
		}
	out.border = (next - best) / (2 * std::max((other - own).length(), .01f));
	return out;
}

// Round stones set in earth: `size` of one, `gap` the colour between them, `joint` its width.
void cobbles(const Look::Layer& layer, const Easel& e) {
	Ground ground(layer, e);
	int count = std::max(3, int(std::round(ground.period / layer.number("size", 36))));
	float step = ground.period / float(count), joint = layer.number("joint", 3) / step,
	      scatter = layer.number("scatter", .7f);
	Lattice throws(count, count, ground.seed);
	ground.paint([&](Vec2 p) {
		Cells c = cellsAt(p / step, throws, scatter);
		Color stone = ground.fill.at(c.tone * .75f + ground.patches.at(p) * .25f);
		float in = c.border - joint * .5f, round = smooth(0, .24f, in);
		float light = (c.off.y * .55f - c.off.x * .2f) * (1.25f - round) + (round - 1) * .22f;
		return mix(ground.gap, lit(stone, std::clamp(light, -.6f, .35f)), smooth(-.01f, .05f, in));
	});
}

// Rows of boards, bricks or tiles: `size` of one, `shift` how far each row is moved on, `grain` of wood. With `chequer`
// the colours take turns.
void slabs(const Look::Layer& layer, const Easel& e) {
	Ground ground(layer, e);
	Vec2 size = layer.pair("size", {90, 45});
	int columns = std::max(1, int(std::round(ground.period / size.x))),
	    rows = std::max(1, int(std::round(ground.period / size.y)));
	Vec2 step {ground.period / float(columns), ground.period / float(rows)};
	float joint = layer.number("joint", 2), shift = layer.number("shift"), grain = layer.number("grain"),
	      round = layer.number("round", 2);
	bool chequer = layer.has("chequer");
	Lattice throws(columns, rows, ground.seed, 1);
	Patches fibres(ground.period / 8, 5, 0);
	ground.paint([&](Vec2 p) {
		int row = int(std::floor(p.y / step.y));
		float moved = p.x + std::fmod(float(row % rows) * shift, 1.f) * step.x;
		int column = int(std::floor(moved / step.x));
		Vec2 in {moved - float(column) * step.x, p.y - float(row) * step.y};  // the slab's own place
		Vec2 edge {std::min(in.x, step.x - in.x) - joint / 2 - round,
		           std::min(in.y, step.y - in.y) - joint / 2 - round};
		float inside = edge.x < 0 && edge.y < 0 ? round - edge.length() : round + std::min(edge.x, edge.y);
		float tone = chequer ? float((row + column) % 2) * .8f + throws(column, row) * .2f : throws(column, row);
		Color slab = ground.fill.at(tone * .8f + ground.patches.at(p) * .2f);
		float light = 0;
		if (grain > 0) {
			Vec2 along {p.x / 8, p.y + throws(column, row, 5) * 90};
			light -= grain * smooth(.35f, .95f, fibres.at(along));
		}
		if (inside < 2.5f && edge.y < edge.x) light += in.y > step.y / 2 ? .12f : -.16f;
		return mix(ground.gap, lit(slab, light), smooth(-.5f, .6f, inside));
	});
}

// Grass: darker and lighter patches, and blades of that `size`.
void turf(const Look::Layer& layer, const Easel& e) {
	Ground ground(layer, e);
	int count = std::max(3, int(std::round(ground.period / layer.number("size", 14))));
	float step = ground.period / float(count), strong = layer.number("blades", .3f);
	Lattice throws(count, count, ground.seed);
	Patches small(ground.period, 30, ground.seed);
	ground.paint([&](Vec2 p) {
		float tone = ground.patches.at(p) * .65f + small.at(p) * .35f;
		Vec2 q = p / step;
		int cx = int(std::floor(q.x)), cy = int(std::floor(q.y));
		float light = 0;
		for (int y = cy - 1; y <= cy; ++y)
			for (int x = cx - 1; x <= cx + 1; ++x) {
				Vec2 root {float(x) + throws(x, y, 1), float(y) + throws(x, y, 2) * .8f};
				float high = .5f + throws(x, y, 3) * .7f, up = (q.y - root.y) / high;
				if (up < 0 || up > 1) continue;
				float bend = (throws(x, y, 4) - .5f) * .7f * up * up;
				float off = std::fabs(q.x - root.x - bend) / (.11f * (1.05f - up));
				if (off < 1) light += (up - .25f) * strong * (1 - off * off) * (throws(x, y, 5) + .4f);
			}
		return lit(ground.fill.at(tone), std::clamp(light, -.4f, .4f));
	});
}

// Water with a net of light on it, in colour `gap`, whose meshes have that `size`.
void ripples(const Look::Layer& layer, const Easel& e) {
	Ground ground(layer, e);
	int count = std::max(3, int(std::round(ground.period / layer.number("size", 60))));
	float step = ground.period / float(count), width = layer.number("joint", 5) / step;
	Lattice throws(count, count, ground.seed);
	Patches bend(ground.period, 45, 0);
	ground.paint([&](Vec2 p) {
		Vec2 q = p / step + Vec2 {bend.at(p, 1) - .5f, bend.at(p, 2) - .5f} * .7f;
		float net = 1 - smooth(0, width, cellsAt(q, throws, .9f).border);
		return mix(ground.fill.at(ground.patches.at(p)), ground.gap.withAlpha(1),
		           net * net * ground.gap.a * (.35f + .65f * bend.at(p, 3)));
	});
}

// Earth, sand, chalk dust: patches in patches, with grains in colour `gap`.
void soil(const Look::Layer& layer, const Easel& e) {
	Ground ground(layer, e);
	int count = std::max(3, int(std::round(ground.period / layer.number("size", 9))));
	float step = ground.period / float(count), many = layer.number("many", .35f), rough = layer.number("rough", .2f);
	Lattice throws(count, count, ground.seed);
	Patches middle(ground.period, 36, ground.seed), small(ground.period, 10, ground.seed);
	ground.paint([&](Vec2 p) {
		float tone = ground.patches.at(p) * (.7f - rough) + middle.at(p) * .3f + small.at(p) * rough;
		Vec2 q = p / step;
		int x = int(std::floor(q.x)), y = int(std::floor(q.y));
		float grain = 0;
		if (throws(x, y, 4) < many) {
			Vec2 off = q - Vec2 {float(x) + .2f + throws(x, y, 1) * .6f, float(y) + .2f + throws(x, y, 2) * .6f};
			grain = (1 - smooth(.06f, .1f + throws(x, y, 3) * .14f, off.length())) * (.4f + .6f * throws(x, y, 5));
		}
		return mix(ground.fill.at(tone), ground.gap.withAlpha(1), grain * ground.gap.a);
	});
}

const std::map<std::string, void (*)(const Look::Layer&, const Easel&), std::less<>> grounds {
    {"cobbles", cobbles}, {"slabs", slabs}, {"turf", turf}, {"ripples", ripples}, {"soil", soil},
};

}  // namespace

bool isGround(std::string_view kind) {
	return grounds.contains(kind);
}

bool paintGround(const Look::Layer& layer, const Easel& easel) {
	auto found = grounds.find(layer.kind);
	if (found == grounds.end()) return false;
	Easel bounded = easel;
	bounded.inside = true;
	found->second(layer, bounded);
	return true;
}
