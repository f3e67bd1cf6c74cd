/*
 * Paints in floating point on sheets and turns the result into bytes. A sheet made from a bitmap,
 * or filled by its caller, is laid over others with stamp, recoloured by silhouette or enlarged by
 * doubled, and finish makes the bitmap at the end. In a sheet colours stay multiplied by opacity,
 * so that pixels can be added, scaled and blended alike; the constructor multiplies and finish
 * divides again.
 */
#include "engine/canvas/bitmap.h"

#include <algorithm>
#include <cmath>

Sheet::Sheet(const Bitmap& source) : Sheet(source.width, source.height) {
	for (size_t i = 0; i < pixels.size(); ++i) {
		const uint8_t* p = &source.bytes[i * 4];
		float a = float(p[3]) / 255.f;
		pixels[i] = {float(p[0]) / 255.f * a, float(p[1]) / 255.f * a, float(p[2]) / 255.f * a, a};
	}
}

Sheet Sheet::halved() const {
	Sheet out((width + 1) / 2, (height + 1) / 2);
	for (int y = 0; y < out.height; ++y)
		for (int x = 0; x < out.width; ++x) {
			// At an odd size the last pixel stands in for the missing one: a width of 5 gives 3,
			// and its last column reads column 4 twice.
			int right = std::min(x * 2 + 1, width - 1), below = std::min(y * 2 + 1, height - 1);
			out.at(x, y) = (at(x * 2, y * 2) + at(right, y * 2) + at(x * 2, below) + at(right, below)) * .25f;
		}
	return out;
}

void Sheet::stamp(const Sheet& source, Vec2 middle, Vec2 scale, float degrees, float opacity) {
	if (std::fabs(scale.x) < 1e-4f || std::fabs(scale.y) < 1e-4f) return;
	// Only four pixels are mixed for each place, so a strong reduction would skip some. Hence the
	// halving: a scale of .2 becomes .4, then .8, on a source halved twice.
	if (std::max(std::fabs(scale.x), std::fabs(scale.y)) < .5f && source.width > 2)
		return stamp(source.halved(), middle, scale * 2, degrees, opacity);
	// The sheet's y runs down, turns run counter-clockwise.
	Affine back = Affine::from(middle, -degrees, scale).inverse();
	Vec2 half {float(source.width) / 2 + 1, float(source.height) / 2 + 1};
	float reach = (half * scale).length();
	int x0 = std::max(0, int(middle.x - reach)), x1 = std::min(width, int(middle.x + reach) + 2);
	int y0 = std::max(0, int(middle.y - reach)), y1 = std::min(height, int(middle.y + reach) + 2);
	auto get = [&](int x, int y) -> Pixel {
		return x < 0 || y < 0 || x >= source.width || y >= source.height ? Pixel {} : source.at(x, y);
	};
	for (int y = y0; y < y1; ++y)
		for (int x = x0; x < x1; ++x) {
			// Counted from the source's pixel centres: the middle of a source 4 wide is 1.5,
			// between pixels 1 and 2.
			Vec2 p = back.apply({float(x) + .5f, float(y) + .5f}) + half - Vec2 {1.5f, 1.5f};
			if (p.x <= -1 || p.y <= -1 || p.x >= float(source.width) || p.y >= float(source.height)) continue;
			int sx = int(std::floor(p.x)), sy = int(std::floor(p.y));
			float fx = p.x - float(sx), fy = p.y - float(sy);
			Pixel top = get(sx, sy) * (1 - fx) + get(sx + 1, sy) * fx;
			Pixel low = get(sx, sy + 1) * (1 - fx) + get(sx + 1, sy + 1) * fx;
			over(x, y, (top * (1 - fy) + low * fy) * opacity);
		}
}

Sheet Sheet::silhouette(Color color, float spread, float blur) const {
	std::vector<float> alpha(pixels.size()), next(pixels.size());
	for (size_t i = 0; i < pixels.size(); ++i) alpha[i] = pixels[i].a;
	if (spread > 0) {
		int reach = int(std::ceil(spread));
		auto opacity = [&](int x, int y) {
			return x < 0 || y < 0 || x >= width || y >= height ? 0 : alpha[size_t(y) * size_t(width) + size_t(x)];
		};
		next = alpha;
		for (int y = 0; y < height; ++y)
			for (int x = 0; x < width; ++x) {
				// Only edges spread: around all others there is a neighbour that reaches further.
				float own = opacity(x, y);
				if (own <= std::min({opacity(x - 1, y), opacity(x + 1, y), opacity(x, y - 1), opacity(x, y + 1)}))
					continue;
				for (int sy = std::max(0, y - reach); sy <= std::min(height - 1, y + reach); ++sy)
					for (int sx = std::max(0, x - reach); sx <= std::min(width - 1, x + reach); ++sx) {
						// Full up to half a pixel before the spread, gone half a pixel after it:
						// with a spread of 2, distance 1 gives 1, distance 2 gives .5 and distance
						// 3 nothing.
						float far = spread + .5f - std::sqrt(float((sx - x) * (sx - x) + (sy - y) * (sy - y)));
						float& there = next[size_t(sy) * size_t(width) + size_t(sx)];
						there = std::max(there, own * std::clamp(far, 0.f, 1.f));
					}
			}
		alpha.swap(next);
	}
	// Three box blurs are as good as a bell curve.
	int radius = int(blur / 2 + .5f);
	// The sum slides along a line and holds the pixels from i - radius to i + radius. What lies
	// outside counts as empty while the divisor stays whole, so opacity fades at the borders. A
	// blur of 4 has radius 2 and divides by 5; one below 1 has radius 0 and skips the passes.
	auto pass = [&](int count, int length, size_t step, size_t stride) {
		for (int line = 0; line < count; ++line) {
			const float* from = &alpha[size_t(line) * stride];
			float* to = &next[size_t(line) * stride];
			float sum = 0;
			for (int i = 0; i < std::min(radius, length); ++i) sum += from[size_t(i) * step];
			for (int i = 0; i < length; ++i) {
				if (i + radius < length) sum += from[size_t(i + radius) * step];
				to[size_t(i) * step] = sum / float(2 * radius + 1);
				if (i - radius >= 0) sum -= from[size_t(i - radius) * step];
			}
		}
		alpha.swap(next);
	};
	for (int i = 0; i < 3 && radius > 0; ++i) {
		pass(height, width, 1, size_t(width));
		pass(width, height, size_t(width), 1);
	}
	Sheet out(width, height);
	Pixel ink = of(color);
	for (size_t i = 0; i < pixels.size(); ++i) out.pixels[i] = ink * std::clamp(alpha[i], 0.f, 1.f);
	return out;
}

Sheet Sheet::doubled() const {
	auto get = [](const Sheet& s, int x, int y) -> const Pixel& {
		return s.at(std::clamp(x, 0, s.width - 1), std::clamp(y, 0, s.height - 1));
	};
	// Cubic, at a quarter and at three quarters between pixels.
	static constexpr float near[4] {-.0703125f, .8671875f, .2265625f, -.0234375f};
	auto blend = [](const float* w, bool mirrored, auto&& at) {
		Pixel sum;
		for (int i = 0; i < 4; ++i) sum = sum + at(i - 1) * w[mirrored ? 3 - i : i];
		return sum;
	};
	Sheet wide(width * 2, height), out(width * 2, height * 2);
	for (int y = 0; y < height; ++y)
		for (int x = 0; x < wide.width; ++x) {
			// The shift rounds down below 0 too, where a division would not: x = 0 starts at -1,
			// which get clamps. x = 5 lies a quarter past pixel 2; x = 4 lies three quarters past
			// pixel 1 and takes the weights mirrored.
			int from = (x - 1) >> 1;
			wide.at(x, y) = blend(near, x % 2 == 0, [&](int i) { return get(*this, from + i, y); });
		}
	for (int y = 0; y < out.height; ++y)
		for (int x = 0; x < out.width; ++x) {
			int from = (y - 1) >> 1;
			out.at(x, y) = blend(near, y % 2 == 0, [&](int i) { return get(wide, x, from + i); });
		}
	// On each side of an edge colours move towards those further from it.
	Sheet sharp = out;
	for (int y = 0; y < out.height; ++y)
		for (int x = 0; x < out.width; ++x) {
			const Pixel& p = out.at(x, y);
			Pixel low = p, high = p, sum;
			for (auto [dx, dy] : {std::pair {-1, 0}, {1, 0}, {0, -1}, {0, 1}}) {
				const Pixel& q = get(out, x + dx, y + dy);
				low = {std::min(low.r, q.r), std::min(low.g, q.g), std::min(low.b, q.b), std::min(low.a, q.a)};
				high = {std::max(high.r, q.r), std::max(high.g, q.g), std::max(high.b, q.b), std::max(high.a, q.a)};
				sum = sum + q * .25f;
			}
			auto push = [](float p, float low, float high, float around) {
				float to = p + (p - around) * 3;
				// The neighbours bound it, so no bright or dark rims appear: .6 with an average of
				// .5 around it wants .9, but stops at .8 if that is the brightest neighbour.
				return std::clamp(to, std::max(low, 0.f), std::min(high, 1.f));
			};
			sharp.at(x, y) = {push(p.r, low.r, high.r, sum.r), push(p.g, low.g, high.g, sum.g),
			                  push(p.b, low.b, high.b, sum.b), push(p.a, low.a, high.a, sum.a)};
		}
	return sharp;
}

void Sheet::desaturate() {
	// The sum is taken before the first assignment, and its weights add up to 1, so the grey still
	// suits the opacity.
	for (auto& p : pixels) p.r = p.g = p.b = p.r * .3f + p.g * .59f + p.b * .11f;
}

Bitmap Sheet::finish() const {
	Bitmap out(width, height);
	// A little ordered noise hides the steps of dark gradients.
	static constexpr float noise[4][4] = {{0, 8, 2, 10}, {12, 4, 14, 6}, {3, 11, 1, 9}, {15, 7, 13, 5}};
	for (int y = 0; y < height; ++y)
		for (int x = 0; x < width; ++x) {
			const Pixel& p = at(x, y);
			uint8_t* o = out.at(x, y);
			// Takes the place of rounding by .5: a value of 10.3 becomes 11 at 5 of the 16 places
			// and 10 at the others.
			float shift = (noise[y & 3][x & 3] + .5f) / 16;
			auto byte = [&](float v) { return uint8_t(std::clamp(v * 255 + shift, 0.f, 255.f)); };
			if (p.a <= .002f) continue;
			float k = 1 / p.a;
			o[0] = byte(p.r * k), o[1] = byte(p.g * k), o[2] = byte(p.b * k);
			o[3] = uint8_t(std::clamp(p.a * 255 + .5f, 0.f, 255.f));
		}
	for (int y = 0; y < height; ++y)
		for (int x = 0; x < width; ++x) {
			uint8_t* o = out.at(x, y);
			// Just above .002 the opacity byte is already 1, so 0 marks the pixels skipped above.
			// They take colour only and stay at 0, so it isn't handed on further than one pixel.
			if (o[3]) continue;
			static constexpr int around[8][2] = {{-1, 0}, {1, 0}, {0, -1}, {0, 1}, {-1, -1}, {1, -1}, {-1, 1}, {1, 1}};
			for (auto [dx, dy] : around) {
				int sx = x + dx, sy = y + dy;
				if (sx < 0 || sy < 0 || sx >= width || sy >= height || !out.at(sx, sy)[3]) continue;
				std::copy_n(out.at(sx, sy), 3, o);
				break;
			}
		}
	return out;
}
