/*
 * Checks the training page, its two lesson pages and the ways into and out of a lesson. The first
 * two tests set the player's progress directly in GlobalVariables and compare bar, boxes, buttons,
 * signs and light with tables. The others start lessons through the pages and cut the connection,
 * script odd server answers or push a duel in between. Progress has two forms, a single step in
 * guide or a list in guides, and guidetype says which one counts.
 */
#include "framework/looper/main_looper.h"
#include "framework/utils/time_utils.h"
#include "tests/tutorial/tutorial_fixture.h"
#include "widgets/spotlight.h"

namespace {

using G = GlobalVariables;

struct YardTest : TutorialTest {
	// Each test begins at step 1 unless it sets another.
	void SetUp() override { arrive(1); }
	User& user() { return SavedData::s_instance->m_user; }
	// Lets the app run first, as the light may be set a moment after the page opens. Several
	// targets are pictures called "btn_image", so the parent's name tells them apart.
	std::string lit() {
		client->app.run(.1);
		Object* target = Spotlight::current() ? Spotlight::current()->target() : nullptr;
		if (!target) return "";
		return target->name() == "btn_image" ? target->parent()->name() : target->name();
	}
	// Of both boxes: closed, glowing, open.
	std::string boxes() {
		// One letter per box, and open wins over glowing: "og" is a first box that is open and a
		// second that waits to be opened.
		const std::string at = yard + "/jindu/btn_jiangli/";
		std::string all;
		for (auto [light, open] : {std::pair("storeUI_dh_baoxianglight", "btn_jiangli_on1"),
		                           {"storeUI_dh_baoxianglight (1)", "btn_jiangli_on2"}})
			all += isShown(at + open) ? 'o' : isShown(at + light) ? 'g' : 'c';
		return all;
	}
	std::string open() {
		std::string names;
		// One digit per button, in this order: "10" means that the first can be pressed and the
		// second can't.
		for (std::string button : {"btn_gaojiejiaoxue", "btn_danrenlianxi"})
			names += find(yard + "/" + button)->get<Button>()->isInteractable() ? '1' : '0';
		return names;
	}
};

TEST_F(YardTest, ShowsHowFarThePlayerIs) {
	struct Case {
		int type, guide;
		std::string guides;
		int box1, box2;
		float bar;
		std::string boxes, open, lit;
	};
	const std::string basic = "btn_xinshoujiaoxue", advanced = "btn_gaojiejiaoxue";
	// With type 1 the listed steps count: "2,3,4,5" are four at .05 each, so the bar stands at .2,
	// and nothing is lit. With type 0 the step itself counts: 3 gives .15 and 5 gives .25. The
	// first box glows once step 5 is reached, the second at step 10. At step 5 a closed box is
	// lit, but at step 7 the light has moved on even though that box is still closed.
	const Case cases[] = {
	    {1, 0, "", 0, 0, 0, "cc", "00", ""},
	    {1, 0, "3", 0, 0, .05f, "cc", "00", ""},
	    {1, 0, "2,3,4,5", 0, 0, .2f, "gc", "10", ""},
	    {1, 0, "2,3,4,5,6,7,10", 1, 0, .34f, "oc", "10", ""},
	    {1, 0, "2,3,4,5,7,8,9,10", 1, 0, .5f, "og", "11", ""},  // the box's own step got lost
	    {1, 0, "2,3,4,5,6,7,8,9,10", 1, 1, .5f, "oo", "11", ""},
	    {0, 3, "", 0, 0, .15f, "cc", "11", basic},
	    {0, 5, "", 0, 0, .25f, "gc", "11", "btn_jiangli_01"},
	    {0, 5, "", 1, 0, .25f, "oc", "11", advanced},
	    {0, 7, "", 0, 0, .27f, "gc", "11", advanced},
	    {0, 10, "", 1, 0, .48f, "og", "11", "btn_jiangli_02"},
	    {0, 10, "", 1, 1, .48f, "oo", "11", "return_btn"},
	    {0, 11, "", 1, 1, .5f, "oo", "11", ""},
	};
	for (auto& c : cases) {
		SCOPED_TRACE(fmt::format("{} {} '{}' {}{}", c.type, c.guide, c.guides, c.box1, c.box2));
		G::guidetype = c.type, G::guide = c.guide, G::guides = c.guides;
		user().m_box1 = c.box1, user().m_box2 = c.box2;
		// Going by way of another page makes the training page open afresh, with this case's
		// progress. The light of the case before must go too, or lit() could report it.
		UIPage::ShowPage("MainUIPage");
		Spotlight::end();
		UIPage::ShowPage("RoomUITraining");
		EXPECT_NEAR(client->start.object().at<Image>(yard + "/jindu/jindutiao").fillAmount(), c.bar, .001f);
		EXPECT_EQ(boxes(), c.boxes);
		EXPECT_EQ(open(), c.open);
		EXPECT_EQ(lit(), c.lit);
	}
}

TEST_F(YardTest, TheLessonsShowWhatIsDoneAndDue) {
	struct Case {
		std::string page;
		int type, guide;
		std::string guides, done, lit;
	};
	const std::string basic = "RoomUIFirstStart", advanced = "RoomUISecondStart";
	// One digit per card in "done". At step 3 the basic page shows "1100" and lights the third
	// card. In a list, 3 is the second basic card and 10 the fourth advanced one, so "3,10" gives
	// "0100" on the basic page. Steps 5 and 6 light the same advanced card, because the step
	// between them belongs to the box and not to a lesson.
	const Case cases[] = {
	    {basic, 0, 1, "", "0000", "btn_move"},
	    {basic, 0, 3, "", "1100", "btn_flash"},
	    {basic, 0, 5, "", "1111", ""},
	    {basic, 1, 0, "3,10", "0100", ""},
	    {advanced, 0, 3, "", "0000", ""},  // its lessons wouldn't count yet
	    {advanced, 0, 5, "", "0000", "btn_xianjing"},
	    {advanced, 0, 6, "", "0000", "btn_xianjing"},
	    {advanced, 0, 9, "", "1110", "btn_upup"},
	    {advanced, 0, 10, "", "1111", ""},
	    {advanced, 1, 0, "2,3,4,5,6", "0000", ""},
	    {advanced, 1, 0, "2,3,4,5,6,7,10", "1001", ""},
	};
	for (auto& c : cases) {
		SCOPED_TRACE(fmt::format("{} {} {} '{}'", c.page, c.type, c.guide, c.guides));
		G::guidetype = c.type, G::guide = c.guide, G::guides = c.guides;
		UIPage::ShowPage("MainUIPage");
		Spotlight::end();
		UIPage::ShowPage(c.page);
		std::string done;
		// Children without such a sign are no lesson cards and add no digit.
		for (Object* card : find("Home/" + c.page + "(Clone)")->children())
			if (Object* sign = card->find("done")) done += sign->isActive() ? '1' : '0';
		EXPECT_EQ(done, c.done);
		EXPECT_EQ(lit(), c.lit);
	}
}

TEST_F(YardTest, ABoxThatStaysShutHoldsNobodyUp) {
	G::guide = 5;
	UIPage::ShowPage("RoomUITraining");
	EXPECT_EQ(lit(), "btn_jiangli_01");
	// Refused once: the box must stay closed and glowing, while the light moves on to the lessons
	// instead of asking for the same box again.
	server.http.script("/boxaward", {.answer = {{"code", 31337}}, .times = 1});
	ASSERT_TRUE(tap(yard + "/jindu/btn_jiangli/btn_jiangli_01"));
	ASSERT_TRUE(waitFor([&] { return lit() == "btn_gaojiejiaoxue"; }));
	EXPECT_EQ(boxes(), "gc");
	// Opened, though its step can't be reported: the lessons go on all the same.
	server.http.script("/boxaward", {.answer = {{"code", 200}}, .times = 1});
	server.http.script("/guide", {.answer = {{"code", 31337}}, .times = 1});
	ASSERT_TRUE(tap(yard + "/jindu/btn_jiangli/btn_jiangli_01"));
	// Waits for the report to have been sent. Its refusal leaves the guide at 5 although the box
	// is open.
	ASSERT_TRUE(waitFor([&] { return server.http.count("/guide") == 1; }));
	EXPECT_EQ(boxes(), "oc");
	EXPECT_EQ(G::guide, 5);
	// The reward page would otherwise lie over the button that is tapped next.
	UIPage::registered("PublicUIRewardPage")->Hide();
	ASSERT_TRUE(tap(yard + "/btn_gaojiejiaoxue"));
	EXPECT_EQ(lit(), "btn_xianjing");
	ASSERT_TRUE(tap(second + "/btn_xianjing"));
	ASSERT_TRUE(waitFor([&] { return isFighting(); }));
	// The box's step was never accepted, so starting the lesson has to make up for it and move the
	// guide from 5 to 6.
	EXPECT_EQ(G::guide, 6) << "or the lesson wouldn't count";
}

// An answer that only says yes mustn't take finished lessons away.
TEST_F(YardTest, LessonsStayDoneWhateverTheAnswerLeavesOut) {
	pictures = false;
	// Progress as a list, with two lessons done. The third must be added to it by the client and
	// the first two must survive the answer.
	G::guidetype = 1, G::guide = 0, G::guides = "2,3";
	startLesson("RoomUIFirstStart", "btn_flash");
	server.http.script("/guide", {.answer = {{"code", 200}, {"guide", ""}}, .times = 1});
	ASSERT_TRUE(play(4));
	ASSERT_TRUE(arrivesInLobby());
	EXPECT_EQ(G::guides, "2,3,4");
}

// Taken before its turn, a lesson doesn't count: it shows no reward that nobody pays.
TEST_F(YardTest, ALessonBeforeItsTurnIsPractice) {
	pictures = false;
	// The guide stands at 1, while this is the fourth card. It can be played to its end, but
	// nothing may be reported and the step may not move.
	startLesson("RoomUIFirstStart", "btn_magic");
	ASSERT_TRUE(play(5));
	ASSERT_TRUE(arrivesInLobby());
	EXPECT_EQ(server.http.count("/guide"), 0);
	EXPECT_EQ(G::guide, 1);
	EXPECT_FALSE(MapDataContent::isGuide);
}

// Neither between its wall and the roofs beside it nor past the end of a fence.
TEST_F(YardTest, HasNoWayAroundItsWalls) {
	pictures = false;
	struct Case {
		std::string page, button;
		Vec2 from;
		Keys::Key key;
	};
	// Each case puts the player right at a wall and pushes him against it for 3 s. The key is the
	// way he must not get through.
	for (auto& c : {Case {"RoomUIFirstStart", "btn_move", {3590, 1250}, Keys::Up},
	                Case {"RoomUISecondStart", "btn_xianjing", {3590, 1550}, Keys::Down},
	                Case {"RoomUISecondStart", "btn_xianjing", {1200, 2672}, Keys::Right}}) {
		startLesson(c.page, c.button);
		client->app.run(1);
		auto& me = *game().mainPlayer;
		me.setLocalPosition(c.from);
		Keys::set(c.key, true);
		client->app.run(3);
		// A key still held would walk him away in the next case.
		Keys::releaseAll();
		// He may slide a little, but 200 units from where he was put would mean that he got past.
		EXPECT_LT((me.localPosition() - c.from).length(), 200) << c.from.x << ", " << c.from.y;
		layer().at("leave/btn_yes").get<Button>()->click();
		ASSERT_TRUE(arrivesInLobby());
	}
}

TEST_F(YardTest, WhoLosesTheConnectionInALessonBeginsItAgain) {
	pictures = false;
	startLesson("RoomUIFirstStart", "btn_move");
	// Set by hand to see that signing in again clears it.
	G::guidefirst = true;
	static_cast<TamberClient&>(*SavedContext::s_client).disconnect();
	// The notice belongs to the lesson's own scene. Its button leads back to the start page, from
	// where he signs in once more.
	const std::string lost = "GuideGame/map_fight(Clone)/UIPanel/DisconnectedUIPage(Clone)/content/btn_cancel";
	ASSERT_TRUE(waitFor([&] { return isShown(lost); }));
	save("lesson_lost");
	ASSERT_TRUE(tap(lost));
	ASSERT_TRUE(tap(startPage + "startPanel/btn_start"));
	ASSERT_TRUE(arrivesInLobby());
	EXPECT_FALSE(G::guidefirst);
	startLesson("RoomUIFirstStart", "btn_move");
	EXPECT_TRUE(Spotlight::current());
}

TEST_F(YardTest, ALessonBegunWithoutConnectionGetsItBack) {
	pictures = false;
	UIPage::ShowPage("RoomUIFirstStart");
	client->app.run(1);
	static_cast<TamberClient&>(*SavedContext::s_client).disconnect();
	// A short run lets the client notice the loss before the lesson begins.
	client->app.run(.1);
	startLesson("RoomUIFirstStart", "btn_attack");
	// The lesson must go on while the connection is made again: he is still in it afterwards and
	// can finish it.
	ASSERT_TRUE(waitFor([&] { return !MainLooper::instance()->reConnect; }, 8));
	EXPECT_TRUE(MapDataContent::isGuide);
	EXPECT_TRUE(play(3));
}

// A duel that was looked for before the lesson: the servers have to hear of what he does there.
TEST_F(YardTest, ADuelGoesBeforeALesson) {
	pictures = false;
	startLesson("RoomUIFirstStart", "btn_attack");
	// This start names a map but no players. It must be passed over without ending the lesson or
	// blocking the next entry in the list.
	ListenDataContent::startList.push(std::make_shared<JsonObject>(JsonObject {{"map", "me001"}}));
	client->app.run(.2);
	EXPECT_TRUE(MapDataContent::isGuide) << "nobody could read that one";
	// The players travel as JSON text within the JSON object, hence the dump() below.
	nlohmann::json me {{"id", 7},    {"uid", user().m_uid}, {"hp", 320}, {"maxHp", 320},
	                   {"x", 90000}, {"y", 90000},          {"skin", 1}};
	JsonObject start {{"map", "me001"},
	                  {"endTime", TimeUtils::GetServerTime() + 100'000},
	                  {"roomNum", "4711"},
	                  {"playerInfo", nlohmann::json::array({me}).dump()}};
	ListenDataContent::startList.push(std::make_shared<JsonObject>(start));
	// The map alone isn't enough: the loading page has to be gone as well before the duel counts
	// as begun.
	ASSERT_TRUE(waitFor([&] { return isShown("Game/map_fight(Clone)") && !isShown("Loading/LoadingUIPage(Clone)"); }));
	EXPECT_FALSE(MapDataContent::isGuide);
	// The lesson's map must be gone, not just covered by the duel.
	EXPECT_FALSE(map());
}

}  // namespace
