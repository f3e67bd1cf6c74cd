/*
 * Adds rewards to those already shown, arranges old and new together, and gives each new one a
 * later start than the one before. The time of the last start is kept in turn, from which Show
 * also works out when the End routine may set over and fade in the hint to tap.
 */
#include "widgets/reward_reveal.h"

#include "engine/core/app.h"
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

void RewardReveal::Show(const std::vector<ValReward>& rewards, GameItemMsg* details) {
	constexpr size_t mostInRow = 6, mostInTwoRows = 14;
	constexpr float distance = 120, height = 100;
	size_t before = shown.size(), all = before + rewards.size();
	bool isRow = all <= mostInRow;
	Object& pattern = isRow ? *inRow : *inList;
	object().at("content/bg/band").setActive(isRow);
	// What doesn't fit into two rows becomes three smaller ones: nobody looks for more below.
	Object& list = *inList->parent();
	float scale = all > mostInTwoRows ? .67f : 1;
	list.setScale(scale);
	// Dividing by the scale keeps the visible width: in a parent 670 wide the list becomes 1000,
	// and 1000 * .67 is 670 again.
	list.setSize({list.parent()->size().x / scale, list.size().y});
	double now = App::instance().time();
	// If earlier entries are still due, the new ones queue behind them; otherwise counting starts
	// now.
	turn = std::max(turn, now);
	for (size_t i = 0; i < all; ++i) {
		Object& entry = i < before ? shown[i]->object() : instantiate(pattern, pattern.parent());
		// Earlier entries move too, since the new total may have turned the row into a list.
		entry.setParent(pattern.parent());
		entry.setScale(isRow ? .72f : .82f);
		// Centres the row: two entries stand at -60 and 60, three at -120, 0 and 120.
		if (isRow) entry.setLocalPosition({distance * (float(i) - float(all - 1) / 2), height});
		if (i < before) continue;
		if (dress) dress(entry, i);
		entry.setActive(true);
		auto& item = entry.getOrAdd<UIRewardItem>();
		turn += pace;
		// With the default pace and lead, the first entry of a fresh reveal waits 1.2 seconds, the
		// second 1.4.
		item.Refresh(rewards[i - before], int(i), details, lead + float(turn - now));
		shown.push_back(item);
	}
	for (auto& item : shown)
		if (item->object().parent() == inList->parent())
			item->BigSix();
		else
			item->MiniSix();
	if (!rewards.empty()) SoundPlay::share_reward();
	// Ends the wait of an earlier Show, so that the hint follows the new last entry. An over that
	// is already set stays set.
	stopRoutines();
	start(End(turn + pace + 1 - now));
}

Routine RewardReveal::End(double after) {
	co_await seconds(after);
	over = true;
	Tween::fade(object().at<Text>("content/bg/reward_text_dianjirenyi"), 1, .3f);
}
