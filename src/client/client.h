#pragma once

#include "engine/canvas/screen.h"
#include "engine/core/app.h"

class StartCS;

// Makes all pages and components of the game known.
void registerFeatures();

// The whole client, from the launch on: every feature is registered and the logo is on screen. The program runs its
// frames, and so do the tests of the whole road. One exists at a time.
class Client {
public:
	explicit Client(Screen::Options options);
	~Client();

	App app;
	Screen screen;
	StartCS& start;

private:
	static StartCS& launch();
};
