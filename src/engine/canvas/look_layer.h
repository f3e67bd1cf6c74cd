#pragma once

#include <algorithm>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/canvas/look.h"
#include "engine/core/math.h"

// One layer of a look as it was written: a kind, words, and what is said of it as name:value.
struct Look::Layer {
	std::string kind;
	std::vector<std::string> words;
	std::map<std::string, std::string, std::less<>> said;

	bool has(std::string_view name) const { return said.contains(name); }
	std::string_view text(std::string_view name, std::string_view missing = {}) const;
	float number(std::string_view name, float missing = 0) const;
	Vec2 pair(std::string_view name, Vec2 missing = {}) const;  // "10,20", or "10" for both
	Color color(std::string_view name, Color missing = {}) const;
};

// "gold/8/2": a colour, then up to two lengths.
struct Effect {
	Color color;
	float width = 0, shift = 0;
	static Effect of(const Look::Layer& layer, std::string_view name);
};

// "gold>amber>#802000": colours at equal distances.
class Gradient {
public:
	explicit Gradient(std::string_view text);
	Color at(float part) const;
	bool empty() const { return stops.empty(); }

private:
	std::vector<Color> stops;
};

// A layer's surroundings while it is painted. Lengths in canvas units, y up, 0,0 in the middle.
struct Easel {
	Sheet& sheet;
	Vec2 size;            // of the picture
	Vec2 stretch;         // places grow by this, for a size other than the native one
	float zoom;           // lengths grow by this
	float density;        // pixels in a unit
	bool inside = false;  // nothing is painted beyond the picture's rectangle

	Vec2 toPixel(Vec2 p) const {
		return {float(sheet.width) / 2 + p.x * density, float(sheet.height) / 2 - p.y * density};
	}
	Vec2 toUnit(int x, int y) const {
		return {(float(x) + .5f - float(sheet.width) / 2) / density,
		        (float(sheet.height) / 2 - float(y) - .5f) / density};
	}
	// Runs for every pixel of that rectangle: f(x, y, place in units).
	template <class F>
	void each(Rect area, F&& f) const {
		if (inside) {
			Rect all = this->area();
			area = {{std::max(area.min.x, all.min.x), std::max(area.min.y, all.min.y)},
			        {std::min(area.max.x, all.max.x), std::min(area.max.y, all.max.y)}};
		}
		Vec2 a = toPixel({area.min.x, area.max.y}), b = toPixel({area.max.x, area.min.y});
		int x0 = std::max(0, int(a.x) - 1), x1 = std::min(sheet.width, int(b.x) + 2);
		int y0 = std::max(0, int(a.y) - 1), y1 = std::min(sheet.height, int(b.y) + 2);
		inRows(y0, y1, size_t(std::max(0, x1 - x0)), [&](int y) {
			for (int x = x0; x < x1; ++x) f(x, y, toUnit(x, y));
		});
	}
	Rect area() const { return {size * -.5f, size * .5f}; }
};

// Runs for each row; rows of something large are shared among the processor's cores.
void inRows(int from, int to, size_t width, const std::function<void(int)>& row);
// From the edge of a shape with many corners; negative inside.
float distanceTo(const std::vector<Vec2>& corners, Vec2 place);

// Painted landscapes and lights, which end at the picture's edges. False when there is no such layer.
bool isScenery(std::string_view kind);
bool paintScenery(const Look::Layer& layer, const Easel& easel);
// Stones, boards, grass and water seen from above, which end there too.
bool isGround(std::string_view kind);
bool paintGround(const Look::Layer& layer, const Easel& easel);
// Plain and many-cornered shapes with their fillings and edges.
bool paintShape(const Look::Layer& layer, const Easel& easel);
