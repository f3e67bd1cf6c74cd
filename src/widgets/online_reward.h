#pragma once

#include <functional>

// The lobby counts the seconds until the online reward. Whoever hands one out tells it when the next one comes.
struct OnlineReward {
	static inline std::function<void(int seconds)> restart = [](int) {};
};
