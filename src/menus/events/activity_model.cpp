/*
 * Sends the requests of an event's layout through the page that holds it, and draws its reward
 * rows. A tap on a row's button goes through ClaimRewards and Claim to the page; the granted
 * answer then asks for the event's state again and shows the reward. Open has to come first, since
 * requests take the event's id from its row.
 */
#include "events/activity_model.h"

#include "events/public_ui_activity_page.h"
#include "framework/framework.h"
#include "framework/utils/text.h"
#include "tables/global_configure_table.h"
#include "widgets/item_cell.h"
#include "widgets/public_ui_reward_page.h"

void ActivityModel::Open(PublicUIActivityPage& owner, const ValActivity& activity) {
	// Both are set before Bind, so overrides can use them.
	page = owner;
	row = &activity;
	Bind();
}

void ActivityModel::Claim(ReqThirdActiveReward request, Selectable& button, Granted granted) {
	request.sid = row->id;
	if (page) page->Claim(std::move(request), button, std::move(granted));
}

void ActivityModel::ShowRewards(Rows<RankReward, RewardRow>& list, const std::vector<RewardRow>& rows) {
	list.show(
	    rows,
	    [this](RankReward& line, const RewardRow& data) {
		    // The row is captured by copy: a tap can come long after the caller's list is gone.
		    line.Show(data, [this, data](Selectable& button) { ClaimRewards({.id = data.id}, button, data.rewards); });
	    },
	    true);
}

void ActivityModel::ClaimRewards(ReqThirdActiveReward request, Selectable& button, std::vector<Reward> rewards) {
	Claim(std::move(request), button, [self = Ref(this), rewards = std::move(rewards)](auto&) {
		if (self) self->Ask();
		if (!rewards.empty()) UIPage::ShowPage<PublicUIRewardPage>(rewardText({rewards.begin(), rewards.end()}));
	});
}

void ActivityModel::Ask() {
	if (page) page->Ask(row->id);
}

void ActivityModel::ShowTicketDots(int tickets) {
	constexpr int lottery = 6, ticketWheel = 8;
	for (auto& event : GlobalConfigureTable::ActivityDic)
		if (event.model == lottery || event.model == ticketWheel) page->ShowDot(event.id, tickets > 0);
}

ClaimButton::State ActivityModel::stateOf(const std::string& states, size_t index) {
	// With "0:1:2", index 2 gives 2 and index 3, past the end, gives 0; unreadable text also gives
	// 0, and a 7 is cut to 2.
	auto all = splitText(states, ':');
	int state = index < all.size() ? parseInt(all[index]).value_or(0) : 0;
	return ClaimButton::State(std::clamp(state, 0, 2));
}

void RankReward::Show(const RewardRow& data, std::function<void(Selectable& button)> claim) {
	PATCHABLE(RankReward::Show, this, data, claim);
	constexpr size_t slots = 3;
	setText(object(), "title_01/text_quest", data.title);
	setText(object(), "title_01/text_num", data.progress);
	for (size_t i = 0; i < slots; ++i) {
		// The cells must be the first three children; with two rewards the third is hidden.
		auto& cell = *object().child(i)->get<ItemCell>();
		cell.object().setActive(i < data.rewards.size());
		if (i < data.rewards.size()) cell.Show(data.rewards[i]);
	}
	auto& button = object().at<ClaimButton>("button_lingqu");
	button.isOpen = true;  // others may have brought it within reach since
	button.Show(data.state);
	auto& tapped = button.object().getOrAdd<Button>();
	onClick(button.object(), "", [&tapped, claim = std::move(claim)] { claim(tapped); });
}
