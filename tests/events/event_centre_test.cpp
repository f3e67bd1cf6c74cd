/*
 * Plays the event centre as a player would, with the real page on one side and the development
 * server on the other. A test usually moves the server's clock to a day on which an event is open,
 * shows the page, waits for its /active request, taps buttons and then compares the layout, the
 * player's gold or the answer code. Player state is changed directly on the server, and the page
 * learns of it only when it asks again. Scripted answers that are late, odd or nearly empty test
 * what the page does with them. The last tests look at the calendar itself, the published tables
 * and the board.
 */
#include <gmock/gmock.h>

#include "devserver/rooms/neighbours.h"
#include "devserver/tables.h"
#include "engine/platform/paths.h"
#include "engine/platform/web_request.h"
#include "events/activity_models.h"
#include "framework/utils/utils.h"
#include "lobby/home_scene_controller.h"
#include "tests/events/events_fixture.h"
#include "widgets/unasked.h"

namespace {

using Tables = GlobalConfigureTable;
using Json = nlohmann::json;

// The event tables are global, so the constructor puts in dates that suit any day and the
// destructor brings back the design tables, also the one for ads that a single test changes.
class EventCentreTest : public EventsTest {
protected:
	enum { codes = 1, wheel = 3, levels = 5, racing = 6, city = 7, lottery = 8, pairs = 9, tickets = 11 };

	EventCentreTest() { takeCalendar(); }
	~EventCentreTest() override {
		take(designTable("val_activity"));
		Tables::ActivityAdsDic.assign(
		    Utils::StringToT<std::vector<ValActivityAds>>(designTable("val_activity_ads").dump()));
	}

	void take(const Json& rows) { Tables::ActivityDic.assign(Utils::StringToT<std::vector<ValActivity>>(rows.dump())); }
	// As if everything ran today, whatever day it is.
	void takeCalendar() {
		Json rows = Calendar::activities();
		std::string from = ServerClock::text(ServerClock::now() - day),
		            to = ServerClock::text(ServerClock::now() + 2 * day);
		// Each dated event runs from yesterday to the day after tomorrow. Rows whose start has at
		// most one character carry no date and stay as they are.
		for (auto& row : rows)
			if (row["startTime"].get<std::string>().size() > 1) row.update({{"startTime", from}, {"endTime", to}});
		take(rows);
	}
	// Lets the server find it open, too: on a day of its run.
	void goTo(int event) {
		// takeCalendar changes only the client's table; the server goes by its own Calendar. So
		// the clock is set 0 to 4 days ahead until the Calendar calls the event open for a player
		// created on that date. setAhead replaces the earlier shift and doesn't add to it.
		std::string created;
		player([&](Player& player) { created = player.state["userData"]["createDate"]; });
		auto isOpen = [&] { return Calendar::isOpen(Calendar::activity(event), created); };
		if (isOpen()) return;
		for (int days = 0; days < 5; ++days) {
			ServerClock::setAhead(days * day);
			if (isOpen()) return;
		}
		FAIL() << event;
	}
	void show(int event) {
		goTo(event);
		// Counted before the page is shown, so that an earlier request isn't taken for the new
		// one. The sid is compared as well, since the page may first ask about another event.
		int asked = server().count("/active");
		UIPage::ShowPage("PublicUIActivityPage", event);
		ASSERT_TRUE(
		    wait([&] { return server().count("/active") > asked && server().lastRequest("/active")["sid"] == event; }));
		settle();
	}
	Object& page() { return popup("ActivityUIPage"); }
	// Looked up at each call, because the page replaces the child of its panel when another event
	// is shown. There must be a child: before an answer has come, tests check childCount first.
	Object& layout() { return *page().at("panel").child(0); }
	std::string text(std::string_view path) { return layout().at<Text>(path).text(); }
	void tap(std::string_view path) { layout().at<Button>(path).click(); }
	std::string told() {
		Object* toast = nullptr;
		wait([&] { return toast = page().find("toast(Clone)"); });
		std::string words = toast ? toast->at<Text>("bg_toast/tx_toast").text() : "";
		// Taken away once read, so the next call waits for a new toast and can't return the old
		// words.
		if (toast) toast->destroy();
		return words;
	}
	// Rows count from 0 here but start at the second child: row(0) is child 1.
	Object& row(size_t i) { return *layout().at("rewardlist/slidepanel").child(i + 1); }
	void fights(int times) {
		player([&](Player& player) {
			for (auto deed : {"fight", "win"}) player.did(deed, times);
		});
	}
};

TEST_F(EventCentreTest, EveryEventHasALayoutOfItsOwn) {
	for (int event : {codes, wheel, levels, racing, city, lottery, pairs, tickets}) {
		SCOPED_TRACE(event);
		goTo(event);
		// The duels come before show(), because the layout shows the progress that the answer
		// carries.
		fights(4);
		show(event);
		save(fmt::format("centre_{}", event));
	}
	page().at<Button>("activity_button_02").click();
	save("centre_notices");
	EXPECT_EQ(text("text_01"), Tables::AdsDic.find(1)->name);
	page().at<Button>("activity_button_01").click();
	EXPECT_TRUE(layout().get<SecondModel>()) << "the first one again";
	EXPECT_THAT(errors, testing::IsEmpty());
}

TEST_F(EventCentreTest, TheWheelTurnsWhenTheTimeHasComeAndTheLobbyCountsAgain) {
	auto& home = canvas.at("Home").add<HomeSceneController>();
	show(wheel);
	EXPECT_THAT(text("daojishi_01/text_01"), testing::StartsWith("00:0"));
	// The first turn is due about 300 seconds after the start, and the lobby counts down the same
	// time as the page. Moving the clock 301 seconds ahead therefore passes it.
	EXPECT_GT(home.times, 290);
	int asked = server().count("/activereward");
	tap("button_01");
	EXPECT_EQ(server().count("/activereward"), asked) << "not yet";

	ServerClock::setAhead(301'000);
	UIPage::ShowPage("PublicUIActivityPage", int(wheel));
	ASSERT_TRUE(wait([&] { return page().at("panel").childCount() && text("daojishi_01/text_01") == "00:00:00"; }));
	// There is no place 99 on the wheel. The page has to give the button back and leave Image
	// hidden, or the player would be stuck.
	server().script("/activereward", {.answer = {{"randomNum", 99}}, .times = 1});
	tap("button_01");
	ASSERT_TRUE(wait([&] { return server().count("/activereward") > asked; }));
	ASSERT_TRUE(wait([&] { return layout().at<Button>("button_01").isInteractable(); }))
	    << "no such reward: it can be tried again";
	EXPECT_FALSE(page().at("Image").isActive());

	// Zero lies in the past, so the server takes the turn as due. The page hears of it through the
	// ShowPage that follows.
	player([](Player& player) { player.notes("onlineWheel")["until"] = 0; });
	UIPage::ShowPage("PublicUIActivityPage", int(wheel));
	settle();
	server().script("/activereward", {.answer = {{"randomNum", 5}}, .times = 1});
	// The second tap falls while the first is still being dealt with. The script covers one answer
	// only, so a second request would get the server's own.
	for (int taps = 0; taps < 2; ++taps) tap("button_01");
	ASSERT_TRUE(wait([&] { return page().at("Image").isActive(); }));
	// This comes to 4.5 + 0.8 - 1.2 = 4.1 seconds, at which place 5, child 4 counted from zero, is
	// lit and the reward page hasn't covered the wheel yet.
	app->run(4.5 + 0.2 * 4 - 1.2);
	EXPECT_TRUE(layout().at("choujiangchi").child(4)->child(0)->isActive()) << "the fifth place";
	save("wheel");
	ASSERT_TRUE(isRewarded());
	EXPECT_FALSE(page().at("Image").isActive());
	EXPECT_TRUE(layout().at<Button>("button_01").isInteractable());
	EXPECT_GT(home.times, 800) << "until the third turn";
}

TEST_F(EventCentreTest, WhoeverMayTurnTheWheelMayStillAfterMidnight) {
	show(wheel);
	// Four turns are taken and the next is due. After midnight that turn must still be paid, while
	// the count starts again, so that it reads 1 and not 5.
	player([](Player& player) { player.notes("onlineWheel").update({{"taken", 4}, {"until", 0}}); });
	show(wheel);
	ASSERT_EQ(text("daojishi_01/text_01"), "00:00:00");
	ServerClock::setAhead(day);
	tap("button_01");
	EXPECT_TRUE(isRewarded());
	EXPECT_EQ(onServer([](Player& player) { return player.notes("onlineWheel")["taken"]; }), 1) << "of the new day";

	settle();
	player([](Player& player) {
		player.notes("onlineWheel")["until"] = 0;
		// The login below finds this same player by the device id. A login on a new day sets a new
		// waiting time, so the turn that was due the day before is gone.
		player.deviceId = "the wheel's";
	});
	ServerClock::setAhead(2 * day);
	ASSERT_EQ(codeOf("/login", {{"thirdId", "the wheel's"}}), 200);
	EXPECT_GT(onServer([](Player& player) { return player.notes("onlineWheel")["until"]; }), ServerClock::now())
	    << "who only comes the next day has yet to stay";
}

TEST_F(EventCentreTest, WhoeverLeavesTheWheelSeesWhatItWon) {
	fights(1);
	show(tickets);
	// A player has one ticket without any duel, as the later test with a late answer shows, and
	// fights(1) adds another.
	EXPECT_EQ(text("button_01/tu_02/text_num"), "*2");
	tap("button_01");
	ASSERT_TRUE(wait([&] { return page().at("Image").isActive(); }));
	// The page is hidden while the wheel still turns. The reward is already granted by the server,
	// so it has to be shown at once and not be lost with the animation.
	UIPage::registered("PublicUIActivityPage")->Hide();
	EXPECT_TRUE(isRewarded());
}

TEST_F(EventCentreTest, WhatWasWonShowsNothingInAFight) {
	open();
	fights(1);
	show(tickets);
	server().script("/activereward", {.delay = .2, .times = 1});
	tap("button_01");
	// Clears the lobby and its popups while the answer is still 0.2 seconds away, as going into a
	// fight does. The 300 milliseconds of settle outlast that delay. The reward page may not even
	// have been made, hence the check for null.
	for (auto root : {"Home", "PopupRoot"}) canvas.at(root).destroyChildren();
	settle(300);
	auto* reward = UIPage::registered("PublicUIRewardPage");
	EXPECT_FALSE(reward && reward->isActive());
}

TEST_F(EventCentreTest, ASlowAnswerLeavesTheLayoutOfAnotherEventAlone) {
	show(levels);
	// The slow answer belongs to the second entry of the list. By the time it arrives the first
	// entry is chosen, and its layout, a SecondModel, must stay.
	server().script("/active", {.delay = 0.3, .times = 1});
	auto* levelButton = page().at("activitylist/slidepanel").child(1);
	levelButton->get<Button>()->click();
	auto* wheelButton = page().at("activitylist/slidepanel").child(0);
	wheelButton->get<Button>()->click();
	settle(400);
	EXPECT_TRUE(layout().get<SecondModel>());
	EXPECT_THAT(errors, testing::IsEmpty());
}

TEST_F(EventCentreTest, AnswersThatSayNearlyNothingLeaveEveryLayoutInUse) {
	// The first answer has no fields but its code, the second has fields of the wrong kind or with
	// broken contents. Each event is first shown with a proper answer, and the odd one then comes
	// through a click in the list and through ShowPage.
	for (int event : {codes, wheel, levels, racing, city, lottery, pairs, tickets})
		for (auto raw : {R"({"code":200})", R"({"code":200,"allRank":"[{}]","IRank":"7","lists":"::","Partner":"[{}]",)"
		                                    R"("upgrades":"9:x","fullService":"2","timeslot":"soon","reddot":"[]"})"}) {
			SCOPED_TRACE(fmt::format("{} {}", event, raw));
			show(event);
			server().script("/active", {.raw = raw});
			page().at("activitylist/slidepanel").children().back()->get<Button>()->click();
			UIPage::ShowPage("PublicUIActivityPage", event);
			settle();
			EXPECT_EQ(page().at("panel").childCount(), 1u);
			std::vector<Button*> buttons;
			server().script("/activereward", {.raw = raw});
			layout().collect(buttons);
			for (auto* button : buttons)
				if (button->object().isActiveInTree()) button->click();
			settle();
			// These scripts have no limit on their use, so without this the show() of the next
			// round would get the odd answer too. A reward page left open is hidden for the same
			// reason.
			server().clearScripts();
			if (auto* reward = UIPage::registered("PublicUIRewardPage")) reward->Hide();
		}
	EXPECT_THAT(errors, testing::IsEmpty());
}

TEST_F(EventCentreTest, WhoeverIsFasterThanTheListKeepsWhatHeChose) {
	// The first answer is held back while the player goes to the notices and back. When it comes,
	// the page must show one event, the first, and mark that one in the list.
	server().script("/active", {.delay = 0.3, .times = 1});
	UIPage::ShowPage("PublicUIActivityPage");
	for (auto tab : {"activity_button_02", "activity_button_01"}) page().at<Button>(tab).click();
	settle(500);
	ASSERT_TRUE(layout().get<SecondModel>());
	EXPECT_TRUE(page().at("activitylist/slidepanel").child(0)->at("mark").isActive());
}

TEST_F(EventCentreTest, AnAnswerFromBeforeTheTurnDoesntBringTheTicketBack) {
	show(tickets);
	// This answer stands for one the server wrote before the turn: it still counts one ticket but
	// arrives after the ticket was spent. The page has to keep its own 0.
	server().script("/active", {.answer = {{"raffleTickets", 1}}, .delay = 0.3, .times = 1});
	page().at("activitylist/slidepanel").child(6)->get<Button>()->click();
	settle();
	tap("button_01");
	ASSERT_TRUE(wait([&] { return page().at("Image").isActive(); }));
	settle(400);
	EXPECT_EQ(text("button_01/tu_02/text_num"), "*0");
}

TEST_F(EventCentreTest, AGiftCodeWorksOnce) {
	show(codes);
	auto type = [&](const char* code) {
		layout().at<InputField>("InputField").setText(code);
		tap("lingqujiangli");
	};
	int before = gold();
	// Blanks around the code don't matter, and neither does the case: the second try is refused
	// with 1040 as used, whereas an unknown code gets 1041.
	type(" lamplight ");
	ASSERT_TRUE(isRewarded());
	EXPECT_EQ(gold(), before + 1000);
	type("LAMPLIGHT");
	EXPECT_EQ(told(), codeText(1040));
	type("xyzzy");
	EXPECT_EQ(told(), codeText(1041));
	EXPECT_EQ(gold(), before + 1000);
}

TEST_F(EventCentreTest, RewardsArePaidOnceAndOnlyWhenReached) {
	struct Case {
		int event;
		size_t row;
		int coins;
	};
	// Nine duels reach the second row of levels and the first of city. For racing the row isn't
	// used, as its button lies elsewhere, and its reward holds no gold.
	for (auto [event, place, coins] : {Case {levels, 1, 1000}, {city, 0, 200}, {racing, 0, 0}}) {
		SCOPED_TRACE(event);
		goTo(event);
		fights(9);
		show(event);
		int before = gold();
		auto& button = event == city     ? *row(place).get<Button>()
		               : event == racing ? layout().at<Button>("ranking_01/background_03/choujiang_01/reword")
		                                 : row(place).at<Button>("button_lingqu");
		button.click();
		ASSERT_TRUE(isRewarded());
		EXPECT_EQ(gold(), before + coins);
		settle();
		if (event == levels) {
			EXPECT_EQ(row(place).at<ClaimButton>("button_lingqu").state(), ClaimButton::Claimed);
			// The claimed button now has its Claimed state, so here a row that nine duels don't
			// reach is tried. The other two events press the same button again. Either way no gold
			// may come and no toast.
			row(3).at<Button>("button_lingqu").click();
		} else
			button.click();
		settle();
		EXPECT_EQ(gold(), before + coins);
		EXPECT_FALSE(page().find("toast(Clone)")) << "nothing to say";
	}
}

TEST_F(EventCentreTest, TheRacePaysOnlyTheReachedPlacesOnItsLastDay) {
	constexpr int notYet = 1039;
	goTo(racing);
	int64_t first = 0;
	// Goes ahead day by day until the race begins on the server's today. The activity is read anew
	// each time, because its dates follow the clock.
	while (!Calendar::activity(racing)["startTime"].get<std::string>().starts_with(ServerClock::today()))
		ServerClock::setAhead(first += day);
	auto claims = [&] {
		std::vector<int> codes;
		// Ids 1 to 3 ask for the places of the whole race, the 100 below for the reward of a
		// single day.
		for (int id : {1, 2, 3}) codes.push_back(codeOf("/activereward", {{"sid", int(racing)}, {"id", id}}));
		return codes;
	};
	auto claimForToday = [&] { return codeOf("/activereward", {{"sid", int(racing)}, {"id", 100}}); };
	fights(100);
	EXPECT_THAT(claims(), testing::Each(notYet)) << "the race goes on";
	EXPECT_EQ(claimForToday(), 200);
	// Three days after the first is the last day. The places are paid now, but only the first was
	// reached by the 100 duels, and the daily reward needs a duel of this day.
	ServerClock::setAhead(first + 3 * day);
	EXPECT_EQ(claimForToday(), notYet) << "for a duel of that day";
	EXPECT_THAT(claims(), testing::ElementsAre(200, notYet, notYet));
	UIPage::ShowPage("PublicUIActivityPage", int(racing));
	ASSERT_TRUE(wait([&] { return page().at("panel").childCount() && text("ranking_02/text_num") == "1"; }));
	save("race_ends");
	// A new player fights only on the last day. Even 200 duels reach no place then, so duels of
	// that day don't count for the race.
	signIn();
	fights(200);
	EXPECT_THAT(claims(), testing::Each(notYet)) << "too late";
}

TEST_F(EventCentreTest, ADrawTakesATicketThenStones) {
	show(lottery);
	int stones = owned(1, 100042);
	ASSERT_TRUE(layout().at("button_free").isActive());
	tap("button_free/button_03");
	ASSERT_TRUE(isRewarded());
	EXPECT_FALSE(layout().at("button_free").isActive());
	// The free draw is spent and its button hidden, so the next draw costs stones. With none left
	// the server refuses it with 1021.
	player([](Player& player) { player.state["userData"]["stone"] = 0; });
	tap("button_12ci/button_02");
	EXPECT_EQ(told(), codeText(1021));
	EXPECT_GE(stones, 0);
}

TEST_F(EventCentreTest, TwoPlayersBecomePartnersAndPart) {
	{
		// The extra block lets go of the lock before the calls below go to the server's players
		// again. Without names the players of earlier tests don't turn up among those who can be
		// asked.
		std::lock_guard hold(servers().players.lock);
		servers().players.each([](Player& player) { player.hasName = false; });  // those of other tests
	}
	player([](Player& player) { player.hasName = true; });
	auto me = user();
	player([](Player& player) { player.state["userData"]["nickname"] = "Wisp"; });
	signIn();
	player([](Player& player) { player.state["userData"]["nickname"] = "Mo"; });
	auto mo = user();
	// Both players share one page and one server, and user() says who is asking. Requests under
	// way must end before it changes, or they would go out or be answered for the wrong one.
	auto playAs = [&](const User& who) {
		settle();  // what the other one has asked
		user() = who;
		show(pairs);
	};
	// Hidden lines are passed over. The result is null when nobody of that name is listed, so
	// tests assert it before they use it.
	auto person = [&](std::string_view panel, std::string_view name) -> Object* {
		for (auto* line : layout().at(fmt::format("{}/background_03/friendlist/slidepanel", panel)).children())
			if (line->isActive() && line->at<Text>("text_name").text() == name) return line;
		return nullptr;
	};
	playAs(me);
	tap("yaoqingzhanyou");
	settle();
	save("partners_ask");
	ASSERT_TRUE(person("yaoqing", "Mo"));
	person("yaoqing", "Mo")->at<Button>("btn_refresh").click();
	ASSERT_TRUE(wait([&] {
		return person("yaoqing", "Mo")->at<Text>("btn_refresh/Text").text() == textOf("publicUIActivityPage_1819");
	}));

	playAs(mo);
	tap("jiebanxinxi");
	settle();
	ASSERT_TRUE(person("shouyao", "Wisp"));
	person("shouyao", "Wisp")->at<Button>("btn_refresh").click();
	ASSERT_TRUE(wait([&] { return layout().at("bg_head_right").isActive(); }));
	// Counts for Mo, who is the current user. Wisp has fought nothing, so the reward he takes
	// below can only come from his partner's duels.
	fights(3);

	playAs(me);
	EXPECT_TRUE(wait([&] { return text("bg_head_right/text_name") == "Mo"; }));
	save("partners");
	row(0).at<Button>("button_lingqu").click();
	EXPECT_TRUE(isRewarded()) << "for what the other has done";
	tap("bg_head_right/paoqi");
	ASSERT_TRUE(wait([&] { return layout().at("yaoqingzhanyou").isActive(); }));
	tap("jiebanxinxi");
	settle();
	EXPECT_GT(layout().at("shouyao/background_03/friendlist/slidepanel").childCount(), 1u) << "somebody always asks";
	playAs(mo);
	EXPECT_TRUE(layout().at("yaoqingzhanyou").isActive());
	// Parting ends the pair but not the claim: Mo may still take the reward for duels fought while
	// they were partners.
	row(0).at<Button>("button_lingqu").click();
	EXPECT_TRUE(isRewarded()) << "what they had reached is still his";
}

TEST_F(EventCentreTest, WhoeverWaitsSeesThatAPupilAgreesAndNoOlderAnswer) {
	show(pairs);
	tap("yaoqingzhanyou");
	settle();
	auto& pupil = *layout().at("yaoqing/background_03/friendlist/slidepanel").children().back();
	int questions = server().count("/active");
	// This answer is held for 0.3 seconds and knows of no partner, so it is older than the
	// agreement that the test brings about meanwhile.
	server().script("/active", {.answer = {{"Partner", Json::array()}}, .delay = 0.3, .times = 1});
	pupil.at<Button>("btn_refresh").click();
	ASSERT_TRUE(wait([&] { return pupil.at<Text>("btn_refresh/Text").text() == textOf("publicUIActivityPage_1819"); }));
	while (server().count("/active") == questions) std::this_thread::yield();  // the page's time stands still
	// With the time of asking set to 0 the pupil has long had time to think, and agrees at the
	// next question. The page puts that question by itself within the 5 seconds run below. When
	// the held answer arrives at last, it must not remove the partner.
	player([](Player& player) {
		for (auto& when : player.notes("events")["9"]["asked"]) when = 0;
	});
	app->run(5);
	EXPECT_TRUE(wait([&] { return layout().at("bg_head_right").isActive(); }));
	settle();
	EXPECT_TRUE(layout().at("bg_head_right").isActive());
}

TEST_F(EventCentreTest, APupilDoesNoMoreThanHisPartner) {
	goTo(pairs);
	auto ask = [this](Json request) {
		request["sid"] = int(pairs);
		return codeOf("/activereward", request);
	};
	// A uid with listid 1 asks that player to be a partner. The request to /active below is what
	// lets the pupil agree, since his waiting time has been set to 0.
	ASSERT_EQ(ask({{"listid", 1}, {"uid", neighbours()[0].mage.uid}}), 200);
	player([](Player& player) { player.notes("events")["9"]["asked"][neighbours()[0].mage.uid] = 0; });
	ASSERT_EQ(codeOf("/active", {{"sid", int(pairs)}}), 200);
	// The pair now seems to have existed for ages, so time alone would have let the pupil reach
	// the goal. He still has nothing until the player himself fights, and two duels are enough for
	// id 1 but not for id 2.
	player([](Player& player) { player.notes("events")["9"]["since"] = 0; });
	EXPECT_EQ(ask({{"id", 1}}), 1039) << "alone he does nothing";
	fights(2);
	EXPECT_EQ(ask({{"id", 1}}), 200);
	EXPECT_EQ(ask({{"id", 2}}), 1039);
}

TEST_F(EventCentreTest, WhatTheClientDoesntKnowIsReadAndNothingIsSaidToBeNothing) {
	Json odd = Calendar::activity(wheel), broken = odd;
	// A model the client has no layout for is shown as plain text. The row whose start can't be
	// read is left out of the list, and when it is the only one, the page says that there is
	// nothing.
	odd.update({{"id", 40}, {"model", 77}, {"text", "Bring a spoon."}});
	broken.update({{"id", 41}, {"startTime", "soon"}, {"endTime", "2099-01-01"}});
	take({odd, broken});
	UIPage::ShowPage("PublicUIActivityPage");
	ASSERT_TRUE(wait([&] { return page().at("panel").childCount() > 0; }));
	EXPECT_EQ(text("main/Viewport/slide/Text"), "Bring a spoon.");
	EXPECT_EQ(page().at("activitylist/slidepanel").childCount(), 1u);
	take({broken});
	UIPage::ShowPage("PublicUIActivityPage");
	ASSERT_TRUE(wait([&] { return page().at("panel").childCount() > 0; }));
	EXPECT_EQ(text("main/Viewport/slide/Text"), textOf("activity_none"));
}

// --- the calendar ---

TEST_F(EventCentreTest, EveryDaySomethingBeginsAndSomethingEnds) {
	constexpr int beforeTheTablesDates = -400;
	for (int i = 0; i < 24; ++i) {
		// Twelve days from today on, then twelve from 388 to 377 days ago (-400 + 12 to -400 +
		// 23), so the calendar must also hold for days before the dates in the tables.
		int ahead = i < 12 ? i : beforeTheTablesDates + i;
		SCOPED_TRACE(ahead);
		ServerClock::setAhead(ahead * day);
		int open = 0, begun = 0, ending = 0;
		std::string tomorrow = ServerClock::text(ServerClock::now() + day).substr(0, 10);
		for (auto& row : Calendar::activities()) {
			std::string from = row["startTime"], to = row["endTime"];
			if (from.size() < 2 || !Calendar::isOpen(row, "")) continue;
			++open;
			begun += from.starts_with(ServerClock::today());
			// An event counts as ending today when its end bears tomorrow's date.
			ending += to.starts_with(tomorrow);
		}
		EXPECT_GE(open, 4);
		EXPECT_EQ(begun, 1);
		EXPECT_EQ(ending, 1);
	}
}

TEST_F(EventCentreTest, NewcomersHaveThirtyDaysToTheMinute) {
	auto isOpenAfter = [](int64_t age) {
		return Calendar::isOpen(Calendar::activity(levels), ServerClock::text(ServerClock::now() - age));
	};
	// Open at one minute short of 30 days, closed at 30 days exactly: the end itself is excluded,
	// and the hour of creation counts, not just its date.
	EXPECT_TRUE(isOpenAfter(30 * day - 60'000));
	EXPECT_FALSE(isOpenAfter(30 * day));
}

TEST_F(EventCentreTest, TheTablesThatPlayersFetchHaveTodaysDates) {
	Calendar::publish(server(), Paths::shippedBundles());
	auto fetch = [&](const std::string& name) {
		auto request = WebRequest::get(server().updateBase() + name);
		wait([&] { return request->isDone(); });
		return request->body();
	};
	std::string shipped = Paths::readWhole(Paths::shippedBundles() + "/MD5.txt"), manifest = fetch("MD5.txt");
	// The key of the data bundle ends in today's date, and the first line of the manifest differs
	// from the shipped one. That is how a client can tell that it has to fetch the tables again.
	EXPECT_THAT(manifest, testing::HasSubstr("-" + ServerClock::today() + ":data\r\n"));
	EXPECT_NE(manifest.substr(0, manifest.find('\r')), shipped.substr(0, shipped.find('\r')));
	// openBundle takes a path, so the fetched bytes go through a file. The process id in its name
	// keeps test runs side by side from overwriting each other.
	auto file = std::filesystem::temp_directory_path() / fmt::format("tables-{}", getpid());
	Paths::writeWhole(file, fetch("data"));
	auto bundle = Assets::openBundle(file.string());
	ASSERT_TRUE(bundle);
	auto rows = Utils::StringToT<std::vector<ValActivity>>(bundle->load<TextAsset>("val_activity")->text);
	EXPECT_EQ(rows.size(), designTable("val_activity").size());
	EXPECT_EQ(Json(rows[3].startTime), Calendar::activities()[3]["startTime"]);
	EXPECT_TRUE(bundle->load<TextAsset>("val_language")) << "the others are still there";
	std::filesystem::remove(file);
}

// --- the board ---

TEST_F(EventCentreTest, ThePosterLeadsToItsEventAndStaysAwayWhenAsked) {
	Json ads = designTable("val_activity_ads");
	for (auto& ad : ads)
		ad.update({{"startTime", "2020-01-01"}, {"endTime", "2099-01-01"}, {"rank", 10 - ad["id"].get<int>()}});
	Tables::ActivityAdsDic.assign(Utils::StringToT<std::vector<ValActivityAds>>(ads.dump()));
	open();
	Object& board = popup("ActivityBorad");
	ASSERT_TRUE(board.isActive());
	save("board");
	board.at("activitylist/slidepanel").child(1)->get<Button>()->click();
	board.at<Button>("Popular_activities").click();
	EXPECT_FALSE(board.isActive());
	ASSERT_TRUE(wait([&] { return server().lastRequest("/active")["sid"] == pairs; }));
	// The board closed when it led to the event, so it is brought back by hand for the second
	// half. Ticking ban and then closing it must be remembered for today.
	board.setActive(true);
	board.at<Button>("ban").click();
	board.at<Button>("cancel").click();
	EXPECT_TRUE(Unasked::wasClosedToday(""));
}

}  // namespace
