/*
 * Measures letters and turns them into pixels with SDL_ttf. Text is cut by takeCluster; for each
 * cluster choose picks a font file or the emoji font, and since glyph and draw both ask it, the
 * advance and the picture belong to the same font. Each thread opens its own faces, while the
 * mapped files and the emoji pictures are shared, each under a lock. line goes the whole way: it
 * measures, draws each cluster and stamps it on one sheet.
 */
#include "engine/canvas/fonts.h"

#include <SDL2/SDL_ttf.h>
#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

#include <map>
#include <memory>
#include <mutex>
#include <set>
#include <span>
#include <unordered_map>

#include "engine/canvas/theme.h"
#include "engine/core/log.h"

namespace {

// Several threads paint, each with open fonts of its own, so that no frame waits for their letters. Opening and closing
// takes turns.
std::mutex opening;

constexpr const char* emojiFile = "/usr/share/fonts/truetype/noto/NotoColorEmoji.ttf";

struct CloseFont {
	void operator()(TTF_Font* f) const {
		std::scoped_lock hold(opening);
		// After TTF_Quit a font must not be closed any more, and thread_local faces can live that
		// long.
		if (TTF_WasInit()) TTF_CloseFont(f);
	}
};

// Several threads open the same file; in the program's memory they share it, and letters come without a read each.
SDL_RWops* stream(const std::string& file) {
	// Not locked here: the caller holds `opening`. Mappings stay for good, since open fonts read
	// from them. A file that failed keeps its empty entry and isn't tried again.
	static std::map<std::string, std::span<const std::byte>> all;
	auto [known, isNew] = all.try_emplace(file);
	if (int f = isNew ? ::open(file.c_str(), O_RDONLY | O_CLOEXEC) : -1; f >= 0) {
		struct stat about;
		void* at =
		    fstat(f, &about) == 0 ? mmap(nullptr, size_t(about.st_size), PROT_READ, MAP_PRIVATE, f, 0) : MAP_FAILED;
		if (at != MAP_FAILED) known->second = {static_cast<std::byte*>(at), size_t(about.st_size)};
		close(f);
	}
	return SDL_RWFromConstMem(known->second.data(), int(known->second.size()));
}

// A font file that this thread has open, at the size that was asked for last. Another size costs next to nothing, but
// all that was measured at the one before, so that is remembered here.
class Face {
public:
	// A file that can't be opened leaves a face without a font, which isOpen tells, and one
	// warning for all threads. A failing TTF_Init throws.
	Face(const std::string& file, int size) : size(size) {
		std::scoped_lock hold(opening);
		if (!TTF_WasInit() && TTF_Init() != 0) throw std::runtime_error(TTF_GetError());
		font.reset(TTF_OpenFontRW(stream(file), 1, size));
		static std::set<std::string> told;
		if (font)
			TTF_SetFontHinting(font.get(), TTF_HINTING_LIGHT);
		else if (told.insert(file).second)
			logWarning("font {}: {}", file, TTF_GetError());
	}
	// The font has one size at a time, so the pointer is good for this size only until the next
	// call. Needs an open font. Leaving out the outline takes an earlier one away.
	TTF_Font* at(int newSize, int newOutline = 0) {
		if (size != newSize) TTF_SetFontSize(font.get(), size = newSize);
		if (outline != newOutline) TTF_SetFontOutline(font.get(), outline = newOutline);
		return font.get();
	}
	bool has(char32_t c) const { return font && TTF_GlyphIsProvided32(font.get(), c); }
	bool isOpen() const { return font != nullptr; }

	int advance(char32_t c, int atSize) {
		return remembered({atSize, c, 0}, [&] {
			int width = 0;
			TTF_GlyphMetrics32(at(atSize), c, nullptr, nullptr, nullptr, nullptr, &width);
			return width;
		});
	}
	int kerning(char32_t left, char32_t right, int atSize) {
		return remembered({atSize, left, right},
		                  [&] { return TTF_GetFontKerningSizeGlyphs32(at(atSize), left, right); });
	}

private:
	struct Place {
		int size;
		char32_t left, right;
		bool operator==(const Place&) const = default;
	};
	struct Hash {
		size_t operator()(const Place& p) const {
			return (uint64_t(p.left) << 40 ^ uint64_t(p.right) << 16 ^ uint64_t(p.size)) * 0x9e3779b97f4a7c15 >> 16;
		}
	};
	template <class F>
	int remembered(const Place& place, F&& measure) {
		constexpr size_t most = 20'000;  // a window that is pulled at brings new sizes again and again
		if (measured.size() > most) measured.clear();
		auto [entry, isNew] = measured.try_emplace(place);
		return isNew ? entry->second = measure() : entry->second;
	}

	std::unique_ptr<TTF_Font, CloseFont> font;
	int size, outline = 0;
	std::unordered_map<Place, int, Hash> measured;
};

constexpr int emojiSize = 109;  // the only one they have

// Nodes of a map don't move, so a Glyph can keep the address. The face belongs to the thread that
// asked and ends with it.
Face& faceOf(const std::string& file) {
	static thread_local std::map<std::string, Face> all;
	return all.try_emplace(file, file, emojiSize).first->second;
}

bool isPicture(char32_t c) {
	return c >= 0x1F000 || (c >= 0x2190 && c <= 0x21FF) || (c >= 0x2300 && c <= 0x23FF) ||
	       (c >= 0x2600 && c <= 0x27BF) || (c >= 0x2B00 && c <= 0x2BFF);
}

bool hasEmoji(char32_t c) {
	// The emoji font has digits too, for keycaps; plain ones must not come from it.
	return c > 0x7f && faceOf(emojiFile).has(c);
}

struct Chosen {
	const std::string* file;  // none for an emoji
	int size;
};

// The first font of the chain that has the letter.
Chosen choose(std::string_view cluster, const Theme::Font& font, int size) {
	char32_t c = Fonts::firstCode(cluster);
	// One code takes 4 bytes at most, so anything longer is a sequence. A digit with U+FE0F has
	// just 4, hence the search.
	bool joined = cluster.size() > 4 || cluster.find("\xEF\xB8\x8F") != cluster.npos;  // a variation or sequence
	bool picture = joined || c >= 0x1F000;
	if (picture && hasEmoji(c)) return {nullptr, size};
	for (auto& file : font.files) {
		bool first = &file == &font.files[0];
		// Arrows, stars and the like come from the theme's first font if it has them, else from
		// the emoji before any other file.
		if (!first && isPicture(c) && hasEmoji(c)) return {nullptr, size};
		int own = first ? std::max(4, int(float(size) * font.scale + .5f)) : size;
		if (faceOf(file).has(c)) return {&file, own};
	}
	return {font.files.empty() ? nullptr : &font.files[0], std::max(4, int(float(size) * font.scale + .5f))};
}

// Lines get ascent and height from the first file that opens, whichever file a letter comes from,
// so mixed text keeps one baseline.
TTF_Font* mainFont(std::string_view font, int size) {
	auto& theme = Theme::font(font);
	for (auto& file : theme.files)
		if (Face& face = faceOf(file); face.isOpen()) return face.at(std::max(4, int(float(size) * theme.scale + .5f)));
	throw std::runtime_error("no font of the theme could be opened");
}

// Takes over the surface and frees it. A failed rendering gives a bitmap of size 0.
Bitmap toBitmap(SDL_Surface* raw) {
	if (!raw) return {};
	std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)> s(SDL_ConvertSurfaceFormat(raw, SDL_PIXELFORMAT_RGBA32, 0),
	                                                       SDL_FreeSurface);
	SDL_FreeSurface(raw);
	if (!s) return {};
	Bitmap out(s->w, s->h);
	for (int y = 0; y < s->h; ++y)
		std::copy_n(static_cast<const uint8_t*>(s->pixels) + y * s->pitch, s->w * 4, out.at(0, y));
	return out;
}

// Leaves a rim of one empty pixel.
Bitmap trimmed(const Bitmap& b) {
	int x0 = b.width, x1 = -1, y0 = b.height, y1 = -1;
	for (int y = 0; y < b.height; ++y)
		for (int x = 0; x < b.width; ++x)
			if (b.at(x, y)[3]) x0 = std::min(x0, x), x1 = std::max(x1, x), y0 = std::min(y0, y), y1 = std::max(y1, y);
	if (x1 < 0) return Bitmap(1, 1);
	int left = x0 - 1, top = y0 - 1;
	Bitmap out(x1 - x0 + 3, y1 - y0 + 3);
	for (int y = 0; y < out.height; ++y)
		for (int x = 0; x < out.width; ++x) {
			uint8_t* to = out.at(x, y);
			to[0] = to[1] = to[2] = 255;
			int sx = x + left, sy = y + top;
			to[3] = sx < 0 || sy < 0 || sx >= b.width || sy >= b.height ? uint8_t(0) : b.at(sx, sy)[3];
		}
	return out;
}

// A stray continuation byte counts as the start of two, so broken text still moves on.
size_t codeLength(unsigned char first) {
	return first < 0x80 ? 1 : first < 0xE0 ? 2 : first < 0xF0 ? 3 : 4;
}

}  // namespace

namespace Fonts {

char32_t firstCode(std::string_view t) {
	if (t.empty()) return 0;
	// Bytes missing at the end count as 0. C3 A9 gives 3 << 6 | 0x29, which is U+00E9.
	auto b = [&](size_t i) { return i < t.size() ? char32_t(static_cast<unsigned char>(t[i]) & 0x3f) : 0; };
	auto first = static_cast<unsigned char>(t[0]);
	switch (codeLength(first)) {
		case 1:
			return first;
		case 2:
			return char32_t(first & 0x1f) << 6 | b(1);
		case 3:
			return char32_t(first & 0x0f) << 12 | b(1) << 6 | b(2);
		default:
			return char32_t(first & 0x07) << 18 | b(1) << 12 | b(2) << 6 | b(3);
	}
}

std::string_view takeCluster(std::string_view& text) {
	auto lengthAt = [&](size_t i) {
		// Cut at the end of the text, and at least 1, so loops over a text come to their end.
		return std::min(codeLength(static_cast<unsigned char>(text[i])), text.size() - i);
	};
	size_t end = text.empty() ? 0 : lengthAt(0);
	auto isFlag = [](char32_t c) { return c >= 0x1F1E6 && c <= 0x1F1FF; };
	bool flag = isFlag(firstCode(text));
	while (end < text.size()) {
		char32_t next = firstCode(text.substr(end));
		bool joiner = next == 0x200D;
		// What stays with a letter: joiner, emoji variation, keycap, skin tone, or the second half
		// of a flag. Two flags in a row come off as two clusters, since `flag` is dropped after
		// the first pair.
		if (!joiner && next != 0xFE0F && next != 0x20E3 && !(next >= 0x1F3FB && next <= 0x1F3FF) &&
		    !(flag && isFlag(next)))
			break;
		flag = false;
		end += lengthAt(end);
		// A joiner binds the next code, whatever it is: man, joiner and laptop are 4 + 3 + 4 = 11
		// bytes.
		if (joiner && end < text.size()) end += lengthAt(end);
	}
	auto cluster = text.substr(0, end);
	text.remove_prefix(end);
	return cluster;
}

Glyph glyph(std::string_view cluster, std::string_view font, int size) {
	Chosen c = choose(cluster, Theme::font(font), size);
	// Emoji are 1.14 em wide; draw scales them by the same number.
	if (!c.file) return {nullptr, size, float(size) * 1.14f, true};
	Face& face = faceOf(*c.file);
	if (!face.isOpen()) return {};
	return {&face, c.size, float(face.advance(firstCode(cluster), c.size)), false};
}

float kerning(const Glyph& left, std::string_view leftCluster, std::string_view cluster) {
	// Emoji have no face; clusters of three bytes and more, from U+0800 on, aren't kerned. `left`
	// must come from this thread, whose face it holds.
	if (!left.face || leftCluster.size() > 2 || cluster.size() > 2) return 0;
	return float(static_cast<Face*>(left.face)->kerning(firstCode(leftCluster), firstCode(cluster), left.size));
}

float ascent(std::string_view font, int size) {
	return float(TTF_FontAscent(mainFont(font, size)));
}
float lineHeight(std::string_view font, int size) {
	return float(TTF_FontHeight(mainFont(font, size)));
}

Bitmap draw(std::string_view cluster, std::string_view font, int size, int outline) {
	Chosen c = choose(cluster, Theme::font(font), size);
	float base = ascent(font, size);
	if (!c.file) {
		Sheet small(size * 5 / 4 + 2, size * 5 / 4 + 2);
		auto picture = emoji(std::string(cluster), float(size));
		small.stamp(*picture, {float(small.width) / 2, float(small.height) / 2},
		            Vec2 {1, 1} * (float(size) * 1.14f / float(picture->width)));
		Bitmap out = small.finish();
		// Half of the 1.14 em advance is .57, so the emoji's middle lies in the middle of its
		// place, and .36 em above the baseline.
		out.offset = {float(size) * .57f - float(small.width) / 2, base - float(size) * .36f - float(small.height) / 2};
		return out;
	}
	Face& face = faceOf(*c.file);
	if (!face.isOpen()) return Bitmap(1, 1);
	Bitmap out = trimmed(
	    toBitmap(TTF_RenderGlyph32_Blended(face.at(c.size, outline), firstCode(cluster), {255, 255, 255, 255})));
	int minX = 0, maxY = 0;
	// Without an outline, at() measures the bare letter; the outline and trimmed's rim of 1 are
	// then taken off. With minX 2 and an outline of 3, the corner lies at -2. The baseline is the
	// main font's, also for letters of other files.
	TTF_GlyphMetrics32(face.at(c.size), firstCode(cluster), &minX, nullptr, nullptr, &maxY, nullptr);
	out.offset = {float(minX - outline - 1), base - float(maxY + outline + 1)};
	return out;
}

static Sheet readEmoji(const std::string& cluster) {
	Face& face = faceOf(emojiFile);
	Bitmap pixels = face.isOpen()
	                    ? toBitmap(TTF_RenderUTF8_Blended(face.at(emojiSize), cluster.c_str(), {255, 255, 255, 255}))
	                    : Bitmap();
	// Keeps the width above 0, as draw divides by it.
	if (!pixels.width) pixels = Bitmap(136, 128);
	Sheet picture(pixels.width, pixels.height);  // its colours come multiplied by their opacity, as a sheet has them
	for (int y = 0; y < picture.height; ++y)
		for (int x = 0; x < picture.width; ++x) {
			const uint8_t* p = pixels.at(x, y);
			picture.at(x, y) = Sheet::Pixel {float(p[0]), float(p[1]), float(p[2]), float(p[3])} * (1 / 255.f);
		}
	return picture;
}

std::shared_ptr<const Sheet> emoji(const std::string& cluster, float size) {
	static std::mutex guard;
	static std::map<std::pair<std::string, bool>, std::shared_ptr<const Sheet>> all;
	std::pair key {cluster, size > 170};
	{
		std::scoped_lock hold(guard);
		if (auto found = all.find(key); found != all.end()) return found->second;
	}
	// Made without the lock: the doubled picture asks emoji again for the plain one, and a thread
	// can't take a std::mutex twice. Two threads may make the same picture; the later one stays.
	auto made = std::make_shared<const Sheet>(key.second ? emoji(cluster, 0)->doubled() : readEmoji(cluster));
	// Only new pictures need them, so few are kept.
	constexpr size_t most = 16;
	std::scoped_lock hold(guard);
	if (all.size() >= most) all.clear();
	return all.insert_or_assign(key, made).first->second;
}

// The font's gradient over one letter.
static void shade(Sheet& letter, const Theme::Font& font) {
	for (int y = 0; y < letter.height; ++y) {
		float low = (float(y) + .5f) / float(letter.height);
		auto mix = [&](float top, float bottom) { return top + (bottom - top) * low; };
		float r = mix(font.top.r, font.bottom.r), g = mix(font.top.g, font.bottom.g),
		      b = mix(font.top.b, font.bottom.b);
		for (int x = 0; x < letter.width; ++x) {
			auto& p = letter.at(x, y);
			p = {p.r * r, p.g * g, p.b * b, p.a};
		}
	}
}

Sheet line(std::string_view text, std::string_view font, float size, Color color) {
	int pixels = std::max(4, int(size + .5f));
	float width = 0;
	for (auto rest = text; !rest.empty();) width += glyph(takeCluster(rest), font, pixels).advance;
	// Leaves 4 pixels free on both sides and 2 above and below, matching the pen's start.
	Sheet out(int(width) + 8, int(lineHeight(font, pixels)) + 4);
	Vec2 pen {4, 2};
	for (auto rest = text; !rest.empty();) {
		auto cluster = takeCluster(rest);
		Glyph g = glyph(cluster, font, pixels);
		Bitmap drawn = draw(cluster, font, pixels, 0);
		Sheet letter(drawn);
		// With neither spread nor blur, silhouette only puts the colour in; emoji keep theirs.
		if (!g.colored) shade(letter = letter.silhouette(color, 0, 0), Theme::font(font));
		// Pen plus offset is the upper left corner, while stamp wants the middle.
		out.stamp(letter, pen + drawn.offset + Vec2 {float(letter.width), float(letter.height)} * .5f, {1, 1});
		pen.x += g.advance;
	}
	return out;
}

}  // namespace Fonts
