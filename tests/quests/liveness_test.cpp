/*
 * Checks the page of daily tasks with its chests, the achievements page and a popup list of goods.
 * Deeds are counted on the server with did, and a page learns of them when it is opened, so the
 * deeds come before openPage. Claims go through the pages' buttons and are checked by the coins on
 * the server as well as by the texts and marks on the page. The guide test also changes global
 * tutorial state and has to put it back.
 */
#include "engine/platform/preferences.h"
#include "events/events.h"
#include "quests/achievement_ui_page.h"
#include "quests/liveness_ui_page.h"
#include "quests/public_ui_task_page.h"
#include "tests/quests/quests_fixture.h"
#include "tutorial/tutorial.h"

namespace {

struct LivenessTest : QuestsTest {
	// The page is there before its numbers are, so the progress text is waited for; the short run
	// after it gives the rows time to be laid out.
	void openPage() {
		UIPage::ShowPage<LivenessUIPage>();
		answered(day().at<Text>("Speed_of_progress/liveness/Text"));
		app->run(.3);
	}
	Object& day() { return canvas.at("Home/MainUILiveness(Clone)"); }
	// The row of a task, by its place in the table.
	Object& task(size_t index) {
		// The list builds rows only around what can be seen, so a row further off is null until it
		// is scrolled to and a few frames have run. Take the row anew after scrolling instead of
		// keeping the reference.
		auto& rows = *day().at("Plane/conect").get<RowsView>();
		if (!rows.rowOf(index)) rows.ScrollTo(index), app->run(.1);
		return *rows.rowOf(index);
	}
	void tapTask(size_t index) { task(index).at<Button>("btn_lingqu").click(); }
};

TEST_F(LivenessTest, TasksLeadToTheirPagesAndFeedTheFire) {
	openPage();
	EXPECT_EQ(task(1).at<Text>("text_name").text(), "Win a duel (0/1)");
	save("liveness_new");
	tapTask(3);  // say something
	ASSERT_TRUE(wait([&] { return canvas.find("Home/QuestUIMain(Clone)") && sees("QuestUIMainHudong"); }));
	UIPage::ClosePage();

	// Two tasks are worth a chest.
	onServer([](Player& player) { player.did("win"), player.did("chat"), player.did("fight", 2); });
	// Winning and talking are done and are worth 30 together, while fighting stands at 2 of 3 and
	// adds nothing yet. That is enough for the first chest and not for the second.
	open();
	EXPECT_EQ(text("btn_liveness/num"), "30") << "the lobby knows it too";
	openPage();
	EXPECT_EQ(task(0).at<Text>("text_name").text(), "Fight three duels (2/3)");
	EXPECT_EQ(day().at<Text>("Speed_of_progress/liveness/Text").text(), "30");
	EXPECT_TRUE(day().at("Speed_of_progress/liveness/obj0/xiaohongdian").isActive());
	EXPECT_FALSE(day().at("Speed_of_progress/liveness/obj1/xiaohongdian").isActive());
	save("liveness");

	int before = owned(coins);
	tapTask(1);
	EXPECT_TRUE(gotReward());
	EXPECT_EQ(owned(coins), before + 200);
	for (int taps = 0; taps < 2; ++taps) day().at<Button>("Speed_of_progress/liveness/obj0/icon").click();
	day().at<Button>("Speed_of_progress/liveness/obj1/icon").click();
	EXPECT_TRUE(gotReward());
	ASSERT_TRUE(wait([&] { return day().at("Speed_of_progress/liveness/obj0/tips").isActive(); }));
	// 200 from the task and 200 from the first chest. The second click on that chest and the one
	// on the chest out of reach have paid nothing.
	EXPECT_EQ(owned(coins), before + 400);
	EXPECT_EQ(task(1).at<Text>("btn_lingqu/Text").text(), textOf("PublicUIactivityPage_yiLingQu"));
	save("liveness_claimed");
}

TEST_F(LivenessTest, WhoComesBackFromATaskFindsItDone) {
	registerEvents();
	openPage();
	tapTask(5);
	ASSERT_TRUE(wait([&] { return canvas.find("PopupRoot/PublicUISignInPage(Clone)"); }));
	Object& calendar = canvas.at("PopupRoot/PublicUISignInPage(Clone)/content");
	// The day can be claimed only once the calendar has heard from the server, so clicking earlier
	// would do nothing.
	ASSERT_TRUE(wait([&] { return calendar.at("day_group/day_item0/img_active").isActive(); }));
	calendar.at<Button>("day_group/day_item0").click();
	EXPECT_TRUE(gotReward());
	calendar.at<Button>("btn_back").click();
	ASSERT_TRUE(day().isActiveInTree());
	// The page was open all the time beneath the popup, so it has to ask again by itself. The task
	// is now ready to be claimed, not claimed yet.
	EXPECT_TRUE(wait([&] { return task(5).at<Text>("btn_lingqu/Text").text() == textOf("global_lingQu"); }));
}

TEST_F(LivenessTest, ATaskOfAHigherLevelSaysSo) {
	change({{"userData", {{"level", 4}}}});
	open();
	openPage();
	tapTask(7);
	// Each notice ends with a bar in what told returns, so this also shows that there was just
	// one.
	EXPECT_EQ(told(), "Opens at level 5|");
	EXPECT_TRUE(day().isActiveInTree());
}

TEST_F(LivenessTest, ItsGuideTakesNothingFromTheTutorial) {
	// Whether the guide was seen is kept for each player, so the key ends with his uid.
	std::string seen = "pref_val_liveness" + SavedData::s_instance->m_user.m_uid;
	GlobalVariables::guidetype = 0;
	// 12 stands for a place in the main tutorial. The guide of this page borrows the same
	// variable, shows as 199 meanwhile, and has to give the 12 back.
	GlobalVariables::guide = 12;
	// Runs only while the tutorial isn't registered, so it has to come before registerTutorial.
	if (!ComponentClass::find("AllGuide")) {
		openPage();
		EXPECT_EQ(GlobalVariables::guide, 12);
		EXPECT_EQ(Preferences::getInt(seen), 0) << "a build with a tutorial explains it later";
	}
	registerTutorial();
	// The guide can end in two ways, by leaving the page or by tapping through it, and both must
	// restore the tutorial. The mark is cleared each time, or the second round would show no
	// guide.
	for (bool left : {true, false}) {
		Preferences::setInt(seen, 0);
		openPage();
		EXPECT_EQ(GlobalVariables::guide, 199);
		EXPECT_TRUE(canvas.find("PopupRoot/homeGuide(Clone)"));
		if (left) UIPage::ClosePage();
		for (int taps = 0; !left && taps < 8; ++taps)
			app->run(.1), screen.tap(Vec2 {});  // the first shows the whole line
		app->run(.1);
		EXPECT_EQ(GlobalVariables::guide, 12) << left;
		EXPECT_FALSE(canvas.find("PopupRoot/homeGuide(Clone)"));
	}
	openPage();
	EXPECT_EQ(GlobalVariables::guide, 12) << "only once";
	// The variable is global, so a 12 left here would follow into other tests.
	GlobalVariables::guide = 0;
}

// --- achievements ---

struct AchievementsTest : QuestsTest {
	void openPage() {
		UIPage::ShowPage<AchievementUIPage>();
		answered(page().at<Text>("desc/bg_progress/tx_progress"));
		app->run(.3);
	}
	Object& page() { return canvas.at("Home/AchieveUIPage(Clone)"); }
	// Unlike task this doesn't scroll, so it serves only for lines that are in view.
	Object& line(size_t index) { return *page().at("bg_panel/panel/Content").get<RowsView>()->rowOf(index); }
	std::string title() { return page().at<Text>("desc/tx_title").text(); }
	std::string progress() { return page().at<Text>("desc/bg_progress/tx_progress").text(); }
	void press(std::string_view button) { page().at<Button>("desc/" + std::string(button)).click(); }
	// Lit means that a step of the line waits to be claimed, chosen that its description is shown;
	// a line can be one without the other.
	bool isLit(size_t index) { return line(index).at("achiece_dh_light").isActive(); }
	bool isChosen(size_t index) { return line(index).at("img_active").isActive(); }
};

TEST_F(AchievementsTest, WhatWasReachedIsClaimedStepByStep) {
	// Six kills reach the first two steps but not the third, which asks for 10.
	onServer([](Player& player) { player.did("kill", 6); });
	openPage();
	EXPECT_EQ(title(), "Peacemaker·I");
	EXPECT_EQ(progress(), "6/1");
	EXPECT_TRUE(isLit(0));
	EXPECT_FALSE(isLit(1));
	save("achievements");
	int before = owned(coins);
	press("btn_get");
	press("btn_next");  // the next tap doesn't change what is claimed
	EXPECT_TRUE(gotReward());
	EXPECT_EQ(owned(coins), before + 100);
	EXPECT_EQ(title(), "Peacemaker·II");
	// The button is shut until the page has taken in the first claim, so pressing earlier would do
	// nothing.
	ASSERT_TRUE(wait([&] { return page().at<Button>("desc/btn_get").isInteractable(); }));
	app->run(.2);
	press("btn_get");
	EXPECT_TRUE(gotReward());
	ASSERT_TRUE(wait([&] { return !isLit(0); })) << "nothing is left to claim";
	EXPECT_EQ(title(), "Peacemaker·III");
	EXPECT_EQ(progress(), "6/10");
	press("btn_get");
	ASSERT_TRUE(wait([&] { return !told().empty(); }));
	EXPECT_EQ(told(), codeText(1039) + "|");
	press("btn_front");
	EXPECT_EQ(page().at<Text>("desc/btn_get/img_text").text(), textOf("PublicUIactivityPage_yiLingQu"));
	EXPECT_FALSE(page().at<Button>("desc/btn_get").isInteractable());
	save("achievements_claimed");
}

TEST_F(AchievementsTest, NoneIsClaimedBeforeTheOneBeforeIt) {
	onServer([](Player& player) { player.did("kill", 30); });
	// Step 3 is refused until 1 and 2 are claimed, although 30 kills have reached it. 11 is
	// refused with the same code and stays so.
	for (auto [id, code] : {std::pair(3, 1039), {1, 200}, {3, 1039}, {2, 200}, {3, 200}, {11, 1039}})
		EXPECT_EQ(codeOf("/achievereward", {{"sid", id}}), code) << id;
	// Earlier this wasn't so.
	for (auto& [claimed, next] : {std::pair(nlohmann::json {3, 1, 2}, "Peacemaker·IV"), {{3, 1}, "Peacemaker·II"}}) {
		// Written past the check of the order. The first step missing is the one shown: 3, 1, 2
		// leads to IV, while 3, 1 leads back to II.
		onServer([done = claimed](Player& player) { return player.notes("achievements") = done; });
		openPage();
		EXPECT_EQ(title(), next);
		EXPECT_TRUE(isLit(0));
	}
}

TEST_F(AchievementsTest, ALineShowsWhereItsLastClaimLeads) {
	struct Case {
		std::string finish;
		int hold;
		const char* shown;
		bool lit, claimed;
	};
	// The last number in finish decides, not the highest: 3,1,2 ends with 2 and shows III, which
	// is claimed already, while 1,2,3 ends with 3 and shows IV. After the tenth there is no
	// further step, so X stays.
	for (auto& [finish, hold, shown, lit, claimed] : {Case {"", 0, "Peacemaker·I", false, false},
	                                                  {"3,1,2", 25, "Peacemaker·III", false, true},
	                                                  {"1,2,3", 25, "Peacemaker·IV", true, false},
	                                                  {"1,2,3,4,5,6,7,8,9,10", 3000, "Peacemaker·X", false, true}}) {
		server().script("/achieve",
		                {.answer = {{"achieve", {{{"sid", 1}, {"type", 3}, {"hold", hold}, {"finish", finish}}}}}});
		openPage();
		line(0).get<Button>()->click();
		EXPECT_EQ(title(), shown) << finish;
		EXPECT_EQ(isLit(0), lit) << finish;
		EXPECT_EQ(!page().at<Button>("desc/btn_get").isInteractable(), claimed) << finish;
	}
	press("btn_next");
	EXPECT_TRUE(isChosen(1));
	EXPECT_FALSE(isChosen(0));
	// Twelve presses are more than the ten steps of the line, so the surplus ones must stop at the
	// first.
	for (int i = 0; i < 12; ++i) press("btn_front");
	EXPECT_EQ(title(), "Peacemaker·I");
}

TEST_F(AchievementsTest, AListOfGoodsTellsTheirNames) {
	UIPage::ShowPage<PublicUITaskPage>();
	auto* page = UIPage::registered<PublicUITaskPage>();
	for (auto name : {"A hat", "Another hat"}) {
		ValStore row;
		row.name = name;
		page->CreateItem(row);
	}
	app->run(.1);
	savePage(screen, "goods_list");
	// Both rows have the same name, so the path finds the first of them and the notice must name
	// the first hat.
	EXPECT_TRUE(screen.tap("PopupRoot/PublicUITaskPage(Clone)/content/list/rows/item(Clone)"));
	EXPECT_EQ(canvas.at<Text>("Home/Notice(Clone)/content/Text").text(), "A hat");
	EXPECT_TRUE(screen.tap("PopupRoot/PublicUITaskPage(Clone)/content/btn_back"));
	EXPECT_FALSE(page->isActive());
}

}  // namespace
