/*
 * Turns a painter's batches into pieces, sorts these into tiles and draws the tiles that changed.
 * A drawing first brings new pictures into the textures, since pieces point to them, then gathers
 * the pieces in painting order. Meanwhile each tile mixes a hash of what is seen in it; one that
 * equals the last drawing's keeps its pixels. The others are shared out among threads, which need
 * no locks because tiles don't overlap.
 */
#include "engine/canvas/raster.h"

#include <algorithm>
#include <cstring>

#include "engine/canvas/raster_piece.h"
#include "engine/canvas/workers.h"

// So small that all its layers are laid over one another in the fastest memory.
struct Raster::Tile {
	static constexpr int width = RasterPiece::mostAtOnce, height = 32;
	Area area;
	std::vector<uint32_t> pieces {};  // from the lowest that is seen
	bool isCovered = false;           // the lowest leaves nothing of the background
	uint64_t looks = 0, drawn = 0;    // stand for all that is seen in it, now and in the last drawing

	void clear(uint64_t background) {
		pieces.clear();
		isCovered = false;
		looks = background;
	}
	void add(size_t index, const RasterPiece& piece) {
		// What lies below can't be seen, so it leaves the hash as well: a change behind an opaque
		// panel draws nothing anew.
		if (piece.hides(area)) clear(0), isCovered = true;
		pieces.push_back(uint32_t(index));
		// Multiplying after each piece makes the order count, so two pieces that change places
		// give another hash.
		looks = (looks ^ piece.looks()) * 0x9e3779b97f4a7c15;
		looks ^= looks >> 32;
	}
};

Raster::Raster(int width, int height, bool blueFirst)
    : width(width), height(height), target(size_t(width) * size_t(height)), blueFirst(blueFirst) {
	// Row by row from the left: lay() computes a tile's index from this order, and draw() joins
	// neighbours by it.
	for (int y = 0; y < height; y += Tile::height)
		for (int x = 0; x < width; x += Tile::width)
			tiles.push_back({{x, y, std::min(x + Tile::width, width), std::min(y + Tile::height, height)}});
}
Raster::~Raster() = default;

void Raster::upload(AtlasPage& page) const {
	if (!page.texture) page.texture = std::make_shared<RasterTexture>(page.width, page.height);
	for (auto& news : page.news) static_cast<RasterTexture*>(page.texture.get())->add(news, blueFirst);
	page.news.clear();
}

// Two triangles that are one: its corners, clockwise from the first, are 0, 1, 2 and 5.
static bool isUpright(const Painter::Vertex* v) {
	auto same = [&](int i, int j) { return std::memcmp(&v[i].r, &v[j].r, 4) == 0; };
	return v[0].y == v[1].y && v[1].x == v[2].x && v[2].y == v[5].y && v[5].x == v[0].x && v[3].x == v[0].x &&
	       v[3].y == v[0].y && v[4].x == v[2].x && v[4].y == v[2].y &&
	       ((same(0, 1) && same(2, 5)) || (same(0, 5) && same(1, 2)));
}

void Raster::gather(const Painter& painter, const AtlasPage* white) {
	pieces.clear();
	for (auto& tile : tiles) tile.clear(back);
	for (auto& batch : painter.batches()) {
		const Painter::Vertex* v = &painter.vertices()[batch.first];
		for (size_t i = 0; i + 2 < batch.count;) {
			bool upright = i + 6 <= batch.count && isUpright(v + i);
			// So close to the corner of the white page a piece takes its colour from the vertices
			// alone and needs no texture.
			bool plain = batch.page == white && std::max({v[i].u, v[i + 1].u, v[i + 2].u}) <= 4 &&
			             std::max({v[i].v, v[i + 1].v, v[i + 2].v}) <= 4;
			auto* texture = plain ? nullptr : static_cast<const RasterTexture*>(batch.page->texture.get());
			RasterPiece piece(v + i, upright, batch, texture, blueFirst);
			if (!piece.isEmpty()) lay(piece);
			i += upright ? 6 : 3;
		}
	}
}

// The piece must not be empty and must lie inside the picture, or the index leaves the tiles. Its
// ends are exclusive, hence the - 1: one that ends at y = 32 touches only the first row of tiles.
void Raster::lay(const RasterPiece& piece) {
	int across = (width + Tile::width - 1) / Tile::width;
	auto& area = piece.area();
	for (int y = area.y0 / Tile::height; y <= (area.y1 - 1) / Tile::height; ++y)
		for (int x = area.x0 / Tile::width; x <= (area.x1 - 1) / Tile::width; ++x)
			tiles[size_t(y * across + x)].add(pieces.size(), piece);
	pieces.push_back(piece);
}

void Raster::draw(const Tile& tile) {
	auto& area = tile.area;
	// The pixels still hold the last drawing, so the background is laid first unless an opaque
	// piece covers the tile.
	for (int y = area.y0; y < area.y1 && !tile.isCovered; ++y) {
		uint32_t* row = target.data() + size_t(y) * size_t(width);
		std::fill(row + area.x0, row + area.x1, back);
	}
	for (uint32_t i : tile.pieces) pieces[i].draw(target.data(), width, area);
}

void Raster::draw(const Painter& painter, Atlas& atlas, Color background) {
	for (auto& page : atlas.pages()) upload(*page);
	auto byte = [](float part) { return uint32_t(part * 255); };
	// The background is made opaque. It also starts the tiles' hashes, so another colour draws all
	// that shows it.
	back = byte(blueFirst ? background.b : background.r) | byte(background.g) << 8 |
	       byte(blueFirst ? background.r : background.b) << 16 | 0xff000000;
	gather(painter, atlas.white().page);

	std::vector<const Tile*> news;
	changed.clear();
	for (auto& tile : tiles) {
		if (tile.looks == tile.drawn) continue;
		tile.drawn = tile.looks;
		news.push_back(&tile);
		auto& area = tile.area;
		// Changed neighbours in a row of tiles become one wide area.
		if (!changed.empty() && changed.back().y0 == area.y0 && changed.back().x1 == area.x0)
			changed.back().x1 = area.x1;
		else
			changed.push_back(area);
	}
	constexpr size_t atOnce = 8;  // little is done by one thread, without waking the others
	// 20 changed tiles make (20 + 7) / 8 = 3 shares, of 8, 8 and 4.
	inParallel(int((news.size() + atOnce - 1) / atOnce), [&](int i) {
		size_t first = size_t(i) * atOnce;
		for (size_t k = first; k < std::min(news.size(), first + atOnce); ++k) draw(*news[k]);
	});
}

Bitmap Raster::picture() const {
	Bitmap out(width, height);
	std::memcpy(out.bytes.data(), target.data(), out.bytes.size());
	// The bitmap has red first, so the window's order is turned back.
	if (blueFirst)
		for (size_t i = 0; i < out.bytes.size(); i += 4) std::swap(out.bytes[i], out.bytes[i + 2]);
	return out;
}
