#include "widgets/reward_reveal.h"

#include "engine/motion/tween.h"
#include "framework/audio/cues.h"
#include "framework/pages/binding.h"
#include "widgets/ui_reward_item.h"

void RewardReveal::Awake() {
	inRow = object().at("content/items1/item");
	inList = object().at("content/items2/Content/item");
	for (auto& entry : {inRow, inList}) entry->setActive(false);
	static constexpr Label labels[] = {{"content/bg/reward_text_dianjirenyi", "PopupRoot_dianJi"},
	                                   {"content/bg/reward_ban_rewords/text", "PublicUIPage_huodejiangli"}};
	fillLabels(object(), labels);
}

void RewardReveal::Show(std::vector<ValReward> rewards, GameItemMsg* details) {
	std::vector<ValReward> before;
	for (auto& item : shown) before.push_back(item->data);
	Clear();
	rewards.insert(rewards.begin(), before.begin(), before.end());
	constexpr size_t mostInRow = 6;
	constexpr float distance = 120, height = 100;
	bool isRow = rewards.size() <= mostInRow;
	Object& pattern = isRow ? *inRow : *inList;
	object().at("content/bg/band").setActive(isRow);
	for (size_t i = 0; i < rewards.size(); ++i) {
		Object& entry = instantiate(pattern, pattern.parent());
		entry.setScale(isRow ? .72f : 1);
		if (isRow) entry.setLocalPosition({distance * (float(i) - float(rewards.size() - 1) / 2), height});
		if (dress) dress(entry, i);
		entry.setActive(true);
		auto& item = entry.getOrAdd<UIRewardItem>();
		item.Refresh(rewards[i], int(i), details, lead + float(i + 1) * pace);
		shown.push_back(item);
	}
	for (auto& item : shown)
		if (item->object().parent() == inList->parent())
			item->BigSix();
		else
			item->MiniSix();
	if (!rewards.empty()) SoundPlay::share_reward();
	start(End(rewards.size()));
}

Routine RewardReveal::End(size_t count) {
	co_await seconds(double(count + 1) * pace + 1);
	over = true;
	Tween::fade(object().at<Text>("content/bg/reward_text_dianjirenyi"), 1, .3f);
}

void RewardReveal::Clear() {
	for (auto& item : shown)
		if (item) item->object().destroy();
	shown.clear();
	stopRoutines();
}
