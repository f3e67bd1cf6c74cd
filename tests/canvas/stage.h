/*
 * Sets up app, screen and canvas for the canvas tests and offers them a sample page, plain
 * pictures and the places to tap.
 */
#pragma once

#include <filesystem>
#include <fstream>
#include <iterator>

#include "engine/engine.h"

// A running game with a screen in memory and the sample page on its main canvas.
struct Stage {
	// Comes first because canvas is made from its root; tests also unpack the members in this
	// order.
	App app;
	Screen screen;
	Object& canvas = app.root().addChild("canvas");

	explicit Stage(int width = 1280, int height = 720, bool window = false) : screen({width, height, window, "test"}) {
		canvas.add<Canvas>();
	}

	Object& openSample() {
		// Found next to this header, so the sources have to be there when the tests run.
		std::ifstream in(std::filesystem::path(__FILE__).parent_path() / "sample.xml");
		std::string xml {std::istreambuf_iterator<char>(in), {}};
		Object& page = instantiate(*Assets::parseTemplate(xml, "sample")->root, &canvas);
		app.step(.02);
		return page;
	}
	Object& add(std::string name, Vec2 at, Vec2 size) {
		Object& made = canvas.addChild(std::move(name));
		made.setPosition(at);
		made.setSize(size);
		made.add<Image>();
		return made;
	}
	// The result is in the units that the screen's press and tap take.
	Vec2 middleOf(const Object& o) const { return screen.worldToCanvas(o.toWorld(o.localRect().center())); }
};
