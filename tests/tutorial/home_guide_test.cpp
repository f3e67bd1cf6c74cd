/*
 * Follows the lobby's guide from stage 10 to 14, and from finished lessons to the next one, by
 * tapping whatever the spotlight falls on. A test arrives with a stage set at the server, follows
 * the light until the stage or some condition changes, and then compares G::guide with the reports
 * counted at "/guide". Other tests get in the way: they refuse a report, open another page, empty
 * the server's or the client's data, or start an explanation in between.
 */
#include "framework/scene_switch.h"
#include "tests/tutorial/home_guide_fixture.h"

namespace {

using G = GlobalVariables;

struct HomeGuideTest : GuidedTest {
	HomeGuideTest() {
		for (auto& item : server.players.stateTemplate["fragment"])
			if (item["gsid"] == 343) item["num"] = 20;  // enough for an orb, as the Chalk Yard's second box brings
	}
	// Ends at whatever change of stage comes first, so the caller still has to check which one it
	// is.
	testing::AssertionResult follow(int stage) {
		return followUntil([=] { return G::guide != stage; }, std::to_string(stage));
	}
	// Compares the end of the path only. In the dark the path is empty and matches no button.
	bool lights(std::string_view button) {
		return waitFor([&] { return lit().ends_with(button); }, 6);
	}
	HomeGuide& guide() { return *find("Home")->get<HomeGuide>(); }
};

struct HomeGuideWidths : HomeGuideTest, testing::WithParamInterface<std::tuple<int, int>> {};

TEST_P(HomeGuideWidths, WhoeverTapsWhatIsLitGetsThrough) {
	auto [width, stage] = GetParam();
	window.width = width;
	arrive(stage);
	ASSERT_TRUE(follow(stage));
	EXPECT_EQ(G::guide, stage + 1);
	// One stage is one report: following stage 11 ends at 12 with a count of 1.
	EXPECT_EQ(server.http.count("/guide"), 1);
	if (stage == 10) EXPECT_TRUE(waitFor([&] { return find("Game/map_fight(Clone)"); })) << "the first duel";
	if (stage != 12) return;
	auto& lineup = SavedData::s_instance->lineupDatas[0];
	EXPECT_EQ(lineup.pet, 21);
	EXPECT_EQ(lineup.attackSkin, 43);
}

INSTANTIATE_TEST_SUITE_P(Screens, HomeGuideWidths,
                         testing::Combine(testing::Values(960, 1280, 1680), testing::Values(10, 11, 12)));

struct HomeGuideLessons : HomeGuideTest, testing::WithParamInterface<int> {};

TEST_P(HomeGuideLessons, TheLobbyLeadsToTheNextOne) {
	arrive(GetParam());
	ASSERT_TRUE(lights("/btn"));
	ASSERT_TRUE(followUntil([&] { return isFighting(); }, "lesson"));
	// Whoever has finished lesson 4 must find himself in lesson 5.
	EXPECT_EQ(G::currentguide, GetParam() + 1);
}

INSTANTIATE_TEST_SUITE_P(Done, HomeGuideLessons, testing::Values(1, 4, 6, 9));

TEST_F(HomeGuideTest, NobodyIsHeld) {
	arrive(11);
	ASSERT_TRUE(lights("btn_astrology"));

	// He would rather go shopping, and may.
	ASSERT_TRUE(tap(lobby + "/btn_store"));
	client->app.run(.5);
	EXPECT_EQ(lit(), "");
	UIPage::ClosePage();
	EXPECT_TRUE(lights("btn_astrology"));

	// The server refuses: he is led there again.
	server.http.script("/guide", {.answer = {{"code", 500}}, .times = 1});
	// The count rises when the request comes in, the hold ends later. Waiting for both makes sure
	// that the refusal has arrived before the stage is looked at.
	ASSERT_TRUE(followUntil([&] { return server.http.count("/guide") == 1 && !InputHold::active(); }, "refused"));
	EXPECT_EQ(G::guide, 11);
	// Without any box he is told about them, and that is that.
	{
		std::lock_guard hold(server.players.lock);
		server.players.each([](Player& player) { player.state["fragment"] = nlohmann::json::array(); });
	}
	ASSERT_TRUE(follow(11));

	// Nothing to put together either.
	SavedData::s_instance->fragments.clear();
	// Here the client's own copy was emptied; for the boxes it was the server's.
	ASSERT_TRUE(follow(12));
	EXPECT_EQ(G::guide, 13);

	// The lobby has no such button for him.
	EXPECT_TRUE(waitFor([] { return G::guide == 14; }));
}

TEST_F(HomeGuideTest, WhoeverPicksAnotherBoxIsLedToOneThatHeHas) {
	arrive(11);
	ASSERT_TRUE(followUntil([&] { return lit().ends_with("box_01/ban"); }, "boxes"));
	// The card that he taps, and where the light must go then: card 3 can be opened at once, card
	// 4 sends him back to card 3.
	for (auto [card, light] : {std::pair(3, "box_03/btn_jiesuokaixiang"), {4, "box_03/ban"}}) {
		tapIn(*find(fmt::format("Home/AstrologyUIMain(Clone)/BoxChangeSwitch/box_0{}/ban", card)));
		EXPECT_TRUE(lights(light));
	}
}

TEST_F(HomeGuideTest, TheFirstSearchBeginsWhenTheReportIsOut) {
	// The answer is late as well as a refusal, which leaves time to see that no search begins
	// before it.
	server.http.script("/guide", {.answer = {{"code", 500}}, .delay = 1, .times = 1});
	auto searches = [&] { return server.sockets.requests("area.gloryHandler.match"); };
	arrive(10);
	ASSERT_TRUE(followUntil([&] { return server.http.count("/guide") == 1; }, "report"));
	// Small steps with short sleeps: the answer needs real time, and a search that came too early
	// would be seen between two steps.
	while (InputHold::active()) {
		EXPECT_EQ(searches(), 0);
		client->app.step(.02);
		std::this_thread::sleep_for(std::chrono::milliseconds(5));
	}
	EXPECT_TRUE(waitFor([&] { return searches() == 1; }));
}

TEST_F(HomeGuideTest, NobodyIsToldTwice) {
	arrive(14);
	ASSERT_TRUE(followUntil([&] { return lit().ends_with("main_dh_rongyaoduijue"); }, "told"));
	EXPECT_THAT(seen, testing::HasSubstr("talk"));
	UIPage::ShowPage("StoreUIPage");
	client->app.run(.5);
	UIPage::ClosePage();
	client->app.run(.1);
	EXPECT_FALSE(isSpokenTo());
	EXPECT_TRUE(lights("main_dh_rongyaoduijue"));
}

TEST_F(HomeGuideTest, AnExplanationTakesNothingFromTheTutorial) {
	arrive(12);
	ASSERT_TRUE(lights("btn_enchanter"));
	// An explanation borrows G::guide. Leaving the page gives 12 back, and so does a change of
	// scene further down.
	guide().Explain(201);
	EXPECT_EQ(G::guide, 201);
	EXPECT_TRUE(isSpokenTo());
	client->app.run(.1);
	UIPage::ShowPage("StoreUIPage");  // it is left in the middle
	client->app.run(.2);
	EXPECT_FALSE(isSpokenTo());
	UIPage::ClosePage();
	EXPECT_EQ(G::guide, 12);
	EXPECT_TRUE(lights("btn_enchanter"));
	guide().Explain(199);
	SceneSwitch::Load(SceneSwitch::Home, SceneSwitch::Home);
	EXPECT_EQ(G::guide, 12);
	ASSERT_TRUE(arrivesInLobby());
	EXPECT_TRUE(lights("btn_enchanter"));
}

TEST_F(HomeGuideTest, WhoeverLeavesTheCollectionAloneIsLedOn) {
	arrive(12);
	UIPage::ShowPage("CollectUIPage");
	ASSERT_TRUE(lights("btn_hecheng"));
	guide().GoOn(2);
	client->app.run(30);
	EXPECT_TRUE(isSpokenTo()) << "whoever reads isn't hurried";
	// This step goes on by itself, but a tap starts the wait anew. After 9 + 9 seconds with a tap
	// between them nothing is reported yet; with 2 more, 11 since the tap, it is.
	guide().GoOn(6);
	client->app.run(9);
	client->screen.tap(Vec2 {-60, 345});
	client->app.run(9);
	EXPECT_EQ(server.http.count("/guide"), 0);
	client->app.run(2);
	ASSERT_TRUE(waitFor([&] { return G::guide == 13; }));
	EXPECT_TRUE(isShown(lobby));
}

}  // namespace
