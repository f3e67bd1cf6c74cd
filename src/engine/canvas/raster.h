#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/canvas/painter.h"

// Draws a painter's triangles into memory with all of the processor's cores: what a window shows without a graphics
// card, and what tests see. The same on every machine.
class Raster {
public:
	// A window wants blue in the first byte and red in the third.
	Raster(int width, int height, bool blueFirst = false);
	~Raster();
	void draw(const Painter& painter, Atlas& atlas, Color background);
	const uint32_t* pixels() const { return target.data(); }
	Bitmap picture() const;
	const int width, height;

	struct Texture;
	struct Piece;

private:
	using Vertex = Painter::Vertex;
	void upload(AtlasPage& page) const;
	void add(const Painter::Batch& batch, const Vertex* corners, bool upright);
	bool covers(const Piece& piece) const;
	void drawRows(int from, int to);

	std::vector<uint32_t> target;
	const bool blueFirst;
	const AtlasPage* whitePage = nullptr;
	uint32_t back = 0;
	std::vector<Piece> pieces;
};
