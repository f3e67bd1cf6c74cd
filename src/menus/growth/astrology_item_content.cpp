/*
 * Shows what one star box may hold and a button with the price of opening it. A caller first hands
 * over, through SetCS or SetPayer, what paying does and where the price comes from, then fills and
 * opens the panel with SetDate. While the panel is shown, Update asks the price source again and
 * rewrites the button when the answer has changed. Buy runs the caller's action and closes the
 * panel.
 */
#include "growth/astrology_item_content.h"

#include "framework/framework.h"
#include "framework/utils/text.h"
#include "growth/astrology_ui_page2.h"
#include "growth/box_item.h"
#include "tables/global_configure_table.h"
#include "widgets/home_guide.h"
#include "widgets/item_cell.h"

void AstrologyItemContent::Awake() {
	PATCHABLE(AstrologyItemContent::Awake, this);
	fillLabel(object(), {"btn_goumai/text_goumai", "AstrologyUIPage_dianJiKaiQi"});
	object().at("ban_xuanxiang_01").setActive(false);
	onClick(object(), "exit", this, &AstrologyItemContent::Close);
	onClick(object(), "guideexit", this, &AstrologyItemContent::Close);
	onClick(object(), "btn_goumai", this, &AstrologyItemContent::Buy);
}

// Both callbacks test the card at each call: once it is gone, paying does nothing and the price
// reads as empty text.
void AstrologyItemContent::SetCS(BoxItem& card) {
	PATCHABLE(AstrologyItemContent::SetCS, this, card);
	SetPayer(
	    [card = Ref<BoxItem>(card)] {
		    if (card) card->Openbox();
	    },
	    [card = Ref<BoxItem>(card)] { return card ? card->money : std::string(); });
}

void AstrologyItemContent::SetPayer(std::function<void()> whenPaid, std::function<std::string()> price) {
	PATCHABLE(AstrologyItemContent::SetPayer, this, whenPaid, price);
	pay = std::move(whenPaid);
	priceNow = std::move(price);
}

void AstrologyItemContent::SetDate(int box, const std::string& price, int boxes) {
	PATCHABLE(AstrologyItemContent::SetDate, this, box, price, boxes);
	constexpr int currencies[] = {100043, 100042, 100044};
	InitPlane();
	showItemIcon(object().at<Image>("ban_zuidibu/zs_biaozhi"),
	             GlobalConfigureTable::GetGlobalById(ItemKind::Items, box));
	setText(object(), "btn_goumai/text_value", money = price);
	// Types count from 1, the array from 0: type 2 shows item 100042. Another type, or a box
	// without a row, leaves the icon as it was.
	auto* row = GlobalConfigureTable::astrologysDic.find(box);
	if (row && row->type >= 1 && row->type <= int(std::size(currencies)))
		showItemIcon(object().at<Image>("btn_goumai/text_money"),
		             GlobalConfigureTable::GetGlobalById(ItemKind::Items, currencies[row->type - 1]));
	// This table has the box's number as text for its key. Without a row the list stays empty,
	// since InitPlane has removed the rows of the box before.
	if (auto* contents = GlobalConfigureTable::StrDic2.find(std::to_string(box))) ShowContents(contents->num, boxes);
	object().setActive(true);
	if (auto* guide = AstrologyUIPage2::lesson())
		guide->PointAt(object().at("btn_goumai"), {.turn = -90, .darkens = false});
}

// "1:100043:100:400;2:201:1:3": items with the least and the most of each. Several boxes may all hold the same.
void AstrologyItemContent::ShowContents(const std::string& list, int boxes) {
	PATCHABLE(AstrologyItemContent::ShowContents, this, list, boxes);
	Object& pattern = object().at("ban_xuanxiang_01");
	for (auto entry : splitText(list, ';')) {
		auto fields = splitText(entry, ':');
		// fields[3] is read below, so a shorter entry has to be skipped here.
		if (fields.size() < 4) continue;
		auto* item =
		    GlobalConfigureTable::GetGlobalById(parseInt(fields[0]).value_or(0), parseInt(fields[1]).value_or(0));
		if (!item) continue;
		Object& row = instantiate(pattern, &object().at("Plane/conect"));
		Object& cell = row.at("ban_daoju");
		showRarity(cell.get<Image>(), &cell.at<Image>("ban_kuang"),
		           item->star == 3 || item->star == 4 ? item->star : 5);
		setText(cell, "text_daojuming", item->name);
		setText(cell, "text_*", "");
		// Only the most is multiplied: "1:100043:100:400" gives "100~400" for one box and
		// "100~1200" for three. Where least and most are the same text, as in "2:201:1:1", one box
		// gives "* 1", but two give "1~2".
		auto most = boxes == 1 ? std::string(fields[3]) : std::to_string(boxes * parseInt(fields[3]).value_or(0));
		setText(cell, "text_num",
		        fields[2] == most ? fmt::format("* {}", most) : fmt::format("{}~{}", fields[2], most));
		showItemIcon(cell.at<Image>("icon"), item);
		row.setActive(true);
	}
}

void AstrologyItemContent::InitPlane() {
	PATCHABLE(AstrologyItemContent::InitPlane, this);
	// The pattern row lies outside this container, so it survives and can be copied for the next
	// box.
	object().at("Plane/conect").destroyChildren();
	object().at("guideexit").setActive(false);
	object().at<ScrollView>("Plane").setPosition({0, 1});
}

// Time goes on, and the price with it.
void AstrologyItemContent::Update() {
	PATCHABLE(AstrologyItemContent::Update, this);
	// Without a price source this compares money with itself, and the text stays as SetDate wrote
	// it.
	if (std::string now = priceNow ? priceNow() : money; now != money)
		setText(object(), "btn_goumai/text_value", money = now);
}

void AstrologyItemContent::Close() {
	PATCHABLE(AstrologyItemContent::Close, this);
	InitPlane();
	object().setActive(false);
}

void AstrologyItemContent::Buy() {
	PATCHABLE(AstrologyItemContent::Buy, this);
	if (pay) pay();
	Close();
	if (auto* guide = AstrologyUIPage2::lesson()) guide->StopPointing();
}

ViewUIPage::ViewUIPage() : UIPage(UIType::PopUp, UIMode::DoNothing, UICollider::WithBg) {
	uiPath = "NoHotFix/privateRes/prefabs/AstrologyUI/ViewUIPackage";
	PATCHABLE_CONSTRUCTOR(ViewUIPage);
}

void ViewUIPage::Awake(Object& go) {
	PATCHABLE(ViewUIPage::Awake, this, go);
	go.getOrAdd<AstrologyItemContent>();
}
