/*
 * Runs a page with two tabs of gift packs and a panel for one score box. Opening the page,
 * changing tabs, catching up and a finished purchase all lead to the same request; its answer
 * fills the list through the tab's panel and chooses the box to show. Packs and boxes are both
 * bought through the controller and end in Received, which shows the rewards, corrects the
 * balances and asks for the list again. giftType tells which panel an answer belongs to, and boxID
 * whether there is a box to claim.
 */
#include "shop/gift_ui_page.h"

#include "framework/framework.h"
#include "framework/utils/text.h"
#include "shop/buying.h"
#include "shop/gift_panels.h"
#include "tables/global_configure_table.h"
#include "widgets/item_cell.h"
#include "widgets/own_player.h"
#include "widgets/public_ui_reward_page.h"
#include "widgets/reward_text.h"

namespace {
constexpr std::string_view rows = "ScrollPanel/SlidePanel";
}  // namespace

// --- the server ---

class GiftUIPage::Controller : public BuyingController<GiftUIPage> {
public:
	using BuyingController::BuyingController;

	void reqValGifts(Tab tab) {
		PATCHABLE(GiftUIPage::Controller::reqValGifts, this, tab);
		forget("/gift");  // of the other tab, or of before a purchase
		request("/gift", ReqValGifts {.type = tab}, &Controller::OnPacks);
	}

private:
	void OnPacks(const RespValGifts& answer) { m_iview->ShowPacks(answer); }
};

// --- the page ---

GiftUIPage::GiftUIPage() : UIPage(UIType::Normal, UIMode::HideOther, UICollider::None) {
	uiPath = "storeui/StoreUIYueka";
	isAssetBundle = true;
	PATCHABLE_CONSTRUCTOR(GiftUIPage);
}
GiftUIPage::~GiftUIPage() = default;

void GiftUIPage::Awake(Object& go) {
	PATCHABLE(GiftUIPage::Awake, this, go);
	m_controller = std::make_unique<Controller>(this);
	toast().InitToast(go);
	// 0 means that no box can be claimed, which holds until an answer names one that is ready.
	boxID = 0;
	static constexpr Label labels[] = {{"awaken_btn_kongzhibanQuan/awaken_btn_01/awaken_text_01", "GiftUIPage_121"},
	                                   {"awaken_btn_kongzhibanQuan/awaken_btn_02/awaken_text_02", "GiftUIPage_122"},
	                                   {"awaken_btn_kongzhibanYue/awaken_btn_01/awaken_text_01", "GiftUIPage_121"},
	                                   {"awaken_btn_kongzhibanYue/awaken_btn_02/awaken_text_02", "GiftUIPage_122"},
	                                   {"YuekaRewords/tiaozi_01/text", "YuekaRewords_dangQianjF"},
	                                   {"text_tips", "GiftUIPage_125"}};
	fillLabels(go, labels);
	at("StoreUIPackage").setActive(false);
	// Made here because ShowPacks fetches this component and hands it to the rows, which open it
	// when tapped.
	at("StoreUIPackage").getOrAdd<GiftItemContent>().SetCS(*this);
	// The values of Tab serve as index here, as the type in the request and as a pack's classify.
	// Passes must therefore stay 0 and month cards 1 in all three.
	panels[Passes] = go.getOrAdd<JurisdictionGift>();
	panels[MonthCards] = go.getOrAdd<MonthCardGift>();

	onClick("return_btn", this, &GiftUIPage::Leave);
	// Either tab has its own bar of buttons, so just the button that leads to the other tab needs
	// a handler.
	onClick("awaken_btn_kongzhibanQuan/awaken_btn_02", [this] { Select(MonthCards); });
	onClick("awaken_btn_kongzhibanYue/awaken_btn_01", [this] { Select(Passes); });
	onClick("YuekaRewords/btn_goumai", [this] {
		if (boxID != 0) LingqBox(boxID);
	});
	onClick("store_ban_zong/common_ban_huobi (3)/Button", [] { UIPage::ShowPage("StoreUIPage", 0); });
	onClick("store_ban_zong/common_ban_huobi (5)/Button", [] { UIPage::ShowPage("StoreUIPage", 1); });
}

void GiftUIPage::Refresh() {
	PATCHABLE(GiftUIPage::Refresh, this);
	at("StoreUIPackage").setActive(false);
	Select(Passes);
}

void GiftUIPage::CatchUp() {
	PATCHABLE(GiftUIPage::CatchUp, this);
	// Keeps the tab that is open, whereas Refresh goes back to the passes.
	m_controller->reqValGifts(giftType);
}

void GiftUIPage::Select(Tab tab) {
	PATCHABLE(GiftUIPage::Select, this, tab);
	// Has to be set before the request, since ShowPacks picks the panel and the row pattern by it
	// when the answer comes.
	giftType = tab;
	at("awaken_btn_kongzhibanQuan").setActive(tab == Passes);
	at("awaken_btn_kongzhibanYue").setActive(tab == MonthCards);
	// Emptied at once, so that the rows of the tab just left don't stand under the new one until
	// the answer is there.
	at(rows).destroyChildren();
	m_controller->reqValGifts(tab);
}

void GiftUIPage::Leave() {
	PATCHABLE(GiftUIPage::Leave, this);
	at(rows).destroyChildren();
	UIPage::ClosePage();
}

void GiftUIPage::ShowPacks(const RespValGifts& answer) {
	PATCHABLE(GiftUIPage::ShowPacks, this, answer);
	// Needed for this call only: the rows copy the pack and turn the entry into text.
	std::vector<GiftNumber> entries;
	readJson(answer.number, entries);
	auto& pattern = at(giftType == MonthCards ? "StoreUIItem/store_ban_month" : "StoreUIItem/store_ban_02");
	panels[giftType]->SetDate(pattern, at(rows), entries, at<GiftItemContent>("StoreUIPackage"));
	ChooseBox(answer.giftState, answer.giftDay);
}

// --- the tea trolley ---

// The first box that isn't open yet; the last one when all are.
void GiftUIPage::ChooseBox(const std::string& states, int points) {
	PATCHABLE(GiftUIPage::ChooseBox, this, states, points);
	constexpr std::string_view ready = "1", claimed = "2";
	auto all = splitText(states, ':');
	// Boxes count from 1, as the table's ids do. "2:1:0" skips the claimed first box and stops at
	// 2; "2:2:2" keeps the starting value 3, the last box. If no state matches, chosen ends up one
	// past the last box, none is looked up and the panel stays as it was.
	size_t chosen = all.size();
	if (all.back() != claimed)
		for (chosen = 1; chosen <= all.size() && all[chosen - 1] != "0" && all[chosen - 1] != ready;) ++chosen;
	auto* box = chosen <= all.size() ? GlobalConfigureTable::MonthCard.find(int(chosen)) : nullptr;
	if (!box) return;
	// Just a box that is ready leaves its id here; at 0 the button's handler does nothing.
	boxID = all[chosen - 1] == ready ? box->id : 0;
	// Relies on the ids following one another without a gap. After the last box there is no next
	// score, so a fixed text takes its place.
	auto* next = chosen < all.size() ? GlobalConfigureTable::MonthCard.find(box->id + 1) : nullptr;
	at("YuekaRewords/tiaozi_02/text").setActive(next != nullptr);
	ShowBox(*box, all[chosen - 1][0], points, next ? std::to_string(next->score) : textOf("MonthCardGift_18"));
}

void GiftUIPage::ShowBox(const valMonthCard& box, char state, int points, const std::string& next) {
	PATCHABLE(GiftUIPage::ShowBox, this, box, state, points, next);
	Object& panel = at("YuekaRewords");
	::setText(panel, "text", box.name);
	::setText(panel, "tiaozi_01/num", fmt::format("{}/{}", points, box.score));
	::setText(panel, "tiaozi_02/num", fillIn(textOf("YuekaRewords_NextjF"), {next}));
	auto& button = panel.at<Button>("btn_goumai");
	// Only '1' lets the button be tapped, in step with boxID; '0' and '2' grey it and differ in
	// their words.
	button.setInteractable(state == '1');
	panel.at<Image>("btn_goumai").setGrey(state != '1');
	::setText(panel, "btn_goumai/text_goumai",
	          textOf(state == '0'   ? "RoomUITraining_50"
	                 : state == '1' ? "PublicUIActivityPage_285"
	                                : "PublicUIactivityPage_yiLingQu"));
	Object &list = panel.at("rewardlist/slidepanel"), &cell = panel.at("awaken_ban_pinzhi");
	list.destroyChildren();
	cell.setActive(false);
	for (auto& reward : readRewards(box.reward)) {
		Object& copy = instantiate(cell, &list);
		copy.setActive(true);
		copy.getOrAdd<ItemCell>().Show(reward);
	}
}

// --- buying ---

void GiftUIPage::GetBtnDown(const valGiftbag& pack) {
	PATCHABLE(GiftUIPage::GetBtnDown, this, pack);
	// Pay type and price are copied now, because the pack belongs to the pop-up, which may hold
	// another one by the time the answer comes.
	m_controller->buy(pack.classify == MonthCards ? Counter::MonthCard : Counter::Pass, pack.id,
	                  [this, payType = pack.pay_type, price = pack.price](auto& answer) {
		                  Received(answer.Receives, payType, price);
	                  });
}

void GiftUIPage::LingqBox(int boxId) {
	PATCHABLE(GiftUIPage::LingqBox, this, boxId);
	// Refusals with these two codes are passed over without a toast. The price of 0 given to
	// Received takes nothing off the balance.
	constexpr int claimedAlready = 1038, notYet = 1039;
	m_controller->buy(Counter::ScoreBox, boxId, [this](auto& answer) { Received(answer.Receives, 0, 0); },
	                  {claimedAlready, notYet});
}

// The balances change at once; the reward pop-up then asks for them.
void GiftUIPage::Received(const std::string& rewards, int payType, int price) {
	PATCHABLE(GiftUIPage::Received, this, rewards, payType, price);
	// Text of two characters or fewer holds no reward, so no pop-up opens for it.
	constexpr size_t emptyList = 2;
	constexpr int currencies = 1;
	if (rewards.size() > emptyList) {
		// Rewards of another m_surface aren't balances and are left to the pop-up.
		for (auto& reward : readRewards(rewards))
			if (reward.m_surface == currencies) OwnPlayer::change(reward.id, reward.m_count);
		UIPage::ShowPage<PublicUIRewardPage>(rewards);
	}
	OwnPlayer::change(OwnPlayer::currencyOf(payType), -price);
	// Asked again because a purchase can change what is on offer, what is held and the state of
	// the boxes.
	m_controller->reqValGifts(giftType);
}
