/*
 * Shows the collection of one kind at a time as a list of cells with one large picture.
 * TypeForClick builds the entries from the table, DetrisNum fills in what the player holds, and
 * ShangzIng marks what the current lineup uses. The last two also run by themselves when the data
 * changes, and both end in Arrange, which sorts, and Choose, which fills the cells. Taps on a cell
 * go to CollectUIPage.
 */
#include "heroes/collect_plane.h"

#include "framework/framework.h"
#include "heroes/collect_ui_page.h"
#include "tables/global_configure_table.h"
#include "widgets/item_cell.h"
#include "widgets/models.h"

// The order counts: of() uses the category less one as index, and showCollected takes the first
// row for the pets.
const CollectKind CollectKind::all[] = {
    {1, 27, 3, &LineupData::pet, "btn_main/btn_mochong", "NormalRoot_moChong"},
    {2, 7, 4, &LineupData::attackSkin, "btn_main/btn_faqiu", "NormalRoot_faQiu"},
    {3, 4, 5, &LineupData::magicBook, "btn_main/btn_mofashu", "NormalRoot_moFaShu"},
    {4, 17, 6, &LineupData::footprint, "btn_main/btn_penqi", "CollectUIPage_penqi"}};

const CollectKind& CollectKind::of(int category) {
	// Numbers outside 1 to 4 are drawn to the nearest end, so 0 gives the first kind and 9 the
	// fourth.
	return all[std::clamp(category, 1, 4) - 1];
}

void showCollected(Object& stage, const ValCollect& row) {
	bool isPet = row.type == CollectKind::all[0].type;
	stage.at("icon").setActive(!isPet);
	showItemIcon(stage.at<Image>("icon"), GlobalConfigureTable::GetGlobalById(ItemKind::Collection, row.id));
	showModel(stage.at("model"), isPet ? row.id : 0);
}

// --- a thing ---

void CollectPlaneItem::Awake() {
	PATCHABLE(CollectPlaneItem::Awake, this);
	setText(object(), "ban_shangzhen/text_num", textOf("CollectUIPage_dianjishangzhen"));
}

void CollectPlaneItem::SetDate(const Entry& entry, bool isChosen) {
	PATCHABLE(CollectPlaneItem::SetDate, this, entry, isChosen);
	shown = entry;
	auto& row = *entry.row;
	auto &back = object().at<Image>("hero/ban_touxiangdi"), &frame = object().at<Image>("hero/ban_touxiangkuang"),
	     &icon = object().at<Image>("hero/icon");
	icon.setSprite(ABManager::LoadResSingle<Sprite>("rewards", row.icon));
	showRarity(&back, &frame, row.star);
	for (auto* part : {&back, &frame, &icon}) part->setGrey(!entry.ishave);
	setText(object(), "hero/ban_nichen/text_nichen", row.name);
	setText(object(), "btn_hecheng/text_num", std::to_string(row.gold));

	// Only the chosen cell offers to take its thing along, and only if it is owned and not yet in
	// use.
	bool canEquip = isChosen && entry.ishave && !entry.isUse;
	struct Mark {
		std::string_view path;
		bool isShown;
	} marks[] = {{"hero/ban_kehecheng", entry.CanHc()},
	             {"hero/ban_shangzhenzhong", entry.isUse},
	             {"btn_xuanzhong", isChosen},
	             {"btn_hecheng", entry.CanHc()},
	             {"ban_shangzhen", canEquip}};
	for (auto& mark : marks) object().at(mark.path).setActive(mark.isShown);
	// For a thing that needs 30 pieces, 12 fill the bar to 0.4 with "12/30", and 30 leave it empty
	// with "30/30". Once it is owned the bar is full, and the text gives the spare pieces or
	// nothing.
	auto& bar = object().at<Image>("ban_dizi/tu_jindu");
	bar.setStyle(entry.ishave ? "bar_gold" : "bar_blue");
	// A new one is ready.
	bar.setFillAmount(entry.ishave ? 1 : entry.pieces < row.sum ? float(entry.pieces) / float(row.sum) : 0);
	setText(object(), "ban_dizi/text_num",
	        !entry.ishave  ? fmt::format("{}/{}", entry.pieces, row.sum)
	        : entry.pieces ? std::to_string(entry.pieces)
	                       : "");
}

// The cell's data is a component on the same object, which CollectPlane::Awake ensures. The page
// may be gone, hence the check here and in the handlers below.
void CollectUIItem::ClickItem() {
	PATCHABLE(CollectUIItem::ClickItem, this);
	if (auto* page = CollectUIPage::instance()) page->Choose(*object().get<CollectPlaneItem>());
}
void CollectUIItem::CollectMessage() {
	PATCHABLE(CollectUIItem::CollectMessage, this);
	if (auto* page = CollectUIPage::instance()) page->CollectMsg(*object().get<CollectPlaneItem>());
}
void CollectUIItem::ClickHC() {
	PATCHABLE(CollectUIItem::ClickHC, this);
	if (auto* page = CollectUIPage::instance()) page->Compound(*object().get<CollectPlaneItem>());
}
void CollectUIItem::ClickSZ() {
	PATCHABLE(CollectUIItem::ClickSZ, this);
	if (auto* page = CollectUIPage::instance()) page->GetIntoBattle(*object().get<CollectPlaneItem>());
}

// Counts frames and not seconds: at 60 frames a second it hides after about 0.27 seconds, then
// hands its object to the page.
void HecHengOk1::Update() {
	constexpr int frames = 16;
	if (++i < frames) return;
	object().setActive(false);
	if (auto* page = CollectUIPage::instance()) page->JingYanTx(object());
}

// --- all of a kind ---

void CollectPlane::Awake() {
	PATCHABLE(CollectPlane::Awake, this);
	Object& pattern = object().at("ban_kuang/Scroll View/ban_heikuang_02/ban_hero_04");
	Object& content = object().at("ban_kuang/Scroll View/ban_heikuang_02/Content");
	pattern.setActive(false);
	size_t most = 0;
	// The cells are made once, as many as the largest kind needs: kinds of 12, 8, 5 and 9 rows
	// give 12. Choose and find rely on there being a cell for each entry.
	for (auto& kind : CollectKind::all)
		most =
		    std::max(most, size_t(std::ranges::count(GlobalConfigureTable::collectDic, kind.type, &ValCollect::type)));
	for (size_t i = 0; i < most; ++i) items.push_back(instantiate(pattern, &content).getOrAdd<CollectPlaneItem>());
}

void CollectPlane::TypeForClick(int category, int lineup) {
	PATCHABLE(CollectPlane::TypeForClick, this, category, lineup);
	type = category;
	zhenRID = lineup;
	// No item is chosen in the new kind, so Choose falls back on the first cell. The entries are
	// new as well and know nothing of what is owned until DetrisNum runs.
	chosen = 0;
	entries.clear();
	for (auto& row : GlobalConfigureTable::collectDic)
		if (row.type == CollectKind::of(type).type) entries.push_back({.row = &row});
	ShangzIng();
}

// Expects the whole inventory, since each entry is reset first and whatever the list lacks counts
// as not owned. Pieces add up over several stacks: 4 and 7 make 11.
void CollectPlane::DetrisNum(const std::vector<Data>& datas) {
	PATCHABLE(CollectPlane::DetrisNum, this, datas);
	for (auto& entry : entries) {
		entry.ishave = false;
		entry.pieces = 0;
		for (auto& held : datas) {
			if (held.surface == ItemKind::Collection) entry.ishave |= held.gsid == entry.row->id && held.num > 0;
			if (held.surface != ItemKind::Materials) continue;
			auto* piece = GlobalConfigureTable::GetGlobalById(ItemKind::Materials, held.gsid);
			if (piece && piece->type == CollectKind::of(type).pieces && piece->rel == entry.row->id)
				entry.pieces += held.num;
		}
	}
	ShangzIng();
}

void CollectPlane::ShangzIng() {
	PATCHABLE(CollectPlane::ShangzIng, this);
	for (auto& entry : entries) {
		entry.isUse = false;
		// The slot is a pointer to a member of LineupData, so the same loop reads the pet, the
		// skin, the book or the footprint, depending on the kind.
		for (auto& lineup : SavedData::s_instance->lineupDatas)
			entry.isUse |= lineup.id == zhenRID && lineup.*CollectKind::of(type).slot == entry.row->id;
	}
	Arrange();
}

void CollectPlane::Arrange() {
	PATCHABLE(CollectPlane::Arrange, this);
	auto tableOrder = [](auto& entry) { return entry.row; };
	// Back to table order first, by the address of the row; else the stable sort below would keep
	// traces of the previous arrangement. Then come those in use, the owned and the rest.
	std::ranges::sort(entries, {}, tableOrder);
	std::ranges::stable_sort(entries, {}, [](auto& entry) { return entry.isUse ? 0 : entry.ishave ? 1 : 2; });
	Choose(chosen);
}

void CollectPlane::Choose(int item) {
	PATCHABLE(CollectPlane::Choose, this, item);
	chosen = item;
	// When the chosen number isn't among the entries, the first cell stands in, but chosen keeps
	// its value: after the next sorting, whichever is first then gets picked.
	bool isThere = std::ranges::any_of(entries, [&](auto& entry) { return entry.row->id == chosen; });
	for (size_t i = 0; i < items.size(); ++i) {
		bool isFilled = i < entries.size(), isChosen = isThere ? isFilled && entries[i].row->id == chosen : i == 0;
		if (isFilled) items[i]->SetDate(entries[i], isChosen);
		if (isFilled && isChosen) ShowLarge(*entries[i].row);
		if (!isFilled) items[i]->object().setActive(false);
	}
}

void CollectPlane::ShowLarge(const ValCollect& row) {
	PATCHABLE(CollectPlane::ShowLarge, this, row);
	// Every refresh comes through here, so the picture is only rebuilt when another item is to be
	// shown.
	if (std::exchange(large, row.id) == row.id) return;
	Object& stage = object().at("chosen");
	stage.at<Image>("light").setSprite(
	    ABManager::LoadResSingle<Sprite>("poker", fmt::format("hero_light_{}", row.star)));
	showCollected(stage, row);
	setText(stage, "text_name", row.name);
	setText(stage, "text_story", row.text);
}

// Entry and cell share an index, so the result holds only until the next Arrange.
CollectPlaneItem* CollectPlane::find(int item) const {
	for (size_t i = 0; i < entries.size(); ++i)
		if (entries[i].row->id == item) return items[i].get();
	return nullptr;
}
