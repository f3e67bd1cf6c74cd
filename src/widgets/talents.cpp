/*
 * Reads levels and costs out of delimited strings and compares them with what the player owns.
 * canGrowTalent gathers the levels with talentLevels and looks them up under the number that
 * talentItem gives.
 */
#include "widgets/talents.h"

#include <algorithm>

#include "framework/utils/text.h"
#include "tables/global_configure_table.h"
#include "widgets/own_player.h"

int talentItem(const ValTalent& talent) {
	return parseInt(splitText(talent.sid, ':').back()).value_or(0);
}

std::map<int, int> talentLevels(std::string_view learnt) {
	std::map<int, int> levels;
	for (auto entry : splitText(learnt, ';'))
		if (auto parts = splitText(entry, ':'); parts.size() > 1)
			levels[parseInt(parts[0]).value_or(0)] = std::max(0, parseInt(parts[1]).value_or(0));
	return levels;
}

bool canGrowTalent() {
	std::map<int, int> levels;
	for (auto& lineup : SavedData::s_instance->lineupDatas) levels.merge(talentLevels(lineup.genius));
	auto levelOf = [&](const ValTalent& talent) { return size_t(levels[talentItem(talent)]); };
	return std::ranges::any_of(GlobalConfigureTable::talentDic, [&](auto& talent) {
		auto* below = GlobalConfigureTable::talentDic.find(talent.deblocking);
		// A talent stays locked while the one before it is at level 0; without such a row it is
		// open.
		if (below && levelOf(*below) == 0) return false;
		auto costs = [level = levelOf(talent)](const std::string& list, int balance) {
			auto all = splitText(list, ';');
			// The level is the index of the next cost: with "10;20;30", level 1 needs 20, and
			// level 3 is past the end, so fully grown.
			return level < all.size() && parseInt(all[level]).value_or(0) <= balance;
		};
		return costs(talent.inc, user().m_talent) && costs(talent.inc_gold, user().m_gold);
	});
}
