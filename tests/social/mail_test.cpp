/*
 * Sends letters with gifts, takes them through the mailbox page and compares the client's gold
 * with the server's. Opening a letter and taking its gift both go to /emailreward, so the tests
 * count requests and delay or refuse single answers to catch the moments in between. Season pay
 * and the age of letters hang on ServerClock, which some tests move ahead by days.
 */
#include "devserver/menus/mail.h"

#include "devserver/clock.h"
#include "devserver/menus/seasons.h"
#include "social/email_ui_page.h"
#include "tests/social/social_fixture.h"

namespace {

using testing::Contains;
using testing::EndsWith;
using testing::Not;

class MailTest : public SocialPages<LobbyTest> {
protected:
	// The clock is shared by the whole process; left ahead, it would age the letters of the next
	// test.
	~MailTest() override { ServerClock::setAhead(0); }

	Object& page() { return *UIPage::registered("EmailUIPage")->gameObject; }
	std::vector<std::string> titles() { return texts(page().at("haoyouliebiao"), "tx_title"); }
	void send(const std::string& title, const std::string& gifts = "") {
		std::lock_guard hold(servers().players.lock);
		// bringMail goes first, so that the new letter is the latest and stands on top of the
		// list. Gifts are written kind:id:count, parted by semicolons: 1:100043:70 is 70 gold.
		bringMail(me());
		sendMail(me(), title, "Words.", goodsOf(gifts));
	}
	void open(const std::string& title) {
		std::vector<UIEmailItem*> rows;
		page().collect(rows);
		for (auto* row : rows)
			if (row->object().isActiveInTree() && row->object().at<Text>("tx_title").text() == title)
				return row->object().get<Button>()->click();
		// FAIL returns from this helper only, so the test goes on after a title that isn't there.
		FAIL() << title;
	}
	int goldAtTheServer() {
		std::lock_guard hold(servers().players.lock);
		return me().owned(1, 100043);
	}
	int shownRewards() {
		auto* reveal = UIPage::registered("EmailUIRewardPage");
		// The page may never have been opened, or its object may be gone already; either counts as
		// no rewards.
		if (!reveal || !reveal->gameObject || reveal->gameObject->isDestroyed()) return 0;
		std::vector<UIRewardItem*> items;
		reveal->gameObject->collect(items);
		return int(std::ranges::count_if(items, [](auto* item) { return item->object().isActiveInTree(); }));
	}
};

TEST_F(MailTest, EverythingIsTakenOnceInOneReveal) {
	send("Parcel", "1:100043:70;1:100862:3");
	show("EmailUIPage");
	ASSERT_TRUE(wait([&] { return titles().size() >= 4; }));
	save("mail_list");
	EXPECT_EQ(titles()[0], "Parcel");
	int before = goldAtTheServer();
	// Both sides start from the same sum, as the client's gold is compared with the server's after
	// the gifts are taken.
	SavedData::s_instance->m_user.m_gold = before;

	// The note that it has been read is still on its way when everything is taken.
	server().script("/emailreward", {.delay = .1, .times = 1});
	open("Parcel");
	page().at<Button>("btn_getlrewards").click();
	ASSERT_TRUE(wait([&] { return shownRewards() >= 7; }));
	save("mail_everything");
	EXPECT_EQ(goldAtTheServer(), before + 70 + 1500);
	EXPECT_EQ(SavedData::s_instance->m_user.m_gold, goldAtTheServer());
	app->run(4);
	UIPage::registered("EmailUIRewardPage")->gameObject->at<Button>("collider").click();
	app->run(.1);
	EXPECT_EQ(shownRewards(), 0);
	EXPECT_EQ(page().at<Text>("ban_youjianxiangqing/btn_get/Text").text(), textOf("PublicUIactivityPage_yiLingQu"));
	save("mail_taken");

	// Once the gift is taken the button sends nothing, and a request made past it is refused with
	// 1038; the gold stays at 70 + 1500 more than before.
	int asked = server().count("/emailreward");
	page().at<Button>("ban_youjianxiangqing/btn_get").click();
	app->run(.1);
	EXPECT_EQ(server().count("/emailreward"), asked);
	EXPECT_EQ(askAs(me(), "/emailreward", {{"type", 1}, {"emailID", "4"}})["code"], 1038);
	EXPECT_EQ(goldAtTheServer(), before + 1570);
}

TEST_F(MailTest, ARefusedGiftStaysAndReadLettersAreCleared) {
	send("Parcel", "1:100043:70");
	show("EmailUIPage");
	ASSERT_TRUE(wait([&] { return titles().size() >= 4; }));
	int asked = server().count("/emailreward");
	open("Parcel");
	// Opening the letter sends a request of its own. It has to be counted before the refusal is
	// scripted, or it could use up that single answer.
	ASSERT_TRUE(wait([&] { return server().count("/emailreward") == asked + 1; }));
	save("mail_open");
	server().script("/emailreward", {.delay = .1, .raw = "\"%7B%22code%22%3A500%7D\"", .times = 1});
	auto& take = page().at<Button>("ban_youjianxiangqing/btn_get");
	take.click();
	ASSERT_TRUE(wait([&] { return server().count("/emailreward") == asked + 2; }));
	open("Where to find the good biscuits");  // the answer is still the parcel's
	ASSERT_TRUE(wait([&] { return take.isInteractable(); }));
	EXPECT_FALSE(UIPage::registered("PublicUIRewardPage"));

	open("Parcel");
	ASSERT_TRUE(take.object().isActive());
	take.click();
	ASSERT_TRUE(wait([&] { return UIPage::registered("PublicUIRewardPage") && take.isInteractable(); }));
	UIPage::registered("PublicUIRewardPage")->gameObject->at<Button>("collider").click();

	page().at<Button>("btn_del").click();
	ASSERT_TRUE(wait([&] { return titles().size() == 2; })) << "unread ones and gifts stay";
	EXPECT_THAT(titles(), Not(Contains("Parcel")));
	// Letters keep 15 days unless they say otherwise, so after 16 the remaining ones are out of
	// date.
	ServerClock::setAhead(16 * 24 * 3'600'000LL);
	show("EmailUIPage");
	ASSERT_TRUE(wait([&] { return titles().size() == 1; })) << "the old ones are gone, a pupil has written";
}

TEST_F(MailTest, GiftsArriveThoughTheMailboxWasClosed) {
	send("Parcel", "1:100043:70");
	server().script("/emailreward", {.delay = .2});
	// The second round presses the two buttons in the other order. Both close the mailbox while
	// the answers, held for .2 seconds, are still on their way.
	for (bool everything : {false, true}) {
		show("EmailUIPage");
		ASSERT_TRUE(wait([&] { return titles().size() >= 4; }));
		open("Parcel");
		page().at<Button>(everything ? "btn_getlrewards" : "ban_youjianxiangqing/btn_get").click();
		// One after the other.
		page().at<Button>(everything ? "ban_youjianxiangqing/btn_get" : "btn_getlrewards").click();
		page().at<Button>("But_close").click();
		auto isShown = [] {
			auto* reveal = UIPage::registered("PublicUIRewardPage");
			return reveal && reveal->gameObject && !reveal->gameObject->isDestroyed();
		};
		ASSERT_TRUE(wait(isShown));
		EXPECT_TRUE(wait([&] { return SavedData::s_instance->m_user.m_gold == goldAtTheServer(); }));
		UIPage::registered("PublicUIRewardPage")->Hide();
		app->run(.1);
	}
	EXPECT_EQ(shownRewards(), 0);
}

TEST_F(MailTest, EverySeasonPaysOnceWhoeverFoughtInItThoughHeWasAway) {
	constexpr int64_t day = 24 * 3'600'000LL;
	// Gives the number of season letters rather than a yes or no, so 1 also says that there is no
	// second one. emailList is a JSON text inside the JSON answer and has to be parsed by itself.
	auto isPaid = [&] {
		askAs(me(), "/getdata");
		Json letters = Json::parse(askAs(me(), "/emails")["emailList"].get<std::string>());
		return std::ranges::count(letters, "The season is over", [](auto& letter) { return letter["title"]; });
	};
	change({{"userData", {{"section", 1040}}}});
	onServer([](Player& player) { return player.seasons[thisSeason()] = 1100; });
	EXPECT_EQ(isPaid(), 0);
	ServerClock::setAhead(40 * day);
	{
		std::lock_guard hold(servers().players.lock);
		endSeason(servers().players, servers().players.create());  // somebody else is there
	}
	ServerClock::setAhead(70 * day);
	EXPECT_EQ(isPaid(), 1);
	EXPECT_EQ(isPaid(), 1);
	EXPECT_EQ(onServer([](Player& player) { return player.state["userData"]["section"]; }), 936);
	show("EmailUIPage");
	ASSERT_TRUE(wait([&] { return titles().size() >= 2; }));
	open("The season is over");
	save("mail_season");
	int before = goldAtTheServer();
	page().at<Button>("ban_youjianxiangqing/btn_get").click();
	EXPECT_TRUE(wait([&] { return goldAtTheServer() == before + 1400; })) << "Beacon III";
	ServerClock::setAhead(110 * day);
	EXPECT_EQ(isPaid(), 0) << "no duel, no letter";
	EXPECT_EQ(onServer([](Player& player) { return player.state["userData"]["section"]; }), 936);
}

TEST_F(MailTest, TellsHowLongALetterKeeps) {
	struct Case {
		const char *sent, *until;
		int hoursLater;
		const char* shown;
	};
	// Without an end date a letter keeps 15 days: after 14 * 24 + 1 = 337 of 360 hours 23 are
	// left, and after 384 it stays at 0. With one, the span from sending to the end is shown,
	// whatever the time is now: 2 May 10:00 to 9 May 16:00 gives 7 days 6 hours, though 99 hours
	// have passed.
	for (auto& [sent, until, later, shown] :
	     {Case {"2026-05-02 10:00:00", "0000-00-00 00:00:00", 14 * 24 + 1, "0 days 23 hours"},
	      {"2026-05-02 10:00:00", "0000-00-00 00:00:00", 16 * 24, "0 days 0 hours"},
	      {"2026-05-02 10:00:00", "2026-05-09 16:00:00", 99, "7 days 6 hours"},
	      {"2026-05-02 10:00:00", "2026-05-03 11:00:00", 99, "1 day 1 hour"}}) {
		JsonThirdEmail mail;
		mail.createDate = sent;
		mail.loseTime = until;
		auto now = *TimeUtils::parseDateTime(sent) + later * 3'600'000LL;
		EXPECT_THAT(EmailUIPage::validity(mail, now), EndsWith(shown));
	}
}

}  // namespace
