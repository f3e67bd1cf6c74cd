/*
 * Builds a cell for each hero of the roster and keeps the cells drawn, ordered and chosen as the
 * player's state changes. items stays in the order of the table, while Arrange moves just the
 * objects on the screen. InitItems, SwitchSquad, DebrisNum and ExperienceHero each bring in a part
 * of the state, set the flags of the cells with it, then draw and arrange again. Taps pass through
 * the signals of a cell to the plane, which sees to the choice itself and hands make and join on
 * to its listeners.
 */
#include "heroes/hero_ui_plane.h"

#include "framework/framework.h"
#include "tables/global_configure_table.h"
#include "widgets/home_guide.h"
#include "widgets/item_cell.h"
#include "widgets/own_player.h"

// --- a hero ---

void HeroUIItem::Awake() {
	PATCHABLE(HeroUIItem::Awake, this);
	::onClick(object(), "Button", this, &HeroUIItem::Btn_Dianji);
	::onClick(object(), "btn_hecheng", this, &HeroUIItem::Btn_hecheng);
	::onClick(object(), "ban_shangzhen", this, &HeroUIItem::Btn_shangzhen);
	setText(object(), "ban_shangzhen/text_num", textOf("CollectUIPage_dianjishangzhen"));
}

void HeroUIItem::SetDataValEnchanter(const ValEnchanter& hero) {
	PATCHABLE(HeroUIItem::SetDataValEnchanter, this, hero);
	// Only the pointer is kept, so the row has to outlive the cell. ChangeDetrisNum and Draw read
	// through it, so this has to be set before either runs.
	heroData = &hero;
	auto& icon = object().at<Image>("hero/icon");
	icon.setSprite(ABManager::LoadResSingle<Sprite>("rewards", hero.icon));
	showRarity(&object().at<Image>("hero/ban_touxiangdi"), &object().at<Image>("hero/ban_touxiangkuang"), hero.star);
	setText(object(), "hero/ban_nichen/text_nichen", hero.name);
	setText(object(), "btn_hecheng/text_num", std::to_string(hero.gold));
	Draw();
}

void HeroUIItem::ChangeDetrisNum(int count) {
	PATCHABLE(HeroUIItem::ChangeDetrisNum, this, count);
	pieces = count;
	// With a sum of 30, 30 pieces are enough and 29 aren't; a sum of 0 never is. isHave has to be
	// up to date by now, which is why InitItems sets it first.
	isHc = !isHave && heroData->sum > 0 && pieces >= heroData->sum;
	Draw();
}

bool HeroUIItem::CanJoin() const {
	// Somebody on trial for whom there are enough pieces is asked in first: he has the button for
	// that instead of this one.
	return !isInLineup && (isHave || (isTiyan && !isHc));
}

void HeroUIItem::Draw() {
	PATCHABLE(HeroUIItem::Draw, this);
	for (auto part : {"hero/ban_touxiangdi", "hero/icon", "hero/ban_touxiangkuang"})
		object().at<Image>(part).setGrey(!isHave && !isTiyan);
	// The conditions of the ribbons exclude each other: being in the lineup wins over being ready,
	// and that over the trial.
	struct Mark {
		std::string_view path;
		bool isShown;
	} marks[] = {{"hero/ban_shangzhenzhong", isInLineup},  // the three ribbons share a place
	             {"hero/ban_kehecheng", isHc && !isInLineup},
	             {"hero/ban_tiyan", isTiyan && !isHc && !isInLineup},
	             {"btn_hecheng", isHc},
	             {"btn_xuanzhong", isChosen},
	             {"ban_shangzhen", isChosen && CanJoin()}};
	for (auto& mark : marks) object().at(mark.path).setActive(mark.isShown);

	// Who is owned has a full gold bar and a bare count. For the others 10 of 40 fills a quarter,
	// and at 40 the bar is empty again while the text says 40/40. Asking for fewer pieces than the
	// sum also keeps a sum of 0 from being divided by.
	auto& bar = object().at<Image>("ban_dizi/tu_jindu");
	bar.setStyle(isHave ? "bar_gold" : "bar_blue");
	// A new one is ready.
	bar.setFillAmount(isHave ? 1 : pieces < heroData->sum ? float(pieces) / float(heroData->sum) : 0);
	setText(object(), "ban_dizi/text_num",
	        isHave ? std::to_string(pieces) : fmt::format("{}/{}", pieces, heroData->sum));
}

// --- all of them ---

// The table goes on with people who teach and can't be asked in: their numbers don't follow on.
void HeroUIPlane::Awake() {
	PATCHABLE(HeroUIPlane::Awake, this);
	Object& pattern = object().at("ban_kuang/Scroll View/ban_heikuang_02/ban_hero_03");
	Object& content = object().at("ban_kuang/Scroll View/ban_heikuang_02/Content");
	// The pattern itself stays hidden, and its copies are switched on one by one.
	pattern.setActive(false);
	// Counts up from 1 and stops at the first number that the table doesn't have.
	for (int id = 1; auto* hero = GlobalConfigureTable::EnchanterDic.find(id); ++id) {
		Object& cell = instantiate(pattern, &content);
		cell.setActive(true);
		auto& item = cell.getOrAdd<HeroUIItem>();
		item.SetDataValEnchanter(*hero);
		item.tapped.add(this, &HeroUIPlane::Choose);
		// Chosen first, so that whoever listens to make finds this hero as the chosen one.
		item.make.add([this](HeroUIItem& tapped) {
			Choose(tapped);
			make.fire(tapped);
		});
		item.join.add([this](HeroUIItem& tapped) { join.fire(tapped); });
		items.push_back(item);
	}
}

HeroUIItem* HeroUIPlane::find(int hero) const {
	auto found = std::ranges::find_if(items, [&](auto& item) { return item->heroData->id == hero; });
	return found == items.end() ? nullptr : found->get();
}
HeroUIItem* HeroUIPlane::chosen() const {
	auto found = std::ranges::find_if(items, [](auto& item) { return item->isChosen; });
	return found == items.end() ? nullptr : found->get();
}
int HeroUIPlane::ready() const {
	return int(std::ranges::count_if(items, [](auto& item) { return item->isHc; }));
}

void HeroUIPlane::InitItems() {
	PATCHABLE(HeroUIPlane::InitItems, this);
	for (auto& item : items) {
		item->isHave = OwnPlayer::hero(item->heroData->id) != nullptr;
		// A trial ends when the hero is owned; this can't begin one.
		item->isTiyan &= !item->isHave;
		// The same count goes in again so that isHc is worked out with the new isHave.
		item->ChangeDetrisNum(item->pieces);
	}
	if (auto* current = OwnPlayer::lineup()) squad = current->id;
	ShowSquad();
	auto* now = chosen();
	// Choosing the same hero again fires selected, so listeners learn of the new state. Without a
	// choice the first on the screen is taken, which needs the order that ShowSquad has just made.
	now ? Choose(*now) : SetFirstItem();
}

void HeroUIPlane::SwitchSquad(int squadID) {
	PATCHABLE(HeroUIPlane::SwitchSquad, this, squadID);
	squad = squadID;
	ShowSquad();
	SetFirstItem();
}

void HeroUIPlane::ShowSquad() {
	PATCHABLE(HeroUIPlane::ShowSquad, this);
	// A lineup names an outfit, and the rel of that outfit is the hero. When the lineup or the
	// outfit isn't found this stays 0, which fits no cell, as the roster starts at 1.
	heroOfLineup = 0;
	for (auto& lineup : SavedData::s_instance->lineupDatas)
		if (lineup.id == squad)
			if (auto* outfit = GlobalConfigureTable::GetGlobalById(ItemKind::Collection, lineup.sid))
				heroOfLineup = outfit->rel;
	for (auto& item : items) {
		item->isInLineup = item->heroData->id == heroOfLineup;
		item->Draw();
	}
	Arrange();
}

void HeroUIPlane::Arrange() {
	PATCHABLE(HeroUIPlane::Arrange, this);
	auto& owned = SavedData::s_instance->heroesList;
	// Lower places come first. With 3 heroes owned, the one in the lineup gets -1, the owned ones
	// 0 to 2, one on trial 3, one who is ready 4 and the rest 5; during the lessons the ready ones
	// get 5 as well.
	auto place = [&](const Ref<HeroUIItem>& item) {
		if (item->isInLineup) return -1;
		if (item->isHave) return int(std::ranges::find(owned, item->heroData->id, &HeroData::gsid) - owned.begin());
		int behind = int(owned.size());
		if (item->isTiyan) return behind;
		// Until the lessons are done they point at places that mustn't change.
		return item->isHc && GlobalVariables::guide >= HomeGuide::Done ? behind + 1 : behind + 2;
	};
	// A copy is sorted, so items keeps the order of the table. The sort is stable, which leaves
	// heroes with equal places in that order too.
	auto order = items;
	std::ranges::stable_sort(order, {}, place);
	for (size_t i = 0; i < order.size(); ++i) order[i]->object().setSiblingIndex(i);
}

void HeroUIPlane::SetFirstItem() {
	PATCHABLE(HeroUIPlane::SetFirstItem, this);
	// items[0] is the first in the table and not on the screen, so the way goes through the parent
	// to its first child.
	Object* first = items.empty() ? nullptr : items[0]->object().parent()->child(0);
	if (auto* item = first ? first->get<HeroUIItem>() : nullptr) Choose(*item);
}

void HeroUIPlane::Choose(HeroUIItem& chosen) {
	PATCHABLE(HeroUIPlane::Choose, this, chosen);
	for (auto& item : items) {
		item->isChosen = item.get() == &chosen;
		item->Draw();
	}
	selected.fire(chosen);
}

void HeroUIPlane::DebrisNum(const std::vector<Debris>& debris) {
	PATCHABLE(HeroUIPlane::DebrisNum, this, debris);
	constexpr int heroPieces = 1;
	for (auto& item : items) {
		// Stacks for the same hero are added up, 12 and 8 making 20. A hero without any gets 0, so
		// that an older count doesn't stay.
		int pieces = 0;
		for (auto& held : debris) {
			auto* row = GlobalConfigureTable::GetGlobalById(ItemKind::Materials, held.gsid);
			if (row && row->type == heroPieces && row->rel == item->heroData->id) pieces += held.num;
		}
		item->ChangeDetrisNum(pieces);
	}
	Arrange();
}

HeroUIItem* HeroUIPlane::HcOK(int hero) {
	PATCHABLE(HeroUIPlane::HcOK, this, hero);
	auto* item = find(hero);
	if (!item) return nullptr;
	// Entered before InitItems, which looks the hero up to set isHave, and only if he isn't in the
	// list yet.
	if (!OwnPlayer::hero(hero)) SavedData::s_instance->heroesList.push_back({.gsid = hero});
	// 35 pieces with a sum of 30 leave 5; a count that is behind stops at 0.
	item->pieces = std::max(0, item->pieces - item->heroData->sum);
	InitItems();
	return item;
}

void HeroUIPlane::ExperienceHero(int hero) {
	PATCHABLE(HeroUIPlane::ExperienceHero, this, hero);
	for (auto& item : items) {
		// Set on all cells, so a new trial ends the one before, and a number that no cell has ends
		// it altogether.
		item->isTiyan = item->heroData->id == hero && !OwnPlayer::hero(hero);
		item->Draw();
	}
	Arrange();
}
