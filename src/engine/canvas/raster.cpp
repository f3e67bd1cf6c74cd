#include "engine/canvas/raster.h"

#include <algorithm>
#include <atomic>
#include <cmath>
#include <cstdlib>
#include <cstring>
#include <new>

#include "engine/canvas/workers.h"

namespace {

// Two pixels, a number for each of their bytes.
using Two = uint16_t __attribute__((vector_size(16)));
using Bytes = uint8_t __attribute__((vector_size(16)));
using Half = uint8_t __attribute__((vector_size(8)));

inline Two load(const void* from) {
	using Wide = uint64_t __attribute__((vector_size(16)));
	uint64_t both;
	std::memcpy(&both, from, 8);
	return Two(__builtin_shufflevector(Bytes(Wide {both, 0}), Bytes {}, 0, 16, 1, 17, 2, 18, 3, 19, 4, 20, 5, 21, 6, 22,
	                                   7, 23));
}
inline Two loadOne(const void* from) {
	uint32_t one;
	std::memcpy(&one, from, 4);
	uint64_t both = one;
	return load(&both);
}
inline void store(void* to, Two pixels) {
	Half bytes = __builtin_convertvector(pixels, Half);
	std::memcpy(to, &bytes, 8);
}
inline void storeOne(void* to, Two pixels) {
	Half bytes = __builtin_convertvector(pixels, Half);
	std::memcpy(to, &bytes, 4);
}
// Bytes as parts of one, rounded.
inline Two times(Two a, Two b) {
	Two t = a * b + 128;
	return (t + (t >> 8)) >> 8;
}
inline Two over(Two top, Two under) {
	return top + times(under, 255 - __builtin_shufflevector(top, top, 3, 3, 3, 3, 7, 7, 7, 7));
}
inline Two light(Two top, Two under) {
	Two sum = top + under, beyond = Two(sum > 255);
	return (sum & ~beyond) | (beyond & 255);
}

constexpr int one = 1 << 16;  // places in a texture count its pixels' 65536th parts

}  // namespace

// Colours are multiplied by their opacity in here. A column and a row more than the page has, so that every pixel has a
// neighbour.
struct Raster::Texture {
	struct Part {
		int x0, y0, x1, y1;
	};
	Texture(int width, int height)
	    : width(width),
	      pixels(static_cast<uint32_t*>(std::calloc(size_t(width + 1) * size_t(height + 1), 4)), std::free) {
		if (!pixels) throw std::bad_alloc();
	}
	uint32_t* row(int y) const { return pixels.get() + size_t(y) * size_t(width + 1); }

	int width;
	std::unique_ptr<uint32_t[], void (*)(void*)> pixels;  // takes memory only where something was written
	std::vector<Part> opaque;                             // large pictures without a gap
};

// A triangle or an upright rectangle, ready to be drawn row by row. What changes over it, its place in the texture and
// its colour, does so evenly: a value at 0,0 and what a pixel to the right and one further down add to it.
struct Raster::Piece {
	template <class T>
	struct Plane {
		T base {}, right {}, down {};
		T at(float x, float y) const { return base + right * x + down * y; }
	};
	using Shade = float __attribute__((vector_size(16)));

	const Texture* texture = nullptr;  // none for a plain colour
	bool additive = false, upright = false, hides = false;
	Painter::Clip area {};  // in whole pixels, cut off at the clip
	Vec2 corners[3];        // of a triangle, from top to bottom
	Plane<double> u, v;
	double u0 = 0, u1 = 0, v0 = 0, v1 = 0;  // no further in the texture
	Plane<Shade> shade;                     // 0 to 255, multiplied by its opacity

	void draw(uint32_t* out, int y, int from, int to) const;
	void drawRow(uint32_t* row, int y) const;

private:
	Two shadeAt(int x, int y) const {
		Shade a = shade.at(float(x) + .5f, float(y) + .5f), b = a + shade.right;
		auto byte = [](float f) { return uint16_t(std::clamp(f + .5f, 0.f, 255.f)); };
		return Two {byte(a[0]), byte(a[1]), byte(a[2]), byte(a[3]), byte(b[0]), byte(b[1]), byte(b[2]), byte(b[3])};
	}
	bool isShadeEven() const { return !shade.right[0] && !shade.right[1] && !shade.right[2] && !shade.right[3]; }
	template <class F>
	void blend(uint32_t* out, int y, int from, int to, F&& source) const;
	bool copy(uint32_t* out, int y, int from, int to, Two tint) const;
};

// Two pixels at a time: source(x) has them.
template <class F>
void Raster::Piece::blend(uint32_t* out, int y, int from, int to, F&& source) const {
	bool even = isShadeEven();
	Two tint = shadeAt(from, y);
	auto mixed = [&](int x, Two under) {
		if (!even) tint = shadeAt(x, y);
		Two top = times(source(x), tint);
		return additive ? light(top, under) : over(top, under);
	};
	int x = from;
	for (; x + 1 < to; x += 2) store(out + x, mixed(x, load(out + x)));
	if (x < to) storeOne(out + x, mixed(x, loadOne(out + x)));
}

// A picture at its own size, pixel on pixel. False when it isn't.
bool Raster::Piece::copy(uint32_t* out, int y, int from, int to, Two tint) const {
	constexpr double near = 1 / 32.;
	double firstU = u.at(float(from) + .5f, float(y) + .5f) - .5, firstV = v.at(float(from) + .5f, float(y) + .5f) - .5;
	double column = std::round(firstU), line = std::round(firstV), wide = to - from;
	if (additive || std::fabs(firstU - column) > near || std::fabs(firstV - line) > near ||
	    std::fabs(u.right - 1) * wide > near || std::fabs(v.right) * wide > near || column < 0 || line < 0 ||
	    column + wide > texture->width + 1)
		return false;
	const uint32_t* in = texture->row(int(line)) + int(column);
	out += from;
	bool plain = true;
	for (int i = 0; i < 8; ++i) plain &= tint[i] == 255;
	int x = 0, count = to - from;
	for (; x + 1 < count; x += 2) {
		uint64_t both;
		std::memcpy(&both, in + x, 8);
		if (!both) continue;
		constexpr uint64_t opaque = 0xff000000ff000000;
		if (plain && (both & opaque) == opaque)
			std::memcpy(out + x, &both, 8);
		else
			store(out + x, over(times(load(&both), tint), load(out + x)));
	}
	if (x < count) storeOne(out + x, over(times(loadOne(in + x), tint), loadOne(out + x)));
	return true;
}

void Raster::Piece::draw(uint32_t* out, int y, int from, int to) const {
	if (from >= to) return;
	if (!texture) return blend(out, y, from, to, [](int) { return Two {} + 255; });
	if (isShadeEven() && copy(out, y, from, to, shadeAt(from, y))) return;
	auto fixed = [](double value) { return int(std::lround(value * one)); };
	int lowU = fixed(u0), highU = fixed(u1), lowV = fixed(v0), highV = fixed(v1);
	double middleX = from + .5, middleY = y + .5;
	int64_t atU = int64_t((u.at(float(middleX), float(middleY)) - .5) * one),
	        atV = int64_t((v.at(float(middleX), float(middleY)) - .5) * one);
	int64_t stepU = int64_t(u.right * one), stepV = int64_t(v.right * one);
	// Between four pixels, in the first half.
	auto sample = [&] {
		int su = int(std::clamp<int64_t>(atU, lowU, highU)), sv = int(std::clamp<int64_t>(atV, lowV, highV));
		atU += stepU, atV += stepV;
		const uint32_t* p = texture->row(sv >> 16) + (su >> 16);
		auto right = uint16_t((su >> 8) & 255), down = uint16_t((sv >> 8) & 255);
		Two pair = (load(p) * uint16_t(256 - down) + load(p + texture->width + 1) * down) >> 8;
		auto left = uint16_t(256 - right);
		pair = pair * Two {left, left, left, left, right, right, right, right};
		return (pair + __builtin_shufflevector(pair, pair, 4, 5, 6, 7, 0, 1, 2, 3)) >> 8;
	};
	blend(out, y, from, to, [&](int) {
		Two a = sample(), b = sample();
		return __builtin_shufflevector(a, b, 0, 1, 2, 3, 8, 9, 10, 11);
	});
}

// The pixels whose middles lie inside; two triangles with a common edge share none and leave none out.
void Raster::Piece::drawRow(uint32_t* row, int y) const {
	if (upright) return draw(row, y, area.x0, area.x1);
	float middle = float(y) + .5f;
	auto at = [&](Vec2 p, Vec2 q) { return p.x + (middle - p.y) * ((q.x - p.x) / (q.y - p.y)); };
	float a = at(corners[0], corners[2]);
	float b = middle < corners[1].y ? at(corners[0], corners[1]) : at(corners[1], corners[2]);
	auto pixel = [&](float x) { return int(std::ceil(std::clamp(x, -1e6f, 1e6f) - .5f)); };
	draw(row, y, std::max(area.x0, pixel(std::min(a, b))), std::min(area.x1, pixel(std::max(a, b))));
}

// --- the whole picture ---

// Two triangles that are one: its corners, clockwise from the first, are 0, 1, 2 and 5.
static bool isUpright(const Painter::Vertex* v) {
	auto same = [&](int i, int j) { return std::memcmp(&v[i].r, &v[j].r, 4) == 0; };
	return v[0].y == v[1].y && v[1].x == v[2].x && v[2].y == v[5].y && v[5].x == v[0].x && v[3].x == v[0].x &&
	       v[3].y == v[0].y && v[4].x == v[2].x && v[4].y == v[2].y &&
	       ((same(0, 1) && same(2, 5)) || (same(0, 5) && same(1, 2)));
}

Raster::Raster(int width, int height, bool blueFirst)
    : width(width), height(height), target(size_t(width) * size_t(height)), blueFirst(blueFirst) {}
Raster::~Raster() = default;

void Raster::upload(AtlasPage& page) const {
	if (!page.texture) page.texture = std::make_shared<Texture>(page.width, page.height);
	auto& texture = *static_cast<Texture*>(page.texture.get());
	for (auto& news : page.news) {
		const int x = news.x, y = news.y;
		const Bitmap& picture = *news.picture;
		std::atomic<bool> opaque = picture.width * picture.height > 256 * 256;
		constexpr int rows = 64;
		inParallel((picture.height + rows - 1) / rows, [&](int part) {
			for (int row = part * rows, end = std::min(picture.height, row + rows); row < end; ++row) {
				uint32_t* to = texture.row(y + row) + x;
				const uint8_t* from = picture.at(0, row);
				for (int i = 0; i < picture.width; ++i, from += 4) {
					uint32_t a = from[3];
					auto part = [&](int c) { return a == 255 ? from[c] : (from[c] * a + 127) / 255; };
					to[i] = a ? part(blueFirst ? 2 : 0) | part(1) << 8 | part(blueFirst ? 0 : 2) << 16 | a << 24 : 0;
				}
				if (opaque && row > 0 && row < picture.height - 1 &&
				    !std::all_of(to + 1, to + picture.width - 1, [](uint32_t p) { return p >> 24 == 255; }))
					opaque = false;
			}
		});
		if (opaque) texture.opaque.push_back({x + 1, y + 1, x + picture.width - 1, y + picture.height - 1});
	}
	page.news.clear();
}

void Raster::add(const Painter::Batch& batch, const Vertex* v, bool upright) {
	Piece piece;
	piece.upright = upright;
	piece.additive = batch.additive;
	// The rectangle's corners are the upper left, upper right and lower right one, or mirrored.
	auto [lowX, highX] = std::minmax({v[0].x, v[1].x, v[2].x});
	auto [lowY, highY] = std::minmax({v[0].y, v[1].y, v[2].y});
	auto pixel = [](float x) { return int(std::ceil(std::clamp(x, -1e6f, 1e6f) - .5f)); };
	piece.area = {std::max(batch.clip.x0, pixel(lowX)), std::max(batch.clip.y0, pixel(lowY)),
	              std::min(batch.clip.x1, pixel(highX)), std::min(batch.clip.y1, pixel(highY))};
	if (piece.area.x0 >= piece.area.x1 || piece.area.y0 >= piece.area.y1) return;
	double ax = v[1].x - v[0].x, ay = v[1].y - v[0].y, bx = v[2].x - v[0].x, by = v[2].y - v[0].y;
	double size = ax * by - ay * bx;
	if (std::fabs(size) < 1e-6) return;
	auto spread = [&](auto& plane, auto first, auto second, auto third) {
		using T = decltype(first);
		T a = second - first, b = third - first;
		auto number = [](double d) {
			if constexpr (std::is_same_v<T, double>)
				return d;
			else
				return float(d);
		};
		plane.right = a * number(by / size) - b * number(ay / size);
		plane.down = b * number(ax / size) - a * number(bx / size);
		plane.base = first - plane.right * number(v[0].x) - plane.down * number(v[0].y);
	};
	auto shade = [&](const Vertex& c) {
		float part = float(c.a) / 255;
		float r = float(c.r) * part, b = float(c.b) * part;
		return Piece::Shade {blueFirst ? b : r, float(c.g) * part, blueFirst ? r : b, float(c.a)};
	};
	if (std::memcmp(&v[0].r, &v[1].r, 4) == 0 && std::memcmp(&v[0].r, &v[2].r, 4) == 0)
		piece.shade.base = shade(v[0]);
	else
		spread(piece.shade, shade(v[0]), shade(v[1]), shade(v[2]));

	auto [u0, u1] = std::minmax({v[0].u, v[1].u, v[2].u});
	auto [v0, v1] = std::minmax({v[0].v, v[1].v, v[2].v});
	if (batch.page != whitePage || u1 > 4 || v1 > 4) {
		piece.texture = static_cast<Texture*>(batch.page->texture.get());
		spread(piece.u, double(v[0].u), double(v[1].u), double(v[2].u));
		spread(piece.v, double(v[0].v), double(v[1].v), double(v[2].v));
		auto within = [](double low, double high, int most, double& from, double& to) {
			from = std::clamp(low, 0., most - 1.);
			to = std::clamp(high - 1, from, most - 1.);
		};
		within(u0, u1, batch.page->width, piece.u0, piece.u1);
		within(v0, v1, batch.page->height, piece.v0, piece.v1);
	}
	if (upright)
		piece.hides = covers(piece);
	else {
		for (int i = 0; i < 3; ++i) piece.corners[i] = {v[i].x, v[i].y};
		std::sort(piece.corners, piece.corners + 3,
		          [](Vec2 a, Vec2 b) { return a.y < b.y || (a.y == b.y && a.x < b.x); });
	}
	pieces.push_back(piece);
}

// Whether nothing below is seen in its rows.
bool Raster::covers(const Piece& piece) const {
	auto& area = piece.area;
	if (piece.additive || area.x0 > 0 || area.x1 < width || piece.shade.base[3] != 255 || piece.shade.down[3] ||
	    piece.shade.right[3])
		return false;
	if (!piece.texture) return true;
	float x0 = float(area.x0) + .5f, x1 = float(area.x1) - .5f, y0 = float(area.y0) + .5f, y1 = float(area.y1) - .5f;
	auto [u0, u1] = std::minmax({piece.u.at(x0, y0), piece.u.at(x1, y1)});
	auto [v0, v1] = std::minmax({piece.v.at(x0, y0), piece.v.at(x1, y1)});
	return std::ranges::any_of(piece.texture->opaque, [&](auto& o) {
		return u0 >= o.x0 + .45 && u1 <= o.x1 - .45 && v0 >= o.y0 + .45 && v1 <= o.y1 - .45;
	});
}

void Raster::drawRows(int from, int to) {
	uint32_t* pixels = target.data();
	auto hides = [&](const Piece& p) { return p.hides && p.area.y0 <= from && p.area.y1 >= to; };
	auto lowest = std::find_if(pieces.rbegin(), pieces.rend(), hides);
	size_t first = lowest == pieces.rend() ? 0 : size_t(pieces.rend() - lowest) - 1;
	if (lowest == pieces.rend())
		std::fill(pixels + size_t(from) * size_t(width), pixels + size_t(to) * size_t(width), back);
	for (size_t i = first; i < pieces.size(); ++i)
		for (int y = std::max(from, pieces[i].area.y0), end = std::min(to, pieces[i].area.y1); y < end; ++y)
			pieces[i].drawRow(pixels + size_t(y) * size_t(width), y);
}

void Raster::draw(const Painter& painter, Atlas& atlas, Color background) {
	for (auto& page : atlas.pages()) upload(*page);
	whitePage = atlas.white().page;
	auto byte = [](float part) { return uint32_t(part * 255); };
	back = byte(blueFirst ? background.b : background.r) | byte(background.g) << 8 |
	       byte(blueFirst ? background.r : background.b) << 16 | 0xff000000;
	pieces.clear();
	for (auto& batch : painter.batches()) {
		const Vertex* v = &painter.vertices()[batch.first];
		for (size_t i = 0; i + 2 < batch.count;) {
			bool upright = i + 6 <= batch.count && isUpright(v + i);
			add(batch, v + i, upright);
			i += upright ? 6 : 3;
		}
	}
	constexpr int rows = 24;
	inParallel((height + rows - 1) / rows, [&](int i) { drawRows(i * rows, std::min(height, (i + 1) * rows)); });
}

Bitmap Raster::picture() const {
	Bitmap out(width, height);
	std::memcpy(out.bytes.data(), target.data(), out.bytes.size());
	if (blueFirst)
		for (size_t i = 0; i < out.bytes.size(); i += 4) std::swap(out.bytes[i], out.bytes[i + 2]);
	return out;
}
