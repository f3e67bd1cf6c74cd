/*
 * Runs the main page from its creation to its hiding. Awake collects the star covers and icon
 * places, binds the buttons, makes the controller and draws what is known without the server.
 * Refresh puts back what was moved or unfolded, marks the page as entered and asks for the state,
 * whose answer comes back through the controller to ShowState. MainTimer1 watches the seconds kept
 * by HomeSceneController and redraws them on a change. ShowActivity and OfferLuckyBag decide which
 * page may open unasked.
 */
#include "lobby/main_ui_page.h"

#include "engine/platform/preferences.h"
#include "framework/controls/effects.h"
#include "framework/framework.h"
#include "lobby/home_scene_controller.h"
#include "lobby/hores_lemp.h"
#include "lobby/main_ui_controller.h"
#include "lobby/main_ui_panel.h"
#include "tables/global_configure_table.h"
#include "widgets/home_guide.h"
#include "widgets/models.h"
#include "widgets/own_player.h"
#include "widgets/unasked.h"

namespace {

constexpr std::string_view locks[] = {"btn_main/btn_mofashouwangzhe/main_dh_suoding", "btn_talent/main_dh_suoding",
                                      "btn_awaken/main_dh_suoding"};
// Dark until the server has told.
constexpr std::string_view quietDots[] = {
    "lefticons/main_btn_7day/xiaohongdian",
    "lefticons/bigpack/xiaohongdian",
    "btn_enchanter/xiaohongdian",
    "btn_awaken/xiaohongdian",
    "btn_talent/xiaohongdian",
    "btn_astrology/xiaohongdian",
    "btn_friends/xiaohongdian",
    "group_sidebar/bg_email/xiaohongdian",
    "group_sidebar/bg_signin/xiaohongdian",
    "group_sidebar/bg_activity/xiaohongdian",
    "group_sidebar/btn_luckybox/xiaohongdian",
    "group_sidebar/bg_quest/xiaohongdian",
    "btn_astrologydiog",
};

// Both ends are exclusive and compared with UTC. A start or end that can't be parsed means the ad
// isn't running.
bool isRunning(const ValActivityAds& ad) {
	auto from = TimeUtils::parseDateTime(ad.startTime), to = TimeUtils::parseDateTime(ad.endTime);
	return from && to && *from < TimeUtils::GetUtcTime() && TimeUtils::GetUtcTime() < *to;
}

}  // namespace

MainUIPage::MainUIPage() : UIPage(UIType::Normal, UIMode::HideOther, UICollider::None) {
	uiPath = "NoHotFix/privateRes/prefabs/MainUI/MainUIPage";
	PATCHABLE_CONSTRUCTOR(MainUIPage);
}
// Defined here because the header only declares Controller, and unique_ptr needs the complete type
// to delete it.
MainUIPage::~MainUIPage() = default;

void MainUIPage::Awake(Object& go) {
	PATCHABLE(MainUIPage::Awake, this, go);
	// The index starts at 0 but the object names at 01, so i = 2 finds main_zs_aixin_03.
	for (size_t i = 0; i < star.size(); ++i) {
		star[i] = at(fmt::format("ranking_duanwei/main_zs_aixin_0{} (1)", i + 1));
		xingxing[i] = at(fmt::format("main_btn_goldbox/main_zs_aixin_0{}", i + 1));
		at(fmt::format("main_btn_goldbox/aixin_0{}", i + 1)).add<SetFlowTexMaterial>().SetPower(0.15f, {1, 1, 1, 1}, 5);
	}
	// The places must be noted before LayIcons first moves an icon, as it hands out these very
	// positions.
	for (auto* icon : at("lefticons").children()) pro_pos.push_back(icon->position());
	BindButtons();
	m_controller = std::make_unique<Controller>(this);
	toast().InitToast(go);
	go.add<MainUIPanel>();
	Init();
	at("Notice").add<HoresLemp>();
	// Called from Awake and not from Refresh, so coming back to the page doesn't go through this
	// choice again.
	ShowActivity();
}

void MainUIPage::Refresh() {
	PATCHABLE(MainUIPage::Refresh, this);
	constexpr int sentOut = 2072;
	// A running explanation is ended first; otherwise it would carry on with a lock whose animator
	// is switched off just below.
	EndUnlock();
	// The locks stand still until ShowLocks or ExplainUnlock picks one to spring.
	for (auto path : locks) at<Animator>(path).setEnabled(false);
	RestStars(star);
	RestStars(xingxing);
	for (auto panel : {"main_other", "RoomUIDaodanguiA"}) at(panel).setActive(false);
	if (magicLeagueCode) magicLeagueCode->object().setActive(false);
	// The number is both the page's data and the code of the text to show.
	if (data().number() == sentOut) toast().showToast(codeText(sentOut));
	// Set before the request, so that the answer finds it and starts OfferLuckyBag. CatchUp alone
	// doesn't set it, and its answer then offers nothing.
	isEntered = true;
	CatchUp();
	JudgeGuide();
	// The old timer is stopped first, or each showing would add another one that runs forever.
	stopRoutine("MainTimer1");
	start(MainTimer1(), "MainTimer1");
}

void MainUIPage::CatchUp() {
	PATCHABLE(MainUIPage::CatchUp, this);
	m_controller->reqThirdGetData();
}

void MainUIPage::Hide() {
	PATCHABLE(MainUIPage::Hide, this);
	EndUnlock();
	UIPage::Hide();
}

// --- on the way in ---

void MainUIPage::Init() {
	PATCHABLE(MainUIPage::Init, this);
	for (auto path : quietDots) at(path).setActive(false);
	// This dot isn't among the quiet ones because it hangs on a flag of the player, not on the
	// server's news.
	at("btn_store/xiaohongdian").setActive(!user().isStore);
	showOwnHero(at("hero"));
	// Drawn without motion. A change waiting in LeagueRank::change is left for ShowState to play.
	ShowRank(LeagueRank::None);
	AddExp();
}

// One that has just been added begins by itself.
void MainUIPage::JudgeGuide() {
	PATCHABLE(MainUIPage::JudgeGuide, this);
	Object& pages = *gameObject->parent();
	if (auto* guide = pages.get<HomeGuide>())
		guide->JudgeGuide();
	else if (GlobalVariables::guidetype != GlobalVariables::skipped)
		HomeGuide::on(pages);
}

// One page at most opens by itself, and each of them once a day.
void MainUIPage::ShowActivity() {
	PATCHABLE(MainUIPage::ShowActivity, this);
	if (!Unasked::isAllowed()) return;
	// The board needs a running ad and must not have been closed today. If it can't be shown, the
	// next step gets its turn.
	if (UIPage::exists("ActivityBoradPage") && !Unasked::wasClosedToday("") &&
	    std::ranges::any_of(GlobalConfigureTable::ActivityAdsDic, isRunning))
		return ShowPage("ActivityBoradPage");
	Unasked::offerNextStep();
}

// Whatever else opened by itself is closed first.
Routine MainUIPage::OfferLuckyBag() {
	PATCHABLE_ROUTINE(MainUIPage::OfferLuckyBag, this);
	if (!Unasked::isAllowed() || !UIPage::exists("PushGift")) co_return;
	co_await until([] { return !Unasked::isInTheWay(); });
	int today = TimeUtils::dayOfMonth();
	for (auto& bag : SavedData::s_instance->luckies) {
		// The preference holds a day of the month: on the 14th a bag stored with 14 is passed
		// over. The first bag that isn't ends the search.
		if (Preferences::getInt(fmt::format("Luck_{}", bag.commodityID)) == today) continue;
		bag.show = 1;
		// Id and remaining time travel as one string: bag 12 with 3600 left becomes "12;3600".
		UIPage::ShowPage("PushGift", fmt::format("{};{}", bag.commodityID, bag.Remainingtime));
		co_return;
	}
}

// --- the online reward ---

void MainUIPage::TimesOwer(int time) {
	PATCHABLE(MainUIPage::TimesOwer, time);
	// Without a scene controller the time is dropped.
	if (auto& home = HomeSceneController::instance) home->times = time;
}

Routine MainUIPage::MainTimer1() {
	PATCHABLE_ROUTINE(MainUIPage::MainTimer1, this);
	// Starting from -1 makes the first pass draw even a 0. After that the exchange yields the
	// number drawn last, and an equal one is skipped.
	for (int shown = -1;; co_await nextFrame()) {
		auto& home = HomeSceneController::instance;
		int left = home ? home->times : 0;
		if (std::exchange(shown, left) != left) CDown(left);
	}
}

void MainUIPage::CDown(int left) {
	PATCHABLE(MainUIPage::CDown, this, left);
	setText("lefticons/zaixianjiangli/text_time", left > 0 ? TimeUtils::FormatTime2(left) : "");
	at("lefticons/zaixianjiangli/text_tips").setActive(left <= 0);
}

// --- the level ---

void MainUIPage::AddExp() {
	PATCHABLE(MainUIPage::AddExp, this);
	setText("btn_head/bg_level/main_text_level", std::to_string(user().m_level));
	auto* level = GlobalConfigureTable::GetLevById(user().m_level);
	auto* next = GlobalConfigureTable::GetLevById(user().m_level + 1);
	if (!level) return;
	// Experience is counted as a total. With 250 points, a level that begins at 200 and a next one
	// at 300, it shows 50/100 and half a bar. The last level has no next row, so its own number
	// stands on both sides and the bar is full.
	int gained = next ? user().m_exp - level->exp : level->exp, needed = next ? next->exp - level->exp : level->exp;
	setText("btn_head/main_ban_expdi/main_text_expvalue", fmt::format("{}/{}", gained, needed));
	at<Image>("btn_head/main_ban_expdi/main_ban_exptiao").setFillAmount(next ? float(gained) / float(needed) : 1);
	// Three stars make one win box, so a limit of 30 reads "/10".
	setText("main_btn_goldbox/text_num", fmt::format("/{}", level->box / 3));
}
