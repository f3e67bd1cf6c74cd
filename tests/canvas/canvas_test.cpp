#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <sstream>

#include "engine/engine.h"

TEST(Canvas, Sample) {
	App app;
	Screen screen({1280, 720});
	auto& canvas = app.root().addChild("canvas");
	canvas.add<Canvas>();
	std::ostringstream text;
	text << std::ifstream(std::filesystem::path(__FILE__).parent_path() / "sample.xml").rdbuf();
	auto page=Assets::parseTemplate(text.str(), "sample");
	instantiate(*page->root, &canvas);
	app.step(.02);app.step(.02);
	screen.savePng("sample.png");
}
