#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

#include "engine/core/math.h"

// Finished pixels, as the renderers take them: red, green, blue, opacity, a byte each. The first row is the top.
struct Bitmap {
	int width = 0, height = 0;
	std::vector<uint8_t> bytes;
	Vec2 offset;  // of a letter: from the pen's place on the line's upper edge to the upper left corner

	Bitmap() = default;
	Bitmap(int width, int height) : width(width), height(height), bytes(size_t(width) * size_t(height) * 4) {}
	uint8_t* at(int x, int y) { return &bytes[(size_t(y) * size_t(width) + size_t(x)) * 4]; }
	const uint8_t* at(int x, int y) const { return &bytes[(size_t(y) * size_t(width) + size_t(x)) * 4]; }
};

// Pixels while they are painted: layers go over one another without rounding, so that soft gradients stay soft.
class Sheet {
public:
	// Colours are multiplied by their opacity in here.
	struct Pixel {
		float r = 0, g = 0, b = 0, a = 0;
		Pixel operator*(float f) const { return {r * f, g * f, b * f, a * f}; }
		Pixel operator+(Pixel o) const { return {r + o.r, g + o.g, b + o.b, a + o.a}; }
	};
	static Pixel of(Color c) { return {c.r * c.a, c.g * c.a, c.b * c.a, c.a}; }

	Sheet(int width, int height) : width(width), height(height), pixels(size_t(width) * size_t(height)) {}
	explicit Sheet(const Bitmap& source);

	int width, height;
	Pixel& at(int x, int y) { return pixels[size_t(y) * size_t(width) + size_t(x)]; }
	const Pixel& at(int x, int y) const { return pixels[size_t(y) * size_t(width) + size_t(x)]; }
	void over(int x, int y, Pixel p) {
		Pixel& q = at(x, y);
		q = p + q * (1 - p.a);
	}
	void add(int x, int y, Pixel p) {  // light
		Pixel& q = at(x, y);
		q = {q.r + p.r, q.g + p.g, q.b + p.b, std::max(q.a, p.a)};
	}

	// Lays another sheet over this one: its middle at that place, turned (degrees, counter-clockwise) and scaled.
	// A negative width mirrors.
	void stamp(const Sheet& source, Vec2 middle, Vec2 scale, float degrees = 0, float opacity = 1);
	// Everything inside in one colour, spread by that many pixels and softened: shadows, glows and outlines.
	Sheet silhouette(Color color, float spread, float blur) const;
	void desaturate();
	// Twice as large, with edges as crisp as before: for emoji that are drawn larger than the font has them.
	Sheet doubled() const;

	// Transparent pixels take their neighbours' colour, so that nothing dark shines in when it is scaled.
	Bitmap finish() const;

private:
	Sheet halved() const;
	std::vector<Pixel> pixels;
};
