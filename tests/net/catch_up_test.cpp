/*
 * Checks that catching up with the server in the middle of something leaves the screen as it was.
 * Each Pastime prepares a player, opens a page and does something there; then every visible field
 * and list is disturbed, the screen is written down as text, CatchUp::Begin() is called and the
 * screen is written down again. The two texts must be equal, and the server must have been asked
 * in between. A separate test holds the request back during a fight.
 */
#include "widgets/catch_up.h"

#include "engine/platform/preferences.h"
#include "tests/net/all_pages.h"

// Whatever the player is doing when a day begins or an answer got lost, he goes on with it.
namespace {

struct Pastime {
	std::string name;  // of the page, then what is done there
	PageData data;
	// Left empty it is null, and the test then changes nothing.
	nlohmann::json has = {};  // the player, before
	Act act = {};
	// Run on the server before the page opens, for things that must have happened by then, such as
	// a letter that has come.
	std::function<void(Player&)> lived = {};
};
// GoogleTest finds this by its argument's namespace, so it must stay beside Pastime; otherwise a
// failure would print the raw bytes of the struct.
void PrintTo(const Pastime& pastime, std::ostream* out) {
	*out << pastime.name;
}

class CatchingUp : public AllPages, public testing::WithParamInterface<Pastime> {
protected:
	// Every list is scrolled, every field written into.
	void fiddle() {
		// Typed words and scroll positions are the first things to go when a page is built anew,
		// so both are moved away from where they start.
		std::vector<InputField*> fields;
		canvas.collect(fields);
		for (auto* field : fields)
			if (field->object().isActiveInTree()) field->setText("Wandering");
		std::vector<ScrollView*> lists;
		canvas.collect(lists);
		for (auto* list : lists)
			if (list->object().isActiveInTree()) list->setPosition({.5, .5});
		app->run(.3);
	}
	// All there is on the screen, but for the spark of a wand that moves, and where lists have been scrolled to.
	static std::string sight(const Object& part, const std::string& indent = "\n") {
		// One line for each object, one space deeper for each level, so a difference shows where
		// in the tree it is. A hidden child is left out with all below it.
		std::string all = indent + part.name();
		if (auto* text = part.get<Text>()) all += ": " + withoutClocks(text->text());
		// The distance is rounded to whole units, so tiny differences in a float don't count.
		if (auto* list = part.get<ScrollView>(); list && list->contentObject())
			all += fmt::format(" at {:.0f}", (list->contentObject()->localPosition() - Vec2 {}).length());
		for (auto* child : part.children())
			if (child->isActive() && child->name() != "spark") all += sight(*child, indent + " ");
		return all;
	}
};

TEST_P(CatchingUp, ChangesNothingOfWhatThePlayerIsDoing) {
	auto& pastime = GetParam();
	if (!pastime.has.is_null()) change(pastime.has);
	// The comma gives the lambda a value to return, as lived itself returns nothing.
	if (pastime.lived) onServer([&](Player& player) { return pastime.lived(player), 0; });
	Preferences::setInt("qh_" + OwnPlayer::user().m_uid, 1);  // the lobby has explained talents
	open();
	// "DailyTask_Card" opens DailyTask. Without an underscore find() gives npos, and substr()
	// takes the whole name.
	Object& page = show(pastime.name.substr(0, pastime.name.find('_')), pastime.data);
	if (pastime.act) pastime.act(*this, page);
	settled();
	fiddle();
	// Taken after fiddle(), so the disturbed state is what has to survive.
	std::string before = sight(canvas);
	int asked = server().count("/getdata");
	CatchUp::Begin();
	settled();
	app->run(.7);
	settled();
	// Without this the comparison would also pass if nothing had been fetched at all.
	EXPECT_GT(server().count("/getdata"), asked);
	EXPECT_EQ(before, sight(canvas));
	EXPECT_THAT(errors, testing::IsEmpty());
}

TEST_F(AllPages, AFightIsLeftInPeaceUntilItIsOver) {
	open();
	settled();
	int asked = server().count("/getdata");
	MatchFlags::isGame = true;
	CatchUp::Begin();
	// Time enough for a request to go out if the fight didn't hold it back.
	app->run(.3);
	RoomTest::settle(200);
	EXPECT_EQ(server().count("/getdata"), asked);
	MatchFlags::isGame = false;
	// Begin() isn't called again: the request from before must go out by itself once the fight is
	// over.
	EXPECT_TRUE(wait([&] { return server().count("/getdata") > asked; }));
}

// The list is built before any fixture exists, so a row may hold only data and functions to be run
// later, never an object of a page.
std::vector<Pastime> pastimes() {
	const std::string card = "QuestUIMainRichang/", awakening = "awaken_btn_kongzhiban/",
	                  fate = awakening + "awaken_ban_tianfu/", account = "tabcontrol/Panels/panel0/";
	// fiddle() writes over the name afterwards, so what is compared is the result of the search
	// with another text in the field.
	auto lookUp = [](AllPages& test, Object& page) {
		page.at<InputField>("bottom/input_uid").setText("Mo Wicket");
		test.press(page, "bottom/btn_find");
	};
	// A row reads name, data, has, act, lived, and what is left off at the end stays empty:
	// DailyTask_Words only opens its page with 3. EmailUIPage_Letter uses all five, as sendParcel
	// must bring the letter before besides() can look for it.
	return {
	    {"MainUIPage_RoomSizes", {}, {}, press("btn_main/btn_longxizhidi")},
	    {"BeginGameBtn_Kind", {}, {}, press("btn_kuanghuanshenyan")},
	    {"RoomUIPrepare_Outfits", 1, {}, openOutfits},
	    {"MagicGhostCabin_Outfits", {}, {}, openOutfits},
	    {"StoreUIPage_Outfit", 3, {}, inRow("ScrollPanel/SlidePanel", 0)},
	    {"StoreUIExchange_Goods",
	     {},
	     {},
	     then(press("btn_main/btn_05/btn_off"), inRow("Scroll View/ban_heikuang/Content", 0, "ban"))},
	    {"ProfiteerUIPage_Restock", {}, {}, press("profiteer_UI/profiteer_btn_shuaxin")},
	    {"GiftUIPage_MonthCard",
	     {},
	     {},
	     then(press("awaken_btn_kongzhibanQuan/awaken_btn_02"), inRow("ScrollPanel/SlidePanel", 0))},
	    {"DailyTask_Levels", 1, {}, press("QuestUIMainLevel/btn_change/btn_right")},
	    {"DailyTask_Card", 2, {}, press("QuestUIMainRichang/btn_quest (1)")},
	    {"DailyTask_Words", 3},
	    {"LivenessUIPage"},
	    {"AchievementUIPage_Next", {}, {}, press("desc/btn_next")},
	    {"PublicUISignInPage"},
	    {"SevenDaysUIPage_Day", {}, {}, inRow("ScrollPanel/SlidePanel", 2)},
	    {"PublicUIActivityPage_Code", 1},
	    {"PublicUIActivityPage_Notices", {}, {}, press("activity_button_02")},
	    {"PublicUIActivityPage_Partner", 9, {}, inRow("panel", 0, "jiebanxinxi"), during(9)},
	    {"EmailUIPage_Letter", {}, {}, besides("Parcel", ""), sendParcel},
	    {"PackageUIPage_Hero",
	     {},
	     {},
	     then(choose("Nell Saltmarsh"), press("ban_kuang/ban_heikuang_01/three", "ban_renwukuang/awaken_tu_renwubig"))},
	    {"CollectUIPage_Pet", 1, {}, then(choose("Professor Hoot"), press("ban_kuang/ban_heikuang_01/three"))},
	    {"DowerUIPage_Wash",
	     {},
	     {},
	     press({"ban_xiangqing/btn_danci", "AwakenUIQianghua", "HeroGenius_tu_tianfu/btn_xidian"})},
	    {"AwakenUIPage_Bonuses", 0, pip(0), press(awakening + "awaken_ban_shuxing/awaken_btn_jinjieanniu")},
	    {"AwakenUIPage_Fate", 0, pip(3),
	     press({awakening + "awaken_btn_tianfuanniu_02", fate + "awaken_tu_fazhan/slot_2",
	            fate + "awaken_btn_mingyunbianzhi"})},
	    {"MemoirUIPage_Diary", "Pip Tallow:True", {}, tab("btn_riji"), liveADay},
	    {"AstrologyUIPage2_Box", {}, things({{100175, 6}}, 1), press("BoxChangeSwitch/box_01/ban")},
	    {"FriendUIPage_Chosen", {}, {}, besides("Mo Wicket", "select")},
	    {"FriendUIPage_Mutual", {}, {}, press("bottom/btn_friend")},
	    {"FriendUIPage_Search", {}, {}, lookUp},
	    {"HomeUIPage", "8003"},
	    {"InfoUIPage_Name", 0, {}, press(account + "btn_nameedit")},
	    {"InfoUIPage_Ranks", 1, {}, press("tabcontrol/Panels/panel1/tabcontrol/Tabs/tab7")},
	    {"RankUIPage_Wins", {}, {}, press("btn_main/btn_paihang_03")},
	    {"MainUIUPQuest_Ahead", {}, {{"userData", {{"isStrong", 0}}}}, press("next")},
	};
}

// The names become parts of test names, so each must be unique and have only letters, digits and
// underscores.
INSTANTIATE_TEST_SUITE_P(Pages, CatchingUp, testing::ValuesIn(pastimes()), [](auto& info) { return info.param.name; });

}  // namespace
