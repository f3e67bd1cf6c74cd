#pragma once

#include <functional>

// The only way from one scene to the next. LoadSceneController sits behind it and registers itself; whoever ends a
// scene calls SceneSwitch::Load(from, to) with its own scene as `from`.
struct SceneSwitch {
	enum Scene { Logo = 1, UpdateTable, Movie, Tuning, Login, Home, Game, GuideGame, Connecting };
	static inline std::function<void(int from, int to)> Load;
};
