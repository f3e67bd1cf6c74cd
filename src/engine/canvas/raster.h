#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/canvas/painter.h"

class RasterPiece;

// Draws a painter's triangles into memory with all of the processor's cores: what a window shows without a graphics
// card, and what tests see. The same on every machine. It works in tiles and leaves alone those that come out as in the
// last drawing, so that a page costs what moves on it. For that, a picture has to keep its place in the atlas as long
// as its page lives.
class Raster {
public:
	using Area = Painter::Clip;

	// A window wants blue in the first byte and red in the third.
	Raster(int width, int height, bool blueFirst = false);
	~Raster();
	void draw(const Painter& painter, Atlas& atlas, Color background);
	const std::vector<Area>& changes() const { return changed; }  // what the last drawing drew anew
	const uint32_t* pixels() const { return target.data(); }
	Bitmap picture() const;
	const int width, height;

private:
	struct Tile;
	void upload(AtlasPage& page) const;
	void gather(const Painter& painter, const AtlasPage* white);
	void lay(const RasterPiece& piece);
	void draw(const Tile& tile);

	std::vector<uint32_t> target;
	const bool blueFirst;
	uint32_t back = 0;
	std::vector<RasterPiece> pieces;
	std::vector<Tile> tiles;
	std::vector<Area> changed;
};
