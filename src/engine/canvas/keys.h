#pragma once

#include <string_view>

// The keys that steer a role: W A S D and the arrows. The window tells of them, and so do tests. All are let go when
// the window loses the keyboard, while a text is typed, and while the game holds all input.
struct Keys {
	enum Key { Left, Right, Up, Down, Count };
	static void set(Key key, bool down);
	static void releaseAll();
	// "Horizontal" or "Vertical": -1, 0 or 1.
	static float axis(std::string_view name);
};
