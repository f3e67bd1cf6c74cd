/*
 * Draws triangles and upright rectangles row by row, in plain colours or from textures, with
 * colours already multiplied by their alpha. A texture takes in pictures and notes which of its
 * blocks are opaque. A piece is cut to its clip and gets planes that tell colour and texture place
 * at a pixel, and a hash of its looks. hides() tells whether it covers what is below, and draw()
 * takes a cheap way for each row where it can: filling or copying instead of mixing texture
 * pixels. Pieces keep a pointer to their texture, which has to outlive them.
 */
#include "engine/canvas/raster_piece.h"

#include <algorithm>
#include <atomic>
#include <cmath>
#include <cstdlib>
#include <cstring>
#include <new>
#include <tuple>

#include "engine/canvas/workers.h"

namespace {

using Two = uint16_t __attribute__((vector_size(16)));
using Bytes = uint8_t __attribute__((vector_size(16)));
using Half = uint8_t __attribute__((vector_size(8)));

// Two pixels become eight 16-bit numbers, by putting a zero byte after each of theirs, which
// leaves room for products.
inline Two load(const void* from) {
	using Wide = uint64_t __attribute__((vector_size(16)));
	uint64_t both;
	std::memcpy(&both, from, 8);
	return Two(__builtin_shufflevector(Bytes(Wide {both, 0}), Bytes {}, 0, 16, 1, 17, 2, 18, 3, 19, 4, 20, 5, 21, 6, 22,
	                                   7, 23));
}
// The second pixel is zero.
inline Two loadOne(const void* from) {
	uint32_t one;
	std::memcpy(&one, from, 4);
	uint64_t both = one;
	return load(&both);
}
// Drops the upper byte of each number, so none may be above 255.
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
	// Divides by 255 without a division: 255 * 255 + 128 = 65153, plus its upper byte 254 is
	// 65407, which gives 255 again. The sums stay within 16 bits.
	Two t = a * b + 128;
	return (t + (t >> 8)) >> 8;
}
// Each pixel's alpha is spread over its four numbers. As colours are no greater than their alpha,
// the sum doesn't pass 255 but for rounding.
inline Two over(Two top, Two under) {
	return top + times(under, 255 - __builtin_shufflevector(top, top, 3, 3, 3, 3, 7, 7, 7, 7));
}
inline Two light(Two top, Two under) {
	// A comparison gives all bits where it is true, so a sum of 300 is masked out and replaced by
	// 255.
	Two sum = top + under, beyond = Two(sum > 255);
	return (sum & ~beyond) | (beyond & 255);
}
inline bool isWhite(Two tint) {
	uint32_t bytes;
	storeOne(&bytes, tint);
	return bytes == ~0u;
}
// Between the two of a pair: 0 is the left one, 256 would be the right one.
inline Two between(Two pair, uint16_t right) {
	constexpr Two turned {0xffff, 0xffff, 0xffff, 0xffff}, more {257, 257, 257, 257};
	// In the left pixel the flipped bits plus 257 come to 256 - right, modulo 65536; the right one
	// is multiplied by `right` itself. With 64 the weights are 192 and 64. Both halves of the
	// result hold the same mixed pixel.
	pair *= ((Two {} + right) ^ turned) + more;
	return (pair + __builtin_shufflevector(pair, pair, 4, 5, 6, 7, 0, 1, 2, 3)) >> 8;
}
inline Two firstOf(Two a, Two b) {
	return __builtin_shufflevector(a, b, 0, 1, 2, 3, 8, 9, 10, 11);
}

constexpr int one = 1 << 16;  // places in a texture count its pixels' 65536th parts
// The greatest step sampleLevel() takes; its buffer is measured by it.
constexpr int mostStep = one * 3 / 2;

// The first pixel whose middle isn't before x: 2 for 2.5, but 3 for 2.6. As a piece's end it is
// exclusive. The clamp keeps the conversion to int within range.
inline int pixelAfter(float x) {
	return int(std::ceil(std::clamp(x, -1e6f, 1e6f) - .5f));
}

// The first and last place that may be read, for a picture that lies there in a texture.
std::pair<int, int> within(std::pair<float, float> ends, int size) {
	// A picture from 10 to 20 may be read at places 10 to 19. At 19 the next pixel has no weight,
	// so neighbours on the page don't shine through. A picture narrower than a pixel keeps one
	// place.
	double first = std::clamp(double(ends.first), 0., size - 1.);
	double last = std::clamp(double(ends.second) - 1, first, size - 1.);
	return {int(std::lround(first * one)), int(std::lround(last * one))};
}

uint64_t mixed(uint64_t hash, uint64_t more) {
	hash = (hash ^ more) * 0x9e3779b97f4a7c15;
	return hash ^ hash >> 32;
}

// Counts from 1, as 0 stands for no texture in a piece's hash. Unlike an address, a number isn't
// used again by a later texture.
uint64_t nextNumber() {
	static std::atomic<uint64_t> last = 0;
	return ++last;
}

}  // namespace

// --- textures ---

// Pixels are read in pairs, hence the last one.
RasterTexture::RasterTexture(int width, int height)
    : number(nextNumber()),
      width(width),
      height(height),
      pixels(static_cast<uint32_t*>(std::calloc(size_t(width + 1) * size_t(height + 1) + 1, 4)), std::free),
      opaque(size_t(width / block + 1) * size_t(height / block + 1)) {
	if (!pixels) throw std::bad_alloc();
}

RasterTexture::RasterTexture(const Bitmap& picture, bool blueFirst) : RasterTexture(picture.width, picture.height) {
	addRows(picture, 0, 0, 0, height, blueFirst);
	findOpaque({0, 0, width, height});
}

// Goes through the blocks that the area touches, even partly, and stops at the first for which the
// call gives false. The area must not be empty.
template <class F>
bool RasterTexture::eachBlock(const Area& area, F&& call) {
	for (int y = area.y0 / block; y <= (area.y1 - 1) / block; ++y)
		for (int x = area.x0 / block; x <= (area.x1 - 1) / block; ++x)
			if (!call(x, y)) return false;
	return true;
}

void RasterTexture::add(const AtlasPage::News& news, bool blueFirst) {
	const Bitmap& picture = *news.picture;
	constexpr int rows = 64;
	// Strips of 64 rows share no pixels, so threads can fill them side by side. Opaque blocks are
	// looked for afterwards, as a block may reach over two strips.
	inParallel((picture.height + rows - 1) / rows, [&](int i) {
		addRows(picture, news.x, news.y, i * rows, std::min(picture.height, (i + 1) * rows), blueFirst);
	});
	findOpaque({news.x, news.y, news.x + picture.width, news.y + picture.height});
}

void RasterTexture::addRows(const Bitmap& picture, int left, int top, int from, int to, bool blueFirst) {
	for (int y = from; y < to; ++y) {
		uint32_t* out = &pixels[size_t(top + y) * size_t(width + 1) + size_t(left)];
		const uint8_t* in = picture.at(0, y);
		for (int x = 0; x < picture.width; ++x, in += 4) {
			uint32_t a = in[3];
			// Multiplies by alpha, rounded: 200 at alpha 128 becomes 25727 / 255 = 100.
			// Transparent pixels become wholly zero, which lets copy() and sampleLevel() skip
			// them.
			auto part = [&](int c) { return a == 255 ? in[c] : (in[c] * a + 127) / 255; };
			out[x] = a ? part(blueFirst ? 2 : 0) | part(1) << 8 | part(blueFirst ? 0 : 2) << 16 | a << 24 : 0;
		}
	}
}

void RasterTexture::findOpaque(const Area& part) {
	eachBlock(part, [&](int bx, int by) {
		// The upper byte stays 255 only if every pixel of the block has alpha 255. Whole blocks
		// are looked at, including pixels outside the part that was added.
		uint32_t all = ~0u;
		for (int y = by * block; y < std::min((by + 1) * block, height); ++y)
			for (int x = bx * block; x < std::min((bx + 1) * block, width); ++x) all &= row(y)[x];
		opaqueAt(bx, by) = all >> 24 == 255;
		return true;
	});
}

bool RasterTexture::isOpaque(const Area& part) const {
	return eachBlock(part, [&](int x, int y) { return opaque[size_t(y) * size_t(width / block + 1) + size_t(x)]; });
}

// --- getting ready ---

RasterPiece::RasterPiece(const Vertex* v, bool upright, const Painter::Batch& batch, const RasterTexture* texture,
                         bool blueFirst)
    : texture(texture), additive(batch.additive), upright(upright) {
	auto [lowX, highX] = std::minmax({v[0].x, v[1].x, v[2].x});
	auto [lowY, highY] = std::minmax({v[0].y, v[1].y, v[2].y});
	seen = {std::max(batch.clip.x0, pixelAfter(lowX)), std::max(batch.clip.y0, pixelAfter(lowY)),
	        std::min(batch.clip.x1, pixelAfter(highX)), std::min(batch.clip.y1, pixelAfter(highY))};
	double ax = v[1].x - v[0].x, ay = v[1].y - v[0].y, bx = v[2].x - v[0].x, by = v[2].y - v[0].y;
	double size = ax * by - ay * bx;
	// Twice the triangle's area, with a sign for its direction. Without any area there is no plane
	// to lay through the corners, and the divisions below would fail.
	if (std::fabs(size) < 1e-6) seen = {};
	if (isEmpty()) return;

	// Lays a plane through the values at the corners. With corners (0, 0), (10, 0), (10, 10) and
	// values 0, 20, 20, it rises by 2 for each pixel to the right and by 0 downwards.
	auto spread = [&](auto& plane, auto first, auto second, auto third) {
		using Number = std::conditional_t<std::is_same_v<decltype(first), double>, double, float>;
		auto a = second - first, b = third - first;
		plane.right = a * Number(by / size) - b * Number(ay / size);
		plane.down = b * Number(ax / size) - a * Number(bx / size);
		plane.base = first - plane.right * Number(v[0].x) - plane.down * Number(v[0].y);
	};
	auto colour = [&](const Vertex& c) {
		float part = float(c.a) / 255, r = float(c.r) * part, b = float(c.b) * part;
		return Shade {blueFirst ? b : r, float(c.g) * part, blueFirst ? r : b, float(c.a)};
	};
	// One colour needs no slopes. Computed ones might differ from zero by rounding, and hides()
	// asks for exactly zero.
	if (std::memcmp(&v[0].r, &v[1].r, 4) == 0 && std::memcmp(&v[0].r, &v[2].r, 4) == 0)
		shade.base = colour(v[0]);
	else
		spread(shade, colour(v[0]), colour(v[1]), colour(v[2]));
	if (texture) {
		spread(u, double(v[0].u), double(v[1].u), double(v[2].u));
		spread(this->v, double(v[0].v), double(v[1].v), double(v[2].v));
		std::tie(lowU, highU) = within(std::minmax({v[0].u, v[1].u, v[2].u}), texture->width);
		std::tie(lowV, highV) = within(std::minmax({v[0].v, v[1].v, v[2].v}), texture->height);
	}
	if (upright)
		findCopy();
	else {
		for (int i = 0; i < 3; ++i) corners[i] = {v[i].x, v[i].y};
		// From the top down: draw() takes the edge from the first to the last as the long side and
		// the other two as the opposite one.
		std::sort(corners, corners + 3, [](Vec2 a, Vec2 b) { return a.y < b.y || (a.y == b.y && a.x < b.x); });
	}
	setLooks(v);
}

void RasterPiece::setLooks(const Vertex* v) {
	uint64_t words[8] {};
	static_assert(sizeof words >= 3 * sizeof *v);
	// Three vertices have 60 bytes; the rest of the 64 stays zero, so the same piece gives the
	// same hash.
	std::memcpy(words, v, 3 * sizeof *v);
	hash = mixed(texture ? texture->number : 0, uint64_t(additive) << 1 | uint64_t(upright));
	hash = mixed(hash, uint64_t(seen.x0) << 32 | uint32_t(seen.x1));
	hash = mixed(hash, uint64_t(seen.y0) << 32 | uint32_t(seen.y1));
	for (uint64_t word : words) hash = mixed(hash, word);
}

// Finds out whether texture pixels fall on screen pixels one to one, so that rows can be copied
// without mixing. The start may be off by 1/32 of a pixel, and so may the drift over the whole
// size: a scale of 1.0001 adds up to 0.03 over 300 pixels and passes, but not over 400.
void RasterPiece::findCopy() {
	if (!texture || additive) return;
	constexpr double near = 1 / 32.;
	float left = float(seen.x0) + .5f, top = float(seen.y0) + .5f;
	double x = u.at(left, top) - .5, y = v.at(left, top) - .5, wide = seen.x1 - seen.x0, high = seen.y1 - seen.y0;
	firstX = int(std::lround(x)), firstY = int(std::lround(y));
	asItIs = std::fabs(x - firstX) <= near && std::fabs(y - firstY) <= near && std::fabs(u.right - 1) * wide <= near &&
	         std::fabs(v.down - 1) * high <= near && !u.down && !v.right && firstX >= 0 && firstY >= 0 &&
	         firstX + wide <= texture->width + 1 && firstY + high <= texture->height + 1;
}

// Says yes only if the piece covers the whole part with alpha 255. A wrong yes would leave out
// what should be seen below; a wrong no only costs time.
bool RasterPiece::hides(const Area& part) const {
	if (!upright || additive || shade.base[3] != 255 || shade.down[3] || shade.right[3] || part.x0 < seen.x0 ||
	    part.x1 > seen.x1 || part.y0 < seen.y0 || part.y1 > seen.y1)
		return false;
	if (!texture) return true;
	float x0 = float(part.x0) + .5f, x1 = float(part.x1) - .5f, y0 = float(part.y0) + .5f, y1 = float(part.y1) - .5f;
	// The pixels that are read; a neighbour with less than a 256th of the colour isn't.
	auto range = [](double a, double b, int low, int high) {
		// Places 10 to 20.001 give pixels 10 to 21, the end being exclusive: the tiny share of
		// pixel 21 is taken off before rounding up.
		constexpr double least = 1 / 300.;
		auto place = [&](double at) { return std::clamp(at - .5, double(low) / one, double(high) / one); };
		return std::pair(int(place(std::min(a, b)) + least), int(std::ceil(place(std::max(a, b)) - least)) + 1);
	};
	auto [u0, u1] = range(u.at(x0, y0), u.at(x1, y1), lowU, highU);
	auto [v0, v1] = range(v.at(x0, y0), v.at(x1, y1), lowV, highV);
	return texture->isOpaque({u0, v0, u1, v1});
}

// --- drawing ---

// The pixels whose middles lie inside; two triangles with a common edge share none and leave none out.
void RasterPiece::draw(uint32_t* pixels, int width, const Area& part) const {
	for (int y = std::max(seen.y0, part.y0), end = std::min(seen.y1, part.y1); y < end; ++y) {
		int start = seen.x0, stop = seen.x1;
		if (!upright) {
			float middle = float(y) + .5f;
			auto at = [&](Vec2 p, Vec2 q) { return p.x + (middle - p.y) * ((q.x - p.x) / (q.y - p.y)); };
			float a = at(corners[0], corners[2]);
			// A level edge isn't divided by: the rows' middles lie from the top corner to before
			// the bottom one, so a flat top leads to the second edge and a flat bottom to the
			// first.
			float b = middle < corners[1].y ? at(corners[0], corners[1]) : at(corners[1], corners[2]);
			start = std::max(start, pixelAfter(std::min(a, b)));
			stop = std::min(stop, pixelAfter(std::max(a, b)));
		}
		// The row's start is passed uncut by the tile, so that neighbouring tiles count from the
		// same place and no seam shows between them.
		drawRow(pixels + size_t(y) * size_t(width), y, start, std::max(start, part.x0), std::min(stop, part.x1));
	}
}

// `start` is where the piece begins in this row.
void RasterPiece::drawRow(uint32_t* out, int y, int start, int from, int to) const {
	if (from >= to) return;
	if (!isRowEven()) {
		if (!texture) return blend(out, from, to, [&](int x) { return shadeAt(x, y); });
		return sample(out, y, start, from, to, [&](int x, Two colour) { return times(colour, shadeAt(x, y)); });
	}
	// The colour is the same along this row, so one tint does for it.
	Two tint = shadeAt(start, y);
	if (!texture) {
		if (tint[3] < 255 || additive) return blend(out, from, to, [&](int) { return tint; });
		uint32_t colour;
		storeOne(&colour, tint);
		std::fill(out + from, out + to, colour);
	} else if (asItIs)
		copy(out + from, texture->row(firstY + y - seen.y0) + firstX + from - seen.x0, to - from, tint);
	else if (isWhite(tint))
		sample(out, y, start, from, to, [](int, Two colour) { return colour; });
	else
		sample(out, y, start, from, to, [&](int, Two colour) { return times(colour, tint); });
}

// Colours of the pixels at x and x + 1, taken at their middles and rounded. The clamp catches
// values that rounding pushes just past a corner's.
RasterPiece::Two RasterPiece::shadeAt(int x, int y) const {
	float middle = float(y) + .5f;
	Shade a = shade.at(float(x) + .5f, middle), b = shade.at(float(x) + 1.5f, middle);
	auto byte = [](float f) { return uint16_t(std::clamp(f + .5f, 0.f, 255.f)); };
	return Two {byte(a[0]), byte(a[1]), byte(a[2]), byte(a[3]), byte(b[0]), byte(b[1]), byte(b[2]), byte(b[3])};
}

void RasterPiece::copy(uint32_t* out, const uint32_t* in, int count, Two tint) const {
	constexpr uint64_t opaque = 0xff000000ff000000;
	bool plain = isWhite(tint);
	int x = 0;
	for (; x + 3 < count; x += 4) {
		uint64_t four[2];
		std::memcpy(four, in + x, 16);
		// Four transparent pixels leave what is below as it is.
		if (!(four[0] | four[1])) continue;
		// Alpha 255 in all four and no tint: nothing from below remains, so no mixing is needed.
		if (plain && (four[0] & four[1] & opaque) == opaque)
			std::memcpy(out + x, four, 16);
		else {
			store(out + x, over(times(load(four), tint), load(out + x)));
			store(out + x + 2, over(times(load(four + 1), tint), load(out + x + 2)));
		}
	}
	for (; x < count; ++x) storeOne(out + x, over(times(loadOne(in + x), tint), loadOne(out + x)));
}

// top(x) has the final colour of two pixels.
template <class F>
void RasterPiece::blend(uint32_t* out, int from, int to, F&& top) const {
	// Calls top once for each pair, from left to right; sample() relies on that, because its
	// places move on with each call. From 3 to 8 it draws the pairs at 3 and 5, then 7 alone.
	auto all = [&](auto onto) {
		int x = from;
		for (; x + 1 < to; x += 2) store(out + x, onto(top(x), load(out + x)));
		if (x < to) storeOne(out + x, onto(top(x), loadOne(out + x)));
	};
	if (additive)
		all([](Two top, Two under) { return light(top, under); });
	else
		all([](Two top, Two under) { return over(top, under); });
}

// Two neighbours, between their row and the next one.
inline RasterPiece::Two RasterPiece::mixRows(const uint32_t* upper, int atV) const {
	// The fraction of the place in 256ths: 2.25 is 147456, which gives 64, so the rows weigh 192
	// and 64. Weights add up to 256, and 255 * 256 still fits in 16 bits.
	auto down = uint16_t((atV >> 8) & 255);
	return (load(upper) * uint16_t(256 - down) + load(upper + texture->width + 1) * down) >> 8;
}

// Each pixel between four of the texture.
template <class F>
void RasterPiece::sample(uint32_t* out, int y, int start, int from, int to, F&& tinted) const {
	float middleX = float(start) + .5f, middleY = float(y) + .5f;
	int64_t stepU = int64_t(u.right * one), stepV = int64_t(v.right * one);
	// Steps are whole numbers from the row's start, so a tile that begins further right meets the
	// same places as if it had drawn the row from there.
	int64_t atU = int64_t((u.at(middleX, middleY) - .5) * one) + stepU * (from - start);
	int64_t atV = int64_t((v.at(middleX, middleY) - .5) * one) + stepV * (from - start);
	if (!stepV && stepU > 0 && stepU <= mostStep) return sampleLevel(out, atU, atV, from, to, tinted);
	auto next = [&] {
		// Only the place that is read is clamped; the running one goes on, so the edge pixel
		// repeats outside the picture.
		int su = int(std::clamp<int64_t>(atU, lowU, highU)), sv = int(std::clamp<int64_t>(atV, lowV, highV));
		atU += stepU, atV += stepV;
		const uint32_t* p = texture->row(sv >> 16) + (su >> 16);
		return between(mixRows(p, sv), uint16_t((su >> 8) & 255));
	};
	blend(out, from, to, [&](int x) {
		Two a = next(), b = next();
		return tinted(x, firstOf(a, b));
	});
}

// All from the same two rows, which are mixed first. Many frames and grounds are stretched from a few equal pixels.
template <class F>
void RasterPiece::sampleLevel(uint32_t* out, int64_t atU, int64_t atV, int from, int to, F&& tinted) const {
	int64_t stepU = int64_t(u.right * one);
	auto place = [&](int64_t at) { return int(std::clamp<int64_t>(at, lowU, highU)); };
	// Two more than the distance: one for the last place itself and one for its right neighbour.
	// From 10.5 to 42.5 that is 42 - 10 + 2 = 34 pixels.
	int first = place(atU) >> 16, count = (place(atU + stepU * (to - from)) >> 16) - first + 2;
	int sv = int(std::clamp<int64_t>(atV, lowV, highV));
	const uint32_t* row = texture->row(sv >> 16) + first;
	// Holds only for rows of up to mostAtOnce pixels, which is a tile's width. The extra room
	// takes the rounding and a last pair that is half needed.
	uint64_t line[mostAtOnce * mostStep / one + 4];  // two bytes for each of a pixel's
	for (int i = 0; i < count; i += 2) {
		Two pair = mixRows(row + i, sv);
		std::memcpy(line + i, &pair, sizeof pair);
	}
	auto pairAt = [&](int i) {
		Two pair;
		std::memcpy(&pair, line + i, sizeof pair);
		return pair;
	};
	// Compared with itself shifted by one pixel: if that is equal, all are, and one pair serves
	// the whole row. If it is zero, there is nothing to draw.
	if (std::memcmp(line, line + 1, size_t(count - 1) * sizeof *line) == 0) {
		if (line[0]) blend(out, from, to, [&](int x) { return tinted(x, pairAt(0)); });
		return;
	}
	auto next = [&] {
		int su = place(atU);
		atU += stepU;
		return between(pairAt((su >> 16) - first), uint16_t((su >> 8) & 255));
	};
	blend(out, from, to, [&](int x) {
		Two a = next(), b = next();
		return tinted(x, firstOf(a, b));
	});
}
