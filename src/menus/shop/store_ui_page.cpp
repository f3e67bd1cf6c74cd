/*
 * Runs the shop's main page: four tabs of goods, the balances that go with each, and buying.
 * SelectNum is the open tab and countInfo how often each of the goods was bought; InitShop builds
 * the shelf from the table for the one, and ShowCounts lays the other over it. The server's counts
 * replace countInfo and rebuild the shelf, while a purchase raises a single count through Bought
 * and asks for the player's data, which brings the balances up to date.
 */
#include "shop/store_ui_page.h"

#include "framework/controls/effects.h"
#include "framework/framework.h"
#include "framework/state/hero_choice.h"
#include "framework/state/pref_val_set.h"
#include "framework/utils/text.h"
#include "net/records/player.h"
#include "shop/buying.h"
#include "shop/goods.h"
#include "shop/store_ui_skin.h"
#include "tables/global_configure_table.h"
#include "widgets/help_ui_panel.h"
#include "widgets/notices.h"
#include "widgets/own_player.h"
#include "widgets/player_refresh.h"
#include "widgets/public_ui_reward_page.h"
#include "widgets/reward_text.h"

// --- the server ---

class StoreUIPage::Controller : public BuyingController<StoreUIPage> {
public:
	using BuyingController::BuyingController;

	void reqThirdStoreMain() {
		PATCHABLE(StoreUIPage::Controller::reqThirdStoreMain, this);
		// An earlier request that is still waiting is dropped, so that its older counts can't
		// arrive after the new ones.
		forget("/store");
		request("/store", ReqThirdStoreMain(), &Controller::OnCounts).onRefused([](int code) {
			UIPage::ShowPage<PublicUINotice>(codeText(code));
		});
	}

	void reqThirdStore(const ValStore& goods) {
		PATCHABLE(StoreUIPage::Controller::reqThirdStore, this, goods);
		constexpr int calledOff = 1033;
		auto before = m_iview->countInfo.find(goods.sid);
		// Worked out before the request goes, from what is known now, so that Bought can tell
		// whether the server's counts have included this purchase in the meantime.
		int count = before == m_iview->countInfo.end() ? 1 : before->second + 1;
		buy(Counter::Shelf, goods.sid,
		    [this, goods, count](auto& answer) {
			    reqThirdGetData();
			    UIPage::ShowPage<PublicUIRewardPage>(answer.Receives);
			    m_iview->Bought(goods, count);
			    if (forget("/store")) reqThirdStoreMain();  // those counts were of before
		    },
		    {calledOff});
	}

	void reqThirdGetData() {
		PATCHABLE(StoreUIPage::Controller::reqThirdGetData, this);
		// A refusal is passed over without a notice; the balances on the page simply stay as they
		// were.
		request("/getdata", ReqThirdGetData {.user = 1}, &Controller::OnData).onRefused([](int) {});
	}

private:
	void OnCounts(const RespThirdStoreMain& answer) {
		PATCHABLE(StoreUIPage::Controller::OnCounts, this, answer);
		std::vector<BagInfo> counts;
		readJson(answer.store, counts);  // what can't be read is as good as nothing
		// The answer is the whole list, so goods that are missing from it count as not bought.
		m_iview->countInfo.clear();
		for (auto& bought : counts) m_iview->countInfo[bought.sid] = bought.num;
		m_iview->InitShop();
	}

	void OnData(const RespThirdGetData& answer) {
		PATCHABLE(StoreUIPage::Controller::OnData, this, answer);
		// Comes first, because the balances and the check for owned goods below read the player's
		// data.
		PlayerRefresh::Take(answer);
		m_iview->ShowCurrency();
		m_iview->ShowCounts();
	}
};

// --- the page ---

StoreUIPage::StoreUIPage() : UIPage(UIType::Normal, UIMode::HideOther, UICollider::None) {
	uiPath = "storeui/StoreUIMain";
	isAssetBundle = true;
	PATCHABLE_CONSTRUCTOR(StoreUIPage);
}
StoreUIPage::~StoreUIPage() = default;

void StoreUIPage::Awake(Object& go) {
	PATCHABLE(StoreUIPage::Awake, this, go);
	static constexpr Label labels[] = {{"btn_list/Button0/Text", "StoreUIMain_moFaShi"},
	                                   {"btn_list/Button1/Text", "StoreUIMain_moFaBi"},
	                                   {"btn_list/Button2/Text", "StoreUIMain_tuiJian"},
	                                   {"btn_list/Button3/Text", "PackageUIPage_pifu"},
	                                   {"horoscope_btn_help/help_tips/Viewport/slide/Text", "store_help"}};
	m_controller = std::make_unique<Controller>(this);
	toast().InitToast(go);
	fillLabels(go, labels);
	// The prefab shows the first button lit and the third unlit. Their colours have to be read
	// before StyleChange paints over them.
	colorA = at<Text>("btn_list/Button0/Text").color();
	colorB = at<Text>("btn_list/Button2/Text").color();

	for (int tab = 0; tab < tabCount; ++tab)
		onClick(fmt::format("btn_list/Button{}", tab), [this, tab] { Choose(tab); });
	// The currency slots are numbered from 1, the tabs from 0, and tabCount serves for both.
	for (int slot = 1; slot <= tabCount; ++slot)
		onClick(fmt::format("store_ban_zong/common_ban_huobi{}/Button", slot), [this, slot] { Add(slot); });
	onClick("btn_profiteer", [] { UIPage::ShowPage("ProfiteerUIPage"); });
	onClick("btn_help (2)", this, &StoreUIPage::Helps);
	onClick("horoscope_btn_help/icon", [this] { at("horoscope_btn_help/help_tips").setActive(true); });
	onClick("horoscope_btn_help/help_tips/exit", [this] { at("horoscope_btn_help/help_tips").setActive(false); });
	onClick("return_btn", [] {
		HeroChoice::ifFromHome = false;
		UIPage::ClosePage();
	});
	at("btn_profiteer").getOrAdd<SetFlowTexMaterial>().SetPower(0.1f, {1, 1, 1, 1}, 8);
}

void StoreUIPage::Refresh() {
	PATCHABLE(StoreUIPage::Refresh, this);
	at("horoscope_btn_help/help_tips").setActive(false);
	// A number beyond the tabs opens the nearest one, so 9 gives the last. Without data the page
	// keeps the tab it had.
	if (data()) SelectNum = std::clamp(data().number(), 0, tabCount - 1);
	StyleChange(SelectNum);
	if (!shelf.empty()) InitShop();  // else the last tab's goods lie there until the counts come
	CatchUp();
	if (HelpUIPanel::isFirstVisit(PrefValSet::getStore, PrefValSet::saveStore)) Helps();
}

void StoreUIPage::CatchUp() {
	PATCHABLE(StoreUIPage::CatchUp, this);
	// The balances known here are shown at once; the counts follow with the answer.
	ShowCurrency();
	m_controller->reqThirdStoreMain();
}

void StoreUIPage::Helps() {
	PATCHABLE(StoreUIPage::Helps, this);
	HelpUIPanel::over(*gameObject, "store");
}

// --- tabs and balances ---

void StoreUIPage::Choose(int tab) {
	PATCHABLE(StoreUIPage::Choose, this, tab);
	constexpr float start = -575;
	StyleChange(tab);
	Object& slide = at("ScrollPanel/SlidePanel");
	// Puts the shelf back to its start, else a new tab would open scrolled as far as the last one.
	slide.setLocalPosition({start, slide.localPosition().y});
	InitShop();
}

void StoreUIPage::StyleChange(int chosen) {
	PATCHABLE(StoreUIPage::StyleChange, this, chosen);
	struct Icon {
		std::string_view off, on, bundle;  // of the lit one
	};
	static constexpr Icon icons[tabCount] = {{"store_tu_mofashi_off", "icon_100042", "rewards"},
	                                         {"store_tu_mofabi_off", "icon_100043", "rewards"},
	                                         {"store_tu_tuijian_off", "store_tu_tuijian_on", "store"},
	                                         {"store_tu_temai_off", "store_tu_temai_on", "store"}};
	// Set before ShowCurrency at the end, which looks up the tab's currencies by it. The shelf
	// isn't touched here, so the caller has to build it.
	SelectNum = chosen;
	for (int tab = 0; tab < tabCount; ++tab) {
		Object& button = at(fmt::format("btn_list/Button{}", tab));
		bool on = tab == chosen;
		auto& icon = icons[tab];
		at<Image>(fmt::format("btn_list/Button{}", tab))
		    .setSprite(ABManager::LoadResSingle<Sprite>("store", on ? "store_btn_on" : "store_btn_off"));
		button.at<Text>("Text").setColor(on ? colorA : colorB);
		// The unlit icons all lie in the "store" bundle, the lit ones in the bundle named in their
		// row.
		button.at<Image>("icon").setSprite(
		    ABManager::LoadResSingle<Sprite>(on ? icon.bundle : "store", on ? icon.on : icon.off));
	}
	ShowCurrency();
}

// The first currency stands on the right, in the fourth slot.
void StoreUIPage::ShowCurrency() {
	PATCHABLE(StoreUIPage::ShowCurrency, this);
	auto* row = GlobalConfigureTable::StoreCurrencyDic.find(SelectNum);
	// A tab without a row gives no codes, and all its slots are hidden.
	auto codes = splitText(row ? std::string_view(row->currency) : "", ';');
	for (int slot = tabCount; slot > 0; --slot) {
		// For "1;2;3", slot 4 gets 1, slot 3 gets 2 and slot 2 gets 3. Slot 1 has no code left and
		// gets 0, which hides it, as does a code that isn't a number.
		size_t place = size_t(tabCount - slot);
		ShowItem(at("store_ban_zong"), slot, place < codes.size() ? parseInt(codes[place]).value_or(0) : 0);
	}
}

void StoreUIPage::ShowItem(const Object& header, int slot, int payType) {
	PATCHABLE(StoreUIPage::ShowItem, this, header, slot, payType);
	constexpr int grail = 3, lastShown = 6;
	// Leaves the slot untouched, with the picture and the currency it had, whereas 0 clears it.
	if (payType > lastShown) return;
	// Add reads this when the slot's button is tapped, so it has to follow what the slot shows.
	slotCurrency[slot] = payType;
	Object &place = header.at(fmt::format("common_ban_huobi{}", slot)),
	       &count = header.at(fmt::format("texts/text{}", slot));
	for (auto* part : {&place, &count}) part->setActive(payType > 0);
	if (payType <= 0) return;
	place.at<Image>("Image").setSprite(payIcon(payType));
	place.at("Button").setActive(payType != grail);
	header.at<Text>(fmt::format("texts/text{}", slot))
	    .setText(std::to_string(OwnPlayer::balance(OwnPlayer::currencyOf(payType))));
}

// More of a currency: from another shelf, or in exchange for something else.
void StoreUIPage::Add(int slot) {
	PATCHABLE(StoreUIPage::Add, this, slot);
	enum { stones = 1, coins, grails, tickets };
	constexpr int forGrails = 3;
	if (slotCurrency[slot] == stones) return Choose(Stones);
	if (slotCurrency[slot] == coins) return Choose(Coins);
	// The exchange counts its tabs from 0: tickets open its fourth tab, anything else its first.
	UIPage::ShowPage("StoreUIExchange", slotCurrency[slot] == tickets ? forGrails : 0);
}

// --- the shelves ---

void StoreUIPage::InitShop() {
	PATCHABLE(StoreUIPage::InitShop, this);
	Object& slide = at("ScrollPanel/SlidePanel");
	slide.destroyChildren();
	// The items went with the children above, so the references to them go too.
	shelf.clear();
	for (auto& row : GlobalConfigureTable::valStores) {
		if (row.classify != SelectNum) continue;
		Object* made = ResourceMgr::Instance().CreateGameObject("NoHotFix/publicRes/prefabs/libao/gift", slide);
		if (!made) return;
		auto& item = made->getOrAdd<StoreUIItem>();
		item.SetDate(row);
		// The handler holds its own copy of the row and doesn't depend on the table or the item.
		made->getOrAdd<Button>().onClick([this, row] { Tapped(row); });
		shelf.push_back(item);
	}
	// SetDate left each item at 0, so without this, goods that are sold out would look available.
	ShowCounts();
}

void StoreUIPage::ShowCounts() {
	PATCHABLE(StoreUIPage::ShowCounts, this);
	for (auto& item : shelf) {
		if (!item) continue;
		auto bought = countInfo.find(item->valStore.sid);
		// Goods without an entry get 0, so a count that has disappeared is taken back on the shelf
		// too.
		item->SetGoodsbugTime(bought == countInfo.end() ? 0 : bought->second);
	}
	// Has to follow the loop, because it goes by the grey that SetGoodsbugTime has just set.
	ChangeTransWz();
}

// What is sold out goes to the end, and whatever is called the same with it.
void StoreUIPage::ChangeTransWz() {
	PATCHABLE(StoreUIPage::ChangeTransWz, this);
	std::vector<std::string> names;
	for (auto& item : shelf)
		if (item && isGrey(item->object())) names.push_back(item->valStore.name);
	for (auto& name : names)
		for (auto& item : shelf)
			if (item && item->valStore.name == name) item->object().setAsLastSibling();
}

// --- buying ---

void StoreUIPage::Tapped(const ValStore& goods) {
	PATCHABLE(StoreUIPage::Tapped, this, goods);
	// Outfits are shown in a dialog first; everything else is bought with this one tap.
	if (goods.classify != Outfits) return Purchase(goods);
	auto bought = countInfo.find(goods.sid);
	// Keeps the dialog from opening for an outfit that has reached its limit; a pur_time of 0 sets
	// none.
	if (goods.pur_time != 0 && bought != countInfo.end() && bought->second >= goods.pur_time) return;
	// Only one dialog is kept, since confirmMain can hold no more than one.
	if (confirmMain) confirmMain->destroy();
	auto dialog = ABManager::LoadResSingle<Template>("storeui", "storeUISkin");
	if (!dialog) return;
	confirmMain = instantiate(*dialog->root, gameObject.get());
	confirmMain->getOrAdd<StoreUISkin>().Show(*this, goods);
}

void StoreUIPage::Purchase(const ValStore& goods) {
	PATCHABLE(StoreUIPage::Purchase, this, goods);
	m_controller->reqThirdStore(goods);
}

void StoreUIPage::Bought(const ValStore& goods, int count) {
	PATCHABLE(StoreUIPage::Bought, this, goods, count);
	auto reward = readReward(goods.reward);
	// These goods are recognised by their displayed name, so the name in the table has to match
	// the text of this key exactly. Their reward is added to the balance here.
	if (reward && goods.name == textOf("NormalRoot_tianFuDian")) OwnPlayer::change(reward->id, reward->m_count);
	auto* dialog = confirmMain ? confirmMain->get<StoreUISkin>() : nullptr;
	// Closes the dialog only if it still shows what was bought; one opened since for other goods
	// stays.
	if (dialog && dialog->goods.sid == goods.sid) confirmMain->destroy();
	int& known = countInfo[goods.sid];
	// With 2 bought before, count is 3. If the server's list has already brought a 3, it stays 3,
	// where adding one would make 4.
	known = std::max(known, count);  // the server may have counted it already
	ShowCounts();
}
