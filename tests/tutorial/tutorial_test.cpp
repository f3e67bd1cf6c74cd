#include "framework/framework.h"
#include "tests/tutorial/tutorial_fixture.h"

namespace {

using G = GlobalVariables;

TEST_F(TutorialTest, ANewPlayerLearnsEverythingByDoingIt) {
	arrive();
	save("choice");
	ASSERT_TRUE(tap(choice + "/button_jiaoxueon/ban"));
	save("story");
	for (int taps = 0; taps < 40 && !isShown(first); ++taps) {
		if (isShown(story + "/yindao_dh_guang")) {
			save("story_light");
			ASSERT_TRUE(tap(story + "/yindao_dh_guang/btn_xiayibu"));
		} else
			client->screen.tap(Vec2 {});
		client->app.run(.3);
		std::this_thread::sleep_for(std::chrono::milliseconds(20));
	}
	ASSERT_TRUE(waitFor([&] { return isShown(first); }));
	EXPECT_EQ(G::guide, 1);
	save("lessons_first");
	ASSERT_TRUE(tap(first + "/btn_move"));
	ASSERT_TRUE(waitFor([&] { return isFighting(); }));
	for (int chapter : {2, 3, 4, 5}) {
		ASSERT_TRUE(play(chapter));
		EXPECT_EQ(G::guide, chapter == 5 ? 4 : chapter);
	}
	// The result counts as the last report of the battle.
	const std::string screen = "GuideGame/map_fight(Clone)/UIPanel/GameUI(Clone)/";
	client->app.run(3);
	save("lesson_result");
	ASSERT_TRUE(tap(screen + "result_group_rank/btn_reward"));
	client->app.run(3);
	save("lesson_reward");
	ASSERT_TRUE(tap(screen + "PublicUIRewardPage(Clone)/collider"));
	ASSERT_TRUE(arrivesInLobby());
	EXPECT_EQ(G::guide, 5);
	UIPage::ShowPage("RoomUITraining");
	ASSERT_TRUE(waitFor([&] { return isShown(yard); }));
	save("yard_first_box");
	ASSERT_TRUE(tap(yard + "/jindu/btn_jiangli/btn_jiangli_01"));
	ASSERT_TRUE(waitFor([&] { return G::guide == 6; }));
	client->app.run(3);
	save("yard_reward");
	UIPage::registered("PublicUIRewardPage")->Hide();
	client->app.run(.5);
	save("yard_next");
	ASSERT_TRUE(tap(yard + "/btn_gaojiejiaoxue"));
	save("lessons_second");
	ASSERT_TRUE(tap(second + "/btn_xianjing"));
	ASSERT_TRUE(waitFor([&] { return isFighting(); }));
	for (int chapter : {7, 8, 9, 10}) ASSERT_TRUE(play(chapter));
	client->app.run(3);
	ASSERT_TRUE(tap(screen + "result_group_rank/btn_reward"));
	client->app.run(3);
	ASSERT_TRUE(tap(screen + "PublicUIRewardPage(Clone)/collider"));
	ASSERT_TRUE(arrivesInLobby());
	EXPECT_EQ(G::guide, 10);
}

}  // namespace
