/*
 * Checks the tabs and pages that show a player's records: ranks, played matches and seasons,
 * somebody else's profile and the chain of steps for becoming stronger. A test first writes to the
 * server's player or scripts an answer, then opens the page and waits until it has filled. The
 * last tests leave the pages aside and ask the server directly how far the chain has come. The
 * signed-in User ties both sides together, as its uid finds the player on the server.
 */
#include <gmock/gmock.h>

#include "engine/platform/preferences.h"
#include "net/records/player.h"
#include "profile/home_ui_page.h"
#include "profile/main_ui_up_quest.h"
#include "profile/profile.h"
#include "tests/lobby/lobby_fixture.h"
#include "tests/picture.h"

namespace {

using testing::IsEmpty;

class RecordsTest : public LobbyTest {
protected:
	RecordsTest() { registerProfile(); }

	// Puts a copy of the tab's prefab below Home, so a tab can be tested without the page around
	// it.
	Object& tab(int number) {
		auto found = ResourceMgr::Instance().Load<Template>(
		    fmt::format("NoHotFix/publicRes/Prefabs/TabUI/info/panel/Panel{}", number));
		return instantiate(*found->root, &canvas.at("Home"));
	}
	static std::string textAt(Object& below, std::string_view path) { return below.at<Text>(path).text(); }
	// Changes the signed-in player on the server while holding the players' lock. It is free again
	// on return, so wait for answers outside of the change, not within it.
	template <class Do>
	void player(Do change) {
		std::lock_guard hold(servers().players.lock);
		change(*servers().players.byUid(SavedData::s_instance->m_user.m_uid));
	}
	// For looking at.
	void save(const std::string& name) {
		app->run(1);
		savePage(screen, name);
	}
};

TEST_F(RecordsTest, TheOwnRankIsMarkedAndShowsTheWayToTheNext) {
	// A reference into the shared user: assigning to it changes what the tab reads.
	int& score = SavedData::s_instance->m_user.section;
	struct Case {
		int score, rank;
		std::string done, way;
	};
	score = 0;
	Object& ranks = tab(1);
	// Rank 7 begins at 1000 points, so 1100 show 100 of 200. At 1200 rank 8 starts again from 0.
	// Rank 15 is the highest, so it shows the bare points and no way to go.
	for (auto& [points, rank, done, way] : {Case {1100, 7, "100", "/200"}, Case {1200, 8, "0", "/200"},
	                                        Case {3500, 15, "", ""}, Case {50, 1, "50", "/100"}}) {
		score = points;
		// The tab fills itself when it is switched on, so it has to go off and on to take the new
		// score.
		ranks.setActive(false);
		ranks.setActive(true);
		for (int i = 0; i < 15; ++i) {
			// Ranks count from 1, tabs and panels from 0.
			bool isOwn = i == rank - 1;
			Object& panel = ranks.at(fmt::format("tabcontrol/Panels/panel{}", i));
			EXPECT_EQ(ranks.at(fmt::format("tabcontrol/Tabs/tab{}/tips", i)).isActive(), isOwn) << points;
			EXPECT_EQ(panel.isActive(), isOwn);
			EXPECT_EQ(panel.at("img_now/ranking_prg_style1_bg").isActive(), isOwn);
		}
		Object& own = ranks.at(fmt::format("tabcontrol/Panels/panel{}", rank - 1));
		EXPECT_EQ(own.at("img_now/tx_dangqianzhi").isActive(), rank == 15);
		if (rank == 15) {
			EXPECT_EQ(textAt(own, "img_now/tx_dangqianzhi"), "3500");
		} else {
			EXPECT_EQ(textAt(own, "img_now/ranking_text_dangqianzhi"), done);
			EXPECT_EQ(textAt(own, "img_now/ranking_text_dangqianzhi/ranking_text_dangqianzuidazhi"), way);
		}
	}
	EXPECT_EQ(textAt(ranks, "tabcontrol/Panels/panel14/btn_gold/Text"), "3000");
	EXPECT_EQ(textAt(ranks, "tabcontrol/Panels/panel14/btn_grail/Text"), "45");
	save("profile_ranks");
	EXPECT_THAT(errors, IsEmpty());
}

TEST_F(RecordsTest, EachRecordFillsItsOwnPanelWithWhatWasPlayed) {
	player([](Player& own) {
		// The 3725 seconds are 1 hour, 2 minutes and 5 seconds and appear as 01:02:05.
		own.fights[1] = {.total = 12, .win = 7, .kills = 40, .firstTime = 3725};
		// The key holds year and season: 201903 is shown as 2019 and 3.
		own.seasons[201903] = 3500;
		own.fights[33] = {.total = 3, .keepTimeMax = 61};
	});
	Object& records = tab(2);
	auto panel = [&](int i) -> Object& { return records.at(fmt::format("tabcontrol/Panels/panel{}", i)); };
	// The panel is empty until the server has answered; eight entries mean that it is filled.
	ASSERT_TRUE(wait([&] { return panel(1).childCount() == 8; }));
	EXPECT_EQ(textAt(*panel(1).child(1), "tx_num"), "12");
	EXPECT_EQ(textAt(*panel(1).child(5), "tx_num"), "01:02:05");
	save("profile_records");

	// Tapped one after the other, before the first has been answered.
	records.at<Button>("tabcontrol/Tabs/tab2").click();
	records.at<Button>("tabcontrol/Tabs/tab5").click();
	// Tab 5 was tapped last, yet its panel must get its own answer and not that for tab 2.
	ASSERT_TRUE(wait([&] { return panel(5).at("item").isActive(); }));
	EXPECT_EQ(textAt(panel(5), "item/img_now/tx_count"), textOf("info_paiweifen") + ": 3500");
	EXPECT_EQ(textAt(panel(5), "item/img_one/tx_count"), textOf("info_paiweifen") + ": 1160");
	EXPECT_EQ(textAt(panel(5), "item/img_two/tx_now"), "2019" + textOf("info_di") + "3" + textOf("info_saiji"));
	EXPECT_EQ(textAt(panel(5), "item/img_three/tx_now"), textOf("info_wucisaiji"));
	save("profile_seasons");
	panel(2).setActive(true);  // the earlier answer has found its way as well
	app->step(.01);
	ASSERT_EQ(panel(2).childCount(), 8u);
	// From the 61 seconds of fights[33].
	EXPECT_EQ(textAt(*panel(2).child(3), "tx_num"), "00:01:01");
	EXPECT_THAT(errors, IsEmpty());
}

TEST_F(RecordsTest, AnotherPlayersProfileCanBeFollowed) {
	std::string uid;
	{
		std::lock_guard hold(servers().players.lock);
		Player& other = servers().players.create();
		other.state["userData"]["nickname"] = "Fern Thimble";
		// Copied while the lock is held, for use after it.
		uid = other.uid;
	}
	UIPage::ShowPage<HomeUIPage>(uid);
	Object& home = canvas.at("Home/HomeUIPage(Clone)");
	ASSERT_TRUE(wait([&] { return home.at("desc").isActive(); }));
	EXPECT_EQ(textAt(home, "desc/tx_nickname"), "Fern Thimble");
	EXPECT_EQ(textAt(home, "desc/btn_follow/Text"), textOf("NormalRoot_guanZhu"));

	home.at<Button>("desc/btn_follow").click();
	ASSERT_TRUE(wait([&] { return textAt(home, "desc/btn_follow/Text") == textOf("HomeUIPage_122"); }));
	save("profile_other");
	constexpr int tooMany = 2073;
	// From here on the server answers this request with the code 2073, and the button has to
	// return to its first wording.
	servers().http.script("/addfriends", {.answer = {{"code", tooMany}}});
	home.at<Button>("desc/btn_follow").click();
	ASSERT_TRUE(wait([&] { return textAt(home, "desc/btn_follow/Text") == textOf("NormalRoot_guanZhu"); }));

	// Somebody else, who can't be found: nobody's card stands there in his place.
	servers().http.script("/friendinfo", {.answer = {{"code", 500}}});
	UIPage::ShowPage<HomeUIPage>("4712");
	ASSERT_TRUE(wait([&] { return UIPage::registered<PublicUINotice>() != nullptr; }));
	// The page still holds the card of the player before, which must be hidden when the new one
	// can't be loaded.
	EXPECT_FALSE(home.at("desc").isActive());
	EXPECT_THAT(errors, IsEmpty());
}

TEST_F(RecordsTest, AFailingServerIsAskedForTheNextStepAfterAPause) {
	auto& http = servers().http;
	int before = http.count("/strong");
	// Lets open requests finish, then counts those since the test began. The results are totals: 2
	// after the first try, 4 after the second.
	auto asked = [&] {
		settle();
		return http.count("/strong") - before;
	};
	// The pause is measured in this unit, so stepping the app by it brings on the next try.
	Changes::second = 1000;
	http.script("/strong", {.status = 502});
	UIPage::ShowPage<MainUIUPQuest>();
	constexpr int twice = 2;  // each time
	EXPECT_EQ(asked(), twice);
	app->step(Changes::second);
	EXPECT_EQ(asked(), 2 * twice);
	// The server answers properly again, so the try after the longer step finds the first task and
	// shows it.
	http.clearScripts();
	app->step(2 * Changes::second);
	EXPECT_TRUE(wait([] { return UIPage::registered<MainUIUPQuest>()->gameObject->at("01").isActive(); }));
}

TEST_F(RecordsTest, TheWayToBecomeStrongerIsWalkedStepByStep) {
	UIPage::ShowPage<MainUIUPQuest>();
	auto* quest = UIPage::registered<MainUIUPQuest>();
	auto at = [&](std::string_view path) -> Object& { return quest->gameObject->at(path); };
	ASSERT_TRUE(wait([&] { return at("01").isActive(); }));
	EXPECT_EQ(textAt(at("01"), "num/text_incomplete"), "/1");
	save("stronger");

	at("next").get<Button>()->click();
	// Looking ahead shows the second step with a hint but without its button and count, as it
	// isn't the current one.
	EXPECT_TRUE(at("02").isActive() && at("tishi").isActive() && !at("01").isActive());
	EXPECT_FALSE(at("02/go").isActive() || at("02/num").isActive() || at("next").isActive());
	save("stronger_next");
	at("return").get<Button>()->click();
	EXPECT_TRUE(at("01/go").isActiveInTree() && at("next").isActive());

	at("But_close").get<Button>()->click();
	app->run(0.1);
	// Closing notes the day of the month under a key with the uid, so each player has a note of
	// his own.
	EXPECT_EQ(Preferences::getInt("Stronger_" + SavedData::s_instance->m_user.m_uid), TimeUtils::dayOfMonth());

	// A duel and a new hero later two steps are done, and paid.
	player([](Player& own) { own.did("fight.1"), own.did("lineup"); });
	UIPage::ShowPage<MainUIUPQuest>();
	// Steps one and two are settled by a single opening of the page, which goes straight on to the
	// third.
	ASSERT_TRUE(wait([&] { return at("03").isActive(); }));
	EXPECT_TRUE(UIPage::registered<PublicUIRewardPage>());
	EXPECT_FALSE(at("01").isActive());

	// The last one ends the chain, and not the one before it.
	player([](Player& own) {
		// The talent completes step 6, so the page comes to step 7. The two wins were made before
		// that and still count there, as 2 of the 3 needed.
		own.did("talent"), own.did("win.1", 2);
		own.notes("stronger")["step"] = 6;
	});
	UIPage::ShowPage<MainUIUPQuest>();
	ASSERT_TRUE(wait([&] { return textAt(at("07"), "num/text_completed") == "2"; }));
	EXPECT_TRUE(at("07/go").isActiveInTree());
	player([](Player& own) { own.did("win.1"); });
	UIPage::ShowPage<MainUIUPQuest>();
	ASSERT_TRUE(wait([&] { return textAt(at("07"), "num/text_completed") == "3"; }));
	// With the third win the chain is over: nothing is left to go to, and isStrong becomes 1 on
	// the server.
	EXPECT_FALSE(at("next").isActive() || at("07/go").isActive());
	player([](Player& own) {
		EXPECT_EQ(own.state["userData"]["isStrong"], 1);
		// All of this leaves the server with every refresh of the lobby.
		for (auto& [part, value] : own.state.items()) EXPECT_TRUE(RespThirdGetData::recordType().find(part)) << part;
	});
	EXPECT_THAT(errors, IsEmpty());
}

TEST_F(RecordsTest, EachNextStepCountsWhatItAsksFor) {
	constexpr int pineBox = 100175, talentPoints = 100182, lampsFavour = 1019;
	// The request makes the server bring the step up to date, and just then is it read. A player
	// without a note stands at step 1.
	auto stepNow = [&] {
		codeOf("/strong", nlohmann::json::object());
		return onServer([](Player& own) { return own.notes("stronger").value("step", 1); });
	};
	struct Deed {
		const char* api;
		nlohmann::json request;
		// Whether the deed completes the current step. Deeds that look alike but lack something
		// keep it false.
		bool counts = false;
	};
	player([](Player& own) { own.did("fight.1"), own.give(1, pineBox, 1); });
	ASSERT_EQ(stepNow(), 2);
	int step = 2;
	// The rows build on each other and their order matters: five of them count and lead from step
	// 2 to step 7. Step 4, for instance, isn't reached by starting the box but by the third unbox
	// request.
	for (auto& [api, request, counts] : {Deed {"/changecast", {{"type", 1}}},
	                                     {"/equipment", {{"gsid", 2}, {"type", 1}, {"ishero", 1}}, true},
	                                     {"/unbox", {{"sid", pineBox}, {"start", 1}, {"stage", 1}, {"position", 1}}},
	                                     {"/unbox", {{"sid", pineBox}, {"start", 2}, {"stage", 1}}},
	                                     {"/unbox", {{"sid", pineBox}, {"start", 3}, {"stage", 2}}, true},
	                                     {"/signin", {{"day", 1}}},
	                                     {"/activereward", {{"sid", 3}}, true},
	                                     {"/dailyreward", {{"type", 2}, {"taskID", 1}, {"Receive", 2}}},
	                                     {"/livenessreward", {{"type", 2}, {"id", 1}}, true},
	                                     {"/genius", {{"gsid", lampsFavour}}, true}}) {
		SCOPED_TRACE(fmt::format("{} {}", api, request.dump()));
		player([&](Player& own) {
			own.notes("onlineWheel")["until"] = 0;
			if (step == 5) own.did("chat"), own.did("win");  // which lights the fire
			// Talent points are taken away before each row up to step 5. What /genius spends at
			// step 6 must therefore have come in with the row before it.
			if (step < 6) own.give(1, talentPoints, -own.owned(1, talentPoints));
		});
		ASSERT_EQ(codeOf(api, request), 200);
		// A bool adds 0 or 1, so a deed that doesn't count must leave the step and one that does
		// moves it by exactly one.
		ASSERT_EQ(stepNow(), step += counts);
	}
}

// They had been counted by the requests, and the reward of the fifth step was another one.
TEST_F(RecordsTest, PlayersOfEarlierVersionsAreWhereTheyWere) {
	// The step and the request counts as once stored, then the step and the talent points expected
	// after the change. With /signin alone, step 4 becomes 5; with two /dailyreward as well it
	// becomes 6 and brings 2 points.
	struct Case {
		int step;
		std::map<std::string, int> done;
		int next, talents;
	};
	for (auto& c : {Case {2, {{"/signin", 1}}, 2, 0},
	                {4, {{"/signin", 1}}, 5, 0},
	                {4, {{"/signin", 1}, {"/dailyreward", 2}}, 6, 2},
	                {6, {}, 6, 2}}) {
		player([&](Player& own) {
			own.kept["stronger"] = {{"step", c.step}};
			own.done = c.done;
			own.state["userData"]["talent"] = 0;
		});
		// Asked twice, since a repeated request must not pay again: the last row has to end with 2
		// points, not 4.
		for (int times = 0; times < 2; ++times) codeOf("/strong", nlohmann::json::object());
		player([&](Player& own) {
			EXPECT_EQ(own.notes("stronger")["step"], c.next) << c.step;
			EXPECT_EQ(own.owned(1, 100182), c.talents) << c.step;
		});
	}
}

}  // namespace
