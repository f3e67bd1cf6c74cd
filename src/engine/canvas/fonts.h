#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/canvas/bitmap.h"

// Letters and emoji as pixels. A theme font is a chain of files: what the first one lacks comes from the next,
// so that Latin, Chinese and emoji stand in one line. Any thread may ask.
namespace Fonts {

struct Glyph {
	void* face = nullptr;  // the open font it comes from
	int size = 0;          // in that font
	float advance = 0;
	bool colored = false;  // an emoji: keeps its own colours
};

// The next letter of a text: one code point, or all those that make up one emoji. Takes it off the text.
std::string_view takeCluster(std::string_view& text);
char32_t firstCode(std::string_view cluster);

// Sizes are pixels of the line's height in em; `font` is a name of the theme.
Glyph glyph(std::string_view cluster, std::string_view font, int size);
float kerning(const Glyph& left, std::string_view leftCluster, std::string_view cluster);
float ascent(std::string_view font, int size);
float lineHeight(std::string_view font, int size);

// White, for colouring; emoji in their colours. At least one pixel.
Bitmap draw(std::string_view cluster, std::string_view font, int size, int outline);

std::shared_ptr<const Sheet> emoji(const std::string& cluster, float size);  // fit to be drawn at that size, not of it
Sheet line(std::string_view text, std::string_view font, float size, Color color);  // for pictures with words

}  // namespace Fonts
