#include <algorithm>
#include <cmath>

#include "engine/canvas/renderer.h"

namespace {

// Draws without SDL's help, since that neither smooths scaled pictures nor needs to be there: the same on every
// machine, for tests and screenshots.
class MemoryRenderer : public Renderer {
public:
	MemoryRenderer(int width, int height) : target(width, height) {}
	Vec2 size() const override { return {float(target.width), float(target.height)}; }
	Bitmap picture() override { return target; }

	void draw(const Painter& painter, Atlas& atlas, Color background) override {
		for (auto& page : atlas.pages()) upload(*page);
		for (size_t i = 0; i < target.bytes.size(); i += 4) {
			target.bytes[i] = uint8_t(background.r * 255);
			target.bytes[i + 1] = uint8_t(background.g * 255);
			target.bytes[i + 2] = uint8_t(background.b * 255);
			target.bytes[i + 3] = 255;
		}
		for (auto& batch : painter.batches())
			for (size_t i = 0; i + 2 < batch.count; i += 3) triangle(batch, &painter.vertices()[batch.first + i]);
	}

private:
	using Vertex = Painter::Vertex;
	struct Texel {
		float r, g, b, a;
	};

	static void upload(AtlasPage& page);
	void triangle(const Painter::Batch& batch, const Vertex* v);
	static Texel sample(const Bitmap& page, float u, float v);
	Bitmap target;
};

void MemoryRenderer::upload(AtlasPage& page) {
	if (!page.texture) page.texture = std::make_shared<Bitmap>(page.width, page.height);
	auto& pixels = *static_cast<Bitmap*>(page.texture.get());
	for (auto& [x, y, picture] : page.news)
		for (int row = 0; row < picture.height; ++row)
			std::copy_n(picture.at(0, row), picture.width * 4, pixels.at(x, y + row));
	page.news.clear();
}

MemoryRenderer::Texel MemoryRenderer::sample(const Bitmap& page, float u, float v) {
	u -= .5f, v -= .5f;
	int x = int(std::floor(u)), y = int(std::floor(v));
	float fx = u - float(x), fy = v - float(y);
	auto at = [&](int px, int py) {
		return page.at(std::clamp(px, 0, page.width - 1), std::clamp(py, 0, page.height - 1));
	};
	if (fx < .004f && fy < .004f) {
		const uint8_t* p = at(x, y);
		return {float(p[0]), float(p[1]), float(p[2]), float(p[3])};
	}
	const uint8_t *a = at(x, y), *b = at(x + 1, y), *c = at(x, y + 1), *d = at(x + 1, y + 1);
	auto mix = [&](int i) {
		float top = float(a[i]) + float(b[i] - a[i]) * fx, low = float(c[i]) + float(d[i] - c[i]) * fx;
		return top + (low - top) * fy;
	};
	return {mix(0), mix(1), mix(2), mix(3)};
}

void MemoryRenderer::triangle(const Painter::Batch& batch, const Vertex* v) {
	const Vertex &a = v[0], &b = v[1], &c = v[2];
	float area = (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
	if (std::fabs(area) < 1e-6f) return;
	int x0 = std::max(batch.clip.x0, int(std::floor(std::min({a.x, b.x, c.x}))));
	int x1 = std::min(batch.clip.x1, int(std::ceil(std::max({a.x, b.x, c.x}))) + 1);
	int y0 = std::max(batch.clip.y0, int(std::floor(std::min({a.y, b.y, c.y}))));
	int y1 = std::min(batch.clip.y1, int(std::ceil(std::max({a.y, b.y, c.y}))) + 1);
	// An edge that two triangles share belongs to exactly one of them. Each must get the same number for it, but for
	// the sign, whichever way round it has the edge.
	auto side = [](const Vertex& p, const Vertex& q, float x, float y) {
		auto cross = [&](const Vertex& s, const Vertex& t) { return (s.x - x) * (t.y - y) - (s.y - y) * (t.x - x); };
		return p.x < q.x || (p.x == q.x && p.y < q.y) ? cross(p, q) : -cross(q, p);
	};
	float turn = area > 0 ? 1.f : -1.f;
	auto owns = [&](const Vertex& p, const Vertex& q) {
		float dx = (q.x - p.x) * turn, dy = (q.y - p.y) * turn;
		return dy < 0 || (dy == 0 && dx > 0);
	};
	bool ownsA = owns(b, c), ownsB = owns(c, a), ownsC = owns(a, b);
	const Bitmap& page = *static_cast<const Bitmap*>(batch.page->texture.get());
	for (int y = y0; y < y1; ++y) {
		float py = float(y) + .5f;
		uint8_t* out = target.at(0, y);
		for (int x = x0; x < x1; ++x) {
			float px = float(x) + .5f;
			float wa = side(b, c, px, py) / area, wb = side(c, a, px, py) / area, wc = side(a, b, px, py) / area;
			if (wa < 0 || wb < 0 || wc < 0) continue;
			if ((wa == 0 && !ownsA) || (wb == 0 && !ownsB) || (wc == 0 && !ownsC)) continue;
			Texel t = sample(page, a.u * wa + b.u * wb + c.u * wc, a.v * wa + b.v * wb + c.v * wc);
			auto mix = [&](uint8_t i, uint8_t j, uint8_t k) {
				return (float(i) * wa + float(j) * wb + float(k) * wc) / 255;
			};
			float alpha = t.a / 255 * mix(a.a, b.a, c.a);
			if (alpha <= .002f) continue;
			float color[3] {t.r * mix(a.r, b.r, c.r), t.g * mix(a.g, b.g, c.g), t.b * mix(a.b, b.b, c.b)};
			uint8_t* o = out + x * 4;
			for (int i = 0; i < 3; ++i) {
				float under = float(o[i]) * (batch.additive ? 1 : 1 - alpha);
				o[i] = uint8_t(std::min(255.f, under + color[i] * alpha + .5f));
			}
		}
	}
}

}  // namespace

std::unique_ptr<Renderer> Renderer::inMemory(int width, int height) {
	return std::make_unique<MemoryRenderer>(width, height);
}
