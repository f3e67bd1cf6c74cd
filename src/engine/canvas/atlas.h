#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/canvas/bitmap.h"

// A sheet of pictures that are drawn in one go.
struct AtlasPage {
	struct News {
		int x, y;
		std::shared_ptr<const Bitmap> picture;
	};
	int width = 0, height = 0;
	std::vector<News> news;         // what the renderer hasn't got yet; it alone keeps the pixels
	std::shared_ptr<void> texture;  // the renderer's own; a new one begins empty
	uint64_t lastUsed = 0;          // the drawing it was last part of
	bool isUnseen = false;          // and given up

	struct Shelf {
		int y, height, x;
	};
	std::vector<Shelf> shelves;
};

// Where a picture lies in the atlas, in pixels.
struct AtlasRegion {
	AtlasPage* page = nullptr;
	int x = 0, y = 0, width = 0, height = 0;
	Vec2 offset;  // the bitmap's
};

// Keeps every picture and letter that has been drawn, at the size it was drawn, on few pages; large ones have a page of
// their own. When that takes too much, the pages go that were out of sight longest.
class Atlas {
public:
	static constexpr int pageSize = 2048, largePicture = 512 * 1024, mostPixels = 8 * pageSize * pageSize;

	Atlas();
	// The region of that name; `paint` makes it when it isn't there. Regions stay valid until the generation changes.
	template <class F>
	AtlasRegion get(const std::string& key, F&& paint) {
		if (auto found = regions.find(key); found != regions.end()) {
			use(*found->second.page);
			return found->second;
		}
		return put(key, std::make_shared<const Bitmap>(paint()));
	}
	AtlasRegion put(const std::string& key, std::shared_ptr<const Bitmap> picture) {
		AtlasRegion made = insert(std::move(picture));
		use(*made.page);
		return regions[key] = made;
	}
	// A picture whose texture is there already gets a page of its own.
	void put(const std::string& key, int width, int height, std::shared_ptr<void> texture);
	const AtlasRegion* find(const std::string& key) {
		auto found = regions.find(key);
		if (found == regions.end()) return nullptr;
		use(*found->second.page);
		return &found->second;
	}
	uint32_t generation() const { return age; }
	void beginDrawing() { ++drawing; }
	void use(AtlasPage& page) { page.lastUsed = drawing; }
	void forgetUnseen();                               // gives up the pages that the last drawing did without
	AtlasRegion white() const { return whiteRegion; }  // one opaque white spot for plain colours
	std::vector<std::unique_ptr<AtlasPage>>& pages() { return sheets; }
	int takePaintCount() { return std::exchange(painted, 0); }

private:
	AtlasRegion insert(std::shared_ptr<const Bitmap> picture);
	static bool place(AtlasPage& page, int width, int height, AtlasRegion& out);
	AtlasPage& addPage(int width, int height);
	void giveUp();
	std::vector<std::unique_ptr<AtlasPage>> sheets;
	std::unordered_map<std::string, AtlasRegion> regions;
	AtlasRegion whiteRegion;
	uint32_t age = 1;
	uint64_t drawing = 1;
	int painted = 0;
};
