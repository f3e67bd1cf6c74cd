/*
 * Fills the page of one step from its table row and takes the player to where the step is done.
 * SetData has to come first, since it finds the row that ToPage goes by; ShowJind and Preview then
 * change just the count and which parts are visible.
 */
#include "profile/main_ui_up_quest_item.h"

#include "framework/framework.h"
#include "profile/main_ui_up_quest.h"
#include "tables/global_configure_table.h"
#include "widgets/item_cell.h"
#include "widgets/reward_text.h"

void MainUIUPQuestItem::SetData(int pageid) {
	PATCHABLE(MainUIUPQuestItem::SetData, this, pageid);
	strongerUp = GlobalConfigureTable::UpStrongerDic.find(pageid);
	auto rewards = strongerUp ? readRewards(strongerUp->reward) : std::vector<Reward>();
	// With two rewards the first two cells are filled and the others hidden. Rewards beyond the
	// last cell aren't shown.
	for (size_t i = 0; auto* cell : object().at("items1").children()) {
		cell->setActive(i < rewards.size());
		if (i < rewards.size()) cell->get<ItemCell>()->Show(rewards[i]);
		++i;
	}
	setText(object(), "text", strongerUp ? strongerUp->text : "");
	setText(object(), "num/text_incomplete", fmt::format("/{}", strongerUp ? strongerUp->num : 0));
	ShowJind(0);
	onClick(object(), "go", this, &MainUIUPQuestItem::ToPage);
}

void MainUIUPQuestItem::ShowJind(int done) {
	PATCHABLE(MainUIUPQuestItem::ShowJind, this, done);
	setText(object(), "num/text_completed", std::to_string(done));
}

void MainUIUPQuestItem::Preview(bool on) {
	PATCHABLE(MainUIUPQuestItem::Preview, this, on);
	for (auto part : {"go", "num"}) object().at(part).setActive(!on);
}

void MainUIUPQuestItem::ToPage() {
	PATCHABLE(MainUIUPQuestItem::ToPage, this);
	struct Way {
		int step;
		std::string_view page;
		int data = 0;  // 0 for none
		bool* hint = nullptr;
	};
	static const Way ways[] = {
	    {1, "RoomUIPrepare", 1},  {6, "PackageUIPage"},         {7, "AstrologyUIPage2", 0, &GlobalVariables::starfirst},
	    {16, "AwakenHomeUIPage"}, {19, "PublicUIActivityPage"}, {28, "LivenessUIPage"},
	    {34, "DowerUIPage"}};
	// The search goes by the step in the row, not by the page number given to SetData. A missing
	// row looks for 0, which isn't in the list, so the quest page merely closes.
	auto way = std::ranges::find(ways, strongerUp ? strongerUp->step : 0, &Way::step);
	if (way != std::end(ways)) {
		// Set before the page opens, so that it is already there when the page starts.
		if (way->hint) *way->hint = true;
		UIPage::ShowPage(way->page, way->data ? PageData(way->data) : PageData());
	}
	if (auto* page = UIPage::registered<MainUIUPQuest>()) page->Hide();
}
