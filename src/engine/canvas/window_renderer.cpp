/*
 * Opens the game's window and brings each painted frame to it, in one of two ways.
 * Renderer::inWindow starts SDL's video, makes the window and asks for an accelerated renderer.
 * With one, CardRenderer hands the painter's triangles to SDL; without, PlainRenderer lets a
 * Raster paint in memory and copies the changed rectangles to the window's surface. Both build on
 * WindowRenderer, which owns the window and decides what size is drawn for. A frame is draw, then
 * show, and show ends by measuring the window, so that a new size only counts from the next frame
 * on.
 */
#include <SDL2/SDL.h>

#include <atomic>
#include <cstdlib>
#include <filesystem>
#include <stdexcept>
#include <string_view>

#include "engine/canvas/look.h"
#include "engine/canvas/raster.h"
#include "engine/canvas/raster_piece.h"
#include "engine/canvas/renderer.h"
#include "engine/canvas/sprite_table.h"
#include "engine/core/log.h"

namespace {

// Looks for the drivers' device nodes. The error code keeps a missing /dev/dri from throwing: the
// loop is then empty and the other nodes are tried.
bool hasGraphicsCard() {
	std::error_code none;
	for (auto& device : std::filesystem::directory_iterator("/dev/dri", none))
		if (device.path().filename().string().starts_with("renderD")) return true;
	return std::filesystem::exists("/dev/nvidia0", none) || std::filesystem::exists("/dev/dxg", none);
}

// Whether the processor plays the card, as it does where a card has no driver.
bool isPlayed() {
	using GetString = const char* (*)(unsigned);
	constexpr unsigned name = 0x1F01;  // GL_RENDERER
	// Needs the GL context that creating the renderer has just made current, so openCard asks only
	// after open().
	auto get = reinterpret_cast<GetString>(SDL_GL_GetProcAddress("glGetString"));
	const char* answer = get ? get(name) : nullptr;
	std::string_view device = answer ? answer : "";
	return device.find("llvmpipe") != device.npos || device.find("softpipe") != device.npos;
}

// A card that the processor only plays would take 100 MB more and twice the time.
SDL_Renderer* openCard(SDL_Window* window) {
	auto open = [&] { return SDL_CreateRenderer(window, -1, SDL_RENDERER_ACCELERATED | SDL_RENDERER_PRESENTVSYNC); };
	SDL_Renderer* card = hasGraphicsCard() ? open() : nullptr;
	if (!card || !isPlayed()) return card;
	// SDL doesn't let a window have a renderer and a surface of its own at once, so the renderer
	// goes before the surface is tried. If there is a surface, the null returned here leads
	// inWindow to PlainRenderer.
	SDL_DestroyRenderer(card);
	return SDL_GetWindowSurface(window) ? nullptr : open();  // Wayland has no other way to a window
}

// The window's frame and the desktop's panels need room, too.
void fitDesktop(SDL_Window* window) {
	int top, left, bottom, right, width, height;
	SDL_Rect room;
	SDL_PumpEvents();  // they tell how wide the frame is
	// When the frame can't be measured, SDL sets all four to 0 and the window is fitted as if it
	// had none.
	SDL_GetWindowBordersSize(window, &top, &left, &bottom, &right);
	SDL_GetWindowSize(window, &width, &height);
	if (SDL_GetDisplayUsableBounds(SDL_GetWindowDisplayIndex(window), &room) != 0) return;
	// What is left for the content. With 1920 x 1040 usable at 0, 0 and only a title bar of 30,
	// room is 1920 x 1010 at 0, 30. A window of 1080 x 1920 then becomes 1080 x 1010 and is placed
	// at 420, 30.
	room = {room.x + left, room.y + top, room.w - left - right, room.h - top - bottom};
	if (width <= room.w && height <= room.h) return;
	width = std::min(width, room.w), height = std::min(height, room.h);
	SDL_SetWindowSize(window, width, height);
	SDL_SetWindowPosition(window, room.x + (room.w - width) / 2, room.y + (room.h - height) / 2);
}

using Window = std::unique_ptr<SDL_Window, void (*)(SDL_Window*)>;

// Every size of the window has its own pictures. While the player pulls at an edge the last ones are stretched.
class WindowRenderer : public Renderer {
public:
	explicit WindowRenderer(Window window) : window(std::move(window)) {}
	~WindowRenderer() override {
		// The window has to close while video still runs; left to the member's own destructor, it
		// would close after this body. Derived destructors have run by now, so a card's renderer
		// is gone already.
		window.reset();
		SDL_QuitSubSystem(SDL_INIT_VIDEO);
	}
	Vec2 size() const override { return drawn; }

protected:
	// Takes the first size without the wait in follow. The derived constructors call it, since
	// each measures the output in its own way.
	void begin(Vec2 output) { drawn = next = output; }
	// A new size is drawn for once it has stood still for 200 ms; each further change starts the
	// wait again. If an edge passes 810 at 0 ms and stops at 900 at 150 ms, the first call from
	// 350 ms on takes 900. The unsigned difference stays right when the tick counter wraps around.
	void follow(Vec2 output) {
		constexpr uint32_t rest = 200;
		if (output != next) next = output, changedAt = SDL_GetTicks();
		if (next != drawn && SDL_GetTicks() - changedAt >= rest) drawn = next;
	}
	// At least 1 each way, since draw divides by this size.
	static Vec2 toSize(int w, int h) { return {float(std::max(w, 1)), float(std::max(h, 1))}; }

	Window window;

private:
	Vec2 drawn, next;  // what is drawn for, and what the window has come to
	uint32_t changedAt = 0;
};

// With a graphics card.
class CardRenderer : public WindowRenderer {
public:
	CardRenderer(Window w, SDL_Renderer* card) : WindowRenderer(std::move(w)), device(card) { begin(output()); }
	~CardRenderer() override { SDL_DestroyRenderer(device); }

	void draw(const Painter& painter, Atlas& atlas, Color back) override {
		// First of all, since the batches below draw from these textures.
		for (auto& page : atlas.pages()) upload(*page);
		SDL_SetRenderDrawColor(device, uint8_t(back.r * 255), uint8_t(back.g * 255), uint8_t(back.b * 255), 255);
		SDL_RenderSetClipRect(device, nullptr);
		Vec2 window = output();
		// The painter works in units of size(), which lags behind while the window is being
		// resized. Drawn for 800 x 600 in an output of 1000 x 600, the scale is 1.25 by 1. SDL
		// applies it to the clip rectangles as well.
		SDL_RenderSetScale(device, window.x / size().x, window.y / size().y);
		SDL_RenderClear(device);
		auto* vertices = painter.vertices().data();
		// Runs parallel to the vertices, so a batch's first index fits both. The vertices hold u
		// and v in pixels of the page and SDL wants fractions: 512 on a page 2048 wide becomes
		// 0.25.
		places.resize(painter.vertices().size());
		for (auto& batch : painter.batches()) {
			float w = float(batch.page->width), h = float(batch.page->height);
			for (size_t i = batch.first; i < batch.first + batch.count; ++i)
				places[i] = {vertices[i].u / w, vertices[i].v / h};
			SDL_Rect clip {batch.clip.x0, batch.clip.y0, batch.clip.x1 - batch.clip.x0, batch.clip.y1 - batch.clip.y0};
			SDL_RenderSetClipRect(device, &clip);
			auto* texture = static_cast<SDL_Texture*>(batch.page->texture.get());
			SDL_SetTextureBlendMode(texture, batch.additive ? SDL_BLENDMODE_ADD : SDL_BLENDMODE_BLEND);
			auto& first = vertices[batch.first];
			// Positions and colours are read in place from the painter's vertices, one vertex size
			// apart, so r has to begin four bytes in SDL_Color's order. Without indices, every
			// three vertices make a triangle.
			SDL_RenderGeometryRaw(device, texture, &first.x, sizeof(first),
			                      reinterpret_cast<const SDL_Color*>(&first.r), sizeof(first), &places[batch.first].x,
			                      sizeof(Vec2), int(batch.count), nullptr, 0, 0);
		}
	}

	// Has to come between draw and show: once a frame is presented, SDL no longer vouches for what
	// the back buffer holds.
	Bitmap picture() override {
		Vec2 s = output();
		Bitmap out(int(s.x), int(s.y));
		SDL_RenderSetClipRect(device, nullptr);
		SDL_RenderReadPixels(device, nullptr, SDL_PIXELFORMAT_RGBA32, out.bytes.data(), out.width * 4);
		return out;
	}

	void show() override {
		SDL_RenderPresent(device);
		follow(output());
	}

private:
	Vec2 output() const {
		int w = 0, h = 0;
		SDL_GetRendererOutputSize(device, &w, &h);
		return toSize(w, h);
	}

	// The texture is made when a page is first drawn with. After that only the pictures added
	// since the last frame are copied, and clearing the list keeps them from being copied again.
	void upload(AtlasPage& page) {
		if (!page.texture) page.texture = emptyTexture(page.width, page.height);
		for (auto& [x, y, picture] : page.news) {
			SDL_Rect place {x, y, picture->width, picture->height};
			SDL_UpdateTexture(static_cast<SDL_Texture*>(page.texture.get()), &place, picture->bytes.data(),
			                  picture->width * 4);
		}
		page.news.clear();
	}

	std::shared_ptr<SDL_Texture> emptyTexture(int width, int height) const {
		std::shared_ptr<SDL_Texture> texture(
		    SDL_CreateTexture(device, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC, width, height),
		    SDL_DestroyTexture);
		// SDL leaves the content of a new texture undefined, so all of it is overwritten, in
		// strips to keep the bitmap small. A height of 100 takes a strip of 64 rows and one of 36.
		constexpr int rows = 64;
		Bitmap nothing(width, rows);
		for (int y = 0; y < height; y += rows) {
			SDL_Rect place {0, y, width, std::min(rows, height - y)};
			SDL_UpdateTexture(texture.get(), &place, nothing.bytes.data(), width * 4);
		}
		return texture;
	}

	// Owned; destroyed before the window it draws to.
	SDL_Renderer* device;
	std::vector<Vec2> places;  // in the texture
};

// Without one. SDL only brings what is new to the window: its own triangles tear, and large ones read memory that isn't
// theirs.
class PlainRenderer : public WindowRenderer {
public:
	explicit PlainRenderer(Window w) : WindowRenderer(std::move(w)) {
		begin(output());
		if (!SDL_GetWindowSurface(window.get())) throw std::runtime_error(fmt::format("no window: {}", SDL_GetError()));
		// Last, so that a constructor that throws leaves no watch behind with a pointer to a dead
		// object.
		SDL_AddEventWatch(notice, this);
	}
	~PlainRenderer() override { SDL_DelEventWatch(notice, this); }

	void draw(const Painter& painter, Atlas& atlas, Color back) override {
		// Made by the first draw and again for each new size. picture and show use the raster
		// without asking, so a draw has to come before them.
		if (!raster || Vec2 {float(raster->width), float(raster->height)} != size())
			raster = std::make_unique<Raster>(int(size().x), int(size().y), true);
		raster->draw(painter, atlas, back);
		for (auto& area : raster->changes())
			unshown.push_back({area.x0, area.y0, area.x1 - area.x0, area.y1 - area.y0});
	}
	Bitmap picture() override { return raster->picture(); }
	std::shared_ptr<void> texture(const Bitmap& picture) const override {
		return std::make_shared<RasterTexture>(picture, true);
	}

	void show() override {
		// Taken back before the copying: a window event that arrives meanwhile sets it again, and
		// the next show brings everything once more.
		bool all = isLost.exchange(false);
		SDL_Surface* to = SDL_GetWindowSurface(window.get());
		// Only wraps the raster's pixels, without a copy. The cast is there because SDL asks for a
		// writable pointer; the blits below just read from it.
		std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)> from(
		    SDL_CreateRGBSurfaceWithFormatFrom(const_cast<uint32_t*>(raster->pixels()), raster->width, raster->height,
		                                       32, raster->width * 4, SDL_PIXELFORMAT_RGB888),
		    SDL_FreeSurface);
		if (to && from) {
			bool fits = to->w == from->w && to->h == from->h;
			// One rectangle for the whole window takes the place of the list. The stretched copy
			// below relies on that: it ignores the area and should run once.
			if (all || !fits) unshown.assign(1, {0, 0, to->w, to->h});
			for (SDL_Rect area : unshown) {
				// SDL writes the clipped rectangle back through the last argument, which is why
				// the loop works on a copy of each area.
				if (fits)
					SDL_BlitSurface(from.get(), &area, to, &area);
				else
					SDL_BlitScaled(from.get(), nullptr, to, nullptr);
			}
			if (!unshown.empty()) SDL_UpdateWindowSurfaceRects(window.get(), unshown.data(), int(unshown.size()));
		} else
			isLost = true;
		// Can go even when there was no surface to copy to, since isLost then makes the next show
		// bring everything.
		unshown.clear();
		follow(output());
	}

private:
	Vec2 output() const {
		int w = 0, h = 0;
		SDL_GetWindowSizeInPixels(window.get(), &w, &h);
		return toSize(w, h);
	}
	// A window that was covered, hidden or pulled at may have lost what it showed.
	static int notice(void* self, SDL_Event* event) {
		if (event->type == SDL_WINDOWEVENT) static_cast<PlainRenderer*>(self)->isLost = true;
		return 0;
	}

	std::unique_ptr<Raster> raster;
	std::vector<SDL_Rect> unshown;
	// Atomic because SDL may call an event watch from another thread. True at first, so that the
	// first show fills the whole window.
	std::atomic<bool> isLost = true;
};

// In the taskbar and where windows are switched.
void giveIcon(SDL_Window* window) {
	constexpr Vec2 size {128, 128};
	auto sprite = SpriteTable::sprite("window_icon");
	Bitmap icon = Look::of(sprite->look).paint(size, sprite->size, 1).finish();
	// Borrows the icon's pixels, so the bitmap has to live until SDL_SetWindowIcon has made its
	// own copy. If the surface fails, the window merely goes without an icon.
	SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(icon.bytes.data(), icon.width, icon.height, 32,
	                                                          icon.width * 4, SDL_PIXELFORMAT_RGBA32);
	if (surface) SDL_SetWindowIcon(window, surface);
	SDL_FreeSurface(surface);
}

}  // namespace

std::unique_ptr<Renderer> Renderer::inWindow(const std::string& title, int width, int height) {
	if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) throw std::runtime_error(fmt::format("no display: {}", SDL_GetError()));
	// SDL falls back to drivers that show nothing when the display can't be reached.
	std::string_view driver = SDL_GetCurrentVideoDriver();
	// Whoever sets SDL_VIDEODRIVER may have such a driver; without the variable it counts as a
	// failure. A window nobody sees isn't fitted to the desktop either.
	bool isSeen = driver != "offscreen" && driver != "dummy" && driver != "evdev";
	if (!std::getenv("SDL_VIDEODRIVER") && !isSeen)
		throw std::runtime_error("no display: neither DISPLAY nor WAYLAND_DISPLAY leads to one");
	// SDL reads this when a texture is created, so it has to be set before the first one; it
	// smooths the stretched pictures.
	SDL_SetHint(SDL_HINT_RENDER_SCALE_QUALITY, "linear");
	// Keeps SDL from building the window's surface on a renderer of its own. It has to be set
	// before openCard or PlainRenderer asks for the surface.
	SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
	Window window(SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
	                               SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI),
	              SDL_DestroyWindow);
	if (!window) throw std::runtime_error(fmt::format("no window: {}", SDL_GetError()));
	giveIcon(window.get());
	SDL_Renderer* card = openCard(window.get());
	if (isSeen) fitDesktop(window.get());  // not before, since a card opens the window anew
	if (card) return std::make_unique<CardRenderer>(std::move(window), card);
	return std::make_unique<PlainRenderer>(std::move(window));
}
