#pragma once

#include <random>

// Chance, for all that the servers draw but the matches, which can be played again.
inline std::mt19937& dice() {
	thread_local std::mt19937 dice {std::random_device {}()};
	return dice;
}
