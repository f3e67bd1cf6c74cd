/*
 * Plays the whole tutorial against the test server, from the first choice to the second reward
 * box, and then the ways around it: skipping, leaving, repeating and being killed in the middle.
 * The fixture plays the chapters; the tests script lost or refused reports and compare G::guide,
 * the server's count of "/guide" and the page shown afterwards. Progress belongs to the server, so
 * a stage may only move on once a report has been heard.
 */
#include "tests/tutorial/tutorial_fixture.h"
#include "widgets/spotlight.h"

namespace {

using G = GlobalVariables;

// With every report but that of the box cut off once.
TEST_F(TutorialTest, ANewPlayerLearnsEverythingByDoingIt) {
	arrive();
	save("choice");
	ASSERT_TRUE(tap(choice + "/button_jiaoxueon/ban"));
	save("story");
	loseReport();
	// At most 60 taps, so that a story that hangs fails at the wait below and doesn't run for
	// ever.
	for (int taps = 0; taps < 60 && !isShown(first); ++taps) {
		if (isShown(story + "/yindao_dh_guang")) {
			save("story_light");
			ASSERT_TRUE(tap(story + "/yindao_dh_guang/btn_xiayibu"));
		} else
			client->screen.tap(Vec2 {});
		client->app.run(.3);
		std::this_thread::sleep_for(std::chrono::milliseconds(20));
	}
	ASSERT_TRUE(waitFor([&] { return isShown(first); }));
	// Two that were dropped and the one that got through.
	EXPECT_EQ(server.http.count("/guide"), 3);
	EXPECT_EQ(G::guide, 1);
	save("lessons_first");
	ASSERT_TRUE(tap(first + "/btn_move"));
	ASSERT_TRUE(waitFor([&] { return isFighting(); }));
	for (int chapter : {2, 3, 4}) {
		// Scripted anew for each chapter, as one call covers just the two tries of a single
		// report.
		loseReport();
		ASSERT_TRUE(play(chapter));
		EXPECT_EQ(G::guide, chapter);
	}
	// One tap on "again" for each of chapters 2, 3 and 4. The story's report came through without
	// play() and isn't counted here.
	EXPECT_EQ(retries, 3);
	ASSERT_TRUE(play(5));
	// Chapter 5 loses its report at the reward, so takeReward() has to ask again.
	takeReward(true);
	EXPECT_EQ(G::guide, 5);

	UIPage::ShowPage("RoomUITraining");
	ASSERT_TRUE(waitFor([&] { return isShown(yard); }));
	save("yard_first_box");
	ASSERT_TRUE(tap(yard + "/jindu/btn_jiangli/btn_jiangli_01"));
	// Opening the box is a stage of its own, which is why the next chapter is 7.
	ASSERT_TRUE(waitFor([&] { return G::guide == 6; }));
	UIPage::registered("PublicUIRewardPage")->Hide();
	client->app.run(.5);
	save("yard_next");
	ASSERT_TRUE(tap(yard + "/btn_gaojiejiaoxue"));
	save("lessons_second");
	ASSERT_TRUE(tap(second + "/btn_xianjing"));
	ASSERT_TRUE(waitFor([&] { return isFighting(); }));
	for (int chapter : {7, 8, 9, 10}) ASSERT_TRUE(play(chapter));
	takeReward();
	EXPECT_EQ(G::guide, 10);
	UIPage::ShowPage("RoomUITraining");
	{
		constexpr int collection = 4, marble = 42;  // pieces of which are in there
		std::lock_guard hold(server.players.lock);
		// He owns this one before the box is opened, so its pieces must be paid out in coins.
		server.players.byUid(SavedData::s_instance->m_user.m_uid)->give(collection, marble, 1);
	}
	ASSERT_TRUE(tap(yard + "/jindu/btn_jiangli/btn_jiangli_02"));
	ASSERT_TRUE(waitFor([&] { return SavedData::s_instance->m_user.m_box2 == 1; }));
	auto* inside = find("PopupRoot/PublicUIRewardPage(Clone)/content/items1");
	ASSERT_TRUE(inside);
	EXPECT_TRUE(waitFor([&] {
		auto* last = inside->children().back()->find("tx_count");
		return last && last->get<Text>()->text() == "600";
	})) << "coins for them";
}

TEST_F(TutorialTest, WhoeverKnowsHisWaySkipsItWhenTheServerKnows) {
	arrive();
	server.http.script("/guide", {.answer = {{"code", 500}}, .times = 1});
	ASSERT_TRUE(tap(choice + "/button_rukouoff/ban"));
	// Waits until the input is free again, for only then has the refusal been dealt with.
	ASSERT_TRUE(waitFor([&] { return server.http.count("/guide") == 1 && !InputHold::active(); }));
	EXPECT_EQ(G::guidetype, 0);
	EXPECT_TRUE(isShown(choice));
	// The same button must still work after the refusal.
	ASSERT_TRUE(tap(choice + "/button_rukouoff/ban"));
	ASSERT_TRUE(arrivesInLobby());
	EXPECT_EQ(G::guidetype, 1);

	// The lessons are still there, one at a time, and count.
	pictures = false;
	startLesson("RoomUIFirstStart", "btn_flash");
	ASSERT_TRUE(play(4));
	ASSERT_TRUE(arrivesInLobby());
	// Lessons done out of order are kept as a list, here "4" and later "4,5", apart from the
	// stage.
	EXPECT_EQ(G::guides, "4");
	startLesson("RoomUIFirstStart", "btn_magic");
	ASSERT_TRUE(play(5));
	takeReward();
	EXPECT_EQ(G::guides, "4,5");
	startLesson("RoomUIFirstStart", "btn_magic");
	ASSERT_TRUE(play(5));
	// Lesson 5 is on the list already, so he goes straight to the lobby without a result to tap.
	ASSERT_TRUE(arrivesInLobby()) << "no reward that nobody pays";
}

TEST_F(TutorialTest, ALessonMayBeLeftRepeatedAndBrokenOff) {
	pictures = false;
	arrive(3);
	startLesson("RoomUIFirstStart", "btn_move");
	ASSERT_TRUE(play(2));
	ASSERT_TRUE(arrivesInLobby());
	EXPECT_EQ(server.http.count("/guide"), 0) << "it had counted before";

	startLesson("RoomUIFirstStart", "btn_flash");
	auto& room = SavedData::s_instance->room;
	room.roomNum = "4711";  // a friend has let him in meanwhile
	const std::string over = "GuideGame/map_fight(Clone)/UIPanel/GuideUI(Clone)/";
	ASSERT_TRUE(tap(over + "btn_leave"));
	save("lesson_leave");
	ASSERT_TRUE(tap(over + "leave/btn_yes"));
	ASSERT_TRUE(arrivesInLobby());
	EXPECT_EQ(G::guide, 3);
	// Leaving the lesson must not touch the room. The exchange also empties it, so that the
	// practice below starts without one.
	EXPECT_EQ(std::exchange(room, {}).roomNum, "4711");

	// Practice asks the servers again, once. Another page takes the question along.
	const std::string question = "Home/RoomUITrainingDifficultyChoice(Clone)";
	UIPage::ShowPage("RoomUITraining");
	ASSERT_TRUE(tap(yard + "/btn_danrenlianxi"));
	save("yard_practice");
	UIPage::ShowPage("MainUIPage");
	// Gone with the page, and it doesn't come back when the yard is opened again.
	EXPECT_FALSE(isShown(question));
	UIPage::ShowPage("RoomUITraining");
	EXPECT_FALSE(isShown(question));
	ASSERT_TRUE(tap(yard + "/btn_danrenlianxi"));
	ASSERT_TRUE(tap(question + "/btn_easy"));
	EXPECT_FALSE(isShown(question));
	// A match that isn't a lesson: practice has really started.
	EXPECT_TRUE(waitFor([&] { return MapDataContent::isGame && !MapDataContent::isGuide; })) << "no duel came of it";
}

// The program is killed in the middle of a lesson: what was reported counts, and the lesson begins anew.
TEST_F(TutorialTest, GoesOnWhereItWasWhenTheProgramStartsAgain) {
	pictures = false;
	beginAsGuest();
	struct Case {
		int done;
		std::string page, next, after;
	};
	// With 2 done, btn_attack is lit and chapter 3 played; after the restart btn_flash must be
	// lit. With 7 done it is chapter 8, and then btn_first.
	for (auto& c : {Case {2, "RoomUIFirstStart", "btn_attack", "btn_flash"},
	                {7, "RoomUISecondStart", "btn_daoju", "btn_first"}}) {
		{
			std::lock_guard hold(server.players.lock);
			// Set at the server, since the next login is where the client gets its stage from.
			server.players.each([&](Player& player) { player.login["guide"] = c.done; });
		}
		for (std::string lit : {c.next, c.after}) {
			beginAgain();
			ASSERT_TRUE(arrivesInLobby());
			UIPage::ShowPage(c.page);
			client->app.run(.5);
			ASSERT_TRUE(Spotlight::current());
			EXPECT_EQ(Spotlight::current()->target()->name(), lit);
			startLesson(c.page, lit);
			// Only the first round is played to its end. The second is just begun, and the next
			// start breaks it off.
			if (lit == c.next) ASSERT_TRUE(play(c.done + 1));
			client->app.run(1);
		}
	}
}

}  // namespace
