#include "engine/canvas/raster.h"
#include "engine/canvas/renderer.h"

namespace {

// For tests and screenshots, which need no display.
class MemoryRenderer : public Renderer {
public:
	MemoryRenderer(int width, int height) : raster(std::make_unique<Raster>(width, height)) { current = this; }
	~MemoryRenderer() override {
		if (current == this) current = nullptr;
	}
	Vec2 size() const override { return {float(raster->width), float(raster->height)}; }
	Bitmap picture() override { return raster->picture(); }
	void draw(const Painter& painter, Atlas& atlas, Color background) override {
		raster->draw(painter, atlas, background);
	}
	void resize(int width, int height) { raster = std::make_unique<Raster>(width, height); }

	static inline MemoryRenderer* current = nullptr;

private:
	std::unique_ptr<Raster> raster;
};

}  // namespace

std::unique_ptr<Renderer> Renderer::inMemory(int width, int height) {
	return std::make_unique<MemoryRenderer>(width, height);
}

void Renderer::resizeInMemory(int width, int height) {
	if (MemoryRenderer::current) MemoryRenderer::current->resize(width, height);
}
