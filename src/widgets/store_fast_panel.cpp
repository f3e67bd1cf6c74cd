/*
 * Sells goods through quantity panels in two ways that share one page. For a quick sale, Offer
 * opens the page with "other" and fills a StoreFastPanel, whose controller sends the request and
 * hands the answer to Bought or Refused. For an exchange, Refresh reads the goods from the page's
 * text, and the panel passes the purchase to the page through Goumai. In both, the player's
 * balance changes only when the server has accepted. The number `sale` ties an answer to the quick
 * sale it was sent from.
 */
#include "widgets/store_fast_panel.h"

#include "framework/framework.h"
#include "framework/utils/text.h"
#include "net/page_controller.h"
#include "net/records/shop.h"
#include "tables/global_configure_table.h"
#include "widgets/notices.h"
#include "widgets/own_player.h"
#include "widgets/public_ui_reward_page.h"

enum QuickRow { protection = 1, tarot = 2 };

// --- quick sales ---

class StoreFastPanel::Controller : public PageController<StoreFastPanel> {
public:
	using PageController::PageController;

	void QuickShop(int row, int count) {
		constexpr int noAnswer = 500;
		// The number is copied when the request goes out, while SetDate and Close raise the
		// panel's own. A late refusal therefore can't close a sale that was opened since.
		auto refused = [this, sale = m_iview->sale](int code) {
			if (sale == m_iview->sale) m_iview->Refused(code);
		};
		request("/quickshop", ReqThirdQuickShop {.goodsID = row, .num = count}, &Controller::OnBought, row, count,
		        m_iview->sale)
		    .lock(m_iview->object().at<Button>("ban/btn_goumai"))
		    .onRefused(refused)
		    .onLost([refused] { refused(noAnswer); });
	}

private:
	void OnBought(const RespThirdQuickShop&, int row, int count, int sale) { m_iview->Bought(row, count, sale); }
};

void StoreFastPanel::Offer(int row, Delegate<> ended, int quantity) {
	PATCHABLE(StoreFastPanel::Offer, row, ended, quantity);
	UIPage::ShowPage<StoreUIFastPage>("other");
	// The panel sits on the page's object, so the page has to be shown first; without that object
	// nothing is offered.
	auto* page = UIPage::registered<StoreUIFastPage>();
	if (page && page->gameObject) page->gameObject->getOrAdd<StoreFastPanel>().SetDate(row, std::move(ended), quantity);
}

void StoreFastPanel::Awake() {
	PATCHABLE(StoreFastPanel::Awake, this);
	QuantityPanel::Awake();
	m_controller = std::make_shared<Controller>(this);
}

void StoreFastPanel::SetDate(int row, Delegate<> whenEnded, int quantity) {
	PATCHABLE(StoreFastPanel::SetDate, this, row, whenEnded, quantity);
	ended = std::move(whenEnded);
	// From here on, answers to the sale before count as late.
	++sale;
	goods = GlobalConfigureTable::StoreConDic.find(row);
	// For an unknown row, Close finds no goods and so reports the end at once.
	if (!goods) return Close();
	int currency = OwnPlayer::currencyOf(goods->pay_type);
	// A free row, with price 0, gets a limit of 0 here, which avoids dividing by zero.
	Show(goods->sid, currency, goods->price, goods->price > 0 ? OwnPlayer::balance(currency) / goods->price : 0,
	     quantity);
}

// What can't be paid only closes the panel.
void StoreFastPanel::Buy() {
	PATCHABLE(StoreFastPanel::Buy, this);
	if (!goods || nums > maxnum) return Close();
	isHeld = true;
	m_controller->QuickShop(goods->id, nums);
}

void StoreFastPanel::Bought(int row, int count, int soldIn) {
	PATCHABLE(StoreFastPanel::Bought, this, row, count, soldIn);
	// Row and count come from the request, since the panel may show other goods by now. Cost and
	// cards are booked before the check of `soldIn`, because the purchase stands even if the panel
	// was closed: 2 pieces at 30 change the balance by -60.
	if (auto* sold = GlobalConfigureTable::StoreConDic.find(row))
		OwnPlayer::change(OwnPlayer::currencyOf(sold->pay_type), -sold->price * count);
	if (row == protection) OwnPlayer::user().ProtectionCard += count;
	if (row == tarot) OwnPlayer::user().TarotCard += count;
	if (soldIn != sale) return;  // he didn't wait for the answer
	object().setActive(false);
	NoticeUtils::PromptTip(object(), textOf("global_gouMai"));
	// The member is emptied before the call, so the callback can't run twice and may itself start
	// another offer without its new callback being wiped.
	std::exchange(ended, nullptr)();
}

void StoreFastPanel::Refused(int code) {
	PATCHABLE(StoreFastPanel::Refused, this, code);
	NoticeUtils::PromptTip(object(), codeText(code));
	Close();
}

void StoreFastPanel::Close() {
	PATCHABLE(StoreFastPanel::Close, this);
	// An answer still on its way no longer matches: Bought then only books it, and a refusal is
	// dropped.
	++sale;
	object().setActive(false);
	auto then = std::exchange(ended, nullptr);
	// Closing without buying drops the callback, except for protection and for a row that wasn't
	// found, where the one who waits must go on.
	if (!goods || goods->id == protection) then();
}

// --- the exchange ---

void StoreUIFastPagePanel::ShowData(const ValExchange& row, int timesLeft) {
	PATCHABLE(StoreUIFastPagePanel::ShowData, this, row, timesLeft);
	goods = &row;
	int currency = OwnPlayer::currencyOf(row.pay_type);
	// Rounded down: a balance of 95 at a price of 30 allows 3. It counts only for rows whose
	// pur_time is 0; the others are limited by the times left, whatever the balance.
	int affordable = row.price > 0 ? OwnPlayer::balance(currency) / row.price : 0;
	Show(row.reward, currency, row.price, row.pur_time != 0 ? timesLeft : affordable);
}

// Also what looks too dear: the server knows best.
void StoreUIFastPagePanel::Buy() {
	PATCHABLE(StoreUIFastPagePanel::Buy, this);
	object().setActive(false);
	auto* page = UIPage::registered<StoreUIFastPage>();
	if (goods && page) page->Goumai(*goods, nums);
}

class StoreUIFastPage::Controller : public PageController<StoreUIFastPage> {
public:
	using PageController::PageController;

	void reqThirdStore(const ValExchange& goods, int count) {
		PATCHABLE(StoreUIFastPage::Controller::reqThirdStore, this, goods, count);
		request("/exchange", ReqThirdExchange {.goodsID = goods.sid, .num = count}, &Controller::OnExchanged, goods,
		        count);
	}

private:
	void OnExchanged(const RespThirdExchange& answer, ValExchange goods, int count) {
		PATCHABLE(StoreUIFastPage::Controller::OnExchanged, this, answer, goods, count);
		if (answer.Receives.size() > 1) UIPage::ShowPage<PublicUIRewardPage>(answer.Receives);
		OwnPlayer::change(OwnPlayer::currencyOf(goods.pay_type), -goods.price * count);
		// Whoever has gone elsewhere meanwhile isn't called back, nor to the tab where he bought.
		auto* shop = UIPage::registered("StoreUIExchange");
		if (shop && shop->isActive()) shop->CatchUp();
	}
};

StoreUIFastPage::StoreUIFastPage() : UIPage(UIType::PopUp, UIMode::HideOther, UICollider::None) {
	uiPath = "storeui/StoreUIFast";
	isAssetBundle = true;
	PATCHABLE_CONSTRUCTOR(StoreUIFastPage);
}
StoreUIFastPage::~StoreUIFastPage() = default;

void StoreUIFastPage::Awake(Object& go) {
	PATCHABLE(StoreUIFastPage::Awake, this, go);
	toast().InitToast(*go.parent());  // this page is hidden by then
	m_controller = std::make_unique<Controller>(this);
}

// Both find the same widgets, so there is never more than one of them.
template <class Wanted, class Other>
Wanted& StoreUIFastPage::Use() {
	if (auto* other = gameObject->get<Other>()) gameObject->remove(*other);
	return gameObject->getOrAdd<Wanted>();
}

void StoreUIFastPage::Refresh() {
	PATCHABLE(StoreUIFastPage::Refresh, this);
	if (!data()) return;
	if (data().text() == "other") {
		Use<StoreFastPanel, StoreUIFastPagePanel>();
		// This data names no goods, so there is nothing to show until Offer fills the panel.
		return gameObject->setActive(false);
	}
	std::string text = data().text();
	// "7:3:1" finds the row with sid 7 and passes 3 times left; the third field isn't read here.
	// Without a second field 0 are left, and an id that is no number matches no row.
	auto fields = splitText(text, ':');
	auto& panel = Use<StoreUIFastPagePanel, StoreFastPanel>();
	for (auto& row : GlobalConfigureTable::valExchange)
		if (row.sid == parseInt(fields[0]))
			return panel.ShowData(row, fields.size() > 1 ? parseInt(fields[1]).value_or(0) : 0);
}

void StoreUIFastPage::Goumai(const ValExchange& goods, int count) {
	PATCHABLE(StoreUIFastPage::Goumai, this, goods, count);
	m_controller->reqThirdStore(goods, count);
}
