/*
 * Runs the merchant's page: three slots of goods, a paid restock, his small talk and a countdown.
 * Refresh starts the Timer routine and asks the server for the goods; the controller's answer goes
 * through RefreshGoods into the bags, and Buy and Bought work from those. Timer runs once a second
 * and drives both the talk and the countdown, and when the countdown jumps up the page asks for
 * goods again. Awake has to come first, since it makes the controller and ties each bag to its
 * place in the prefab.
 */
#include "shop/profiteer_ui_page.h"

#include "engine/core/random.h"
#include "framework/controls/effects.h"
#include "framework/framework.h"
#include "framework/utils/text.h"
#include "framework/utils/time_utils.h"
#include "shop/buying.h"
#include "shop/goods.h"
#include "tables/global_configure_table.h"
#include "widgets/item_cell.h"
#include "widgets/notices.h"
#include "widgets/own_player.h"
#include "widgets/public_ui_reward_page.h"
#include "widgets/reward_text.h"

namespace {

// The price is written into the question and taken off the balance shown, with nothing read from
// the answer, so it must agree with what the server charges.
constexpr int magicStones = 100042, restockPrice = 20;
constexpr std::string_view question = "MoveFriendUIPage";

// Picks a row by a random key from 1 to the number of rows, so with 4 rows the keys must be 1 to
// 4. An empty table or a missing key gives an empty text, which makes Say hide the bubble.
std::string line(std::string ValDialogue::*said) {
	auto& lines = GlobalConfigureTable::dialogueDic;
	auto* row = lines.size() ? lines.find(int(Random::below(lines.size())) + 1) : nullptr;
	return row ? row->*said : "";
}

}  // namespace

// --- the server ---

class ProfiteerUIPage::Controller : public BuyingController<ProfiteerUIPage> {
public:
	using BuyingController::BuyingController;

	void reqThirdProfiteer() {
		PATCHABLE(ProfiteerUIPage::Controller::reqThirdProfiteer, this);
		// Withdraws a request that is still waiting, so that only the newest answer fills the
		// bags.
		forget("/profiteer");
		request("/profiteer", ReqThirdProfiteer(), &Controller::OnGoods).onRefused([](int code) {
			UIPage::ShowPage<PublicUINotice>(codeText(code));
		});
	}

	// What was asked for before the cart changed shows it as it was.
	void lookAgain() {
		// Asks anew only if an answer was still outstanding; otherwise what the page shows is
		// already up to date.
		if (forget("/profiteer")) reqThirdProfiteer();
	}

	void reqThirdRefreshProfiteer(Button& button) {
		PATCHABLE(ProfiteerUIPage::Controller::reqThirdRefreshProfiteer, this, button);
		request("/refreshprofiteer", ReqThirdRefreshProfiteer(), &Controller::OnRestocked).lock(button);
	}

private:
	void OnGoods(const RespThirdProfiteer& answer) {
		PATCHABLE(ProfiteerUIPage::Controller::OnGoods, this, answer);
		m_iview->RefreshGoods(Utils::partOf<std::vector<int>>(answer.goods),
		                      Utils::partOf<std::vector<int>>(answer.buy));
		// RefreshText reads both numbers from the page, so they are set before it is called.
		m_iview->SyreFresh = answer.num;
		m_iview->AddFresh = answer.addnum;
		m_iview->RefreshText();
	}

	void OnRestocked(const RespThirdRefreshProfiteer& answer) {
		PATCHABLE(ProfiteerUIPage::Controller::OnRestocked, this, answer);
		OwnPlayer::change(magicStones, -restockPrice);
		// Counted down here without waiting for the server: 2 becomes 1, and 0 stays 0.
		m_iview->SyreFresh = std::max(0, m_iview->SyreFresh - 1);
		m_iview->RefreshText();
		// A list requested before the restock could still arrive and put the old goods back into
		// the slots.
		lookAgain();
		// The goods are new, so none counts as bought; only what the player owns already is shown
		// as sold.
		m_iview->RefreshGoods(Utils::partOf<std::vector<int>>(answer.goods), {});
	}
};

// --- the page ---

ProfiteerUIPage::ProfiteerUIPage() : UIPage(UIType::Normal, UIMode::HideOther, UICollider::None) {
	uiPath = "NoHotFix/privateRes/prefabs/ProfiteerUI/ProfiteerUIMain";
	PATCHABLE_CONSTRUCTOR(ProfiteerUIPage);
}
// Defined here because unique_ptr needs the whole Controller to delete it, and the header only
// declares that class.
ProfiteerUIPage::~ProfiteerUIPage() = default;

void ProfiteerUIPage::Awake(Object& go) {
	PATCHABLE(ProfiteerUIPage::Awake, this, go);
	m_controller = std::make_unique<Controller>(this);
	toast().InitToast(go);
	static constexpr Label labels[] = {
	    {"profiteer_UI/profiteer_text_shuaxinshijian", "NormalRoot_shuaXin"},
	    {"profiteer_UI/profiteer_btn_shuaxin/profiteer_text_shuaxin", "ProfiteerUIMain_shuaxin"},
	    {"profiteer_UI/profiteer_text_daojishi", "ProfiteerUIMain_jvshuaxin"},
	    {"profiteer_UI/profiteer_text_shuaxincishu", "Mofashouwangzhe_61"},
	    {"MoveFriendUIPage/content/btn_cancel/img_cancel", "PublicUIHeadEditUsed_quxiao"},
	    {"MoveFriendUIPage/content/btn_confirm/img_confirm", "TuningUIPanel_queren"},
	    {"MoveFriendUIPage/content/tx_title", "global_tiShi"}};
	fillLabels(go, labels);
	auto cost = fmt::format("<color=#ffc189>{}</color>", restockPrice);
	Object& asking = at(question);
	::setText(asking, "content/tx_desc", fillIn(textOf("ProfiteerUIPage_shuaXinJiangXiao"), {cost}));

	for (size_t i = 0; i < bags.size(); ++i) {
		// The prefab counts its bags from 1. RefreshGoods and ShowSold use the place without a
		// check, so it must be set before the first answer. The click keeps the slot and not the
		// goods, and so follows whatever lies there later.
		bags[i] = {.place = at(fmt::format("profiteer_UI/bag{}", i + 1))};
		onClick(fmt::format("profiteer_UI/bag{}", i + 1), [this, i] { Buy(i); });
	}
	onClick("profiteer_UI/profiteer_btn_exit", [] { UIPage::ClosePage(); });
	// Only opens the question; the request goes out when it is confirmed.
	onClick("profiteer_UI/profiteer_btn_shuaxin", [this] { at(question).setActive(true); });
	::onClick(asking, "content/btn_cancel", [this] { at(question).setActive(false); });
	::onClick(asking, "content/btn_confirm", [this] {
		at(question).setActive(false);
		m_controller->reqThirdRefreshProfiteer(at<Button>("profiteer_UI/profiteer_btn_shuaxin"));
	});
	for (auto currency : {"mofashi", "mofabi"})
		onClick(fmt::format("profiteer_UI/profiteer_ban_zong/{}/Button", currency),
		        [] { UIPage::ShowPage("StoreUIPage"); });
	for (auto icon : {"mofashi/Image", "mofabi/Image", "shengbei/Image"})
		at(fmt::format("profiteer_UI/profiteer_ban_zong/{}", icon))
		    .getOrAdd<SetFlowTexMaterial>()
		    .SetPower(0.1f, {1, 1, 1, 1}, 8);
	at("profiteer_tu_xiaojiejie").getOrAdd<LadyTouch>().Init(*this);
}

void ProfiteerUIPage::Refresh() {
	PATCHABLE(ProfiteerUIPage::Refresh, this);
	at(question).setActive(false);
	timer1 = timer2 = 0;
	Say(line(&ValDialogue::text1));
	// Without this, opening the page again would leave two routines counting, and his seconds
	// would pass twice as fast.
	stopRoutine("Timer");
	start(Timer(), "Timer");
	CatchUp();
}

void ProfiteerUIPage::CatchUp() {
	PATCHABLE(ProfiteerUIPage::CatchUp, this);
	m_controller->reqThirdProfiteer();
}

// --- his goods ---

void ProfiteerUIPage::RefreshGoods(const std::vector<int>& goods, const std::vector<int>& bought) {
	PATCHABLE(ProfiteerUIPage::RefreshGoods, this, goods, bought);
	// Goods beyond the third are ignored, and a shorter list leaves the remaining slots as they
	// were. So does a row or reward that can't be found.
	for (size_t i = 0; i < std::min(goods.size(), bags.size()); ++i) {
		auto* row = GlobalConfigureTable::GetProfiteerInfo(goods[i]);
		auto item = row ? readReward(row->gsid) : std::nullopt;
		if (!item) continue;
		Object& place = *bags[i].place;
		// The table holds the price of one piece: "2.5" with a deb_num of 10 makes 25. The label
		// shows this number, while the bag keeps it rounded for the balance.
		double price = std::strtod(row->price.c_str(), nullptr) * row->deb_num;
		// Fills the whole bag anew, so isSold falls back to false until ShowSold decides below.
		bags[i] = {.place = place, .goods = row->id, .payType = row->pay_type, .price = int(std::lround(price))};
		auto* what = GlobalConfigureTable::GetGlobalById(item->m_surface, item->id);
		showItemIcon(place.at<Image>("icon"), what);
		::setText(place, "name", what ? colouredName(what->name, what->star) : "");
		::setText(place, "count", fmt::format("+{}", row->deb_num));
		bool isMine = isOwned(row->gsid);  // he found one elsewhere meanwhile
		::setText(place, "price", isMine ? textOf("store_owned") : fmt::format("{}", price));
		place.at<Image>("pay").setSprite(payIcon(row->pay_type));
		place.at("pay").setActive(!isMine);
		ShowSold(bags[i], isMine || std::ranges::find(bought, row->id) != bought.end());
	}
}

void ProfiteerUIPage::ShowSold(Bag& bag, bool isSold) {
	PATCHABLE(ProfiteerUIPage::ShowSold, this, &bag, isSold);
	// This flag is what makes Buy ignore the tap; the picture and the grey only show it.
	bag.isSold = isSold;
	bag.place->at("Image").setActive(isSold);
	setAllGrey(*bag.place, isSold);
}

void ProfiteerUIPage::RefreshText() {
	PATCHABLE(ProfiteerUIPage::RefreshText, this);
	constexpr size_t aDay = 58;  // the row's place in the table
	auto& rows = GlobalConfigureTable::nums;
	// The table gives the basic number and the server what is added: 3 and 2 with 1 left show
	// "1/5". If the table is too short, the basic number is 0.
	int all = (rows.size() > aDay ? rows[aDay].num : 0) + AddFresh;
	setText("profiteer_UI/profiteer_text_shuaxinnum", fmt::format("<color=#60eaff>{}</color>/{}", SyreFresh, all));
}

void ProfiteerUIPage::Buy(size_t i) {
	PATCHABLE(ProfiteerUIPage::Buy, this, i);
	constexpr int calledOff = 1036;
	auto& bag = bags[i];
	// Goods 0 means that nothing has been put into this slot yet.
	if (bag.isSold || bag.goods == 0) return;
	// The callback takes copies of the goods and the price, because the slot may hold something
	// else by the time the answer comes.
	m_controller->buy(Counter::Merchant, bag.goods,
	                  [this, i, goods = bag.goods, payType = bag.payType, price = bag.price](auto& answer) {
		                  Bought(i, goods, payType, price, answer.Receives);
	                  },
	                  {calledOff});
}

void ProfiteerUIPage::Bought(size_t i, int goods, int payType, int price, const std::string& rewards) {
	PATCHABLE(ProfiteerUIPage::Bought, this, i, goods, payType, price, rewards);
	if (rewards.size() > 1) UIPage::ShowPage<PublicUIRewardPage>(rewards);
	OwnPlayer::change(OwnPlayer::currencyOf(payType), -price);
	// If goods 12 were bought and 15 lies in the slot now, 15 stays on sale.
	if (bags[i].goods == goods) ShowSold(bags[i], true);  // he may have packed it away meanwhile
	m_controller->lookAgain();
}

// --- his talk, and the time until he has been away again ---

void ProfiteerUIPage::Say(const std::string& words) {
	PATCHABLE(ProfiteerUIPage::Say, this, words);
	// More than looks: Timer reads from this whether he is talking or silent, and counts
	// accordingly.
	at("Dialogue").setActive(!words.empty());
	setText("Dialoguetext", words);
}

void ProfiteerUIPage::Answer() {
	PATCHABLE(ProfiteerUIPage::Answer, this);
	// Gives the reply its full five seconds even if he was in the middle of another line. timer2
	// keeps its count, so the silence later goes on from where the tap broke it.
	timer1 = 0;
	Say(line(&ValDialogue::text2));
}

Routine ProfiteerUIPage::Timer() {
	PATCHABLE_ROUTINE(ProfiteerUIPage::Timer, this);
	constexpr int talks = 5, isSilent = 30;
	// The wait stands in the loop's step, so the first pass runs at once and the time is there
	// when the page opens.
	for (;; co_await seconds(1)) {
		if (timer1 >= talks) {
			Say("");
			timer1 = 0;
		}
		if (timer2 >= isSilent) {
			Say(line(&ValDialogue::text1));
			timer2 = 0;
		}
		// One counter moves in each pass, so talking doesn't use up the silence.
		++(at("Dialogue").isActive() ? timer1 : timer2);
		ShowTimeLeft();
	}
}

// Counted in begun hours, and one for the road.
void ProfiteerUIPage::ShowTimeLeft() {
	PATCHABLE(ProfiteerUIPage::ShowTimeLeft, this);
	constexpr int hour = 3600, day = 24 * hour, noon = 12 * hour, evening = 21 * hour;
	// Seconds since midnight in the local zone, from the server's milliseconds.
	int now = int((TimeUtils::GetServerTime() + Clock::zoneOffsetMs()) / 1000 % day);
	// At 13:00 the next change is at 21:00, 28800 seconds away; at 22:00 it is noon of the next
	// day, 50400 away.
	int left = (now < noon ? noon : now < evening ? evening : day + noon) - now;
	// The time left falls until a change passes, then leaps, at noon from 1 to 32400. The starting
	// value of a whole day is above the longest wait of 54000, so the first pass doesn't ask a
	// second time.
	if (std::exchange(untilNext, left) < left) CatchUp();  // he has been away
	auto text = [](int number) { return std::to_string(number); };
	// Under an hour, 754 seconds give 0, 12 and 34. Above that, 28800 seconds show as 9 hours.
	setText("profiteer_UI/profiteer_text_time",
	        left < hour ? fillIn(textOf("ProfiteerUIPage_shiJian"), {"0", text(left / 60), text(left % 60)})
	                    : text(left / hour + 1) + textOf("AstrologyUIPage_xiaoShi"));
}

void LadyTouch::Init(ProfiteerUIPage& merchant) {
	PATCHABLE(LadyTouch::Init, this, merchant);
	page = merchant;
	object().getOrAdd<Button>().onClick(this, &LadyTouch::Tapped);
}

void LadyTouch::Tapped() {
	PATCHABLE(LadyTouch::Tapped, this);
	// The page is held by a Ref, so it is checked before use.
	if (page) page->Answer();
}
