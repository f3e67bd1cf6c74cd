/*
 * Shows the track of level and rank rewards in pages of six cells and passes on claims. NetDate
 * stores one state for each place and redraws, first moving to the page with news when isChange is
 * set. Places count from 0 here, but the table's rows and the claimed ids count from 1, so each
 * crossing adds 1. A tap on a cell goes through CanFlish to the page's DailyReward.
 */
#include "framework/utils/text.h"
#include "quests/daily_task.h"
#include "widgets/item_cell.h"
#include "widgets/league_rank.h"
#include "widgets/reward_text.h"

static constexpr int cellsAPage = 6;

// Turns a place into a page counted from 1: places 0 to 5 are on page 1, and 6 starts page 2.
static int pageOf(int cell) {
	return cell / cellsAPage + 1;
}

void DailyTaskLV::SetThis(DailyTask& page) {
	PATCHABLE(DailyTaskLV::SetThis, this, page);
	dailyTask = page;
	// Uses the last place, not the size, so 12 rows make two pages and 13 make three. An empty
	// table gives -1, which still ends up as page 1.
	zplane = pageOf(int(GlobalConfigureTable::TaskLevDic.size()) - 1);
	for (int i = 1; i <= cellsAPage; ++i) {
		auto& cell = object().at(fmt::format("Huadong/ItemsPlane/ban_item{}", i)).getOrAdd<DailyTaskLVItem>();
		cell.object().setActive(false);
		cells.emplace_back(cell);
	}
	onClick(object(), "btn_change/btn_right", this, &DailyTaskLV::GoRight);
	onClick(object(), "btn_change/btn_left", this, &DailyTaskLV::GoLift);
}

void DailyTaskLV::NetDate(const std::string& date) {
	PATCHABLE(DailyTaskLV::NetDate, this, date);
	data.clear();
	// An entry that isn't a number becomes 0 instead of being skipped, so the later ones keep
	// their places.
	for (auto state : splitText(date, ':')) data.push_back(parseInt(state).value_or(0));
	// The flag is used up here, so only the next list moves the page; others leave the player
	// where he is.
	if (int place = std::exchange(isChange, false) ? placeOfNews() : -1; place >= 0) return SetNewPlane(pageOf(place));
	InitItem();
}

// The first reward that can be claimed, or the last one reached; -1 to stay.
int DailyTaskLV::placeOfNews() const {
	using Cell = DailyTaskLVItem;
	if (auto ready = std::ranges::find(data, Cell::Ready); ready != data.end()) return int(ready - data.begin());
	int locked = int(std::ranges::find(data, Cell::Locked) - data.begin());
	// Nothing is locked, so the last place is meant. An empty list gives -1 and stays as well.
	if (locked == int(data.size())) return locked - 1;
	// If place 8 is the first locked one, 7 was reached last and page 2 opens. A first locked
	// place of up to 6 doesn't move the page.
	return locked > cellsAPage ? locked - 1 : -1;
}

void DailyTaskLV::SetNewPlane(int num) {
	PATCHABLE(DailyTaskLV::SetNewPlane, this, num);
	// Keeps the page in range whoever asks for it.
	plane = std::clamp(num, 1, zplane);
	InitItem();
}

void DailyTaskLV::InitItem() {
	PATCHABLE(DailyTaskLV::InitItem, this);
	object().at("btn_change/btn_left").setActive(plane > 1);
	object().at("btn_change/btn_right").setActive(plane < zplane);
	for (int i = 0; i < cellsAPage; ++i) {
		// The first cell of page 2 is place 6 and shows row 7.
		int lev = (plane - 1) * cellsAPage + i;
		auto* row = GlobalConfigureTable::TaskLevDic.find(lev + 1);
		auto& cell = *cells[size_t(i)];
		cell.object().setActive(row);
		// Places the servers sent no state for count as locked.
		if (row) cell.SetDate(lev, *row, *this, lev < int(data.size()) ? data[size_t(lev)] : DailyTaskLVItem::Locked);
	}
}

void DailyTaskLV::CanFlish(int id, Selectable& button) {
	PATCHABLE(DailyTaskLV::CanFlish, this, id, button);
	constexpr int levelReward = 1;
	if (dailyTask) dailyTask->DailyReward({.type = levelReward, .id = id}, button);
}

// --- one reward ---

void DailyTaskLVItem::Awake() {
	PATCHABLE(DailyTaskLVItem::Awake, this);
	onClick(object(), "", this, &DailyTaskLVItem::Tapped);
}

void DailyTaskLVItem::SetDate(int place, const ValTaskLev& row, DailyTaskLV& track, int state) {
	PATCHABLE(DailyTaskLVItem::SetDate, this, place, row, track, state);
	lev = place;
	dailyTask = track;
	isFlish = state == Ready;
	if (auto reward = readReward(row.reward)) {
		showItemIcon(object().at<Image>("Image"), GlobalConfigureTable::GetGlobalById(reward->m_surface, reward->id));
		showRarity(&object().at<Image>("ban_pinzhidi_01"), &object().at<Image>("ban_pinzhidi"), reward->m_star);
		setText(object(), "num", fmt::format("+{}", reward->m_count));
	}
	constexpr int byLevel = 1;
	// Cells are reused from page to page, so the part that isn't needed has to be emptied or
	// hidden each time.
	setText(object(), "tu_kuang/text", row.type == byLevel ? fmt::format("LV{}", row.degree) : "");
	object().at("tu_kuang/duanwei").setActive(row.type != byLevel);
	if (row.type != byLevel)
		object()
		    .at<Image>("tu_kuang/duanwei")
		    .setSprite(rankPicture(GlobalConfigureTable::rankingDic.find(row.degree)));

	for (auto part : {"Image", "ban_pinzhidi", "ban_pinzhidi_01"}) object().at<Image>(part).setGrey(state == Claimed);
	for (auto part : {"item1", "suo"}) object().at(part).setActive(state == Locked);
	for (auto part : {"xuanzhong", "dh_xuanzhong"}) object().at(part).setActive(isFlish);
	object().at("claimed").setActive(state == Claimed);
}

void DailyTaskLVItem::Tapped() {
	PATCHABLE(DailyTaskLVItem::Tapped, this);
	// Only a ready reward can be claimed. The tap itself leaves the state alone; it changes with
	// the next SetDate.
	if (isFlish && dailyTask) dailyTask->CanFlish(lev + 1, object().at<Selectable>(""));
}
