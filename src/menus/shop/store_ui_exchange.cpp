/*
 * Shows the exchange, one tab of goods at a time, built from the table and then corrected by the
 * server. InitGoods chooses the tab, sends the request and builds the items as if nothing had been
 * bought; the answer reaches Apply, which lays the purchase counts and held pieces over them. The
 * flag isFresh tells Apply whether the items were just built or must be built again to show the
 * present balance. Tapping an item opens the purchase page with its number, what is left and its
 * tab.
 */
#include "shop/store_ui_exchange.h"

#include "framework/framework.h"
#include "net/page_controller.h"
#include "shop/goods.h"
#include "tables/global_configure_table.h"
#include "widgets/item_cell.h"
#include "widgets/own_player.h"
#include "widgets/reward_text.h"
#include "widgets/store_fast_panel.h"

namespace {

struct Tab {
	int currency;
	std::string_view key;
};
// The place in this list is the tab's number and also the classify of its goods in the table, so a
// change of order here has to be made there too.
constexpr Tab tabs[] = {{100860, "ExChangePanel_22"},
                        {100862, "ExChangePanel_24"},
                        {100874, "ExChangePanel_26"},
                        {100044, "ExChangePanel_28"},
                        {100861, "ExChangePanel_30"}};

// The prefab counts from 1, so tab 0 is "btn_01". The zero is fixed, which suits up to nine tabs.
std::string tabPath(int classify, std::string_view part) {
	return fmt::format("btn_main/btn_0{}/{}", classify + 1, part);
}

SpritePtr iconOf(int currency) {
	return ABManager::LoadResSingle<Sprite>("rewards", fmt::format("icon_{}", currency));
}

}  // namespace

// --- one of the goods ---

void StoreUIExchangeItem::SetData(const ValExchange& row) {
	PATCHABLE(StoreUIExchangeItem::SetData, this, row);
	// Kept as a copy, because the counts and taps that come later read it again.
	valExchange = row;
	auto reward = readReward(row.reward);
	// Stays null for a reward that can't be read; the uses further down check for that.
	dateVal = reward ? GlobalConfigureTable::GetGlobalById(reward->m_surface, reward->id) : nullptr;
	setText(object(), "ban/name", row.name);
	showItemIcon(object().at<Image>("ban/item/icon"), dateVal);
	showRarity(&object().at<Image>("ban/item/ban_touxiangdi"), &object().at<Image>("ban/item/ban_touxiangkuang"),
	           dateVal ? dateVal->star : 0);
	// A corner of "0" means that the row has no picture there.
	object().at("ban/Corner").setActive(row.corner != "0");
	if (row.corner != "0")
		object().at<Image>("ban/Corner").setSprite(ABManager::LoadResSingle<Sprite>("store", row.corner));

	constexpr int firstChecked = 3;
	int currency = OwnPlayer::currencyOf(row.pay_type);
	if (currency) object().at<Image>("ban/icon").setSprite(payIcon(row.pay_type));
	// Pay types below 3, and those without a currency of their own, are let through without
	// looking at the balance. Otherwise a price of 30 with 20 in hand turns red, and Tapped
	// ignores the item.
	isPayable = row.pay_type < firstChecked || !currency || OwnPlayer::balance(currency) >= row.price;
	auto price = std::to_string(row.price);
	setText(object(), "ban/num", isPayable ? price : fmt::format("<color=#FF4B4BFF>{}</color>", price));

	// Both start from zero and are called again when the server's numbers come. They read
	// valExchange and dateVal, so those must be set before.
	ShowTimes(0);
	ShowSuiPianNum(0);
	// Comes last because it overrides the price text and isPayable set above.
	if (isOwned(row.reward)) {
		isPayable = false;
		setText(object(), "ban/num", textOf("store_owned"));
		object().at("ban/icon").setActive(false);
		Object& words = object().at("ban/num");
		words.setLocalPosition({0, words.localPosition().y});  // without a coin they take the middle
		setAllGrey(object(), true);
	}
	object().at<Button>("ban").onClick(this, &StoreUIExchangeItem::Tapped);
}

void StoreUIExchangeItem::ShowTimes(int used) {
	PATCHABLE(StoreUIExchangeItem::ShowTimes, this, used);
	static constexpr std::string_view periods[] = {"RankUIPage_jinRi", "ExChangeItem_223", "ExChangeItem_227",
	                                               "ExChangeItem_231"};
	// With a limit of 5 and 3 used, 2 are left and the label reads "3/5".
	numTimes = valExchange.pur_time - used;
	object().at("ban/limit").setActive(valExchange.pur_time != 0);
	// A limit of 0 means none. Leaving here keeps numTimes, which is then 0 or less, from counting
	// as sold out.
	if (valExchange.pur_time == 0) return;
	auto period = size_t(valExchange.appear_time);
	// A period outside the list leaves the label's text as it is.
	if (period < std::size(periods))
		setText(object(), "ban/limit", fmt::format("{} {}/{}", textOf(periods[period]), used, valExchange.pur_time));
	isSoldOut = numTimes <= 0;
	if (isSoldOut) HuiXian();
}

// Nothing here takes the grey away again; ShowGoods makes new items instead.
void StoreUIExchangeItem::HuiXian() {
	PATCHABLE(StoreUIExchangeItem::HuiXian, this);
	setAllGrey(object(), true);
	// Needed for goods whose own corner was hidden, since the sold-out picture uses the same
	// place.
	object().at("ban/Corner").setActive(true);
	object().at<Image>("ban/Corner").setSprite(ABManager::LoadResSingle<Sprite>("store", "store_zs_3"));
	object().at<Text>("ban/name").setColor({1, 1, 1, 1});
}

void StoreUIExchangeItem::ShowSuiPianNum(int held) {
	PATCHABLE(StoreUIExchangeItem::ShowSuiPianNum, this, held);
	constexpr Vec2 full {284, 22};
	constexpr int heroPages = 1;
	auto reward = readReward(valExchange.reward);
	// The bar is for materials found in the table, and not for a reward that the player owns
	// already.
	bool isMaterial = reward && reward->m_surface == ItemKind::Materials && dateVal && !isOwned(valExchange.reward);
	object().at("ban/Progress_bar").setActive(isMaterial);
	if (!isMaterial) return;
	// Nothing is made of flowers, nor of the pages of a hero who is there already.
	bool isGoal = dateVal->rel && !(dateVal->type == heroPages && OwnPlayer::hero(dateVal->rel));
	for (auto part : {"icon", "jindu"}) object().at("ban/Progress_bar").at(part).setActive(isGoal);
	// With a goal it reads like "20/50", without one just the number held.
	setText(object(), "ban/Progress_bar/num", isGoal ? fmt::format("{}/{}", held, dateVal->sum) : std::to_string(held));
	// 20 of 50 gives 0.4, a bar 113.6 wide out of 284, and more than 50 stays at the full width. A
	// sum of 0 isn't divided by: the bar is full if anything is held, else empty.
	float part = dateVal->sum > 0 ? std::min(1.f, float(held) / float(dateVal->sum)) : float(held > 0);
	object().at("ban/Progress_bar/jindu").setSize({part * full.x, full.y});
}

int StoreUIExchangeItem::GetExchangeGsid() const {
	auto reward = readReward(valExchange.reward);
	// A reward that can't be read gives 0, which Apply then compares with the pieces' numbers.
	return reward ? reward->id : 0;
}

void StoreUIExchangeItem::Tapped() {
	PATCHABLE(StoreUIExchangeItem::Tapped, this);
	if (!isPayable || isSoldOut) return;
	// The page's data is the goods, how many are left and the tab: "7:2:1" is item 7, two left,
	// second tab.
	UIPage::ShowPage<StoreUIFastPage>(fmt::format("{}:{}:{}", valExchange.sid, numTimes, valExchange.classify));
}

// --- the page ---

class StoreUIExchange::Controller : public PageController<StoreUIExchange> {
public:
	using PageController::PageController;

	void reqThirdStoreExchange() {
		PATCHABLE(StoreUIExchange::Controller::reqThirdStoreExchange, this);
		forget("/storeExchange");
		request("/storeExchange", ReqThirdStoreExchange(), &Controller::OnCounts);
	}

private:
	void OnCounts(const RespThirdStoreExchange& answer) {
		PATCHABLE(StoreUIExchange::Controller::OnCounts, this, answer);
		std::vector<PurchaseTime> used;
		std::vector<FragmentTime> held;
		readJson(answer.store, used);
		readJson(answer.Fragment, held);
		m_iview->Apply(used, held);
	}
};

StoreUIExchange::StoreUIExchange() : UIPage(UIType::Normal, UIMode::HideOther, UICollider::None) {
	uiPath = "storeui/StoreUIExchange";
	isAssetBundle = true;
	PATCHABLE_CONSTRUCTOR(StoreUIExchange);
}
StoreUIExchange::~StoreUIExchange() = default;

void StoreUIExchange::Awake(Object& go) {
	PATCHABLE(StoreUIExchange::Awake, this, go);
	toast().InitToast(go);
	m_controller = std::make_unique<Controller>(this);
	setText("zong/text_shouji", textOf("StoreUIPage_duihuan"));
	setText("horoscope_btn_help/help_tips/Viewport/slide/Text", textOf("ExChangePanel_helpOther"));
	// This entry is the pattern that ShowGoods copies. It stays hidden, so each copy has to be
	// switched on.
	at("Scroll View/ban_heikuang/exchange").setActive(false);
	for (int tab = 0; tab < int(std::size(tabs)); ++tab) {
		// Both looks of a tab are filled once here; ListBtnStatic later only switches between
		// them.
		for (std::string_view state : {"off", "on"}) {
			at<Image>(tabPath(tab, fmt::format("btn_{}/icon", state))).setSprite(iconOf(tabs[tab].currency));
			setText(tabPath(tab, fmt::format("btn_{0}/text_mochong_{0}", state)), textOf(tabs[tab].key));
		}
		// Only the unlit half gets a click, so the tab that is open isn't built again by tapping
		// it.
		onClick(tabPath(tab, "btn_off"), [this, tab] { InitGoods(tab); });
	}
	onClick("return_btn", [] { UIPage::ClosePage(); });
	onClick("horoscope_btn_help/icon", [this] { at("horoscope_btn_help/help_tips").setActive(true); });
	onClick("horoscope_btn_help/help_tips/exit", [this] { at("horoscope_btn_help/help_tips").setActive(false); });
}

void StoreUIExchange::Refresh() {
	PATCHABLE(StoreUIExchange::Refresh, this);
	at("horoscope_btn_help/help_tips").setActive(false);
	// Opened without data, the page returns to the tab it showed last.
	InitGoods(data() ? data().number() : classifys);
}

void StoreUIExchange::CatchUp() {
	PATCHABLE(StoreUIExchange::CatchUp, this);
	// Makes the answer build the goods again, because the balance, and with it the red prices, may
	// have changed meanwhile.
	isFresh = false;
	m_controller->reqThirdStoreExchange();
}

void StoreUIExchange::InitGoods(int classify) {
	PATCHABLE(StoreUIExchange::InitGoods, this, classify);
	classifys = classify;
	ListBtnStatic(classify);
	// Has to stand before ShowGoods: CatchUp clears isFresh and ShowGoods sets it. The other way
	// round, the answer would rebuild what was just built.
	CatchUp();
	ShowGoods();
}

// As if nothing of them had been bought yet.
void StoreUIExchange::ShowGoods() {
	PATCHABLE(StoreUIExchange::ShowGoods, this);
	Object& grid = at("Scroll View/ban_heikuang/Content");
	grid.destroyChildren();
	// The references point to the children destroyed above.
	items.clear();
	isFresh = true;
	for (auto& row : GlobalConfigureTable::valExchange) {
		if (row.classify != classifys) continue;
		Object& entry = instantiate(at("Scroll View/ban_heikuang/exchange"), &grid);
		entry.setActive(true);
		auto& item = entry.getOrAdd<StoreUIExchangeItem>();
		item.SetData(row);
		items.push_back(item);
	}
	// The tab may come unchecked from the page's data. A 7 would reach past the end of tabs.
	if (classifys < 0 || classifys >= int(std::size(tabs))) return;
	at<Image>("zong/common_ban_huobi (7)/Image").setSprite(iconOf(tabs[classifys].currency));
	setText("zong/texts/shengbei", std::to_string(OwnPlayer::balance(tabs[classifys].currency)));
}

void StoreUIExchange::ListBtnStatic(int classify) {
	PATCHABLE(StoreUIExchange::ListBtnStatic, this, classify);
	for (int tab = 0; tab < int(std::size(tabs)); ++tab) {
		at(tabPath(tab, "btn_off")).setActive(tab != classify);
		at(tabPath(tab, "btn_on")).setActive(tab == classify);
	}
}

void StoreUIExchange::Apply(const std::vector<PurchaseTime>& used, const std::vector<FragmentTime>& held) {
	PATCHABLE(StoreUIExchange::Apply, this, used, held);
	if (!isFresh) ShowGoods();
	// ShowGoods may have set it a line earlier; cleared here, it makes a further answer start from
	// new items.
	isFresh = false;
	for (auto& item : items) {
		if (!item) continue;
		// Purchases are matched by the goods' sid and pieces by the reward's id, so several goods
		// can show the same pieces. Whatever the server doesn't list keeps its zero.
		for (auto& goods : used)
			if (goods.sid == item->valExchange.sid) item->ShowTimes(goods.num);
		for (auto& piece : held)
			if (piece.gsid == item->GetExchangeGsid()) item->ShowSuiPianNum(piece.num);
	}
}
