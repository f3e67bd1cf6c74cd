/*
 * Plays the quest cards and the road of levels by tapping the quest page, and compares what the
 * page shows with what the dev server keeps for the player. State is set on the server first and
 * reaches the page when a tab is opened, so a change made there shows after the next openTab.
 * Answers take some frames, hence the waits before a comparison. Scripted answers show how the
 * page copes when it hears nothing, and request counts show that a tap too many sends nothing.
 */
#include "devserver/clock.h"
#include "devserver/match/credit.h"
#include "framework/utils/text.h"
#include "tests/quests/quests_fixture.h"
#include "widgets/reward_text.h"

namespace {

const std::string card = "QuestUIMainRichang/btn_quest", reward = "QuestUIMainRichang/rankreward/";

// A won league duel, as the fight reports it.
void winDuel(Player& player) {
	SocketServers::Json result {
	    {"userList", {{{"uid", player.uid}, {"gRanking", 1}, {"kill", 4}, {"assists", 2}, {"KDA", "3"}}}}};
	credit(player, 1, result);
}

// The first card is watched from three sides: deal writes its slot on the server, quest reads that
// slot back, and settled looks at the page.
struct CardsTest : QuestsTest {
	// Puts a certain quest on the first card, as if it had just been drawn.
	void deal(int row, const std::string& deed) {
		// The count of the deed so far is noted as the start, so a player with 3 wins gets from =
		// 3 and his old wins don't fulfil the quest. The caller has to name the deed that the row
		// asks for; nothing here compares the two.
		onServer([&](Player& player) {
			player.today("quests")["1"] = {{"row", row}, {"from", player.timesDone(deed)}, {"isFlipped", true}};
		});
	}
	int quest() {
		return onServer([](Player& player) { return player.today("quests")["1"].value("row", 0); });
	}
	// This also holds after a refused turn, or when nothing was turning at all, so it doesn't tell
	// that a quest was drawn.
	bool settled() {
		return wait([&] { return !sees(card + "/QuestUIMainRichang_dh_fanpai"); });
	}
};

TEST_F(CardsTest, TheFirstTurnIsFreeAnotherCostsACardAndWhoHasNoneIsOfferedSome) {
	// One card pays for one turn after the free one, so the third try finds none left.
	change({{"userData", {{"TarotCard", 1}, {"level", 12}}}});
	open();
	openTab(2);
	EXPECT_TRUE(sees(card + "/tu_imageOff"));
	EXPECT_FALSE(sees(reward));
	save("quest_cards_new");

	tap(card + "/btn_mianfei");
	EXPECT_TRUE(sees(card + "/QuestUIMainRichang_dh_fanpai"));
	app->run(.3);
	savePage(screen, "quest_cards_turning");
	ASSERT_TRUE(settled());
	ASSERT_TRUE(wait([&] { return sees(card + "/btn_goumai"); }));
	EXPECT_TRUE(sees(card + "/tu_image"));
	EXPECT_TRUE(sees(reward));
	int first = quest();
	EXPECT_EQ(read(reward + "title_01/text_quest"), GlobalConfigureTable::TaskDailyDic.find(first)->text);
	EXPECT_EQ(owned(tarotCard), 1);

	tap(card + "/btn_goumai");
	ASSERT_TRUE(wait([&] { return owned(tarotCard) == 0; }));
	ASSERT_TRUE(settled());
	// The server's count drops first and the page hears of it later, so the label gets a wait of
	// its own.
	ASSERT_TRUE(wait([&] { return read("awaken_ban_zong/common_ban_huobi (7)/shengbei") == "0"; }));
	EXPECT_NE(quest(), first);
	save("quest_cards");

	// No card turns that can't be paid. The offer is made once, however often he taps.
	int second = quest(), asked = server().count("/dailyreward");
	for (int taps = 0; taps < 2; ++taps) quests().at<Button>(card + "/btn_goumai").click();
	EXPECT_FALSE(sees(card + "/QuestUIMainRichang_dh_fanpai"));
	const std::string offer = "PopupRoot/StoreUIFast(Clone)";
	ASSERT_TRUE(wait([&] { return canvas.find(offer) && canvas.at(offer).isActiveInTree(); }));
	EXPECT_EQ(server().count("/dailyreward"), asked + 1);
	EXPECT_EQ(quest(), second);
	save("quest_offer");
	EXPECT_TRUE(screen.tap(offer + "/ban/btn_goumai"));
	EXPECT_TRUE(wait([&] { return read("awaken_ban_zong/common_ban_huobi (7)/shengbei") == "1"; }));
}

TEST_F(CardsTest, ARefusedTurnEndsWithTheCardAsItWas) {
	openTab(2);
	server().script("/dailyreward", {.answer = {{"code", 500}, {"taskid", 0}}});
	// Without this answer the page can't fetch the card's state anew and has to turn it back from
	// what it knew.
	server().script("/daily", {.drop = true});
	tap(card + "/btn_mianfei");
	ASSERT_TRUE(settled());
	EXPECT_TRUE(sees(card + "/tu_imageOff"));
	EXPECT_FALSE(sees(card + "/tu_image"));
	EXPECT_TRUE(quests().at<Button>(card + "/btn_mianfei").isInteractable());
}

// A turn costs a card from the moment the first one was granted, whether the page has heard the rest or not.
TEST_F(CardsTest, NoCardIsPaidByAccident) {
	openTab(2);
	int cards = owned(tarotCard);
	// Only the answer to the turn itself gets through, and that must be enough to take the free
	// button away.
	server().script("/daily", {.drop = true});
	tap(card + "/btn_mianfei");
	ASSERT_TRUE(wait([&] { return quest() != 0; }));
	ASSERT_TRUE(wait([&] { return sees(card + "/tu_image"); }));
	EXPECT_FALSE(sees(card + "/btn_mianfei"));
	server().script("/daily", {.answer = {{"TarotCard", nullptr}}});
	openTab(3);
	UIPage::ShowPage<DailyTask>(2);
	ASSERT_TRUE(wait([&] { return sees(card + "/btn_goumai"); }));
	EXPECT_EQ(read("awaken_ban_zong/common_ban_huobi (7)/shengbei"), std::to_string(cards));
	// The first round stops waiting once the card is paid, and the second click comes a tenth of a
	// second later, during the turn. In the second round the wait is over at once, as one card is
	// gone already.
	for (int taps = 0; taps < 2; ++taps) {
		quests().at<Button>(card + "/btn_goumai").click();
		wait([&] { return owned(tarotCard) < cards; });
		app->run(.1);
	}
	EXPECT_EQ(owned(tarotCard), cards - 1) << "it was still turning";
}

TEST_F(CardsTest, AFightFulfilsAQuestAndItsRewardIsPaidOnce) {
	deal(2, "win");
	openTab(2);
	EXPECT_EQ(read(reward + "title_01/text_num"), "(0/1)");
	int asked = server().count("/dailyreward");
	tap(reward + "button_lingqu");
	EXPECT_EQ(server().count("/dailyreward"), asked) << "not yet";

	onServer(winDuel);
	// Counted after the duel, so that coins it may have brought don't mix with the 200 of the
	// quest.
	int before = owned(coins);
	openTab(2);
	EXPECT_EQ(read(reward + "title_01/text_num"), "(1/1)");
	EXPECT_TRUE(sees(card + "/xiaohongdian"));
	EXPECT_TRUE(sees("btn_main/btn_renwu/xiaohongdian"));
	// A fulfilled quest blocks the next turn until its reward is taken, since a new draw would
	// take its place on the card.
	asked = server().count("/dailyreward");
	tap(card + "/btn_goumai");
	EXPECT_EQ(server().count("/dailyreward"), asked) << "first the reward";
	save("quest_cards_done");
	// What was tapped gets the reward, whatever is chosen by the time the answer comes.
	tap(reward + "button_lingqu");
	tap("QuestUIMainRichang/btn_quest (1)");
	EXPECT_TRUE(gotReward());
	EXPECT_EQ(owned(coins), before + 200);
	ASSERT_TRUE(wait([&] { return !sees(card + "/xiaohongdian"); }));
	EXPECT_TRUE(sees("QuestUIMainRichang/btn_quest (1)/xuanzhong"));
	EXPECT_TRUE(sees("QuestUIMainRichang/btn_quest (1)/tu_imageOff")) << "another card";
	tap(card);
	EXPECT_EQ(read(reward + "button_lingqu/text_lingqu"), textOf("PublicUIactivityPage_yiLingQu"));
}

TEST_F(CardsTest, TomorrowBringsNewCards) {
	deal(2, "win");
	openTab(2);
	EXPECT_TRUE(sees(card + "/tu_image"));
	ServerClock::setAhead(24 * 60 * 60 * 1000);
	openTab(2);
	// The clock is shared, so it goes back at once; the checks below look at a page that has
	// already loaded tomorrow's cards.
	ServerClock::setAhead(0);
	EXPECT_TRUE(sees(card + "/tu_imageOff"));
	EXPECT_TRUE(sees(card + "/btn_mianfei"));
	tap("QuestUIMainRichang/btn_quest (1)");
	UIPage::CatchUpAll();
	settle();
	EXPECT_TRUE(sees("QuestUIMainRichang/btn_quest (1)/xuanzhong")) << "that one is still looked at";
}

TEST_F(CardsTest, CardsOpenWithTheLevel) {
	struct Case {
		int level;
		bool second, third;  // shut
	};
	// At 3 both cards are shut, at 4 only the third, at 9 none. The level that opens the third
	// isn't pinned down: any from 5 to 9 would pass.
	for (auto [level, second, third] : {Case {3, true, true}, {4, false, true}, {9, false, false}}) {
		change({{"userData", {{"level", level}}}});
		open();
		openTab(2);
		EXPECT_EQ(sees("QuestUIMainRichang/btn_quest (1)/ban_suo"), second) << level;
		EXPECT_EQ(sees("QuestUIMainRichang/btn_quest (2)/ban_suo"), third) << level;
		EXPECT_EQ(sees("QuestUIMainRichang/btn_quest (2)/btn_mianfei"), !third) << level;
		if (level == 3) save("quest_cards_shut");
	}
}

// --- the road of levels ---

TEST_F(CardsTest, TheRoadTurnsToWhereSomethingWaits) {
	struct Case {
		const char* states;
		int first;  // level or rank of the first reward shown: its place on the road, from 0
	};
	// The road turns to the page of six with the first 1, or without one to the page of the last
	// 2. A 1 at place 5 gives 0 and at place 6 gives 6; six 2s end at place 5 and stay on the
	// first page, seven end at place 6 and show the second.
	for (auto [states, first] : {Case {"2:2:2:2:2:1:0:0:0:0:0:0:0", 0},
	                             {"2:2:2:2:2:2:1:0:0:0:0:0:0", 6},
	                             {"2:2:2:2:2:2:0:0:0:0:0:0:0", 0},
	                             {"2:2:2:2:2:2:2:0:0:0:0:0:0", 6},
	                             {"2:2:2:2:2:2:2:2:2:2:2:2:2", 12},
	                             {"1:2:2:2:2:2:2:2:2:2:2:2:1", 0}}) {
		server().script("/daily", {.answer = {{"daily", states}}});
		openTab(3);
		openTab(1);
		// The table counts from 1 and the road from 0, so a first of 6 is row 7.
		auto& row = *GlobalConfigureTable::TaskLevDic.find(first + 1);
		EXPECT_EQ(read("QuestUIMainLevel/Huadong/ItemsPlane/ban_item1/num"),
		          fmt::format("+{}", readReward(row.reward)->m_count))
		    << states;
		// Thirteen rewards make pages starting at 0, 6 and 12, so the last one has no way to the
		// right.
		EXPECT_EQ(sees("QuestUIMainLevel/btn_change/btn_left"), first > 0);
		EXPECT_EQ(sees("QuestUIMainLevel/btn_change/btn_right"), first < 12);
	}
}

TEST_F(CardsTest, AReachedLevelIsClaimedOnce) {
	change({{"userData", {{"level", 6}, {"section", 0}}}, {"maxSection", 0}});
	open();
	openTab(1);
	save("quest_levels");
	const std::string first = "QuestUIMainLevel/Huadong/ItemsPlane/ban_item1";
	EXPECT_TRUE(sees(first + "/xuanzhong"));
	int before = owned(coins);
	tap(first);
	EXPECT_TRUE(gotReward());
	ASSERT_TRUE(wait([&] { return sees(first + "/claimed"); }));
	EXPECT_EQ(owned(coins), before + 300);
	// Neither tap below may send anything: the first reward is claimed already, and the fourth
	// can't be had at level 6.
	int asked = server().count("/dailyreward");
	tap(first);
	tap("QuestUIMainLevel/Huadong/ItemsPlane/ban_item4");  // out of reach
	EXPECT_EQ(server().count("/dailyreward"), asked);
}

}  // namespace
