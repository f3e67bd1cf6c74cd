#pragma once

#include <functional>
#include <string>

#include "engine/canvas/bitmap.h"

// Painted looks on disk, so that a player who comes back needn't wait for them again. Only what takes long to paint is
// kept. A change of the theme or of the program begins a new folder.
class LookFolder {
public:
	explicit LookFolder(const std::string& parent);
	Bitmap get(const std::string& key, const std::function<Bitmap()>& paint);

private:
	std::string folder;
};
