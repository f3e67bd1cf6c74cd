#pragma once

#include <random>

// Chance, for what may turn out another way each time. What has to look the same again has dice of its own.
namespace Random {

inline std::minstd_rand& dice() {
	thread_local std::minstd_rand dice {std::random_device {}()};
	return dice;
}
inline size_t below(size_t count) {
	return std::uniform_int_distribution<size_t>(0, count - 1)(dice());
}
inline float between(float least, float most) {
	return std::uniform_real_distribution<float>(least, most)(dice());
}

}  // namespace Random
