/*
 * Opens the seven-day page in a signed-in lobby and checks its tasks, rewards, seventh-day gift
 * and lobby button. show() has the page ask the server for its state, then the helpers read or
 * press what came of it. The day is forced either by a scripted /magic answer, which reaches the
 * page alone, or by moving ServerClock, which the server follows too.
 */
#include "devserver/ledger.h"
#include "rooms/room_ui_prepare.h"
#include "tests/events/events_fixture.h"

namespace {

class FirstWeekTest : public EventsTest {
protected:
	// Requests are counted before the page opens, so an answer to an earlier visit can't end the
	// wait.
	void show() {
		int asked = server().count("/magic");
		UIPage::ShowPage("SevenDaysUIPage");
		ASSERT_TRUE(wait([&] { return server().count("/magic") > asked; }));
		settle();
	}
	Object& page() { return canvas.at("Home/SevenDaysUIMain(Clone)"); }
	// Empty when the button or a parent of it is hidden, so comparing with "" asks for no button
	// at all.
	std::string button() {
		return page().at("DataForDeal/lingqu").isActiveInTree() ? page().at<Text>("DataForDeal/lingqu/Text").text()
		                                                        : "";
	}
	void tap() { page().at<Button>("DataForDeal/lingqu").click(); }
	std::string task() { return page().at<Text>("DataForDeal/MissionName").text(); }
	// Days 1 to 6 are children 0 to 5 of the panel; the seventh has an object of its own outside
	// it.
	Object& card(int day) {
		return day < 7 ? *page().at("ScrollPanel/SlidePanel").child(size_t(day - 1))
		               : page().at("7days_diban/diban_07");
	}
};

TEST_F(FirstWeekTest, ATaskLeadsToItsPageAndPaysOnceWhenItIsDone) {
	open();
	show();
	EXPECT_EQ(task(), "Fight a league duel (0/1)");
	save("first_week");
	tap();
	EXPECT_EQ(UIPage::currentPageNodes().back()->name, "RoomUIPrepare");
	player([](Player& player) { player.did("fight.1"); });
	UIPage::ClosePage();
	ASSERT_TRUE(wait([&] { return button() == textOf("global_lingQu"); }));
	int before = gold();
	// The second tap must not pay again: the balance may grow by 500, not by 1000.
	for (int taps = 0; taps < 2; ++taps) tap();
	ASSERT_TRUE(isRewarded());
	ASSERT_TRUE(wait([&] { return task() == "Claim today's present in the calendar (0/1)"; }));
	EXPECT_EQ(gold(), before + 500);
	player([](Player& player) { player.did("signin"); });
	show();
	tap();
	ASSERT_TRUE(isRewarded());
	EXPECT_TRUE(wait([&] { return button() == textOf("PublicUIactivityPage_yiLingQu"); }));
	EXPECT_FLOAT_EQ(page().at<Image>("7days_jindu/jindutiao").fillAmount(), 1 / 7.f);
	int asked = server().count("/magicreward");
	tap();
	settle();
	EXPECT_EQ(server().count("/magicreward"), asked);
}

TEST_F(FirstWeekTest, TheWheelLeadsBackToItsTask) {
	open();
	server().script("/magic", {.answer = {{"day", 4}, {"task", "4,1:0:0"}}});
	show();
	tap();
	popup("ActivityUIPage").at<Button>("Back").click();
	EXPECT_TRUE(page().isActiveInTree());
}

TEST_F(FirstWeekTest, DaysThatAreMissingOrOddAreShownAllTheSame) {
	open();
	// Day 2 has no entry here, and day 3 has one that leaves the page to fall back on that day's
	// last task.
	server().script("/magic", {.answer = {{"day", 3}, {"task", "1,1:1:1;3,9:0:0"}}});
	show();
	EXPECT_EQ(task(), "Fight two league duels (0/2)") << "the last one of the day's";
	card(2).get<Button>()->click();
	EXPECT_EQ(button(), "") << "begun, but that day is over";
	card(1).get<Button>()->click();
	EXPECT_EQ(button(), textOf("global_lingQu"));
	card(7).get<Button>()->click();
	EXPECT_EQ(button(), "");
	server().script("/magicreward", {.answer = {{"code", 1012}}});
	card(1).get<Button>()->click();
	tap();
	EXPECT_TRUE(wait([&] { return page().find("toast(Clone)"); }));
	EXPECT_EQ(page().at<Text>("toast(Clone)/bg_toast/tx_toast").text(), codeText(1012));

	server().script("/magic", {.answer = {{"day", 12}, {"task", ""}}});
	show();
	// The day runs past the week, but the bar stops at 6/7 instead of growing with it.
	EXPECT_FLOAT_EQ(page().at<Image>("7days_jindu/jindutiao").fillAmount(), 6 / 7.f);
	save("first_week_end");
}

TEST_F(FirstWeekTest, TheGiftIsSoldOnTheSeventhDay) {
	auto price = [this] { return card(7).at<Text>("Text_jiage").text(); };
	open();
	// The script answers once: the page believes in day 7 while the server's clock is still at the
	// first day, so the purchase is refused.
	server().script("/magic", {.answer = {{"day", 7}, {"task", ""}}, .times = 1});
	show();
	EXPECT_EQ(button(), textOf("StoreUIPage_goumai"));
	tap();
	EXPECT_TRUE(wait([&] { return page().find("toast(Clone)"); })) << "a client that is wrong about the day";
	EXPECT_EQ(owned(3, 6), 0);
	ServerClock::setAhead(6 * day);
	show();
	int stones = owned(1, 100042);
	EXPECT_EQ(price(), "50 stones");
	save("first_week_gift");
	tap();
	ASSERT_TRUE(isRewarded());
	EXPECT_TRUE(wait([&] { return button() == textOf("PublicUIactivityPage_yiLingQu"); }));
	EXPECT_EQ(owned(3, 6), 1);
	EXPECT_EQ(owned(1, 100042), stones - 50);

	settle();  // or the next player hears of this one
	signIn();
	player([](Player& player) { player.give(Goods::Heroes, 6, 1); });
	open();
	show();
	EXPECT_EQ(price(), textOf("store_owned"));
	// This player began with the clock six days ahead, so twelve ahead is the seventh day: 12 - 6
	// + 1.
	ServerClock::setAhead(12 * day);
	EXPECT_EQ(codeOf("/goodsbuy", {{"type", 7}, {"goodsID", 7}}), 1025) << "he has that hero";
}

TEST_F(FirstWeekTest, TheLessonGoesOnInHere) {
	beginLesson(16);
	// The second visit must find the guide at step 8 again, not one step further.
	for (int time : {1, 2}) {
		show();
		EXPECT_TRUE(canvas.find("PopupRoot/homeGuide(Clone)")) << time;
		EXPECT_EQ(HomeGuide::Step, 8) << "the first line in here has been said";
		UIPage::ClosePage();
	}
}

TEST_F(FirstWeekTest, TheLobbysButtonGoesWhenTheWeekIsOver) {
	open();
	EXPECT_TRUE(isShown("lefticons/main_btn_7day"));
	ServerClock::setAhead(15 * day);
	open();
	EXPECT_FALSE(isShown("lefticons/main_btn_7day"));
}

}  // namespace
