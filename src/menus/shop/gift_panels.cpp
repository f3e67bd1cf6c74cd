/*
 * Draws the list of gift packs for one tab and the panel that tells what is in a pack.
 * GiftPanel::SetDate joins the table of packs with the player's entries and makes a row for each
 * pack that its subclass offers or that is held. A tapped row hands its pack to the shared
 * GiftItemContent, whose buy button passes it on to the page. The subclasses decide what is on
 * offer and how the remaining time is told, and write that over what SetData has put into the row.
 */
#include "shop/gift_panels.h"

#include "framework/framework.h"
#include "framework/utils/text.h"
#include "shop/gift_ui_page.h"
#include "shop/goods.h"
#include "tables/global_configure_table.h"
#include "widgets/item_cell.h"
#include "widgets/reward_text.h"

namespace {

// Both fields have to be 0; a pack that has disappeared doesn't count as held, even when its
// giftNumber is 0.
bool isHeld(const GiftNumber& entry) {
	return entry.giftNumber == 0 && entry.isDisappear == 0;
}

// The last day is counted in hours.
std::string timeLeft(const GiftNumber& entry) {
	constexpr int64_t hour = 3'600'000, day = 24 * hour;
	// The time is in milliseconds, and text that isn't a number counts as 0. Hours are rounded up
	// and days down: 90 minutes give 2 hours, 30 hours give 1 day.
	int64_t left = parseInt<int64_t>(entry.giftTime).value_or(0);
	return left < day ? counted((left + hour - 1) / hour, "StoreUIPage_shi") : counted(left / day, "StoreUIPage_tian");
}

// When a pack is listed more than once the last entry wins; null means that there is none. The
// pointer leads into the vector, so it is good only while that vector is unchanged.
const GiftNumber* entryOf(const std::vector<GiftNumber>& entries, int pack) {
	const GiftNumber* last = nullptr;
	for (auto& entry : entries)
		if (entry.giftID == pack) last = &entry;
	return last;
}

}  // namespace

// --- what is in it ---

void GiftItemContent::SetCS(GiftUIPage& page) {
	PATCHABLE(GiftItemContent::SetCS, this, page);
	// Has to be set before Buy can do anything. The page does this in its own Awake, and SetDate
	// later changes just the contents.
	giftUIPage = page;
	setText(object(), "btn_goumai/ban_jiagedi/text_goumai", textOf("StoreUIPage_goumai"));
	setText(object(), "btn_goumai/ban_jiagedi/signs/text_money", textOf("StoreUIYueka_fuHao"));
	onClick(object(), "common_ban_heimu", this, &GiftItemContent::Close);
	onClick(object(), "btn_goumai", this, &GiftItemContent::Buy);
}

void GiftItemContent::SetDate(const valGiftbag& shown, bool isHeld) {
	PATCHABLE(GiftItemContent::SetDate, this, shown, isHeld);
	// A copy, because the list may be rebuilt and the row that opened this panel destroyed before
	// Buy needs the pack.
	pack = shown;
	setText(object(), "ban_zuidibu/text_title", pack.name);
	setText(object(), "text_daojishi", pack.introduce);
	setText(object(), "btn_goumai/ban_jiagedi/text_value", std::to_string(pack.price));
	showPaySign(object().at("btn_goumai/ban_jiagedi/signs"), pack.pay_type);
	object().at("btn_goumai").setActive(!isHeld);

	// The pattern cell lies outside the list, so clearing the list spares it. It stays hidden,
	// which is why its copies have to be switched on.
	Object &list = object().at("Plane/conect"), &cell = object().at("ban_xuanxiang_01");
	list.destroyChildren();
	cell.setActive(false);
	for (auto& reward : readRewards(isHeld ? pack.reward : pack.content)) {
		Object& copy = instantiate(cell, &list);
		copy.setActive(true);
		copy.getOrAdd<ItemCell>().Show(reward);
	}
	object().setActive(true);
}

void GiftItemContent::Buy() {
	PATCHABLE(GiftItemContent::Buy, this);
	// Closes without waiting for the answer; the page deals with that. If the page is gone,
	// nothing is bought.
	if (giftUIPage) giftUIPage->GetBtnDown(pack);
	Close();
}

void GiftItemContent::Close() {
	PATCHABLE(GiftItemContent::Close, this);
	object().setActive(false);
}

// --- a row ---

void GiftUIItem::SetData(const valGiftbag& pack, bool isHeld, GiftItemContent& inside) {
	PATCHABLE(GiftUIItem::SetData, this, pack, isHeld, inside);
	giftNumber = pack;
	held = isHeld;
	content = inside;
	setText(object(), "store_text_name", isHeld ? pack.name : colouredName(pack.name, pack.star));
	ShowRemark(pack.remark);
	object().at("plate").setActive(!isHeld);
	object().at("store_button_rmb").setActive(!isHeld);
	setText(object(), "store_text_value", isHeld ? "" : std::to_string(pack.price));
	setText(object(), "store_button_rmb/text_money", textOf("StoreUIYueka_fuHao"));
	showPaySign(object().at("store_button_rmb"), pack.pay_type);

	auto& icon = object().at<Image>("store_tu_guang/store_tu_icon");
	icon.object().setActive(!pack.icon.empty());
	if (!pack.icon.empty()) icon.setSprite(ABManager::LoadResSingle<Sprite>("rewards", pack.icon));
	// A corner of "0" means none, just as an empty one does, and a held pack doesn't get one.
	bool hasCorner = !isHeld && !pack.corner.empty() && pack.corner != "0";
	object().at("store_ban_tips/ban_01").setActive(hasCorner);
	if (hasCorner)
		object().at<Image>("store_ban_tips/ban_01").setSprite(ABManager::LoadResSingle<Sprite>("store", pack.corner));
	object().at("store_ban_tips/ban_03").setActive(isHeld);
	if (auto* back = object().get<Image>()) back->setGrey(isHeld);
	constexpr int passes = 0;  // a month card that is held has nothing more to tell
	if (!isHeld || pack.classify == passes) object().getOrAdd<Button>().onClick(this, &GiftUIItem::Tapped);
}

void GiftUIItem::ShowInsteadOfPrice(const std::string& words) {
	PATCHABLE(GiftUIItem::ShowInsteadOfPrice, this, words);
	// No sign has the number -1, so they are all hidden. This has to come after SetData, which
	// writes the price and its sign.
	constexpr int none = -1;
	showPaySign(object().at("store_button_rmb"), none);
	setText(object(), "store_text_value", words);
}

void GiftUIItem::ShowRemark(const std::string& words) {
	PATCHABLE(GiftUIItem::ShowRemark, this, words);
	setText(object(), "store_ban_mooncard/text_quanli", words);
}

void GiftUIItem::Tapped() {
	PATCHABLE(GiftUIItem::Tapped, this);
	if (content) content->SetDate(giftNumber, held);
}

// --- the two lists ---

void GiftPanel::SetDate(Object& pattern, Object& list, const std::vector<GiftNumber>& entries,
                        GiftItemContent& content) {
	PATCHABLE(GiftPanel::SetDate, this, pattern, list, entries, content);
	setText(object(), "awaken_tu_renwubig/ban_dialog/Text", textOf(speech()));
	list.destroyChildren();
	// ShowLeft comes last because it overwrites the price or the remark that SetData has written.
	// A pack without an entry keeps both.
	auto add = [&](const valGiftbag& pack, const GiftNumber* entry, bool held) {
		Object& made = instantiate(pattern, &list);
		made.setActive(true);
		auto& row = made.getOrAdd<GiftUIItem>();
		row.SetData(pack, held, content);
		if (entry) ShowLeft(row, *entry);
	};
	// The table is walked twice so that held packs come after those on offer, both in table order.
	// No pack passes both tests, as neither subclass offers a held one; a pack that fails both
	// isn't listed.
	for (auto& pack : GlobalConfigureTable::GiftBag) {
		auto* entry = entryOf(entries, pack.id);
		if (pack.classify == classify() && isOffered(entry)) add(pack, entry, false);
	}
	for (auto& pack : GlobalConfigureTable::GiftBag) {
		auto* entry = entryOf(entries, pack.id);
		if (pack.classify == classify() && entry && isHeld(*entry)) add(pack, entry, true);
	}
}

// One that is gone for good isn't offered again.
bool JurisdictionGift::isOffered(const GiftNumber* entry) const {
	return !entry || entry->giftNumber != 0;
}

void JurisdictionGift::ShowLeft(GiftUIItem& row, const GiftNumber& entry) const {
	constexpr int uses = 2;
	auto left = entry.effectType == uses ? counted(entry.cardTimes, "PublicUIActivityPage_305ci") : timeLeft(entry);
	row.ShowInsteadOfPrice(textOf("giftuipage_shengyu") + left);
}

bool MonthCardGift::isOffered(const GiftNumber* entry) const {
	// Unlike a pass, a month card with giftNumber 0 is offered again once isDisappear is set.
	return !entry || !isHeld(*entry);
}

void MonthCardGift::ShowLeft(GiftUIItem& row, const GiftNumber& entry) const {
	// The row has its remark from the table by now, so an entry with no time left has to clear it.
	if (entry.giftTime == "0") return row.ShowRemark("");
	row.ShowRemark(fmt::format("{}: {}", textOf("PublicUIActivityPage_246"), timeLeft(entry)));
}
