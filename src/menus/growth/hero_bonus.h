#pragma once

#include <string>
#include <string_view>
#include <vector>

// What a level of awakening has given a hero. Attributes are 0 attack, 1 health, 2 speed and 3 spirit.
struct HeroBonus {
	int attribute = 0, amount = 0;

	std::string name() const;   // of the attribute; empty for one that nobody knows
	std::string words() const;  // "Health +20"
	std::string icon() const;
	static std::vector<HeroBonus> listOf(std::string_view text);  // "1:20;0:2"
};
