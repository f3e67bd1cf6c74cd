/*
 * Turns taps on the main page into pages or actions. A table pairs a button's path with a page
 * name and, where needed, data, a level gate, a red dot or a member function. BindButtons hooks up
 * the rows, and Open carries one out: the gate first, then the dot, then the function or the page.
 * Buttons whose target depends on the player's state have functions of their own. The win box goes
 * through the controller when it can be opened, and otherwise shows a tip that is made once and
 * reused.
 */
#include "framework/framework.h"
#include "lobby/hores_lemp.h"
#include "lobby/main_ui_controller.h"
#include "tables/global_configure_table.h"
#include "widgets/home_guide.h"
#include "widgets/league_rank.h"
#include "widgets/links.h"
#include "widgets/notices.h"
#include "widgets/own_player.h"

namespace {

// Some pages take 0 as a real argument, so the mark for "no data" has to be -1.
constexpr int noData = -1, noGate = 0;
constexpr int ghostCabinGate = 4;

// The menu of links, which builds for guests have.
struct Link {
	std::string_view path, key;
};
constexpr Link links[] = {{"main_other/btn_01/ban", "qiTaBangZhu"},
                          {"main_other/btn_02/ban", "qiTaZhiChi"},
                          {"main_other/btn_03/ban", "qiTaGuiYue"},
                          {"main_other/btn_04/ban", "qiTaTeDing"},
                          {"main_other/btn_05/ban", "qiTaQingBao"}};

}  // namespace

// What a button of the page opens.
struct MainUIPage::Shortcut {
	std::string_view path, page;
	int data = noData;
	int gate = noGate;           // row of the table of openings that says from which level on
	bool User::*seen = nullptr;  // set by the first tap, which puts out the red dot
	std::string_view dot = {};
	// When set, the row's page and data are ignored, but gate, seen and dot still apply.
	void (MainUIPage::*act)() = nullptr;  // does it instead
};

// Rows without field names read path, page, data, gate. So btn_friends has to spell out noData to
// reach its gate of 13, and in the row of btn_mofashouwangzhe the first 33 is the page's data and
// the second the gate.
const MainUIPage::Shortcut MainUIPage::shortcuts[] = {
    {"btn_chat/btn", "DailyTask", 3},
    {"lefticons/zaixianjiangli/btn_bigpack", "PublicUIActivityPage", 3},
    {"btn_head/head", "InfoUIPage", 0},
    {"lefticons/main_btn_7day", "SevenDaysUIPage"},
    {.path = "lefticons/bigpack/btn_bigpack",
     .page = "GiftUIPage",
     .seen = &User::isBigPack,
     .dot = "lefticons/bigpack/xiaohongdian"},
    {.path = "lefticons/firstpay/btn_firstpay",
     .page = "ConsumerUIPage",
     .seen = &User::isFirstPay,
     .dot = "lefticons/firstpay/xiaohongdian"},
    {"btn_enchanter", "PackageUIPage"},
    {"btn_awaken", "AwakenHomeUIPage"},
    {"btn_talent", "StrengthenUIPage"},
    {.path = "btn_astrology", .act = &MainUIPage::OpenStarBoxes},
    {"btn_friends", "FriendUIPage", noData, 13},
    {.path = "btn_store", .page = "StoreUIPage", .data = 0, .seen = &User::isStore, .dot = "btn_store/xiaohongdian"},
    {"btn_liveness", "LivenessUIPage"},
    {"group_sidebar/bg_email/btn_email", "EmailUIPage"},
    {"group_sidebar/bg_activity/btn_activity", "PublicUIActivityPage"},
    {"group_sidebar/bg_signin/btn_signin", "PublicUISignInPage"},
    {"group_sidebar/bg_quest/btn_quest", "DailyTask"},
    {"group_sidebar/btn_luckybox/btn_goldbox", "LuckGift"},
    {"btn_main/bg_rank/btn_rank", "RankUIPage"},
    {.path = "btn_up/btn", .page = "MainUIUPQuest", .seen = &User::isStronger, .dot = "btn_up/xiaohongdian"},
    {.path = "main_btn_goldbox", .act = &MainUIPage::OpenWinBox},
    {.path = "btn_main/btn_yishichuancang", .act = &MainUIPage::OpenGhostCabin},
    {"btn_main/btn_mofashouwangzhe", "MagicWatchmaMode", 33, 33},
    {.path = "btn_main/btn_rongyaoduijue/main_dh_rongyaoduijue", .act = &MainUIPage::OpenDuel},
    {.path = "btn_main/btn_longxizhidi", .gate = 3, .act = &MainUIPage::OpenRoomSizes},
    {.path = "btn_guide", .act = &MainUIPage::OpenPractice},
    {"btn_main/btn_duanwei", "InfoUIPage", 1},
    {"store_ban_zong/common_ban_huobi (3)/Button", "StoreUIPage", 0},
    {"store_ban_zong/common_ban_huobi (5)/Button", "StoreUIPage", 1},
    {"btn_main/btn_xunlianchang/btn", "RoomUITraining"},
    {"btn_main/btn_duihuan/btn", "StoreUIExchange", 0},
};

void MainUIPage::BindButtons() {
	PATCHABLE(MainUIPage::BindButtons, this);
	// The counter moves on in the capture's initialiser, which runs once per row, so each handler
	// keeps its own index and looks up its row when tapped.
	for (int i = 0; auto& shortcut : shortcuts) onClick(shortcut.path, [this, i = i++] { Open(i); });

	// Elsewhere the button stays hidden and neither the menu nor its links get handlers.
	bool forGuests = GlobalVariables::platform == 2;
	at("group_sidebar/btn_other").setActive(forGuests);
	if (!forGuests) return;
	onClick("group_sidebar/btn_other/btn_goldbox", this, &MainUIPage::FoldLinks);
	onClick("main_other/elsewhere", this, &MainUIPage::FoldLinks);
	// Capturing the link by reference holds because the table has static storage and outlives the
	// handlers.
	for (auto& link : links) onClick(link.path, [&link] { openLink(link.key); });
}

void MainUIPage::Open(int index) {
	PATCHABLE(MainUIPage::Open, this, index);
	auto& shortcut = shortcuts[index];
	// A closed gate ends the tap before anything is marked as seen, so a refused tap leaves the
	// red dot lit.
	if (!IsOpen(shortcut.gate)) return;
	if (shortcut.seen) user().*shortcut.seen = true;
	if (!shortcut.dot.empty()) at(shortcut.dot).setActive(false);
	if (shortcut.act)
		(this->*shortcut.act)();
	else
		ShowPage(shortcut.page, shortcut.data == noData ? PageData() : PageData(shortcut.data));
}

// A gate without a row counts as open. With a row that asks for level 30, a player at 29 gets the
// toast and false, and one at 30 passes.
bool MainUIPage::IsOpen(int gate) {
	PATCHABLE(MainUIPage::IsOpen, this, gate);
	auto* row = gate == noGate ? nullptr : GlobalConfigureTable::GetOpenById(gate);
	if (!row || user().m_level >= row->num) return true;
	toast().showToast(opensAtLevel(row->num));
	return false;
}

void MainUIPage::OpenStarBoxes() {
	PATCHABLE(MainUIPage::OpenStarBoxes, this);
	ShowPage("AstrologyUIPage2");
	GlobalVariables::starfirst = true;
}

// Open to all, or from a rank on that the player has once had.
void MainUIPage::OpenGhostCabin() {
	PATCHABLE(MainUIPage::OpenGhostCabin, this);
	enum { toAll = 1, byRank = 4 };
	auto* gate = GlobalConfigureTable::GetOpenById(ghostCabinGate);
	// Without a row nothing happens at all, unlike in IsOpen, where a missing row lets the player
	// through.
	if (!gate) return;
	if (gate->type == toAll) return ShowPage("MagicGhostCabin", 4);
	if (gate->type != byRank) return;
	auto best = LeagueRank::of(user().maxSection);
	if (best && best->id >= gate->num) return ShowPage("RoomUIPrepare", 4);
	// The toast is led by the title of the rank whose id the gate asks for. If the table lacks
	// that rank, only the general words are shown.
	auto* needed = GlobalConfigureTable::rankingDic.find(gate->num);
	toast().showToast((needed ? needed->title : "") + textOf("MainUIPage_duanweiJieSuo"));
}

void MainUIPage::OpenDuel() {
	PATCHABLE(MainUIPage::OpenDuel, this);
	constexpr int league = 1, firstDuel = 25;
	// Both conditions must hold for the special first duel: once the guide was skipped, its step
	// no longer matters and the ordinary league opens.
	bool isFirst =
	    GlobalVariables::guide == HomeGuide::FirstDuel && GlobalVariables::guidetype != GlobalVariables::skipped;
	ShowPage("RoomUIPrepare", isFirst ? firstDuel : league);
}

void MainUIPage::OpenPractice() {
	PATCHABLE(MainUIPage::OpenPractice, this);
	at("btn_guide").setActive(false);
	ShowPage("RoomUIPrepare", 2);
}

void MainUIPage::OpenRoomSizes() {
	PATCHABLE(MainUIPage::OpenRoomSizes, this);
	// This only unfolds a panel of the same page. Refresh folds it again whenever the page is
	// shown.
	at("RoomUIDaodanguiA").setActive(true);
}

void MainUIPage::FoldLinks() {
	PATCHABLE(MainUIPage::FoldLinks, this);
	Object& menu = at("main_other");
	menu.setActive(!menu.isActive());
}

// --- the win box ---

void MainUIPage::OpenWinBox() {
	PATCHABLE(MainUIPage::OpenWinBox, this);
	// It takes a box left for today and three stars. ShowWinBox sets both numbers from the
	// server's answer, and until the first one boxtimes is 0, so a tap shows the tip.
	if (boxtimes >= 1 && user().m_mflsbox > 2)
		m_controller->reqThirdBoxReward();
	else
		ShowWinBoxTip();
}

void MainUIPage::ShowWinBoxTip() {
	PATCHABLE(MainUIPage::ShowWinBoxTip, this);
	constexpr int howToFillIt = 2035;
	// Made on the first tap that needs it. If the prefab can't be created, the reference stays
	// empty and the next tap tries again.
	if (!magicLeagueCode) {
		Object* tip =
		    ResourceMgr::Instance().CreateGameObject("NoHotFix/privateRes/prefabs/MainUI/MainUITips", *gameObject);
		if (!tip) return;
		// Placed relative to the button: with the button at (100, 50) the tip lands at (34, 140).
		tip->setLocalPosition(at("main_btn_goldbox").localPosition() + Vec2 {-66, 90});
		::setText(*tip, "text_tishi", codeText(howToFillIt));
		magicLeagueCode = tip->add<Code>();
		// It starts hidden so that the check below finds it inactive and shows it on this same
		// tap.
		tip->setActive(false);
	}
	// Taps while the tip is up leave it alone.
	if (!magicLeagueCode->object().isActive()) magicLeagueCode->CodeShow();
}
