#include "widgets/talents.h"

#include <algorithm>
#include <map>

#include "framework/utils/text.h"
#include "tables/global_configure_table.h"
#include "widgets/own_player.h"

bool canGrowTalent() {
	std::map<int, size_t> levels;  // by the talent's item: "1019:3:15;1001:1:10"
	for (auto& lineup : SavedData::s_instance->lineupDatas)
		for (auto learnt : splitText(lineup.genius, ';'))
			if (auto parts = splitText(learnt, ':'); parts.size() > 1)
				levels[parseInt(parts[0]).value_or(0)] = parseInt<size_t>(parts[1]).value_or(0);
	auto levelOf = [&](const ValTalent& talent) {
		return levels[parseInt(splitText(talent.sid, ':').back()).value_or(0)];
	};
	return std::ranges::any_of(GlobalConfigureTable::talentDic, [&](auto& talent) {
		auto* below = GlobalConfigureTable::talentDic.find(talent.deblocking);
		if (below && levelOf(*below) == 0) return false;
		auto costs = [level = levelOf(talent)](const std::string& list, int balance) {
			auto all = splitText(list, ';');
			return level < all.size() && parseInt(all[level]).value_or(0) <= balance;
		};
		return costs(talent.inc, user().m_talent) && costs(talent.inc_gold, user().m_gold);
	});
}
