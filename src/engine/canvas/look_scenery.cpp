/*
 * Paints the layers of a landscape or light effect straight onto the sheet. paintScenery() finds
 * the painter by the layer's kind and hands it an easel limited to the picture; the painter reads
 * its settings, throws its dice and goes through pixels with each(), mostly by way of polygon(),
 * glow() or land(). Later strokes lie over earlier ones, so their order decides what hides what.
 * Rows may be painted by several threads at once, so dice are thrown outside the pixel functions,
 * which only read what they share.
 */
#include <cmath>
#include <random>

#include "engine/canvas/look_layer.h"

namespace {

using Corners = std::vector<Vec2>;
using Pixel = Sheet::Pixel;

// Rises from 0 at `from` to 1 at `to`, level at both ends. Swapped bounds make it fall: ramp(.15f,
// 0, .05f) gives about .74. The bounds must differ, as their distance is divided by.
float ramp(float from, float to, float value) {
	float t = std::clamp((value - from) / (to - from), 0.f, 1.f);
	return t * t * (3 - 2 * t);
}

// The same throws for the same seed on every machine.
class Dice {
public:
	// The fraction of a seed is dropped, so 7 and 7.9 throw alike. The first throws of such a
	// generator still follow the seed closely, hence they are discarded.
	explicit Dice(float seed) : dice(unsigned(seed) * 7919 + 17) { dice.discard(5); }
	// Made by hand, since the standard distributions may differ between libraries. The result can
	// be 0 but stays below 1.
	float operator()() { return float(dice() >> 5 & 0xffff) / 65536.f; }
	float operator()(float from, float to) { return from + (to - from) * (*this)(); }

private:
	std::minstd_rand dice;
};

// Takes no seed: the same cell gives the same value everywhere. Painters get different patterns by
// adding their seed to the coordinates. Unsigned arithmetic lets negative cells wrap.
float speck(int x, int y) {
	auto h = uint32_t(x) * 374761393u + uint32_t(y) * 668265263u;
	h = (h ^ (h >> 13)) * 1274126177u;
	return float((h ^ (h >> 16)) & 0xffff) / 65535.f;
}

float noise(float x, float y) {
	// Rounds down rather than towards 0, or the pattern would break where coordinates turn
	// negative.
	int ix = int(std::floor(x)), iy = int(std::floor(y));
	float fx = ramp(0, 1, x - float(ix)), fy = ramp(0, 1, y - float(iy));
	float top = speck(ix, iy) + (speck(ix + 1, iy) - speck(ix, iy)) * fx;
	float low = speck(ix, iy + 1) + (speck(ix + 1, iy + 1) - speck(ix, iy + 1)) * fx;
	return top + (low - top) * fy;
}

// Clouds, smoke and rock: noise upon noise.
float billow(float x, float y, int rounds = 5) {
	// Rounds weigh .5, .25, .125 and so on, so five reach .97 at most and three .875; thresholds
	// elsewhere count on a middle a little below .5. The odd factors and shifts keep the grids of
	// the rounds from lining up.
	float sum = 0, size = .5f;
	for (int i = 0; i < rounds; ++i, size /= 2, x = x * 2.03f + 11, y = y * 2.01f + 7) sum += noise(x, y) * size;
	return sum;
}

// `color` may run on several threads at once and is asked only where the shape covers something.
void polygon(const Easel& e, const Corners& corners, const std::function<Color(Vec2)>& color) {
	Rect box {{1e9f, 1e9f}, {-1e9f, -1e9f}};
	for (Vec2 c : corners) {
		box.min = {std::min(box.min.x, c.x), std::min(box.min.y, c.y)};
		box.max = {std::max(box.max.x, c.x), std::max(box.max.y, c.y)};
	}
	e.each(box, [&](int x, int y, Vec2 p) {
		// Softens the edge over one pixel: half a pixel inside counts fully, the edge itself half,
		// half a pixel outside not at all.
		float inside = std::clamp(.5f - distanceTo(corners, p) * e.density, 0.f, 1.f);
		if (inside > 0) e.sheet.over(x, y, Sheet::of(color(p)) * inside);
	});
}

// Where more sky may follow above the picture, light ends softly: within that distance of the edge.
void glow(const Easel& e, Vec2 at, float radius, Color color, float fade = 0) {
	Pixel light = Sheet::of(color);
	e.each({at - Vec2 {radius, radius}, at + Vec2 {radius, radius}}, [&](int x, int y, Vec2 p) {
		// Light falls with the cube of the nearness: halfway out an eighth is left.
		float far = 1 - (p - at).length() / radius;
		if (far <= 0) return;
		float kept = fade > 0 ? ramp(0, fade, e.size.y / 2 - p.y) : 1;
		e.sheet.add(x, y, light * (far * far * far * kept));
	});
}

// Height of a wavy land at x, from the middle of the picture.
struct Ridge {
	// Lengths are written for a picture 720 high. `high` is a share of the height from below: .3
	// puts the base a fifth of the height under the middle. Places across go by a width of 1280
	// instead.
	Ridge(const Look::Layer& layer, const Easel& e)
	    : unit(e.size.y / 720),
	      base((layer.number("high", .3f) - .5f) * e.size.y),
	      rough(layer.number("rough", 40) * unit),
	      hill(layer.number("hill") * unit),
	      hillAt(layer.number("hillat") * e.size.x / 1280),  // where `at` puts what stands on it
	      wide(layer.number("wide", 420) * std::max(unit, e.size.x / 1280)),
	      seed(layer.number("seed", 1) * 13.7f) {}
	// With `rough` at 40 the waves reach from about -36 to +39 units around the base. The hill has
	// fallen to 37% at a distance of `wide` from its top.
	float at(float x) const {
		float far = (x - hillAt) / wide;
		return base + (billow(x / (260 * unit) + seed, seed, 4) - .45f) * 2 * rough + hill * std::exp(-far * far);
	}
	float unit, base, rough, hill, hillAt, wide, seed;
};

// --- the layers ---

void stars(const Look::Layer& layer, const Easel& e) {
	Dice roll(layer.number("seed", 7));
	float unit = e.size.y / 720, lowest = layer.number("above", 0);
	Color tints[] {{1, .96f, .86f, 1}, {.8f, .88f, 1, 1}, {1, .85f, .95f, 1}};
	for (int i = 0, count = int(layer.number("count", 160)); i < count; ++i) {
		// Braces fix the order of the throws, x before y; as arguments in parentheses they could
		// be thrown in either order and the same seed might give another sky.
		Vec2 at {(roll() - .5f) * e.size.x, (lowest + roll() * (1 - lowest) - .5f) * e.size.y};
		// The cube keeps most stars small: a throw of .5 gives a radius of 1.8 units, one near 1
		// gives 5.7.
		float big = roll(), r = (1.2f + big * big * big * 4.5f) * unit;
		Color tint = tints[i % 3].withAlpha(roll(.35f, 1));
		glow(e, at, r * 1.6f, tint);
		// About 7 in 100 go on. No dice are thrown after this, so the stars that follow don't
		// depend on it.
		if (big < .93f) continue;
		for (Vec2 way : {Vec2 {1, 0}, Vec2 {0, 1}}) {  // the brightest ones sparkle
			Vec2 arm = way * r * 5 + Vec2 {unit, unit} * .9f;
			e.each({at - arm, at + arm}, [&](int x, int y, Vec2 p) {
				float along = std::fabs((p - at).dot(way)) / (r * 5),
				      off = std::fabs((p - at).dot({way.y, way.x})) / unit;
				if (along < 1 && off < 1) e.sheet.add(x, y, Sheet::of(tint) * ((1 - along) * (1 - along) * (1 - off)));
			});
		}
	}
}

void moon(const Look::Layer& layer, const Easel& e) {
	float unit = e.size.y / 720, r = layer.number("size", 110) * unit / 2;
	Vec2 at = layer.pair("at") * e.stretch;
	Color color = layer.color("fill", {1, .95f, .8f, 1});
	// Both halos come before the disc, which then covers their bright middle.
	glow(e, at, r * 5, color.withAlpha(.28f));
	glow(e, at, r * 2.2f, color.withAlpha(.35f));
	float bite = layer.number("bite");  // of a crescent
	Vec2 shadow = at + Vec2 {r * .55f, r * .28f};
	e.each({at - Vec2 {r, r}, at + Vec2 {r, r}}, [&](int x, int y, Vec2 p) {
		float inside = std::clamp(.5f - ((p - at).length() - r) * e.density, 0.f, 1.f);
		// Cuts away a second circle, up and to the right, with `bite` as its radius in moon radii.
		// At 1 the crescent is about .62 of a radius thick on the lower left.
		if (bite > 0) inside *= std::clamp(.5f + ((p - shadow).length() - r * bite) * e.density, 0.f, 1.f);
		// Taken from the place in the picture, not from the moon's centre, so a moon that is moved
		// shows other spots.
		float spots = ramp(.52f, .7f, billow(p.x / r * 1.4f + 3, p.y / r * 1.4f, 3));
		float dark = 1 - spots * .1f - ramp(.5f, 1.1f, (p - at).length() / r) * .06f;
		e.sheet.over(x, y, Sheet::of({color.r * dark, color.g * dark, color.b * (dark * .97f), 1}) * inside);
	});
}

void clouds(const Look::Layer& layer, const Easel& e) {
	Gradient fill(layer.text("fill", "#ffffff@.3"));
	float unit = e.size.y / 720, seed = layer.number("seed", 3) * 31, scale = layer.number("size", 260) * unit;
	float from = layer.number("from", 0), to = layer.number("to", 1), cover = layer.number("cover", .5f);
	e.each(e.area(), [&](int x, int y, Vec2 p) {
		float high = p.y / e.size.y + .5f;
		// Fades over 35% of the band at each end: from 0 to 1, clouds are at full strength between
		// .35 and .65 of the height.
		float band = ramp(from, from + (to - from) * .35f, high) * (1 - ramp(to - (to - from) * .35f, to, high));
		if (band <= 0) return;
		// One noise bends the coordinates of the next, which curls the clouds. Height is scaled
		// more than width, which flattens them.
		float bend = billow(p.x / scale * .7f + seed, p.y / scale * 2 + seed, 3);
		float thick = billow(p.x / scale + bend * 1.4f + seed, p.y / scale * 2.6f + bend, 5);
		// More `cover` lowers the threshold: at .5 clouds begin at a thickness of .26 and are full
		// at .68.
		float part = ramp(1 - cover - .12f, 1 - cover + .3f, thick + .12f) * band;
		if (part > 0) e.sheet.over(x, y, Sheet::of(fill.at(1 - ramp(.4f, .8f, thick))) * part);
	});
}

void aurora(const Look::Layer& layer, const Easel& e) {
	Gradient fill(layer.text("fill", "#5affc8@.5>#7a5aff@.4"));
	float unit = e.size.y / 720, seed = layer.number("seed", 5) * 17, high = layer.number("high", .7f);
	e.each(e.area(), [&](int x, int y, Vec2 p) {
		float wave = billow(p.x / (420 * unit) + seed, seed, 3);
		// The lower edge waves around `high`; the curtain reaches 230 units up from there, and a
		// little below it for a soft hem.
		float lower = (high - .5f + (wave - .45f) * .45f) * e.size.y, up = (p.y - lower) / (230 * unit);
		if (up < -.08f || up > 1) return;
		// Noise that changes every 16 units across but only every 600 upwards makes upright
		// streaks.
		float rays = .45f + .55f * noise(p.x / (16 * unit) + wave * 30, seed + p.y / (600 * unit));
		float light = ramp(-.08f, .05f, up) * (1 - up) * (1 - up) * rays;
		e.sheet.add(x, y, Sheet::of(fill.at(up)) * light);
	});
}

// Everything below the ridge; the colour is told the place and the height of the ridge above it.
void land(const Easel& e, const Ridge& ridge, const std::function<Color(Vec2, float)>& color, const Effect& rim = {}) {
	// The ridge is worked out once for each column, as its noise would be costly for each pixel.
	// The threads only read the result.
	std::vector<float> tops(size_t(e.sheet.width) + 1);
	for (int x = 0; x <= e.sheet.width; ++x) tops[size_t(x)] = ridge.at(e.toUnit(x, 0).x);
	e.each(e.area(), [&](int x, int y, Vec2 p) {
		float depth = tops[size_t(x)] - p.y, inside = std::clamp(.5f + depth * e.density, 0.f, 1.f);
		if (inside <= 0) return;
		e.sheet.over(x, y, Sheet::of(color(p, tops[size_t(x)])) * inside);
		// The rim is strongest at the ridge and gone at its width below; `inside` softens it with
		// the land's edge.
		if (rim.width > 0) e.sheet.add(x, y, Sheet::of(rim.color) * (inside * ramp(rim.width * ridge.unit, 0, depth)));
	});
}

void hills(const Look::Layer& layer, const Easel& e) {
	Ridge ridge(layer, e);
	Gradient fill(layer.text("fill", "#241a55>#140c33"));
	Dice roll(layer.number("seed", 1) + 50);
	float trees = layer.number("trees") * ridge.unit;
	auto color = [&](Vec2 p, float top) { return fill.at((top - p.y) / (e.size.y * .4f)); };
	// Trees go first, so that the land covers their feet, which stand 4 units under the ridge.
	// Without trees the step would be 0 and the loop endless.
	if (trees > 0)
		for (float x = -e.size.x / 2; x < e.size.x / 2; x += trees * roll(.22f, .6f)) {
			float h = trees * roll(.55f, 1.1f), w = h * roll(.17f, .24f), foot = ridge.at(x) - 4 * ridge.unit;
			Corners fir {{x, foot + h}};
			for (int step = 1; step <= 4; ++step) {  // branches on both sides
				float y = foot + h * (1 - float(step) / 4.3f), out = w * float(step) / 4;
				fir.push_back({x + out, y});
				if (step < 4) fir.push_back({x + out * .55f, y + h * .03f});
			}
			// Mirrors the right half from the bottom up and leaves out the tip, which both share:
			// 8 corners become 15.
			for (size_t i = fir.size(); i-- > 1;) fir.push_back({2 * x - fir[i].x, fir[i].y});
			polygon(e, fir, [&](Vec2 p) { return color(p, foot + h * .5f); });
		}
	land(e, ridge, color, Effect::of(layer, "rim"));
}

void house(const Easel& e, Dice& roll, Vec2 foot, float width, float high, bool tower, const Gradient& fill,
           Color window) {
	// House and town share the dice, so a throw added or left out here changes everything further
	// right.
	float w = width / 2, roof = width * (tower ? roll(1.1f, 1.9f) : roll(.45f, .85f)), eaves = w * 1.14f;
	float lean = roll(-.05f, .05f) * high;
	float top = foot.y + high;
	auto wall = [&](Vec2 p) { return fill.at(.35f + .65f * std::clamp((top - p.y) / (high + 1), 0.f, 1.f)); };
	// The walls go a full width below the foot, so no gap opens where the ridge slopes.
	polygon(e,
	        {{foot.x - w, foot.y - width},
	         {foot.x - w + lean * .5f, top},
	         {foot.x + w + lean * .5f, top},
	         {foot.x + w, foot.y - width}},
	        wall);
	// The chimney comes before the roof, which covers its base. Towers don't throw for one.
	if (!tower && roll() < .6f) {
		float c = foot.x + w * roll(-.6f, .6f) + lean;
		polygon(e,
		        {{c - w * .12f, top},
		         {c - w * .12f, top + roof * .95f},
		         {c + w * .12f, top + roof * .95f},
		         {c + w * .12f, top}},
		        wall);
	}
	float tip = foot.x + lean * 1.4f + (tower ? 0 : w * roll(-.15f, .15f));
	// A tower's roof curves inwards: at 62% of its height it is only 16% of the half width to each
	// side. Houses get a plain triangle instead.
	Corners cap {{foot.x - eaves + lean * .5f, top},
	             {tip - w * .16f, top + roof * .62f},
	             {tip, top + roof},
	             {tip + w * .16f, top + roof * .62f},
	             {foot.x + eaves + lean * .5f, top}};
	if (!tower) cap = {{foot.x - eaves + lean * .5f, top}, {tip, top + roof}, {foot.x + eaves + lean * .5f, top}};
	Color lit = fill.at(0), dark = fill.at(.3f);
	polygon(e, cap, [&](Vec2 p) { return p.x > tip + (top + roof - p.y) * .08f ? dark : lit; });

	// A house 46 wide and 50 high has panes of 7.8, hence one column and two rows.
	float pane = std::min(width * .17f, high * .22f);
	int columns = std::max(1, int(width / (pane * 3.2f))), rows = std::max(1, int(high / (pane * 3)));
	for (int row = 0; row < rows; ++row)
		for (int column = 0; column < columns; ++column) {
			if (roll() < .42f) continue;
			Vec2 at {foot.x + (float(column) - float(columns - 1) / 2) * pane * 2.7f,
			         top - pane * (1.7f + float(row) * 2.8f)};
			float bright = roll(.55f, 1);
			Corners arch {{at.x - pane * .5f, at.y - pane * .8f},
			              {at.x - pane * .5f, at.y + pane * .3f},
			              {at.x, at.y + pane * .8f},
			              {at.x + pane * .5f, at.y + pane * .3f},
			              {at.x + pane * .5f, at.y - pane * .8f}};
			// The shine lies on the wall and under the pane that is painted next.
			glow(e, at, pane * 3.4f, window.withAlpha(.3f * bright));
			polygon(e, arch, [&](Vec2 p) {
				// Grows from nearly 0 at the top of the pane to .4 at the bottom, where green
				// falls to 84% and blue to 60%: the light gets redder downwards.
				float low = std::clamp((at.y - p.y) / pane * .3f + .25f, 0.f, .4f);
				return Color {window.r * bright, window.g * bright * (1 - low * .4f), window.b * bright * (1 - low), 1};
			});
		}
}

// Crooked houses and pointed towers up a hill, with light in the windows.
void town(const Look::Layer& layer, const Easel& e) {
	Ridge ridge(layer, e);
	Gradient fill(layer.text("fill", "#4a3a8f>#1c1245"));
	Color window = layer.color("light", {1, .78f, .35f, 1});
	Dice roll(layer.number("seed", 1) + 9);
	float size = layer.number("size", 46) * ridge.unit, from = layer.number("from", -.5f), to = layer.number("to", .5f);
	float towers = layer.number("towers", .2f);
	// The land comes first; the houses then stand in front of it, each over the edge of the one to
	// its left.
	land(e, ridge, [&](Vec2, float) { return fill.at(1); });
	// `from` and `to` are shares of the width counted from the middle, so -.5 is the left edge.
	// The last house may reach past `to`.
	for (float x = from * e.size.x; x < to * e.size.x;) {
		float width = size * roll(.7f, 1.3f);
		bool tower = roll() < towers;
		float high = tower ? size * roll(2, 3.6f) : size * roll(.6f, 1.5f);
		if (tower) width *= .72f;
		house(e, roll, {x + width / 2, ridge.at(x + width / 2)}, width, high, tower, fill, window);
		x += width * roll(.72f, .92f);  // they lean on each other: no sky in between
	}
}

// A lighthouse with its beams; `at` is its foot. The tower reaches on below: houses or a hill stand before it, whose
// height varies with the width of the picture.
void lighthouse(const Look::Layer& layer, const Easel& e) {
	float unit = e.size.y / 720, high = layer.number("size", 260) * unit, w = high * .1f;
	Vec2 foot = layer.pair("at") * e.stretch, lamp = foot + Vec2 {0, high * .9f};
	Color light = layer.color("light", {1, .85f, .5f, 1});
	Gradient fill(layer.text("fill", "#d9c8ff>#5a479e"));
	float reach = e.size.x * .75f, tilt = layer.number("tilt", 6) * .01745f, fade = 70 * unit;
	e.each(e.area(), [&](int x, int y, Vec2 p) {
		Vec2 d = p - lamp;
		float far = d.length() / reach;
		if (far >= 1) return;
		// Using the distance to the side without its sign gives two mirrored beams. They climb
		// outwards by `tilt`: 6 degrees are about 10 units up for each 100 across.
		float up = std::fabs(std::fabs(std::atan2(d.y + std::fabs(d.x) * -tilt, std::fabs(d.x))));
		// Full on the beam's axis and gone .15 radians, or 8.6 degrees, away from it; weaker with
		// the square of the nearness.
		float beam = ramp(.15f, 0, up) * (1 - far) * (1 - far) * .62f;
		beam *= ramp(0, fade, e.size.y / 2 - p.y);
		if (beam > .002f) e.sheet.add(x, y, Sheet::of(light) * beam);
	});
	glow(e, lamp, high * 1.1f, light.withAlpha(.55f), fade);
	auto bar = [&](float y0, float y1, float w0, float w1, const std::function<Color(Vec2)>& color) {
		polygon(e,
		        {{foot.x - w0, foot.y + y0},
		         {foot.x - w1, foot.y + y1},
		         {foot.x + w1, foot.y + y1},
		         {foot.x + w0, foot.y + y0}},
		        color);
	};
	bar(-high * .7f, high * .8f, w * 1.38f, w * .68f, [&](Vec2 p) {
		float up = (p.y - foot.y) / high, side = std::clamp(.5f + (p.x - foot.x) / w * .5f, 0.f, 1.f);
		Color c = fill.at(side * .8f);
		// Bands take turns every 1/6.2 of the height, 42 units for a tower of 260.
		if (int(std::floor(up * 6.2f + 8)) % 2 == 0) c = {c.r * .72f, c.g * .38f, c.b * .55f, 1};
		float dark = 1 - .4f * ramp(.14f, -.1f, up);  // what stands before it keeps the light away
		return Color {c.r * dark, c.g * dark, c.b * dark, 1};
	});
	Color stone = fill.at(.75f);
	bar(high * .8f, high * .83f, w * .98f, w * .98f, [&](Vec2) { return stone; });
	bar(high * .83f, high * .96f, w * .56f, w * .56f, [&](Vec2) { return Color {1, .97f, .8f, 1}; });
	for (float side : {-.56f, -.19f, .19f, .56f})
		polygon(e,
		        {{foot.x + w * (side - .05f), foot.y + high * .83f},
		         {foot.x + w * (side - .05f), foot.y + high * .96f},
		         {foot.x + w * (side + .05f), foot.y + high * .96f},
		         {foot.x + w * (side + .05f), foot.y + high * .83f}},
		        [&](Vec2) { return stone; });
	// Begins slightly below the top of the lamp room, so no sky shows between them.
	polygon(e,
	        {{foot.x - w * .85f, foot.y + high * .955f},
	         {foot.x, foot.y + high * 1.1f},
	         {foot.x + w * .85f, foot.y + high * .955f}},
	        [&](Vec2 p) {
		        return p.x > foot.x ? Color {.45f, .16f, .36f, 1} : Color {.72f, .27f, .45f, 1};
	        });
	// Painted last, so that the lamp outshines the posts and the roof.
	glow(e, lamp, high * .3f, light.withAlpha(.9f));
}

void mist(const Look::Layer& layer, const Easel& e) {
	Color color = layer.color("fill", {.6f, .55f, 1, .35f});
	float unit = e.size.y / 720, high = layer.number("high", .25f), seed = layer.number("seed", 2) * 23;
	float middle = (high - .5f) * e.size.y, thick = layer.number("size", 120) * unit;
	// The noise moves the band by at most .4 of its thickness, so 1.4 to each side holds all of
	// it.
	e.each({{-e.size.x / 2, middle - thick * 1.4f}, {e.size.x / 2, middle + thick * 1.4f}}, [&](int x, int y, Vec2 p) {
		float off = (p.y - middle) / thick + (billow(p.x / (300 * unit) + seed, seed, 3) - .5f) * .8f;
		float part =
		    std::max(0.f, 1 - off * off) * ramp(.2f, .75f, billow(p.x / (220 * unit) + seed, p.y / (70 * unit), 4));
		if (part > 0) e.sheet.over(x, y, Sheet::of(color) * part);
	});
}

// Fireflies, sparks, dust in the light.
void motes(const Look::Layer& layer, const Easel& e) {
	Dice roll(layer.number("seed", 11));
	Color color = layer.color("fill", {1, .85f, .45f, 1});
	float unit = e.size.y / 720, from = layer.number("from", 0), to = layer.number("to", 1),
	      size = layer.number("size", 9) * unit;
	for (int i = 0, count = int(layer.number("count", 40)); i < count; ++i) {
		Vec2 at {(roll() - .5f) * e.size.x, (roll(from, to) - .5f) * e.size.y};
		float r = size * roll(.35f, 1.4f);
		glow(e, at, r, color.withAlpha(color.a * roll(.3f, .9f)));
		// A pale core of a third of the radius makes the mote look hot inside its coloured halo.
		glow(e, at, r * .35f, Color {1, 1, .9f, color.a});
	}
}

// Light from one place in all directions, behind rewards and heroes.
void rays(const Look::Layer& layer, const Easel& e) {
	Color color = layer.color("fill", {1, .9f, .6f, .5f});
	Vec2 at = layer.pair("at") * e.stretch;
	// `size` is a diameter; without it the rays end at the nearer pair of edges when centred.
	float radius = layer.has("size") ? layer.number("size") * e.zoom / 2 : std::min(e.size.x, e.size.y) / 2;
	int count = int(layer.number("points", 12));
	e.each({at - Vec2 {radius, radius}, at + Vec2 {radius, radius}}, [&](int x, int y, Vec2 p) {
		Vec2 d = p - at;
		float far = d.length() / radius;
		if (far >= 1) return;
		// Counts in rays instead of degrees. The number of rays is whole, so nothing shows where
		// the angle jumps from half a turn to minus half. With 12 rays, a `turn` of 30 looks like
		// 0.
		float turn = std::atan2(d.y, d.x) / 6.2831853f * float(count) + layer.number("turn") / 360 * float(count);
		float edge = std::fabs(turn - std::floor(turn) - .5f) * 2;  // 0 in the middle of a ray
		// Near the centre rays are narrower than pixels, so their edges blur up to .5 there; 100
		// units out it is about .18.
		float soft = std::min(.5f, 12 / (d.length() + 1) + .06f);
		float part = ramp(.5f + soft, .5f - soft, edge) * (1 - far) * ramp(0, .12f, far);
		e.sheet.over(x, y, Sheet::of(color) * part);
	});
}

void vignette(const Look::Layer& layer, const Easel& e) {
	Color color = layer.color("fill", {.03f, .01f, .1f, .6f});
	e.each(e.area(), [&](int x, int y, Vec2 p) {
		Vec2 d {p.x / e.size.x * 2, p.y / e.size.y * 2};
		// Measured in half widths and half heights, so it follows the picture's shape: about .32
		// in the middle of an edge and .97 in a corner.
		float part = ramp(.7f, 1.5f, d.length());
		if (part > 0) e.sheet.over(x, y, Sheet::of(color) * part);
	});
}

// A painter is reached only through its name here. The open comparison allows a search by
// string_view without making a string.
const std::map<std::string, void (*)(const Look::Layer&, const Easel&), std::less<>> layers {
    {"stars", stars}, {"moon", moon}, {"clouds", clouds},     {"aurora", aurora},
    {"hills", hills}, {"town", town}, {"mist", mist},         {"lighthouse", lighthouse},
    {"motes", motes}, {"rays", rays}, {"vignette", vignette},
};

}  // namespace

bool isScenery(std::string_view kind) {
	return layers.contains(kind);
}

bool paintScenery(const Look::Layer& layer, const Easel& easel) {
	auto found = layers.find(layer.kind);
	if (found == layers.end()) return false;
	// The copy still paints on the same sheet; it only makes each() stop at the picture's edges,
	// whatever area a painter asks for.
	Easel bounded = easel;
	bounded.inside = true;
	found->second(layer, bounded);
	return true;
}
