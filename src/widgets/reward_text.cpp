/*
 * Reads rewards from two notations, JSON lists and texts split by ",", ";" and ":", and writes
 * them back as text. readRewards picks the notation by the first character; the split texts go
 * through readRewardRows and readReward to rewardOf, which adds the stars from the item's table
 * row.
 */
#include "widgets/reward_text.h"

#include <fmt/format.h>

#include "engine/core/json.h"
#include "framework/utils/text.h"
#include "tables/global_configure_table.h"

namespace {

// An element of a JSON list: a server's, or a ValReward.
struct JsonReward : ValReward {
	int surface = 0, gsid = 0, num = 0, type = 0;
	FIELDS(JsonReward, ValReward, surface, gsid, num, type)
};

std::vector<Reward> readJsonRewards(std::string_view json) {
	std::vector<JsonReward> list;
	std::vector<Reward> rewards;
	if (!readJson(json, list)) return rewards;
	for (auto& entry : list) {
		// A surface marks a server's entry, whose stars come from the table. Without one, the
		// entry's own ValReward fields are taken as they are, stars included.
		Reward reward = entry.surface ? rewardOf(entry.surface, entry.gsid, entry.num) : Reward {entry};
		reward.type = entry.type;
		// Without a category or an id there is no item to show, so the entry is dropped.
		if (reward.m_surface && reward.id) rewards.push_back(std::move(reward));
	}
	return rewards;
}

}  // namespace

std::optional<Reward> readReward(std::string_view entry, RewardForm form) {
	auto fields = splitText(entry, ':');
	std::vector<int> numbers;
	// An Item needs two fields and reads three at most, so "1:100043" passes and a fourth field
	// isn't even parsed. The other forms need all four.
	size_t wanted = form == RewardForm::Item ? 3 : 4, needed = form == RewardForm::Item ? 2 : 4;
	for (size_t i = 0; i < std::min(fields.size(), wanted); ++i) {
		auto number = parseInt(fields[i]);
		// One unreadable number among the wanted fields rejects the whole entry.
		if (!number) return std::nullopt;
		numbers.push_back(*number);
	}
	if (numbers.size() < needed) return std::nullopt;

	int need = 0;
	if (form == RewardForm::NeedItem) {
		need = numbers.front();
		// The rest now reads like an Item: "5:1:100043:500" leaves 1, 100043 and 500, with a need
		// of 5.
		numbers.erase(numbers.begin());
	}
	Reward reward = rewardOf(numbers[0], numbers[1], numbers.size() > 2 ? numbers[2] : 1);
	reward.need = need;
	// Only an ItemRange still has four numbers here; for the other forms most equals the count, as
	// rewardOf set it.
	if (numbers.size() > 3) reward.most = numbers[3];
	return reward;
}

std::vector<Reward> readRewards(std::string_view text, RewardForm form) {
	text = trimmed(text);
	if (text.starts_with('[')) return readJsonRewards(text);
	std::vector<Reward> rewards;
	for (auto& row : readRewardRows(text, form)) rewards.insert(rewards.end(), row.begin(), row.end());
	return rewards;
}

std::vector<std::vector<Reward>> readRewardRows(std::string_view text, RewardForm form) {
	std::vector<std::vector<Reward>> rows;
	for (auto part : splitText(text, ',')) {
		auto& row = rows.emplace_back();
		for (auto entry : splitText(part, ';'))
			if (auto reward = readReward(entry, form)) row.push_back(std::move(*reward));
	}
	return rows;
}

Reward rewardOf(int category, int id, int count) {
	auto* item = GlobalConfigureTable::GetGlobalById(category, id);
	Reward reward;
	reward.id = id;
	reward.m_surface = category;
	// An item that the table doesn't know still makes a reward, with 0 stars.
	reward.m_star = item ? item->star : 0;
	reward.m_count = reward.most = count;
	return reward;
}

std::string rewardReference(const ValReward& reward) {
	return fmt::format("{}:{}:{}", reward.m_surface, reward.id, reward.m_count);
}

std::string rewardText(const std::vector<ValReward>& rewards) {
	return writeJson(rewards);
}
