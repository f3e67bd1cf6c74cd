#include <SDL2/SDL.h>

#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <stdexcept>
#include <string_view>

#include "engine/canvas/renderer.h"
#include "engine/core/log.h"

namespace {

bool hasGraphicsCard() {
	std::error_code none;
	for (auto& device : std::filesystem::directory_iterator("/dev/dri", none))
		if (device.path().filename().string().starts_with("renderD")) return true;
	return std::filesystem::exists("/dev/nvidia0", none) || std::filesystem::exists("/dev/dxg", none);
}

class WindowRenderer : public Renderer {
public:
	WindowRenderer(const std::string& title, int width, int height) {
		if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0)
			throw std::runtime_error(fmt::format("no display: {}", SDL_GetError()));
		// SDL falls back to drivers that show nothing when the display can't be reached.
		std::string_view driver = SDL_GetCurrentVideoDriver();
		if (!std::getenv("SDL_VIDEODRIVER") && (driver == "offscreen" || driver == "dummy" || driver == "evdev"))
			throw std::runtime_error("no display: neither DISPLAY nor WAYLAND_DISPLAY leads to one");
		SDL_SetHint(SDL_HINT_RENDER_SCALE_QUALITY, "linear");
		// A card that the processor only plays would take 100 MB more and twice the time.
		if (!hasGraphicsCard()) {
			SDL_SetHint(SDL_HINT_RENDER_DRIVER, "software");
			SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
		}
		window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
		                          SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
		if (window) device = SDL_CreateRenderer(window, -1, SDL_RENDERER_PRESENTVSYNC);
		if (!device) throw std::runtime_error(fmt::format("no window: {}", SDL_GetError()));
		SDL_RendererInfo about;
		isSoftware = SDL_GetRendererInfo(device, &about) == 0 && (about.flags & SDL_RENDERER_SOFTWARE);
		drawn = next = output();
	}
	~WindowRenderer() override {
		SDL_DestroyRenderer(device);
		SDL_DestroyWindow(window);
		SDL_QuitSubSystem(SDL_INIT_VIDEO);
	}

	Vec2 size() const override { return drawn; }

	void draw(const Painter& painter, Atlas& atlas, Color back) override {
		for (auto& page : atlas.pages()) upload(*page);
		SDL_SetRenderDrawColor(device, uint8_t(back.r * 255), uint8_t(back.g * 255), uint8_t(back.b * 255), 255);
		SDL_RenderSetClipRect(device, nullptr);
		Vec2 window = output();
		SDL_RenderSetScale(device, window.x / drawn.x, window.y / drawn.y);
		SDL_RenderClear(device);
		auto* vertices = painter.vertices().data();
		places.resize(painter.vertices().size());
		corners.resize(painter.vertices().size());
		for (size_t i = 0; i < corners.size(); ++i) {
			corners[i] = {vertices[i].x, vertices[i].y};
			// Without a card SDL cuts sizes down to whole pixels, which leaves cracks between neighbours.
			if (isSoftware) corners[i] = {std::round(corners[i].x), std::round(corners[i].y)};
		}
		for (auto& batch : painter.batches()) {
			float w = float(batch.page->width), h = float(batch.page->height);
			for (size_t i = batch.first; i < batch.first + batch.count; ++i)
				places[i] = {vertices[i].u / w, vertices[i].v / h};
			SDL_Rect clip {batch.clip.x0, batch.clip.y0, batch.clip.x1 - batch.clip.x0, batch.clip.y1 - batch.clip.y0};
			SDL_RenderSetClipRect(device, &clip);
			auto* texture = static_cast<SDL_Texture*>(batch.page->texture.get());
			SDL_SetTextureBlendMode(texture, batch.additive ? SDL_BLENDMODE_ADD : SDL_BLENDMODE_BLEND);
			auto& first = vertices[batch.first];
			SDL_RenderGeometryRaw(device, texture, &corners[batch.first].x, sizeof(Vec2),
			                      reinterpret_cast<const SDL_Color*>(&first.r), sizeof(first), &places[batch.first].x,
			                      sizeof(Vec2), int(batch.count), nullptr, 0, 0);
		}
	}

	Bitmap picture() override {
		Vec2 s = output();
		Bitmap out(int(s.x), int(s.y));
		SDL_RenderSetClipRect(device, nullptr);
		SDL_RenderReadPixels(device, nullptr, SDL_PIXELFORMAT_RGBA32, out.bytes.data(), out.width * 4);
		return out;
	}

	void show() override {
		SDL_RenderPresent(device);
		followWindow();
	}

private:
	Vec2 output() const {
		int w = 0, h = 0;
		SDL_GetRendererOutputSize(device, &w, &h);
		return {float(std::max(w, 1)), float(std::max(h, 1))};
	}
	// Every size has its own pictures. While the player pulls at an edge the last ones are stretched.
	void followWindow() {
		constexpr uint32_t rest = 200;
		if (Vec2 now = output(); now != next) next = now, changedAt = SDL_GetTicks();
		if (next != drawn && SDL_GetTicks() - changedAt >= rest) drawn = next;
	}

	void upload(AtlasPage& page) {
		if (!page.texture) page.texture = emptyTexture(page.width, page.height);
		for (auto& [x, y, picture] : page.news) {
			SDL_Rect place {x, y, picture.width, picture.height};
			SDL_UpdateTexture(static_cast<SDL_Texture*>(page.texture.get()), &place, picture.bytes.data(),
			                  picture.width * 4);
		}
		page.news.clear();
	}

	std::shared_ptr<SDL_Texture> emptyTexture(int width, int height) const {
		std::shared_ptr<SDL_Texture> texture(
		    SDL_CreateTexture(device, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC, width, height),
		    SDL_DestroyTexture);
		if (isSoftware) return texture;  // empty already
		constexpr int rows = 64;
		Bitmap nothing(width, rows);
		for (int y = 0; y < height; y += rows) {
			SDL_Rect place {0, y, width, std::min(rows, height - y)};
			SDL_UpdateTexture(texture.get(), &place, nothing.bytes.data(), width * 4);
		}
		return texture;
	}

	SDL_Window* window = nullptr;
	SDL_Renderer* device = nullptr;
	bool isSoftware = false;
	std::vector<Vec2> places, corners;  // in the texture, in the window
	Vec2 drawn, next;                   // sizes: what is drawn for, and what the window has come to
	uint32_t changedAt = 0;
};

}  // namespace

std::unique_ptr<Renderer> Renderer::inWindow(const std::string& title, int width, int height) {
	return std::make_unique<WindowRenderer>(title, width, height);
}
