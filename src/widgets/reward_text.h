#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "tables/rows/common_rows.h"

// Rewards as tables and servers write them: category:id:count, several joined by ";".
//
//	for (auto& reward : readRewards(row.reward)) cells[i++]->Show(reward);	// "1:100043:500;3:1002:1"
//
// What can't be read is left out. Tables of events join entries by "," too, or rows of entries: readRewardRows.

// What else stands in an entry.
enum class RewardForm {
	Item,       // category:id:count. Without a count it is one; more fields may follow
	NeedItem,   // need:category:id:count, the need is what it takes to get it
	ItemRange,  // category:id:least:most, of which the count is the least
};

struct Reward : ValReward {
	int need = 0, most = 0;
	int type = 0;  // as a server's list says: 2 for an extra. Pages that show this copy it to m_type
};

// Also reads the lists that servers send as JSON, [{"surface": 1, "gsid": 100043, "num": 500}], and those that
// rewardText wrote.
std::vector<Reward> readRewards(std::string_view text, RewardForm form = RewardForm::Item);
// One list for each part between ",", also where nothing could be read: rows are counted.
std::vector<std::vector<Reward>> readRewardRows(std::string_view text, RewardForm form = RewardForm::Item);
// None when it names no item.
std::optional<Reward> readReward(std::string_view entry, RewardForm form = RewardForm::Item);

// So many of an item, with the stars that its row says.
Reward rewardOf(int category, int id, int count);

// "1:100043:500": what names the item to the item page and to the server.
std::string rewardReference(const ValReward& reward);
// A list that a page has put together itself, with stars and extras of its own, as page data of the reward pop-up.
std::string rewardText(const std::vector<ValReward>& rewards);
