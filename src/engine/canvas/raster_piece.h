#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/canvas/painter.h"

// A page of the atlas as the raster reads it: colours are multiplied by their opacity. A column and a row more than the
// page has, so that every pixel has a neighbour.
class RasterTexture {
public:
	using Area = Painter::Clip;

	RasterTexture(int width, int height);
	RasterTexture(const Bitmap& picture, bool blueFirst);
	void add(const AtlasPage::News& news, bool blueFirst);
	const uint32_t* row(int y) const { return &pixels[size_t(y) * size_t(width + 1)]; }
	bool isOpaque(const Area& part) const;  // false also when it isn't sure

	const uint64_t number;  // another page may lie at the same address later
	const int width, height;

private:
	static constexpr int block = 16;
	template <class F>
	static bool eachBlock(const Area& area, F&& call);  // until one answers false
	void addRows(const Bitmap& picture, int left, int top, int from, int to, bool blueFirst);
	void findOpaque(const Area& part);
	uint8_t& opaqueAt(int x, int y) { return opaque[size_t(y) * size_t(width / block + 1) + size_t(x)]; }
	std::unique_ptr<uint32_t[], void (*)(void*)> pixels;  // takes memory only where something was written
	std::vector<uint8_t> opaque;                          // blocks without a gap
};

// A triangle or an upright rectangle of the painter, ready to be drawn row by row. What changes over it, its place in
// the texture and its colour, does so evenly. A pixel comes out the same whichever part of the piece is drawn.
class RasterPiece {
public:
	using Area = Painter::Clip;
	using Vertex = Painter::Vertex;
	static constexpr int mostAtOnce = 64;  // columns that `draw` takes

	// Three corners; of a rectangle the upper left, upper right and lower right one, or mirrored. Without a texture it
	// has a plain colour.
	RasterPiece(const Vertex* corners, bool upright, const Painter::Batch& batch, const RasterTexture* texture,
	            bool blueFirst);
	const Area& area() const { return seen; }  // in whole pixels, cut off at the clip
	bool isEmpty() const { return seen.x0 >= seen.x1 || seen.y0 >= seen.y1; }
	uint64_t looks() const { return hash; }  // the same number for what looks the same
	bool hides(const Area& part) const;      // whether nothing below is seen there
	void draw(uint32_t* pixels, int width, const Area& part) const;

private:
	// A value at 0,0 and what a pixel to the right and one further down add to it.
	template <class T>
	struct Plane {
		T base {}, right {}, down {};
		T at(float x, float y) const { return base + right * x + down * y; }
	};
	using Shade = float __attribute__((vector_size(16)));
	using Two = uint16_t __attribute__((vector_size(16)));  // pixels, a number for each of their bytes

	void setLooks(const Vertex* corners);
	void findCopy();
	void drawRow(uint32_t* row, int y, int start, int from, int to) const;
	void copy(uint32_t* out, const uint32_t* in, int count, Two tint) const;
	template <class F>
	void blend(uint32_t* out, int from, int to, F&& top) const;
	template <class F>
	void sample(uint32_t* out, int y, int start, int from, int to, F&& tinted) const;
	template <class F>
	void sampleLevel(uint32_t* out, int64_t atU, int64_t atV, int from, int to, F&& tinted) const;
	Two mixRows(const uint32_t* upper, int atV) const;
	Two shadeAt(int x, int y) const;
	bool isRowEven() const { return !shade.right[0] && !shade.right[1] && !shade.right[2] && !shade.right[3]; }

	const RasterTexture* texture;
	bool additive, upright;
	bool asItIs = false;  // pixel on pixel, from `first` on
	int firstX = 0, firstY = 0;
	Area seen {};
	Vec2 corners[3];  // of a triangle, from top to bottom
	Plane<double> u, v;
	int lowU = 0, highU = 0, lowV = 0, highV = 0;  // no further in the texture
	Plane<Shade> shade;                            // 0 to 255, multiplied by its opacity
	uint64_t hash = 0;
};
