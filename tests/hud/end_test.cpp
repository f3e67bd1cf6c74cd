/*
 * Follows the end of a match through its screens: the placing, the best player and the table, the
 * rewards, the report to the server, the league rank and the change of scene to the lobby. The
 * fixture adds an HTTP server, a recorder for scene changes and a builder for result lines to the
 * fight of HudTest. A test joins players, opens the fight, hands over a result with end and clicks
 * its way on. Results, combo count and guide state are static and shared with the game's code, so
 * their values carry over from step to step.
 */
#include <gmock/gmock.h>

#include "framework/scene_switch.h"
#include "tests/hud/hud_fixture.h"
#include "tests/net/http_fixture.h"
#include "widgets/league_rank.h"

// From the last second of a match to the way home.

namespace {

class EndTest : public HudTest {
protected:
	EndTest() {
		Settings::set("api.base", server().apiBase());
		SavedData::s_instance->m_user.m_head = SavedData::s_instance->m_user.m_headframe = 1;
		SceneSwitch::Load = [this](int from, int to) { switches.emplace_back(from, to); };
	}
	// The hook captures this, and the server and the guide variables outlive the test, so all of
	// them are put back before the next one starts.
	~EndTest() override {
		SceneSwitch::Load = nullptr;
		server().clearScripts();
		GlobalVariables::guide = GlobalVariables::guidetype = 0;
	}
	static HttpServer& server() { return SharedServers::get().http; }
	// The uid "me" is the local player and is called Wisp; others are named after their uid. Kills
	// follow from the score by whole division, 900 giving 9, while time and deaths are the same
	// for everybody.
	static FightData line(const std::string& uid, int place, int score, std::string rating, int section = 0) {
		FightData data;
		data.uid = uid, data.nickname = uid == "me" ? "Wisp" : uid, data.gRanking = place, data.score = score;
		data.KDA = std::move(rating), data.section = section, data.hero = 3, data.head = 1, data.headframe = 1;
		data.kill = score / 100, data.keepTime = 200, data.dead = 2;
		return data;
	}
	// The result is in place before the flag announces it, so no frame can see the flag without
	// the data.
	void end(MatchResult result) {
		Match::result = std::move(result);
		Match::isResult = true;
		run(1);
	}
	// The limit is five seconds of real time, since the server answers in real time and not in
	// game time. The condition is asked again at the end, so it must be repeatable and free of
	// side effects.
	template <class Test>
	bool wait(Test happened) {
		auto limit = std::chrono::steady_clock::now() + std::chrono::seconds(5);
		while (!happened() && std::chrono::steady_clock::now() < limit) {
			std::this_thread::sleep_for(std::chrono::microseconds(200));
			app->step(.001);
		}
		return happened();
	}
	std::vector<std::pair<int, int>> switches;
};

TEST_F(EndTest, ALeagueMatchFromThePlacingToTheWayHome) {
	join(own, "Wisp", 1, 340, {{"task", "5_1_0_5"}});
	SavedData::s_instance->m_user.section = 80;
	open(RoomType::League);
	SavedData::s_instance->m_user.section = 0;  // a new season has begun meanwhile
	MatchResult result;
	// Place goes before score in the table: Nell has the most points, 900, but comes third, behind
	// Sable with 700 and Wisp with 500. The best player is chosen by rating, where Wisp's 7.5
	// beats Sable's 7.4. The four scores add up to 2200, hence the average of 550.
	result.userList = {line("Nell", 2, 900, "2.5"), line("me", 1, 500, "7.5", 110), line("Sable", 1, 700, "7.4"),
	                   line("<color=#FF0000>Otto", 2, 100, "0.4")};
	result.reward = {{1, 100043, 240}, {1, 100044, 2}, {1, 100043, 100}};
	end(result);
	EXPECT_EQ(Match::PlayerRank, 1);
	EXPECT_TRUE(isShown("result_group_rank/result_dh_first"));
	Match::isGame = false;
	ui->Death();
	EXPECT_FALSE(isShown("bg_death")) << "it was late news";
	save("end_place");

	click("result_group_rank/btn_skill");
	run(.5);
	EXPECT_EQ(text("result_rank/result_dh_mvp/text_name"), "Wisp");
	save("end_mvp");
	click("result_rank/result_dh_mvp/back");
	run(.2);
	click("result_rank/panel_team/panel/bg/result_tu_dianping");
	run(.1);
	save("end_table");
	auto rows = screenUI->at("result_rank/panel_team/panel/Viewport/Contect").children();
	std::vector<std::string> names;
	for (auto* row : rows)
		if (row->isActive()) names.push_back(row->at<Text>("tx_name").text());
	EXPECT_THAT(names, testing::ElementsAre("Sable", "Wisp", "Nell", "<color=#FF0000>Otto"));
	click("result_rank/panel_team/btn_one");
	run(.1);
	EXPECT_TRUE(isShown("result_rank/panel_one/panel/panel_score/img_asc")) << "550 on average";
	EXPECT_TRUE(isShown("result_rank/panel_one/panel/panel_dead/img_desc"));
	save("end_own");
	click("result_rank/btn_close");

	click("result_group_rank/btn_reward");
	run(3);
	std::string panel = "PublicUIRewardPage(Clone)/";
	EXPECT_FALSE(isShown("result_group_rank"));
	auto items = screenUI->at(panel + "content/items1").children();
	ASSERT_EQ(items.size(), 4u);
	EXPECT_TRUE(items[3]->at("Mvp").isActive());
	EXPECT_FALSE(items[2]->at("Mvp").isActive());
	save("end_rewards");
	Match::comboNumMax = 12;
	// Clicked twice to show that an impatient player sends one report and not two.
	click(panel + "collider");
	click(panel + "collider");
	ASSERT_TRUE(wait([&] { return isShown("RankingUI"); }));
	EXPECT_TRUE(switches.empty());
	EXPECT_EQ(server().lastRequest("/battlefield")["number"], 12);
	EXPECT_EQ(server().count("/battlefield"), 1);
	run(8);
	EXPECT_EQ(text("RankingUI/ranking_text_yingyongqingtong"), "Candle II");
	// 110 from the result minus the 80 held when the match was opened. Had the screen used the
	// current section, 0, it would say +110.
	EXPECT_EQ(text("RankingUI/ranking_text_zengjialiang"), "+30");
	EXPECT_NEAR(screenUI->at<Image>("RankingUI/ranking_ban_jingyantiao/jingyantiao").fillAmount(), 10 / 150.f, .01);
	save("end_rank");
	click("RankingUI/ranking_ban_heimu");
	click("RankingUI/ranking_ban_heimu");
	EXPECT_THAT(switches, testing::ElementsAre(std::pair(int(SceneSwitch::Game), int(SceneSwitch::Home))));
	EXPECT_FALSE(Match::result);
}

TEST_F(EndTest, WhoeverCannotReportIsToldAndGoesOn) {
	join(own, "Wisp", 1, 340);
	open(RoomType::FirstDuel);
	MatchResult result;
	result.userList = {line("me", 1, 500, "7.5")};
	end(result);
	// Set to a value that a successful report would use up, so that the check at the end can tell
	// whether it was kept.
	Match::comboNumMax = 12;
	server().script("/battlefield", {.answer = {{"code", 500}}});
	click("result_group_rank/btn_reward");
	run(2);
	click("PublicUIRewardPage(Clone)/collider");
	ASSERT_TRUE(wait([&] { return !switches.empty(); }));
	EXPECT_TRUE(canvas->find("PopupRoot/toast(Clone)"));
	EXPECT_EQ(Match::comboNumMax, 12) << "kept for the next report";
}

TEST_F(EndTest, ALostStarGoesOutAndTheLobbyHearsOfIt) {
	join(own, "Wisp", 1, 340);
	SavedData::s_instance->m_user.section = 80;
	open(RoomType::League);
	SavedData::s_instance->m_user.section = 0;  // a new season has begun meanwhile
	MatchResult result;
	result.userList = {line("me", 3, 500, "0.5", 70)};
	end(result);
	ui->ShowRanking();
	run(.4);
	EXPECT_EQ(text("RankingUI/ranking_text_jiansaoliang"), "-10");
	save("end_rank_lost");
	run(1.5);
	EXPECT_FALSE(isShown("RankingUI/ranking_text_jiansaoliang"));
	EXPECT_EQ(LeagueRank::change, LeagueRank::Lost);
}

TEST_F(EndTest, TheWatchModeEndsOnceForTheDeadAndTheSurvivor) {
	for (bool isDead : {true, false}) {
		// The second round needs a fresh fight: the old players are dropped, and the step lets the
		// destroyed map go before another is opened.
		players.clear();
		if (map_) map_->destroy();
		step();
		join(own, "Wisp", 1, 300);
		open(RoomType::Watch);
		// The dead player gets the panel at once, and a second call must not add another. The
		// survivor gets it with the result. Either way there is exactly one afterwards.
		if (isDead) ui->Death(), ui->Death();
		run(.1);
		std::string panel = "ResultUIMofashouwangzhe(Clone)";
		EXPECT_EQ(screenUI->find(panel) != nullptr, isDead);
		MatchResult result;
		result.kill = 3, result.keepTime = 185, result.score = result.dMaxScore = isDead ? 640 : 0,
		result.hMaxScore = 900;
		result.rewards = {{1, 100043, 240}, {1, 100862, 3}};
		result.place = 2, result.userList.resize(9);
		end(result);
		EXPECT_EQ(std::ranges::count(screenUI->children(), panel, &Object::name), 1);
		EXPECT_EQ(text(panel + "/text_01/text_02"), isDead ? "640" : "0");
		EXPECT_EQ(text(panel + "/text_01/tu/text_03"), textOf("MagicWatchmaModeOver_59"));
		if (isDead) save("end_watch");
		click(panel + "/btn_close");
		// The list isn't cleared between the rounds, so it holds one change after the first and
		// two after the second.
		EXPECT_EQ(switches.size(), isDead ? 1u : 2u);
	}
}

TEST_F(EndTest, ALessonThatCannotBeReportedMayBeReportedAgain) {
	Match::isGuide = true;
	join(own, "Wisp", 1, 300);
	GlobalVariables::guide = GlobalVariables::Blink;
	GlobalVariables::currentguide = GlobalVariables::Spells;
	open(2);
	MatchResult result;
	result.userList = {line("me", 1, 500, "7.5")};
	for (int i = 0; i < 8; ++i) result.reward.push_back({1, 100043, 10 + i});
	end(result);
	click("result_group_rank/btn_reward");
	run(3);
	save("end_lesson");
	server().script("/guide", {.answer = {{"code", 500}}});
	std::string collider = "PublicUIRewardPage(Clone)/collider";
	click(collider);
	// The hold on input ends when the refusal has been dealt with; before that, the checks below
	// would prove nothing.
	ASSERT_TRUE(wait([&] { return !InputHold::active(); }));
	EXPECT_TRUE(switches.empty());
	EXPECT_EQ(GlobalVariables::guide, 4);
	// The refusal has to go before the new answer is set, as clearing afterwards would remove
	// both.
	server().clearScripts();
	server().script("/guide", {.answer = {{"code", 200}, {"guide", "1,2"}}});
	save("end_lesson_unheard");
	click("PublicUIRewardPage(Clone)/lesson_report(Clone)/panel/btn_again");
	ASSERT_TRUE(wait([&] { return !switches.empty(); }));
	EXPECT_EQ(switches.front(), std::pair(int(SceneSwitch::GuideGame), int(SceneSwitch::Home)));
	EXPECT_EQ(GlobalVariables::guide, 5);
}

}  // namespace
