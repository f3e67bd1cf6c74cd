/*
 * Shows up to four lineup buttons from the saved player data and reports a tap through chosen,
 * without changing anything itself. Use changes the saved flags once a lineup is in use, while
 * Mark only moves the highlight on the buttons.
 */
#include "widgets/lineup_bar.h"

#include "framework/framework.h"
#include "net/changes.h"
#include "tables/global_configure_table.h"
#include "widgets/item_cell.h"
#include "widgets/notices.h"
#include "widgets/own_player.h"

// There may be a fourth lineup, but its button stays away.
static constexpr std::string_view buttons[] = {"btn_one", "btn_two", "btn_three", "btn_four"};

// Lineups 2 and 3 take their level from the opening rows 1 and 2. INT_MAX means that a lineup
// never opens; 0 lets Refresh ask for the one before the first.
int LineupBar::levelFor(int lineup) {
	PATCHABLE(LineupBar::levelFor, lineup);
	if (lineup <= 1) return 0;
	auto* opening = lineup <= 3 ? GlobalConfigureTable::GetOpenBybuttonId(lineup - 1) : nullptr;
	return opening ? opening->num : INT_MAX;
}

void LineupBar::Awake() {
	PATCHABLE(LineupBar::Awake, this);
	for (int number = 1; auto button : buttons) {
		onClick(object().at(button), "off", [this, number] { chosen.fire(number); });
		onClick(object().at(button), "suo",
		        [this, number] { showToast(*object().parent(), opensAtLevel(levelFor(number))); });
		++number;
	}
	Refresh();
}

// Of those that are locked only the next one is there.
void LineupBar::Refresh() {
	PATCHABLE(LineupBar::Refresh, this);
	auto& player = *SavedData::s_instance;
	int level = player.m_user.m_level;
	for (int number = 1; auto name : buttons) {
		Object& button = object().at(name);
		int opens = levelFor(number);
		// A button appears once the lineup before it is open. If 2 opens at level 5 and 3 at level
		// 10, a player at level 3 sees 1 open and 2 locked, but no 3.
		button.setActive(level >= levelFor(number - 1) && opens != INT_MAX);
		button.at("suo").setActive(level < opens);
		// The number moves on here, so everything that needs this button's own number has to come
		// before.
		auto lineup = std::ranges::find(player.lineupDatas, number++, &LineupData::id);
		bool exists = lineup != player.lineupDatas.end();
		button.at("on").setActive(exists && lineup->flag == 1);
		auto* outfit = exists ? GlobalConfigureTable::GetGlobalById(ItemKind::Collection, lineup->sid) : nullptr;
		button.at("hero").setActive(outfit != nullptr);
		showItemIcon(button.at<Image>("hero"), outfit);
	}
}

void LineupBar::Mark(int lineup) {
	PATCHABLE(LineupBar::Mark, this, lineup);
	for (int number = 1; auto button : buttons) object().at(button).at("on").setActive(number++ == lineup);
}

void LineupBar::Use(int number) {
	PATCHABLE(LineupBar::Use, number);
	auto& all = SavedData::s_instance->lineupDatas;
	// An unknown number changes nothing; otherwise the loop below would clear every flag and leave
	// no lineup in use.
	if (std::ranges::count(all, number, &LineupData::id) == 0) return;
	for (auto& lineup : all) lineup.flag = lineup.id == number;
	Changes::all().madeElsewhere();
}
