#pragma once

#include <string>
#include <vector>

// Which hero the menus are about. The roster, the garden, awakening, memoir and shop hand it on to each other.
struct HeroChoice {
	static inline std::vector<std::string> str_list;  // the awakened heroes' ids, as the last "/awaken" answer had them
	static inline bool ifFromHome = true;             // awakening opens with the hero that its page data names
	static inline int hero = 0;                       // the one last selected on the roster
	static inline bool isHave = false;                // and whether he is the player's
};
