#pragma once

#include <string>

#include "engine/canvas/screen.h"
#include "engine/core/app.h"

// The program as a tool for designers: the map editor or the map preview, and nothing of the game around it. The
// setting "maps" names the folder of the maps' tables; what it lacks comes from the game's own. One exists at a time.
class MapTools {
public:
	explicit MapTools(Screen::Options options);
	~MapTools();

	Object& openEditor();
	Object& openPreview(const std::string& mapId);

	App app;
	Screen screen;

private:
	Object& openScene(const char* scene);
	Object& canvas;
};
