#pragma once

#include <functional>

#include "engine/core/delegate.h"

// The only way from one scene to the next. LoadSceneController sits behind it and registers itself; whoever ends a
// scene calls SceneSwitch::Load(from, to) with its own scene as `from`.
struct SceneSwitch {
	enum Scene { Logo = 1, UpdateTable, Movie, Tuning, Login, Home, Game, GuideGame, Connecting };
	static inline std::function<void(int from, int to)> Load;
	static inline Signal<int> left;  // a scene has been torn down: features that keep state of it reset it
};
