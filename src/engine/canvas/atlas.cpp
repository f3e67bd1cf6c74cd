/*
 * Packs pictures onto sheets, row by row on shelves, and drops sheets again when they hold too
 * many pixels. A new picture goes through insert, which finds room with place or gets it from
 * addPage, and then waits in the page's news list for the renderer. Regions hold bare pointers to
 * pages, so pages are taken away only in giveUp, which drops their regions too.
 */
#include "engine/canvas/atlas.h"

#include <algorithm>

Atlas::Atlas() {
	Bitmap white(4, 4);
	std::fill(white.bytes.begin(), white.bytes.end(), uint8_t(255));
	whiteRegion = insert(std::make_shared<const Bitmap>(std::move(white)));
	// The white spot isn't counted as painted.
	painted = 0;
}

bool Atlas::place(AtlasPage& page, int width, int height, AtlasRegion& out) {
	AtlasPage::Shelf* best = nullptr;
	int bottom = 0;
	for (auto& s : page.shelves) {
		bottom = s.y + s.height;
		// A shelf may be up to half as tall again plus 8: a height of 20 takes shelves from 20 to
		// 38, so that low letters don't use up tall rows.
		if (s.height < height || s.x + width > page.width || s.height > height * 3 / 2 + 8) continue;
		if (!best || s.height < best->height) best = &s;
	}
	if (!best) {
		if (bottom + height > page.height || width > page.width) return false;
		best = &page.shelves.emplace_back(AtlasPage::Shelf {bottom, height, 0});
	}
	out = {&page, best->x, best->y, width, height, {}};
	best->x += width;
	return true;
}

AtlasRegion Atlas::insert(std::shared_ptr<const Bitmap> picture) {
	++painted;
	int width = picture->width + 1, height = picture->height + 1;  // a gap, so that neighbours don't shine in
	AtlasRegion region;
	bool alone = width * height >= largePicture;
	auto fits = [&](auto& page) { return place(*page, width, height, region); };
	if (alone || std::none_of(sheets.begin(), sheets.end(), fits))
		place(alone ? addPage(width, height) : addPage(std::max(pageSize, width), std::max(pageSize, height)), width,
		      height, region);
	AtlasPage& page = *region.page;
	region.width = picture->width;
	region.height = picture->height;
	region.offset = picture->offset;
	page.news.push_back({region.x, region.y, std::move(picture)});
	return region;
}

void Atlas::put(const std::string& key, int width, int height, std::shared_ptr<void> texture) {
	++painted;
	AtlasPage& page = addPage(width, height);
	page.texture = std::move(texture);
	use(page);
	regions[key] = {&page, 0, 0, width, height, {}};
}

AtlasPage& Atlas::addPage(int width, int height) {
	auto pixels = [&] {
		int sum = width * height;
		for (auto& page : sheets) sum += page->width * page->height;
		return sum;
	};
	// The new page counts too. Pages of the current drawing are spared, so the sum can stay above
	// mostPixels.
	while (pixels() > mostPixels) {
		AtlasPage* oldest = nullptr;
		for (auto& page : sheets)
			if (page.get() != whiteRegion.page && page->lastUsed < drawing &&
			    (!oldest || page->lastUsed < oldest->lastUsed))
				oldest = page.get();
		if (!oldest) break;
		oldest->isUnseen = true;
		giveUp();
	}
	auto& page = *sheets.emplace_back(std::make_unique<AtlasPage>());
	page.width = width;
	page.height = height;
	return page;
}

void Atlas::giveUp() {
	// Only texts keep their regions, and letters lie on shelves.
	age += std::ranges::any_of(sheets, [](auto& page) { return page->isUnseen && !page->shelves.empty(); });
	// These look into their pages, so they go before the pages do.
	std::erase_if(regions, [](auto& r) { return r.second.page->isUnseen; });
	std::erase_if(sheets, [](auto& page) { return page->isUnseen; });
}

void Atlas::forgetUnseen() {
	for (auto& page : sheets) page->isUnseen = page.get() != whiteRegion.page && page->lastUsed < drawing;
	giveUp();
}
