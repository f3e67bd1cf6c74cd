#pragma once

#include <string>

#include "engine/assets/asset.h"

// What the waiting player looks at: paintings of the world, one set for the update page and one for the loading page,
// and tips. Each call answers another one at random; none when the tables have none.
struct LoadingArt {
	static SpritePtr updatePainting();
	static SpritePtr loadingPainting();
	static std::string tip();
};
