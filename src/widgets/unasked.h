#pragma once

#include <string_view>

// Pages that open by themselves in the lobby: each until the player closes it for the day, and none while the tutorial
// leads. The next step on the way to a stronger player also comes after the pages that showed first.
struct Unasked {
	static bool isAllowed();
	static bool wasClosedToday(std::string_view page);  // by what its preference begins with; the player's uid follows
	static void closeForToday(std::string_view page);
	static void offerNextStep();
	static bool isInTheWay();  // a pop-up lies over the lobby
};
