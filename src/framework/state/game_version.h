#pragma once

#include <string>

// Of the published files, as players see it. Known once the start has brought them up to date.
struct GameVersion {
	static inline std::string text;
};
