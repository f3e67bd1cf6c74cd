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
}

}  // namespace
