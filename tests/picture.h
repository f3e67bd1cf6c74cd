#pragma once

#include <filesystem>
#include <string>

#include "engine/assets/assets.h"
#include "engine/canvas/renderer.h"
#include "engine/canvas/screen.h"
#include "engine/core/app.h"

// What is seen now, for people to look at: build/pages/<name>.png.
inline bool savePicture(Screen& screen, const std::string& name) {
	static const std::string folder = Assets::contentFolder() + "/../pages/";
	std::filesystem::create_directories(folder);
	return screen.savePng(folder + name + ".png");
}

// The same of a whole page, which has to look good in narrow and wide windows, too: <name>_960.png, <name>_1680.png.
inline bool savePage(Screen& screen, const std::string& name) {
	constexpr int usual = 1280, high = 720;
	bool saved = savePicture(screen, name);
	if (screen.size() != Vec2 {usual, high}) return saved;
	auto shape = [](int width) {
		Renderer::resizeInMemory(width, high);
		for (int i = 0; i < 2; ++i) App::instance().step(0);
	};
	for (int width : {960, 1680}) {
		shape(width);
		saved &= savePicture(screen, name + "_" + std::to_string(width));
	}
	shape(usual);
	return saved;
}
