/*
 * Follows the guides that come after the first duels: advice, signing in, the first week, the
 * day's fire, the garden and the talents. Stages 13 to 16 are left for good once they are
 * reported, while 199, 200 and 201 are explanations that borrow G::guide and give back the stage
 * from before. What an account has been shown is kept in the preferences. The first group of tests
 * walks each guide through at three widths, the second breaks in with closed pages, lost answers
 * and missing goods.
 */
#include "devserver/ledger.h"
#include "tests/tutorial/home_guide_fixture.h"
#include "widgets/help_ui_panel.h"

namespace {

using G = GlobalVariables;

struct LaterGuides : GuidedTest {
	LaterGuides() { server.players.stateTemplate["userData"]["isStrong"] = 0; }
	// Makes the condition for followUntil. The stage is captured by value, since the lambda
	// outlives this call.
	auto past(int stage) {
		return [=] { return G::guide != stage; };
	}
	void change(std::function<void(Player&)> how) {
		std::lock_guard hold(server.players.lock);
		server.players.each(how);
	}
	// The key is a prefix with the account's id behind it, so accounts on one device don't share
	// what they have seen.
	static bool hasSeen(const std::string& what) {
		return Preferences::getInt(what + SavedData::s_instance->m_user.m_uid) == 1;
	}
	// Brings a player of stage 17 to the beginning of the garden's guide, and is false when it
	// doesn't begin. The order matters: the template before he arrives, the goods only after the
	// lock has sprung, and then the lobby once more, which starts 200.
	bool opensGarden(bool canAwaken = true) {
		server.players.stateTemplate["userData"]["isStrong"] = 1;
		arrive(17);
		if (!waitFor([] { return hasSeen("swz_"); })) return false;  // Last Light's lock springs first
		change([&](Player& player) {
			if (canAwaken)
				receive(player, goodsOf("2:502:2;2:504:1;2:505:1;2:202:5"));
			else
				player.state["userData"]["guideAwaken"] = 1;  // he has spent it since
		});
		UIPage::ShowPage("MainUIPage");
		return waitFor([] { return G::guide == 200; });
	}
	const std::string advice = "PopupRoot/MainUIUpQuest(Clone)";
};

// --- from beginning to end, for looking at on narrow and wide screens ---

struct OnEveryScreen : LaterGuides, testing::WithParamInterface<int> {
	// Set before the test body runs, so that the client starts with this width.
	OnEveryScreen() { window.width = GetParam(); }
};

TEST_P(OnEveryScreen, FromTheAdviceToADuel) {
	arrive(13);
	change([](Player& player) { player.did("fight.1"); });
	EXPECT_TRUE(followUntil(past(13), "stronger"));
	// The last parts of the lit paths, one to a line. A single substring therefore checks the
	// order, and that nothing else was lit in between.
	EXPECT_THAT(seen, testing::HasSubstr("go\nbtn_kaishi\nbtn_mofaliansai\nbtn_kaishi\nawaken_dh_jinjiea"));
}

TEST_P(OnEveryScreen, OnceMoreToADuel) {
	arrive(14);
	EXPECT_TRUE(followUntil(past(14), "duel"));
	EXPECT_THAT(seen, testing::HasSubstr("main_dh_rongyaoduijue\nawaken_dh_jinjiea"));
	EXPECT_TRUE(waitFor([&] { return isShown("Home/RoomUIMatch(Clone)"); }));
}

TEST_P(OnEveryScreen, SigningInAndTheFirstWeek) {
	arrive(15);
	EXPECT_TRUE(followUntil(past(15), "signin"));
	EXPECT_THAT(seen, testing::HasSubstr("btn_signin\nday_item0\nbtn_back"));
	// Goes on in the same session: stage 16 follows 15 without another arrival.
	EXPECT_TRUE(followUntil(past(16), "week"));
	EXPECT_EQ(G::guide, 17);
}

TEST_P(OnEveryScreen, TheDaysFire) {
	arrive(12);
	UIPage::ShowPage("LivenessUIPage");
	EXPECT_EQ(G::guide, 199);
	EXPECT_TRUE(followUntil(past(199), "fire"));
	EXPECT_EQ(G::guide, 12);
}

TEST_P(OnEveryScreen, TheGarden) {
	ASSERT_TRUE(opensGarden());
	const std::string choice = "Home/AwakenUIMain(Clone)/AwakenUIDrop2(Clone)";
	// Here he has to choose for himself, so the test stops following and taps the first flower.
	ASSERT_TRUE(followUntil([&] { return isShown(choice); }, "garden"));
	EXPECT_TRUE(hasSeen("jx_"));
	ASSERT_TRUE(tap(choice + "/awaken_dh_xuanze_01/awaken_tu_icon"));
	EXPECT_TRUE(followUntil(past(200), "garden_end"));
	EXPECT_EQ(G::guide, 17);
}

TEST_P(OnEveryScreen, Talents) {
	server.players.stateTemplate["userData"]["level"] = 15;
	arrive(17);
	client->app.run(2);
	EXPECT_EQ(G::guide, 17) << "first the advice that lies over it";
	// Closing the advice is what lets 201 begin; until then he stays at 17.
	ASSERT_TRUE(tap(advice + "/But_close"));
	ASSERT_TRUE(waitFor([] { return G::guide == 201; }));
	EXPECT_TRUE(followUntil(past(201), "talents"));
	// "talk 5" is the guide's step number at the time, so a step put in before it changes this
	// text.
	EXPECT_THAT(seen, testing::HasSubstr("btn_talent\nimg\ntalk 5\nbtn_help\n"));
	EXPECT_TRUE(hasSeen("qh_"));
	EXPECT_EQ(G::guide, 17);
}

INSTANTIATE_TEST_SUITE_P(Screens, OnEveryScreen, testing::Values(960, 1280, 1680));

// --- and with everything that comes between ---

TEST_F(LaterGuides, WhoClosesTheAdviceIsShownTheDuel) {
	arrive(13);
	ASSERT_TRUE(followUntil([&] { return lit().ends_with("/go"); }, "advice"));
	ASSERT_TRUE(tap(advice + "/But_close"));
	EXPECT_TRUE(waitFor([&] { return lit().ends_with("main_dh_rongyaoduijue"); }));
}

TEST_F(LaterGuides, WhoHasSignedAlreadyIsShownTheWayOut) {
	arrive(15);
	UIPage::ShowPage("PublicUISignInPage");
	ASSERT_TRUE(waitFor([&] { return lit().ends_with("day_item0"); }));
	server.http.script("/signin", {.drop = true, .times = 2});  // it counts, and he doesn't hear of it
	tapIn(*Spotlight::current()->target());
	// Two requests, because the client tries a dropped one once more by itself.
	ASSERT_TRUE(waitFor([&] { return server.http.count("/signin") == 2; }));
	// Shown anew, the page learns that today is signed, and the light passes over the day to the
	// way out.
	UIPage::registered("PublicUISignInPage")->Hide();
	UIPage::ShowPage("PublicUISignInPage");
	EXPECT_TRUE(waitFor([&] { return lit().ends_with("btn_back"); }));
}

TEST_F(LaterGuides, TheEndOfTheFirstWeekIsReportedAgainWhenItWasntHeard) {
	arrive(16);
	UIPage::ShowPage("StoreUIPage");
	Object& help = HelpUIPanel::over(*find("Home/StoreUIMain(Clone)"), "store")->object();
	while (help.isActive()) client->screen.tap(Vec2 {}), client->app.run(.3);  // no tap more: it would buy something
	EXPECT_EQ(server.http.count("/guide"), 0) << "that help is no part of it";
	UIPage::ClosePage();
	server.http.script("/guide", {.answer = {{"code", 500}}, .times = 1});
	// Stops at the arrival of the refused report, with the stage still at 16.
	ASSERT_TRUE(followUntil([&] { return server.http.count("/guide") == 1; }, "unheard"));
	client->app.run(1);
	ASSERT_TRUE(tap("Home/SevenDaysUIMain(Clone)/return_btn"));
	ASSERT_TRUE(waitFor([&] { return lit().ends_with("main_btn_7day"); })) << "not from the beginning";
	// Still 1: finding the way back to the week's page reports nothing. Only its end does, for the
	// second time.
	EXPECT_EQ(server.http.count("/guide"), 1);
	EXPECT_TRUE(followUntil(past(16), "unheard"));
}

TEST_F(LaterGuides, WithoutAFirstWeekTheLobbysHelpIsTheEnd) {
	// Changes the lobby's answers on their way out, and has to be there before he arrives.
	server.players.lobbyNews.push_back([](nlohmann::json& answer, Player&) { answer["day"] = 1; });
	arrive(16);
	EXPECT_TRUE(followUntil(past(16), "no_week"));
	EXPECT_THAT(seen, testing::Not(testing::HasSubstr("7day")));
}

TEST_F(LaterGuides, AGardenWithoutFlowersHoldsNobody) {
	ASSERT_TRUE(opensGarden(false));
	EXPECT_TRUE(followUntil(past(200), "no_flowers"));
	// He is told at step 14 that nothing can be done, and it counts as seen all the same.
	EXPECT_THAT(seen, testing::HasSubstr("awaken_btn_jinjieanniu\ntalk 14"));
	EXPECT_TRUE(hasSeen("jx_"));
}

TEST_F(LaterGuides, WhoLeavesTheGardenIsWhereHeWasBefore) {
	ASSERT_TRUE(opensGarden());
	ASSERT_TRUE(followUntil([&] { return lit().ends_with("touch"); }, "left"));
	ASSERT_TRUE(tap("Home/garden_ban_ditu(Clone)/btn_return"));
	// The stage is back at once, without a frame in between.
	EXPECT_EQ(G::guide, 17);
	client->app.run(1);
	EXPECT_EQ(lit(), "");
	EXPECT_FALSE(isSpokenTo());
	EXPECT_FALSE(isShown(lobby + "/Image"));
	EXPECT_FALSE(hasSeen("jx_")) << "he will hear of it another time";
}

TEST_F(LaterGuides, WhoGoesToHisLessonsInsteadFindsThemAsTheyWere) {
	server.players.stateTemplate["userData"]["level"] = 15;
	arrive(3);
	ASSERT_TRUE(waitFor([] { return G::guide == 201; }));
	UIPage::ShowPage("RoomUITraining");
	// Not 17 but the 3 with which he came: the explanation gives back whatever it found.
	EXPECT_EQ(G::guide, 3);
	EXPECT_TRUE(waitFor([&] { return lit().ends_with("btn_xinshoujiaoxue/btn_image"); }));
	// He broke off, so the talents will be explained to him another time.
	EXPECT_FALSE(hasSeen("qh_"));
}

}  // namespace
