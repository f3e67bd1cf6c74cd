/*
 * Plays through the sign-in page: the seven daily rewards, the rewards for a number of days, the
 * change of day and the tutorial's lesson. show() opens the page and waits for fresh data, and
 * week() turns the seven day items into a string to compare. signFor() writes the server's record,
 * so it has to run before show().
 */
#include "tests/events/events_fixture.h"
#include "widgets/catch_up.h"

namespace {

class SignInTest : public EventsTest {
protected:
	void show() {
		int asked = server().count("/getdata");
		UIPage::ShowPage("PublicUISignInPage");
		ASSERT_TRUE(wait([&] { return server().count("/getdata") > asked; }));
		settle();
	}
	Object& content() { return popup("PublicUISignInPage").at("content"); }
	Object& dayItem(int i) { return content().at(fmt::format("day_group/day_item{}", i)); }
	// The first child of the list is no reward row, so row 0 is child 1.
	Object& rewardRow(size_t i) { return *content().at("Panels/Viewport/Content").child(i + 1); }
	// "##!----": taken, to take today, not yet.
	std::string week() {
		// The taken mark is asked first, so a day that has both marks counts as taken.
		std::string signs;
		for (int i = 0; i < 7; ++i)
			signs += dayItem(i).at("img_taken").isActive() ? '#' : dayItem(i).at("img_active").isActive() ? '!' : '-';
		return signs;
	}
	void signFor(int days) {
		player([&](Player& player) {
			player.notes("signin") = {{"days", days}, {"last", ""}, {"taken", nlohmann::json::array()}};
		});
	}
};

TEST_F(SignInTest, EveryDayBringsItsRewardOnceAndASkippedOneLosesNothing) {
	show();
	EXPECT_EQ(week(), "!------");
	int before = gold();
	for (int taps = 0; taps < 2; ++taps) dayItem(0).get<Button>()->click();
	ASSERT_TRUE(isRewarded());
	ASSERT_TRUE(wait([&] { return week() == "#------"; }));
	EXPECT_EQ(gold(), before + 200);
	save("sign_in_done");

	dayItem(1).get<Button>()->click();
	// Read without waiting, so the toast must be there as soon as the click returns.
	EXPECT_EQ(popup("PublicUISignInPage").at<Text>("toast(Clone)/bg_toast/tx_toast").text(), codeText(1018));
	// Two days are skipped, yet the second item is next and the first stays taken.
	ServerClock::setAhead(3 * day);
	show();
	EXPECT_EQ(week(), "#!-----");
	save("sign_in");
}

TEST_F(SignInTest, LeftOpenOverMidnightItShowsTheNewDay) {
	show();
	dayItem(0).get<Button>()->click();
	ASSERT_TRUE(isRewarded());
	ASSERT_TRUE(wait([&] { return week() == "#------"; }));
	ServerClock::setAhead(day);
	// No show() here: the page that is already open has to fetch the new day by itself.
	CatchUp::Begin();
	EXPECT_TRUE(wait([&] { return week() == "#!-----"; }));
}

TEST_F(SignInTest, AFullWeekStaysForTheDayThenTheNextOneBegins) {
	signFor(6);
	show();
	EXPECT_EQ(week(), "######!");
	dayItem(6).get<Button>()->click();
	ASSERT_TRUE(isRewarded());
	EXPECT_TRUE(wait([&] { return week() == "#######"; }));
	ServerClock::setAhead(day);
	show();
	EXPECT_EQ(week(), "!------");
	EXPECT_EQ(dayItem(0).at<Text>("tx_count").text(), "400") << "of the second week";
}

TEST_F(SignInTest, SoManyDaysBringMoreAndTheListBeginsWithWhatIsLeft) {
	signFor(10);
	show();
	auto isMarked = [&](size_t i) { return rewardRow(i).at("img_active").isActive(); };
	EXPECT_TRUE(isMarked(0) && isMarked(1) && !isMarked(2));
	// Ten days aren't enough for the third row, so its button must become usable again after the
	// click.
	rewardRow(2).get<Button>()->click();
	ASSERT_TRUE(wait([&] { return rewardRow(2).get<Button>()->isInteractable(); }));
	rewardRow(0).get<Button>()->click();
	ASSERT_TRUE(isRewarded());
	// World y grows upwards: once row 0 is taken, the list scrolls and row 1 stands higher.
	// Another visit must not add the same shift again.
	float before = rewardRow(1).worldPosition().y;
	show();
	EXPECT_TRUE(rewardRow(0).at("img_taken").isActive());
	float moved = rewardRow(1).worldPosition().y;
	EXPECT_GT(moved, before);
	show();
	EXPECT_FLOAT_EQ(rewardRow(1).worldPosition().y, moved);
}

TEST_F(SignInTest, TheLessonLeadsToTheRewardAndOut) {
	beginLesson(15);
	show();
	EXPECT_TRUE(wait([&] { return lit() == "day_item0"; }));
	dayItem(0).get<Button>()->click();
	// The light goes out with the click and comes back on the way out once the reward is closed.
	EXPECT_EQ(lit(), "");
	ASSERT_TRUE(isRewarded());
	EXPECT_EQ(lit(), "btn_back");
	content().at<Button>("btn_back").click();
	EXPECT_TRUE(wait([] { return GlobalVariables::guide == 16; }));
}

}  // namespace
