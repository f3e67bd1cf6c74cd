#pragma once

#include <atomic>
#include <cstdint>
#include <string>

#include "engine/canvas/bitmap.h"

// Painted looks on disk, so that a player who comes back needn't wait for them again. A change of the theme or of the
// program makes them worthless; what was unused longest goes when they take too much. Any thread may ask, and several
// games share the folder.
class LookFolder {
public:
	explicit LookFolder(std::string folder, uintmax_t mostBytes = 200 << 20);
	Bitmap find(const std::string& key) const;  // empty when it isn't there, or damaged
	void keep(const std::string& key, const Bitmap& picture);

private:
	std::string fileOf(const std::string& key) const;
	void tidy() const;

	const std::string folder;
	const uintmax_t mostBytes;
	const uint64_t stamp;
	std::atomic<bool> isWritable = true;
	std::atomic<uintmax_t> written;  // since it was tidied last
};
