/*
 * Builds a PNG in memory and writes it as one file: a header chunk, one chunk with the compressed
 * pixels and an empty end chunk. Rows are stored as differences from the row above, which pack
 * well where rows resemble each other, and alpha is left out. When packing fails, nothing is
 * written.
 */
#include "engine/canvas/png.h"

#include <zlib.h>

#include <string_view>

#include "engine/canvas/bitmap.h"
#include "engine/platform/paths.h"

namespace {

std::string bigEndian(uint32_t number) {
	return {char(number >> 24), char(number >> 16), char(number >> 8), char(number)};
}

// The length counts the content alone, while the checksum covers the name too.
std::string chunk(std::string_view name, std::string_view content) {
	std::string body = std::string(name) + std::string(content);
	uLong check = crc32(0, reinterpret_cast<const Bytef*>(body.data()), uInt(body.size()));
	return bigEndian(uint32_t(content.size())) + body + bigEndian(uint32_t(check));
}

}  // namespace

bool writePng(const Bitmap& picture, const std::string& file) {
	constexpr char likeTheRowAbove = 2;
	std::string rows;
	rows.reserve(size_t(picture.width * 3 + 1) * size_t(picture.height));
	std::vector<uint8_t> above(size_t(picture.width) * 4);
	for (int y = 0; y < picture.height; ++y) {
		const uint8_t *now = picture.at(0, y), *before = y ? picture.at(0, y - 1) : above.data();
		rows += likeTheRowAbove;
		// Differences wrap at 256: 3 below 250 is stored as 9, and 250 + 9 comes back as 3.
		for (int i = 0; i < picture.width * 4; ++i)
			if (i % 4 != 3) rows += char(now[i] - before[i]);
	}
	uLongf size = compressBound(rows.size());
	std::string packed(size, '\0');
	if (compress2(reinterpret_cast<Bytef*>(packed.data()), &size, reinterpret_cast<const Bytef*>(rows.data()),
	              rows.size(), Z_BEST_SPEED) != Z_OK)
		return false;
	packed.resize(size);
	constexpr std::string_view eightBitsOfColour("\x08\x02\0\0\0", 5);
	std::string head = bigEndian(uint32_t(picture.width)) + bigEndian(uint32_t(picture.height));
	return Paths::writeWhole(file, "\x89PNG\r\n\x1a\n" + chunk("IHDR", head.append(eightBitsOfColour)) +
	                                   chunk("IDAT", packed) + chunk("IEND", ""));
}
