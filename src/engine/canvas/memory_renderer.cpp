#include "engine/canvas/raster.h"
#include "engine/canvas/renderer.h"

namespace {

// For tests and screenshots, which need no display.
class MemoryRenderer : public Renderer {
public:
	MemoryRenderer(int width, int height) : raster(width, height) {}
	Vec2 size() const override { return {float(raster.width), float(raster.height)}; }
	Bitmap picture() override { return raster.picture(); }
	void draw(const Painter& painter, Atlas& atlas, Color background) override { raster.draw(painter, atlas, background); }

private:
	Raster raster;
};

}  // namespace

std::unique_ptr<Renderer> Renderer::inMemory(int width, int height) {
	return std::make_unique<MemoryRenderer>(width, height);
}
