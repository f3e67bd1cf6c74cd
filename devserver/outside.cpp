/*
 * Tells whether a text shows nothing at all, by decoding its UTF-8 letter by letter and stopping
 * at the first that lies in no range of the table; an empty text is blank.
 */
#include "devserver/outside.h"

#include <algorithm>
#include <iterator>

bool isBlank(std::string_view utf8) {
	// Blanks, joiners, marks of direction and fillers, as Unicode has them.
	constexpr struct {
		char32_t from, to;
	} invisible[] = {{0, 0x20},        {0x7F, 0xA0},     {0xAD, 0xAD},     {0x34F, 0x34F},   {0x61C, 0x61C},
	                 {0x115F, 0x1160}, {0x1680, 0x1680}, {0x17B4, 0x17B5}, {0x180B, 0x180F}, {0x2000, 0x200F},
	                 {0x2028, 0x202F}, {0x205F, 0x206F}, {0x2800, 0x2800}, {0x3000, 0x3000}, {0x3164, 0x3164},
	                 {0xFE00, 0xFE0F}, {0xFEFF, 0xFEFF}, {0xFFA0, 0xFFA0}, {0xFFF0, 0xFFFC}, {0xE0000, 0xE0FFF}};
	for (size_t i = 0; i < utf8.size();) {
		auto first = static_cast<unsigned char>(utf8[i++]);
		// The first byte gives its low bits and each following byte six more: E3 80 80 becomes 3,
		// then 0xC0, then 0x3000, which is in the table.
		char32_t letter = first < 0x80   ? first
		                  : first < 0xE0 ? first & 0x1F
		                  : first < 0xF0 ? first & 0x0F
		                                 : first & 0x07;
		for (; i < utf8.size() && (utf8[i] & 0xC0) == 0x80; ++i) letter = letter << 6 | (utf8[i] & 0x3F);
		if (std::ranges::none_of(invisible, [&](auto& range) { return range.from <= letter && letter <= range.to; }))
			return false;
	}
	return true;
}
