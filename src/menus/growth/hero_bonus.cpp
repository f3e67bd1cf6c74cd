/*
 * Turns the text form of awakening bonuses into a list, and each bonus into its name, words and
 * icon path.
 */
#include "growth/hero_bonus.h"

#include "framework/utils/text.h"

std::string HeroBonus::name() const {
	constexpr std::string_view keys[] = {"NormalRoot_gongJi", "NormalRoot_xueLiang", "NormalRoot_yiSu",
	                                     "NormalRoot_tiLi"};
	return attribute >= 0 && attribute < int(std::size(keys)) ? textOf(keys[attribute]) : std::string();
}

std::string HeroBonus::words() const {
	return fmt::format("{} +{}", name(), amount);
}

std::string HeroBonus::icon() const {
	return fmt::format("NoHotFix/privateRes/images/awaken/qianghua/awaken_tu_{}", attribute);
}

std::vector<HeroBonus> HeroBonus::listOf(std::string_view text) {
	std::vector<HeroBonus> all;
	for (auto entry : splitText(text, ';')) {
		auto parts = splitText(entry, ':');
		auto attribute = parseInt(parts[0]);
		// An entry without a numeric attribute or without a second part is dropped, while an
		// unreadable amount becomes 0: "1:20;x:5;3" leaves only 1 with 20.
		if (attribute && parts.size() > 1) all.push_back({*attribute, parseInt(parts[1]).value_or(0)});
	}
	return all;
}
