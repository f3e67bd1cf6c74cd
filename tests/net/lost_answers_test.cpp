/*
 * Takes every place in a table through the same course, once for each length of time that the API
 * is gone. The player is prepared on the server, the page opened and the deed done; its answer is
 * cut and the client has to send it again. Then three things must agree: how often the server has
 * acted, the balances on both sides, and what the page shows compared with the same page opened
 * afresh. places() is the table; the small functions before it build the steps that its rows are
 * made of.
 */
#include "quests/daily_task.h"
#include "shop/store_ui_exchange.h"
#include "shop/store_ui_item.h"
#include "tests/net/all_pages.h"

// Every page that pays or claims, with the answer cut after the server has acted, and the API gone for a while after
// that.
namespace {

using json = nlohmann::json;

struct Place {
	std::string name;  // of the page, then what is done there
	// Also the key under which the server counts this player's deeds.
	std::string api;
	PageData data;
	json has;  // the player, before
	// For what depends on the day or on the server's own bookkeeping; runs on the server's player
	// before the game is opened.
	std::function<void(Player&)> lived;
	Act act;
	std::string about = {};  // the part of the page that has to be true; empty: all of it
	Act way = {};            // to what is shown there
	int deeds = 1;           // that follow from the first, when the page hears of it

	// "StoreUIPage_Goods" gives "StoreUIPage". Several rows may thus use one page and still have
	// names of their own.
	std::string page() const { return name.substr(0, name.find('_')); }
};
// GoogleTest finds this by its name and prints the place's name in a failure instead of the bytes
// of the struct.
void PrintTo(const Place& place, std::ostream* out) {
	*out << place.name;
}

class LostAnswers : public AllPages, public testing::WithParamInterface<std::tuple<Place, double>> {
protected:
	// Used for the first look and for the fresh one at the end, so that both reach the same view
	// by the same way.
	Object& show(const Place& place) {
		Object& page = AllPages::show(place.page(), place.data);
		if (place.way) place.way(*this, page);
		settled();
		return page;
	}
	// Rewards may have opened a window of their own. It is closed so that it doesn't lie over the
	// page that is compared.
	void closeNews() {
		for (auto name : {"PublicUIRewardPage", "EmailUIRewardPage"})
			if (auto* news = UIPage::registered(name); news && news->gameObject) news->Hide();
		app->run(.1);
	}
};

TEST_P(LostAnswers, CostNothingTwiceAndLeaveThePageTrue) {
	auto& place = std::get<0>(GetParam());
	// The parameter is in the game's shortened seconds: with Changes::second at .02, 30 of them
	// are .6 real ones.
	double away = std::get<1>(GetParam()) * Changes::second;
	if (!place.has.is_null()) change(place.has);
	// onServer() hands back what the function returns. lived returns nothing, so the comma
	// supplies a 0.
	if (place.lived) onServer([&](Player& player) { return place.lived(player), 0; });
	open();
	Object& page = show(place);
	auto done = [&] { return onServer([&](Player& player) { return player.done[place.api]; }); };
	// Taken after the page is open, because opening it may use the same API.
	int before = done(), asked = server().count(place.api);
	// Has to be in place before the deed, whose first post is the one to be cut.
	server().script(place.api, {.drop = true, .times = 1, .away = away});
	place.act(*this, page);
	// Two more than before: the post whose answer was cut and at least one repetition.
	ASSERT_TRUE(wait([&] { return server().count(place.api) >= asked + 2; }));
	settled();
	RoomTest::settle(int(1000 * away) + 250);  // who gave up after two posts asks how things stand, every ten seconds
	closeNews();
	settled();
	EXPECT_GE(done(), before + 1);
	// More than one deed is allowed only where the row says that another follows from the first; a
	// repetition that was carried out again would exceed it.
	EXPECT_LE(done(), before + place.deeds);
	// What the client believes to own against what the server has for the same player.
	for (int currency : {100042, 100043, 100044, 100182, 100621, 100860, 100861, 100862, 100874})
		EXPECT_EQ(OwnPlayer::balance(currency), onServer([&](Player& player) { return player.owned(1, currency); }))
		    << currency;

	// The answer may have rebuilt the page or changed what is selected, so the way is gone once
	// more before looking.
	if (place.way) place.way(*this, page);
	auto seen = look(page.at(place.about));
	// The old page has to be gone before show() makes a new one from the player's present state. A
	// difference means that the page was left with something outdated.
	page.destroy();
	app->run(.1);
	EXPECT_EQ(seen, look(show(place).at(place.about))) << "as one who comes back sees it";
	EXPECT_THAT(errors, testing::IsEmpty());
}

// --- the places ---

void buyPoints(AllPages& test, Object& page) {
	// The item is looked for by its name, so the order of the goods doesn't matter; if it isn't on
	// sale, the test fails here.
	std::vector<StoreUIItem*> goods;
	page.collect(goods);
	for (auto* item : goods)
		if (item->valStore.name == "Talent Points") return test.press(item->object(), "");
	FAIL();
}
void watch(AllPages& test, Object&) {  // the wheel turns
	test.run(8);
}
// In the pop-up that sells in any number.
void buyFast(AllPages& test, Object&) {
	test.press(test.canvas.at("PopupRoot/StoreUIFast(Clone)/ban"), "btn_goumai");
}
std::function<void(Player&)> did(std::initializer_list<std::pair<std::string, int>> deeds) {
	// The list is copied into a vector because the array behind an initializer_list is gone by the
	// time the server calls this.
	return [deeds = std::vector(deeds)](Player& player) {
		for (auto& [deed, times] : deeds) player.did(deed, times);
	};
}
// Leaves the player with a card already turned and a win counted, so that the quest's reward can
// be claimed without a game.
void turnCard(Player& player) {
	player.today("quests")["1"] = {{"row", 2}, {"from", 0}, {"isFlipped", true}};
	player.did("win");
}

std::vector<Place> places() {
	const std::string card = "QuestUIMainRichang/", event = "panel/", shelf = "ScrollPanel/SlidePanel",
	                  letter = "ban_youjianxiangqing", awakening = "awaken_btn_kongzhiban/",
	                  fate = awakening + "awaken_ban_tianfu/", firstOption = "/awaken_dh_xuanze_01/awaken_tu_icon";
	// Each row follows the order of the fields in Place. An empty {} in the middle means no page
	// data, nothing given beforehand or nothing lived through; a row may stop after its act, and
	// then the whole page is compared and one deed allowed.
	return {
	    {"StoreUIPage_Goods", "/goodsbuy", 2, {}, {}, buyPoints},
	    {"StoreUIExchange_Goods",
	     "/exchange",
	     4,
	     {},
	     {},
	     then(inRow("Scroll View/ban_heikuang/Content", 0, "ban"), buyFast)},
	    {"ProfiteerUIPage_Goods", "/goodsbuy", {}, {}, {}, press("profiteer_UI/bag2"), "profiteer_UI"},
	    {"ProfiteerUIPage_Restock",
	     "/refreshprofiteer",
	     {},
	     {},
	     {},
	     press("profiteer_UI/profiteer_btn_shuaxin", "MoveFriendUIPage/content/btn_confirm"),
	     "profiteer_UI"},
	    {"GiftUIPage_Pass", "/goodsbuy", {}, {}, {}, then(inRow(shelf, 2), press("StoreUIPackage/btn_goumai"))},
	    {"GiftUIPage_Trolley",
	     "/goodsbuy",
	     {},
	     {},
	     [](Player& player) { player.notes("giftPoints") = 12; },
	     press("YuekaRewords/btn_goumai")},
	    {"LuckGift_Bag",
	     "/goodsbuy",
	     {},
	     {},
	     [](Player& player) {
		     // The bags began three days ago, so there is something to take today.
		     player.notes("luckyBags") = {{"since", ServerClock::dayNumber() - 3}};
	     },
	     inRow("StoreUIPackage/Plane/Connect", 0, "btn_goumai")},
	    {"DailyTask_QuickSale",
	     "/quickshop",
	     2,
	     {},
	     {},
	     [](AllPages& test, Object& page) {
		     // Opens the quick sale directly, with the page's SetData as what is to be called
		     // afterwards.
		     StoreFastPanel::Offer(2, {UIPage::registered<DailyTask>(), &DailyTask::SetData});
		     buyFast(test, page);
	     }},
	    {"DailyTask_Turn", "/dailyreward", 2, {}, {}, press(card + "btn_quest/btn_mianfei")},
	    {"DailyTask_Quest", "/dailyreward", 2, {}, turnCard, press(card + "rankreward/button_lingqu")},
	    {"DailyTask_Level", "/dailyreward", 1, {}, {}, press("QuestUIMainLevel/Huadong/ItemsPlane/ban_item1")},
	    {"DailyTask_Cat",
	     "/dailyreward",
	     3,
	     {},
	     [](Player& player) { player.notes("catGames") = {"cat1"}; },
	     [](AllPages&, Object&) { UIPage::registered<DailyTask>()->CatGame(20); }},
	    {"LivenessUIPage_Task",
	     "/livenessreward",
	     {},
	     {},
	     did({{"win", 1}}),
	     besides("Win a duel (1/1)", "btn_lingqu")},
	    {"LivenessUIPage_Chest",
	     "/livenessreward",
	     {},
	     {},
	     did({{"win", 1}, {"chat", 1}}),
	     press("Speed_of_progress/liveness/obj0/icon")},
	    {"AchievementUIPage_Step", "/achievereward", {}, {}, did({{"kill", 1}}), press("desc/btn_get")},
	    {"PublicUISignInPage_Day", "/signin", {}, {}, {}, press("content/day_group/day_item0")},
	    {"PublicUISignInPage_Days",
	     "/signinadd",
	     {},
	     {},
	     [](Player& player) {
		     // Ten days are counted and none of their rewards taken, which leaves an earlier day
		     // to be claimed.
		     player.notes("signin") = {{"days", 10}, {"last", ""}, {"taken", json::array()}};
	     },
	     inRow("content/Panels/Viewport/Content", 1)},
	    {"SevenDaysUIPage_Task", "/magicreward", {}, {}, did({{"fight.1", 1}}), press("DataForDeal/lingqu")},
	    {"SevenDaysUIPage_Gift",
	     "/goodsbuy",
	     {},
	     {},
	     [](Player& player) {
		     // Six days back makes today the seventh, counting the first day as one.
		     player.notes("firstWeek") = {{"since", ServerClock::dayNumber() - 6}, {"days", json::object()}};
	     },
	     press("DataForDeal/lingqu")},
	    {"PublicUIActivityPage_Wheel", "/activereward", 3, {}, during(3), then(inRow("panel", 0, "button_01"), watch)},
	    {"PublicUIActivityPage_Levels", "/activereward", 5, {}, during(5), inEvent(2, "button_lingqu")},
	    {"PublicUIActivityPage_City",
	     "/activereward",
	     7,
	     {},
	     during(7),
	     inEvent(1),
	     "panel/activity_quanfutiaozhan(Clone)/rewardlist"},  // the city fights on meanwhile
	    {"PublicUIActivityPage_FreeDraw",
	     "/activereward",
	     8,
	     {},
	     during(8),
	     inRow("panel", 0, "button_free/button_03")},
	    {"PublicUIActivityPage_Tickets",
	     "/activereward",
	     11,
	     {},
	     during(11),
	     then(inRow("panel", 0, "button_01"), watch)},
	    {"PublicUIActivityPage_Code",
	     "/activereward",
	     1,
	     {},
	     {},
	     [](AllPages& test, Object& page) {
		     Object& layout = *page.at("panel").child(0);
		     // The code has to be in the field before the button is pressed, as it would be when
		     // typed in.
		     layout.at<InputField>("InputField").setText("teatime");
		     test.press(layout, "lingqujiangli");
	     },
	     "activitylist"},
	    {"PublicUIActivityPage_Partner",
	     "/activereward",
	     9,
	     {},
	     during(9),
	     then(inRow("panel", 0, "jiebanxinxi"),
	          [](AllPages& test, Object& page) {
		          test.press(*page.at("panel").child(0)->at("shouyao/background_03/friendlist/slidepanel").child(1),
		                     "btn_refresh");
	          })},
	    {"EmailUIPage_One",
	     "/emailreward",
	     {},
	     {},
	     sendParcel,
	     press(letter + "/btn_get"),
	     letter,
	     besides("Parcel", "")},
	    {"EmailUIPage_All", "/emailreward", {}, {}, sendParcel, press("btn_getlrewards")},
	    {"PackageUIPage_Hero",
	     "/synthetize",
	     {},
	     things({{203, 20}}),
	     {},
	     besides("Nell Saltmarsh", "btn_hecheng", 3),
	     mages,
	     choose("Nell Saltmarsh")},
	    {"PackageUIPage_Lineup", "/changecast", {}, {}, {}, press("kuaijiezhenrong/btn_two/off"), "kuaijiezhenrong"},
	    {"CollectUIPage_Pet",
	     "/synthetize",
	     1,
	     things({{322, 20}}),
	     {},
	     besides("Professor Hoot", "btn_hecheng", 3),
	     mages,
	     choose("Professor Hoot")},
	    {"CollectUIPage_Companion",
	     "/equipment",
	     3,
	     {},
	     {},
	     besides("Soot", "ban_shangzhen", 3),
	     mages,
	     choose("Soot")},
	    {"DowerUIPage_Talent", "/genius", {}, {}, {}, press("ban_xiangqing/btn_danci"), "HeroGenius_tu_tianfu"},
	    {"DowerUIPage_Wash",
	     "/wash",
	     {},
	     {},
	     {},
	     press({"ban_xiangqing/btn_danci", "AwakenUIQianghua", "HeroGenius_tu_tianfu/btn_xidian", "wash/btn_wash1"}),
	     "HeroGenius_tu_tianfu"},
	    {"AwakenUIPage_Level",
	     "/upgrade",
	     0,
	     pip(0),
	     {},
	     press({awakening + "awaken_ban_shuxing/awaken_btn_jinjieanniu", "AwakenUIDrop2(Clone)" + firstOption}),
	     "awaken_ban_titel"},
	    {"AwakenUIPage_Fate",
	     "/fate",
	     0,
	     pip(3),
	     {},
	     press({fate + "awaken_tu_fazhan/slot_2", fate + "awaken_btn_mingyunbianzhi",
	            "AwakenUIMingyun(Clone)/content/btn_confirm", "AwakenUIDrop2(Clone)" + firstOption}),
	     fate + "awaken_tu_fazhan",
	     tab(awakening + "awaken_btn_tianfuanniu_02")},
	    {"AwakenUIPage_Meditation",
	     "/meditation",
	     0,
	     pip(7),
	     {},
	     press({awakening + "awaken_ban_juexingOff/awaken_btn_minxiang", "AwakenUIDrop(Clone)" + firstOption,
	            "AwakenUIDrop(Clone)" + firstOption}),
	     awakening,
	     tab(awakening + "awaken_btn_tianfuanniu_03")},
	    {"MemoirUIPage_Diary",
	     "/receive",
	     "Pip Tallow:True",
	     {},
	     liveADay,
	     inRow("riji_yemian/ban_rijis", 0, "tu_item/Button"),
	     "riji_yemian",
	     tab("btn_riji")},
	    {"AstrologyUIPage2_Open",
	     "/unbox",
	     {},
	     things({{100175, 6}}, 1),
	     [](Player& player) {
		     // An opening that began at 0 is long over, so the box can be opened at once. This row
		     // allows two deeds.
		     player.notes("starBoxes")["openings"] = {{"100175", {{"mode", 1}, {"since", 0}}}};
	     },
	     then(press("BoxChangeSwitch/box_01/btn_lijikaixiang"), watch),
	     "BoxChangeSwitch",
	     {},
	     2},
	    {"AstrologyUIPage2_Begin",
	     "/unbox",
	     {},
	     things({{100175, 6}}, 1),
	     {},
	     press("BoxChangeSwitch/box_01/ban", "BoxChangeSwitch/box_01/btn_jiesuokaixiang")},
	    {"AstrologyUIPage2_Chest",
	     "/unbox",
	     {},
	     {},
	     [](Player& player) {
		     // Goes back to this week's Monday: on a Wednesday weekday() is 3, so two days are
		     // taken off. Points from another week would not belong to the chest that is pressed.
		     player.notes("starBoxes")["week"] = {{"monday", ServerClock::dayNumber() - (ServerClock::weekday() - 1)},
		                                          {"points", 200}};
	     },
	     press("horoscopeUIReword/rewords/01/box")},
	    {"MainUIPage_WinBox",
	     "/unbox",
	     {},
	     {{"mflsbox", {{{"Surplus", 4}, {"boxnum", 3}}}}},
	     {},
	     press("main_btn_goldbox")},
	    {"RoomUIPrepare_Outfit",
	     "/synthetize",
	     1,
	     things({{401, 30}}),
	     {},
	     besides("Chimney Sweep Pip", "btn/btn_hecheng"),
	     "HeroUIhuanfu(Clone)",
	     openOutfits},
	    {"MagicGhostCabin_Outfit",
	     "/synthetize",
	     {},
	     things({{401, 30}}),
	     {},
	     besides("Chimney Sweep Pip", "btn/btn_hecheng"),
	     "HeroUIhuanfu(Clone)",
	     openOutfits},
	    {"FriendUIPage_Follow",
	     "/addfriends",
	     {},
	     {},
	     {},
	     [](AllPages& test, Object& page) {
		     std::vector<Button*> buttons;
		     page.collect(buttons);
		     // Several buttons may bear this name, some on tabs that are hidden; the first one
		     // that is on show is pressed.
		     for (auto* button : buttons)
			     if (button->object().isActiveInTree() && button->object().name() == "btn_adduser")
				     return test.press(button->object(), "");
		     FAIL();
	     },
	     {},
	     tab("tabcontrol/Tabs/tab1")},
	    {"HomeUIPage_Follow", "/addfriends", "8003", {}, {}, press("desc/btn_follow")},
	    {"InfoUIPage_Name",
	     "/newuser",
	     0,
	     {},
	     {},
	     [](AllPages& test, Object& page) {
		     Object& account = page.at("tabcontrol/Panels/panel0");
		     test.press(account, "btn_nameedit");
		     // The player's own id makes the name different in each run, as the rows are played
		     // several times and a name could be taken.
		     account.at<InputField>("InputName/text_info/input_uid").setText("Juniper " + OwnPlayer::user().m_uid);
		     test.press(account, "InputName/btn_goumai");
	     }},
	};
}

// Every place is combined with every absence: back almost at once, after one second, and after 30,
// when more than one repetition may fail.
INSTANTIATE_TEST_SUITE_P(Pages, LostAnswers, testing::Combine(testing::ValuesIn(places()), testing::Values(.1, 1, 30)),
                         [](auto& info) {
	                         // A test's name may hold only letters, digits and underscores, hence
	                         // whole milliseconds in place of .1: "StoreUIPage_Goods_100ms". They
	                         // are the shortened ones, not real time.
	                         return fmt::format("{}_{}ms", std::get<0>(info.param).name,
	                                            int(std::get<1>(info.param) * 1000));
                         });

}  // namespace
