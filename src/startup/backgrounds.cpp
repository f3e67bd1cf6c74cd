/*
 * Draws one row, each equally likely, and loads its image; the generator is seeded once and then
 * kept.
 */
#include "startup/backgrounds.h"

#include <random>

#include "framework/resources/ab_manager.h"

SpritePtr Backgrounds::random(const std::vector<ValBackground>& rows) {
	if (rows.empty()) return nullptr;
	static std::mt19937 dice {std::random_device {}()};
	size_t row = std::uniform_int_distribution<size_t>(0, rows.size() - 1)(dice);
	return ABManager::LoadResSingle<Sprite>("loading", rows[row].image);
}
