#include "engine/canvas/atlas.h"

#include <algorithm>
#include <cstring>

Atlas::Atlas() {
	Bitmap white(4, 4);
	std::fill(white.bytes.begin(), white.bytes.end(), uint8_t(255));
	whiteRegion = insert(white);
	painted = 0;
}

bool Atlas::place(AtlasPage& page, int width, int height, AtlasRegion& out) {
	AtlasPage::Shelf* best = nullptr;
	int bottom = 0;
	for (auto& s : page.shelves) {
		bottom = s.y + s.height;
		if (s.height < height || s.x + width > page.pixels.width || s.height > height * 3 / 2 + 8) continue;
		if (!best || s.height < best->height) best = &s;
	}
	if (!best) {
		if (bottom + height > page.pixels.height || width > page.pixels.width) return false;
		best = &page.shelves.emplace_back(AtlasPage::Shelf {bottom, height, 0});
	}
	out = {&page, best->x, best->y, width, height, {}};
	best->x += width;
	return true;
}

AtlasRegion Atlas::insert(const Bitmap& bitmap) {
	++painted;
	int width = bitmap.width + 1, height = bitmap.height + 1;  // a gap, so that neighbours don't shine in
	AtlasRegion region;
	auto fits = [&] {
		return std::any_of(sheets.begin(), sheets.end(), [&](auto& s) { return place(*s, width, height, region); });
	};
	if (!fits()) {
		AtlasPage* oldest = nullptr;
		for (auto& s : sheets)
			if (s.get() != whiteRegion.page && s->lastUsed < drawing && (!oldest || s->lastUsed < oldest->lastUsed))
				oldest = s.get();
		if (int(sheets.size()) >= maxPages && oldest) recycle(*oldest);
		if (int(sheets.size()) < maxPages || !oldest || !fits()) {
			auto page = std::make_unique<AtlasPage>();
			page->pixels = Bitmap(std::max(pageSize, width), std::max(pageSize, height));
			place(*page, width, height, region);
			sheets.push_back(std::move(page));
		}
	}
	AtlasPage& page = *region.page;
	region.width = bitmap.width;
	region.height = bitmap.height;
	region.offset = bitmap.offset;
	for (int y = 0; y < bitmap.height; ++y)
		std::memcpy(page.pixels.at(region.x, region.y + y), bitmap.at(0, y), size_t(bitmap.width) * 4);
	if (page.changedTo == page.changedFrom) page.changedFrom = region.y, page.changedTo = region.y + bitmap.height;
	page.changedFrom = std::min(page.changedFrom, region.y);
	page.changedTo = std::max(page.changedTo, region.y + bitmap.height);
	return region;
}

void Atlas::recycle(AtlasPage& page) {
	std::erase_if(regions, [&](auto& r) { return r.second.page == &page; });
	page.shelves.clear();
	std::fill(page.pixels.bytes.begin(), page.pixels.bytes.end(), uint8_t(0));
	page.changedFrom = 0;
	page.changedTo = page.pixels.height;
	++age;
}
