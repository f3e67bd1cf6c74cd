/*
 * Sells bags that are on offer for a limited time, on a page that lists them and in a pop-up that
 * brings up one after another. The page asks the server for the offers, gives each usable one a
 * cell with its own countdown, and asks again after a purchase. The pop-up gets its bag as text
 * from ShowNext, which walks the saved offers and marks the one it shows. Its Hide calls ShowNext
 * again, so closing one bag leads to the next until none is left.
 */
#include "shop/luck_gift.h"

#include "engine/platform/preferences.h"
#include "framework/framework.h"
#include "framework/utils/text.h"
#include "framework/utils/time_utils.h"
#include "shop/buying.h"
#include "tables/global_configure_table.h"
#include "widgets/item_cell.h"
#include "widgets/public_ui_reward_page.h"
#include "widgets/reward_text.h"

namespace {

// Copies the first cell, which stays hidden, for everything that is in the bag.
void showContents(Object& list, Object& cell, const std::string& reward) {
	list.destroyChildren();
	cell.setActive(false);
	for (auto& one : readRewards(reward)) {
		Object& copy = instantiate(cell, &list);
		copy.setActive(true);
		copy.getOrAdd<ItemCell>().Show(one);
	}
}

// The arrows move what is in a bag to and fro.
void slideWith(Object& entry, float step) {
	// The left arrow adds the step to the row's x and the right one takes it off: with a step of
	// 270 the row moves by 270 or by -270.
	for (auto [button, way] : {std::pair("btn_change/btn_left", 1.f), {"btn_change/btn_right", -1.f}})
		onClick(entry, button, [entry = Ref(&entry), by = way * step] {
			// The entry may have been destroyed since the handler was made, which is why it is
			// held as a Ref and tested.
			if (!entry) return;
			Object& row = entry->at("rewardlist/slidepanel");
			row.setPosition(row.position() + Vec2 {by, 0});
		});
}

void showBought(const RespThirdStore& answer, const std::string& inside) {
	// An answer with at most one character in Receives names no rewards; what the table says is in
	// the bag is shown in its place.
	UIPage::ShowPage<PublicUIRewardPage>(answer.Receives.size() > 1 ? answer.Receives : inside);
}

}  // namespace

// --- all bags ---

class LuckGift::Controller : public BuyingController<LuckGift> {
public:
	using BuyingController::BuyingController;

	void reqLuckGift() {
		PATCHABLE(LuckGift::Controller::reqLuckGift, this);
		// Dropped first, so that an answer from before a purchase doesn't serve for this request.
		forget("/lucky");
		request("/lucky", ReqLuckGift(), &Controller::OnBags);
	}

private:
	void OnBags(const RespLuckGift& answer) {
		PATCHABLE(LuckGift::Controller::OnBags, this, answer);
		m_iview->ShowBags(answer.luckybag);
	}
};

LuckGift::LuckGift() : UIPage(UIType::Normal, UIMode::HideOther, UICollider::None) {
	uiPath = "storeui/StoreUILucklibao";
	isAssetBundle = true;
	PATCHABLE_CONSTRUCTOR(LuckGift);
}
LuckGift::~LuckGift() = default;

void LuckGift::Awake(Object& go) {
	PATCHABLE(LuckGift::Awake, this, go);
	m_controller = std::make_unique<Controller>(this);
	toast().InitToast(go);
	setText("awaken_tu_renwubig/ban_dialog/Text", textOf("LuckGift_66"));
	setText("StoreUIPackage/ban_zuidibu/text_title", textOf("MainUIPanel_btn_luckybox_img_tx2"));
	at("ban_xuanxiang_01").setActive(false);
	at("StoreUIPackage/Plane/empty").setActive(false);
	onClick("return_btn", [] { UIPage::ClosePage(); });
	onClick("store_ban_zong/common_ban_huobi (3)/Button", [] { UIPage::ShowPage("StoreUIPage", 0); });
	onClick("store_ban_zong/common_ban_huobi (5)/Button", [] { UIPage::ShowPage("StoreUIPage", 1); });
}

void LuckGift::Refresh() {
	PATCHABLE(LuckGift::Refresh, this);
	CatchUp();
}

void LuckGift::CatchUp() {
	PATCHABLE(LuckGift::CatchUp, this);
	m_controller->reqLuckGift();
}

// Those that are bought already don't show; one that is offered twice shows once.
void LuckGift::ShowBags(const std::string& offers) {
	PATCHABLE(LuckGift::ShowBags, this, offers);
	Object& list = at("StoreUIPackage/Plane/Connect");
	list.destroyChildren();
	std::set<int> shown;
	std::vector<LuckyBag> all;
	readJson(offers, all);
	for (auto& offer : all) {
		auto* bag = GlobalConfigureTable::LuckyBag.find(offer.commodityID);
		// The insert stands last on purpose: an offer that is skipped for another reason doesn't
		// enter the set, so a later one for the same bag can still show. Its second is false when
		// the id is in the set already.
		if (!bag || offer.canBuy == 0 || !shown.insert(bag->id).second) continue;
		Object& entry = instantiate(at("ban_xuanxiang_01"), &list);
		entry.setActive(true);
		// The bag comes from the table, only its time from the offer; a time that can't be read
		// counts as 0.
		entry.getOrAdd<LuckGiftItem>().SetDate(*bag, parseInt<Milliseconds>(offer.Remainingtime).value_or(0), *this);
	}
	ShowEmpty();
}

void LuckGift::ShowEmpty() {
	PATCHABLE(LuckGift::ShowEmpty, this);
	// Asks for active entries, not for entries as such, because one whose time is up is hidden and
	// stays in the list.
	bool isEmpty = std::ranges::none_of(at("StoreUIPackage/Plane/Connect").children(), &Object::isActive);
	at("StoreUIPackage/Plane/empty").setActive(isEmpty);
	at("StoreUIPackage/ban_zuidibu").setActive(!isEmpty);
}

void LuckGift::Rewards(const valLuckyBag& bag) {
	PATCHABLE(LuckGift::Rewards, this, bag);
	// The reward is copied because bag belongs to an entry of the list, and that entry may be
	// destroyed before the answer comes.
	m_controller->buy(Counter::LuckyBag, bag.id, [this, inside = bag.reward](auto& answer) {
		m_controller->reqLuckGift();
		showBought(answer, inside);
	});
}

void LuckGiftItem::SetDate(const valLuckyBag& row, Milliseconds left, LuckGift& page) {
	PATCHABLE(LuckGiftItem::SetDate, this, row, left, page);
	bag = row;
	luckGift = page;
	setText(object(), "text_itemname", bag.name);
	setText(object(), "btn_goumai/ban_jiagedi/text_value", std::to_string(bag.price));
	setText(object(), "btn_goumai/ban_jiagedi/text_money", textOf("StoreUIYueka_fuHao"));
	setText(object(), "btn_goumai/ban_jiagedi/text_goumai", textOf("StoreUIPage_goumai"));
	object().at<Image>("picture").setSprite(ABManager::LoadResSingle<Sprite>("store", bag.bg));
	showContents(object().at("rewardlist/slidepanel"), object().at("ban_daoju_01"), bag.reward);
	slideWith(object(), 270);
	onClick(object(), "btn_goumai", this, &LuckGiftItem::GetReward);
	auto& time = object().at("zs_time/text_daojishi").getOrAdd<CountDown>();
	time.setPrefix(textOf("CountDown_34"));
	// Added before Begin, so that the end can't come unheard. The entry hides itself first, as
	// ShowEmpty would otherwise still count it.
	time.ended.add([this] {
		object().setActive(false);
		if (luckGift) luckGift->ShowEmpty();
	});
	time.Begin(left);
}

void LuckGiftItem::GetReward() {
	PATCHABLE(LuckGiftItem::GetReward, this);
	if (luckGift) luckGift->Rewards(bag);
}

// --- one that comes by itself ---

class PushGift::Controller : public BuyingController<PushGift> {
	using BuyingController::BuyingController;
};

PushGift::PushGift() : UIPage(UIType::PopUp, UIMode::DoNothing, UICollider::WithBg) {
	uiPath = "storeui/StoreUITequanlibao";
	isAssetBundle = true;
	PATCHABLE_CONSTRUCTOR(PushGift);
}
PushGift::~PushGift() = default;

void PushGift::Awake(Object& go) {
	PATCHABLE(PushGift::Awake, this, go);
	m_controller = std::make_unique<Controller>(this);
	toast().InitToast(*go.parent());  // it closes before some answers come
	// 0 means that no delayed closing is pending.
	closing = 0;
	setText("ban/text_02", textOf("MainUIPanel_49"));
	setText("btn_goumai/text_goumai", textOf("StoreUIPage_goumai"));
	onClick("btn_goumai", this, &PushGift::Buy);
	// Whether the tick is visible is the only record of the player's choice; Back reads it from
	// there.
	onClick("ban", [this] { at("ban/gouxuan_button").setActive(!at("ban/gouxuan_button").isActive()); });
	onClick("Back", this, &PushGift::Back);
	slideWith(go, 425);
	auto& time = at("daojishi/text_daojishi").getOrAdd<CountDown>();
	time.setPrefix(textOf("CountDown_34"));
	time.ended.add([this] { UIPage::Hide(); });  // the next one waits for the next lobby
}

void PushGift::Refresh() {
	PATCHABLE(PushGift::Refresh, this);
	if (!data()) return;
	std::string text = data().text();
	// "7;3600000" means bag 7 with an hour left. Without a second field the countdown begins at 0,
	// and an id that can't be read becomes 0.
	auto fields = splitText(text, ';');
	giftID = parseInt(fields[0]).value_or(0);
	auto* bag = GlobalConfigureTable::LuckyBag.find(giftID);
	showContents(at("rewardlist/slidepanel"), at("awaken_ban_pinzhi"), bag ? bag->reward : "");
	// Takes back what the arrows have moved for the bag before; the height stays as it is.
	at("rewardlist/slidepanel").setPosition({0, at("rewardlist/slidepanel").position().y});
	setText("text_itemname", bag ? bag->name : "");
	setText("btn_goumai/text_value", bag ? textOf("StoreUIYueka_fuHao") + std::to_string(bag->price) : "");
	if (bag) at<Image>("image").setSprite(ABManager::LoadResSingle<Sprite>("store", bag->bg));
	at<CountDown>("daojishi/text_daojishi")
	    .Begin(fields.size() > 1 ? parseInt<Milliseconds>(fields[1]).value_or(0) : 0);
}

// It goes a moment later, whatever the answer.
void PushGift::Buy() {
	PATCHABLE(PushGift::Buy, this);
	constexpr double moment = 1.5;
	auto* bag = GlobalConfigureTable::LuckyBag.find(giftID);
	// The reward is copied into the handler, which doesn't touch the page, so an answer that comes
	// after the closing can still show it.
	m_controller->buy(Counter::LuckyBag, giftID,
	                  [inside = bag ? bag->reward : ""](auto& answer) { showBought(answer, inside); });
	// Further taps don't start a second timer while one is pending.
	if (!closing) closing = gameObject->delay(moment, [this] { Hide(); });
}

void PushGift::Back() {
	PATCHABLE(PushGift::Back, this);
	if (at("ban/gouxuan_button").isActive()) {
		// The day is kept for each bag by itself. With 14 stored under "Luck_7", ShowNext passes
		// over bag 7 for the rest of the 14th.
		Preferences::setInt(fmt::format("Luck_{}", giftID), TimeUtils::dayOfMonth());
		Preferences::saveSoon();
	}
	Hide();
}

void PushGift::Hide() {
	PATCHABLE(PushGift::Hide, this);
	// However the pop-up is closed, a pending timer goes with it, or it would later hide the bag
	// that has come up next. Back at 0, closing lets the next Buy start its own.
	if (gameObject) gameObject->cancelDelay(std::exchange(closing, 0));
	// Hidden before ShowNext, which may open this same page again for another bag.
	UIPage::Hide();
	ShowNext();
}

void PushGift::ShowNext() {
	PATCHABLE(PushGift::ShowNext, this);
	for (auto& bag : SavedData::s_instance->luckies) {
		// Passes over bags that have been shown already and those that the player has ticked away
		// for today.
		if (bag.show != 0 || Preferences::getInt(fmt::format("Luck_{}", bag.commodityID)) == TimeUtils::dayOfMonth())
			continue;
		// Marked in the saved list itself before the page opens, so that the next Hide moves on
		// and doesn't bring the same bag again.
		bag.show = 1;
		return UIPage::ShowPage<PushGift>(fmt::format("{};{}", bag.commodityID, bag.Remainingtime));
	}
}
