#pragma once

#include <filesystem>
#include <string>

#include "engine/assets/assets.h"
#include "engine/canvas/screen.h"

// What is seen now, for people to look at: build/pages/<name>.png.
inline bool savePicture(Screen& screen, const std::string& name) {
	static const std::string folder = Assets::contentFolder() + "/../pages/";
	std::filesystem::create_directories(folder);
	return screen.savePng(folder + name + ".png");
}
