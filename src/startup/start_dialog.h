#pragma once

#include <functional>
#include <string>

#include "engine/core/object.h"

// The question box of the scenes before the login: one button goes on, the other one leaves the game.
struct StartDialog {
	std::string title, text, goOn, leave;
	void show(Object& parent, std::function<void()> then) const;

	// Says that there is no connection. `then` runs when the player wants another try and there is a network.
	static void showOffline(Object& parent, std::function<void()> then);
};
