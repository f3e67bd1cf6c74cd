/*
 * Draws the lineup buttons from the player's records and reports a tap through chosen, without
 * changing a record itself. Awake wires the taps and draws once; after that the owner calls
 * Refresh when the level or lineupDatas have changed. Use moves the flag in the shared records but
 * redraws nothing, so a Refresh has to follow it.
 */
#include "rooms/lineup_bar.h"

#include "framework/framework.h"
#include "tables/global_configure_table.h"
#include "widgets/item_cell.h"

namespace {

// At level 4 the second button is there but locked and the third is hidden; at level 5 the second
// opens and the third appears, locked until 10.
struct Slot {
	std::string_view button;
	int shownFrom, openFrom;  // levels; before the first it isn't there, before the second it is locked
};
// There may be a fourth lineup, but it has no button of its own yet.
constexpr Slot slots[] = {{"btn_one", 0, 0}, {"btn_two", 0, 5}, {"btn_three", 5, 10}, {"btn_four", INT_MAX, INT_MAX}};

}  // namespace

void LineupBar::Awake() {
	PATCHABLE(LineupBar::Awake, this);
	for (int number = 1; auto& slot : slots)
		onClick(object().at(slot.button), "off", [this, number = number++] { chosen.fire(number); });
	Refresh();
}

void LineupBar::Refresh() {
	PATCHABLE(LineupBar::Refresh, this);
	constexpr int heroes = 3;
	auto& player = *SavedData::s_instance;
	for (int number = 1; auto& slot : slots) {
		Object& button = object().at(slot.button);
		button.setActive(player.m_user.m_level >= slot.shownFrom);
		button.at("suo").setActive(player.m_user.m_level < slot.openFrom);
		auto lineup = std::ranges::find(player.lineupDatas, number++, &LineupData::id);
		bool exists = lineup != player.lineupDatas.end();
		button.at("on").setActive(exists && lineup->flag == 1);
		auto* hero = exists ? GlobalConfigureTable::GetGlobalById(heroes, lineup->sid) : nullptr;
		button.at("hero").setActive(hero != nullptr);
		showItemIcon(button.at<Image>("hero"), hero);
	}
}

void LineupBar::Use(int number) {
	PATCHABLE(LineupBar::Use, number);
	auto& all = SavedData::s_instance->lineupDatas;
	// A number without a record changes nothing; the loop below would otherwise clear the flag of
	// every lineup.
	if (std::ranges::count(all, number, &LineupData::id) == 0) return;
	for (auto& lineup : all) lineup.flag = lineup.id == number;
}
