/*
 * Checks the lobby's main page against the local API server. A test changes what the server knows
 * or scripts an answer, shows the page, which then fetches its state, and reads texts, dots and
 * buttons from the tree of objects. A change on the server therefore has to come before open(),
 * which waits until the new state has arrived. Some of what the page goes by lies outside the
 * server: the change of rank, the preferences and the queue of notices.
 */
#include <gmock/gmock.h>

#include "devserver/growth.h"
#include "engine/platform/preferences.h"
#include "lobby/home_scene_controller.h"
#include "tests/lobby/lobby_fixture.h"
#include "tests/picture.h"

namespace {

using testing::IsEmpty;

TEST_F(LobbyTest, ShowsTheStateThatTheServerSends) {
	change({
	    {"mflsbox", {{{"Surplus", 4}, {"boxnum", 3}}}},
	    {"userData", {{"section", 1160}, {"stone", 380}, {"gold", 12450}, {"integral", 0}}},
	});
	// The script adds to the usual answer and doesn't replace it: open() still finds the number of
	// fans that it waits for.
	server().script("/getdata",
	                {.answer = {{"redlabel", {{"mail", 3}, {"fans", 0}, {"astrology", 2}}},
	                            {"Countdown", nlohmann::json::parse(R"([{"CountdownTimes":0,"ReceiveTimes":6}])")}}});
	open();

	EXPECT_TRUE(isShown("main_btn_goldbox/img_tips"));
	EXPECT_EQ(text("main_btn_goldbox/text_num2"), "4");
	EXPECT_EQ(text("main_btn_goldbox/text_num"), "/4");
	EXPECT_EQ(text("store_ban_zong/common_ban_huobi (3)/mofashi"), "380");
	EXPECT_EQ(text("btn_head/main_text_nickname"), "Wisp Marlow");
	EXPECT_EQ(text("btn_head/main_ban_expdi/main_text_expvalue"), "420/720");
	EXPECT_EQ(text("ranking_duanwei"), "Beacon III");
	EXPECT_EQ(page().at("hero").child(0)->name(), "role_pip(Clone)");

	// A count above zero lights the dot, as with the mail's 3; the friends' 0 leaves it dark.
	EXPECT_TRUE(isShown("group_sidebar/bg_email/xiaohongdian"));
	EXPECT_FALSE(isShown("btn_friends/xiaohongdian"));
	EXPECT_EQ(text("btn_astrologydiog/text_zhanxing"), textOf("NormalRoot_kongKong"));
	EXPECT_FALSE(isShown("btn_liveness/fire"));

	// The online reward is through for today; the icons below it move up.
	EXPECT_FALSE(isShown("lefticons/zaixianjiangli"));
	EXPECT_EQ(page().at("lefticons/main_btn_7day").position().y, 0);

	savePage(screen, "lobby");

	// Pieces of a pet, which can be put together where the dot leads, and of an outfit, which can't.
	for (auto [piece, isLit] : {std::pair(321, true), {401, false}}) {
		// Kind and number of the pieces are the same both times, so the dot can depend on nothing
		// but the id.
		has({{"fragment", {{{"surface", 2}, {"gsid", piece}, {"num", 30}}}}});
		EXPECT_EQ(isShown("btn_enchanter/xiaohongdian"), isLit) << piece;
	}
}

// Covers that are still on, from the left.
TEST_F(LobbyTest, StarsComeAndGoWithTheRank) {
	// Gives one sign for each of the three places, "#" where the cover is on and "*" where the
	// star is seen. The pattern comes in as an argument, so fmt has to check it at run time.
	auto covers = [&](std::string_view format) {
		std::string shown;
		for (int i = 1; i <= 3; ++i) shown += isShown(fmt::format(fmt::runtime(format), i)) ? '#' : '*';
		return shown;
	};
	auto rank = [&] { return covers("ranking_duanwei/main_zs_aixin_0{} (1)"); };
	auto moves = [&](int i) {
		return page().at<Animator>(fmt::format("ranking_duanwei/main_zs_aixin_0{} (1)", i)).isEnabled();
	};
	struct Case {
		int section;
		LeagueRank::StarChange change;
		std::string_view stars;
		int moving;
	};
	// From 1100 to 1400 it is one rank. A cover that comes off is still there while it does.
	auto* beacon = LeagueRank::of(1160).row;
	// The way is 300 points here, so half of it is 1250 and a quarter 1175, which stand for two
	// stars and one. After a win at 1250 the second cover is still coming off, and after a loss at
	// 1175 it is coming back; both times "*##" is seen and the second one moves.
	int from = beacon->score, way = GlobalConfigureTable::rankingDic.find(beacon->id + 1)->score - from;
	for (auto [section, change_, stars, moving] : {Case {from, LeagueRank::None, "###", 0},
	                                               {from + way / 2, LeagueRank::None, "**#", 0},
	                                               {from + way / 2, LeagueRank::Won, "*##", 2},
	                                               {from + way / 4, LeagueRank::Lost, "*##", 2}}) {
		change({{"userData", {{"section", section}}}});
		LeagueRank::change = change_;
		open();
		EXPECT_EQ(rank(), stars) << section << " " << change_;
		EXPECT_TRUE(!moving || moves(moving));
		// The page uses the change up when it shows it, so the same star doesn't move again at the
		// next visit.
		EXPECT_EQ(LeagueRank::change, LeagueRank::None);
		// Lets the movement end before the next case begins.
		app->run(1);
	}
	EXPECT_EQ(covers("main_btn_goldbox/main_zs_aixin_0{}"), "***");
}

// The duel at the end of the tutorial pays once.
TEST_F(LobbyTest, TheDaysFirstWinIsPromisedWhereItCountsTwice) {
	struct Case {
		int guide, isSkipped, wins;
		bool isPromised;
	};
	// One player goes through all the cases, and what one of them writes is still there for the
	// next. The only win is in the last.
	for (auto& c : {Case {10, 0, 0, false}, {10, 1, 0, true}, {11, 0, 0, true}, {11, 0, 1, false}}) {
		onServer([&](Player& player) {
			player.login.update({{"guide", c.guide}, {"isguide", c.isSkipped}});
			return player.did("win.1", c.wins), 0;
		});
		open();
		EXPECT_EQ(isShown("btn_main/btn_rongyaoduijue/shousheng"), c.isPromised) << c.guide << c.isSkipped << c.wins;
	}
}

TEST_F(LobbyTest, ABrokenAnswerChangesNothing) {
	open();
	auto& saved = *SavedData::s_instance;
	auto heroes = saved.heroesList.size();
	ASSERT_GT(heroes, 0u);
	change({{"userData", {{"gold", 1}}}});
	// The list of lineups is cut off and can't be parsed. The gold in the same answer is fine, but
	// it must not be taken over either: the answer counts as a whole or not at all, and 12450
	// stays.
	server().script("/getdata", {.answer = {{"lineupData", "[{"}}});
	UIPage::ShowPage<MainUIPage>();
	int asked = server().count("/getdata");
	wait([&] { return server().count("/getdata") > asked; });
	// The server has counted the request by now, but the page still needs time to receive the
	// answer and turn it down.
	app->run(0.2);
	EXPECT_EQ(saved.heroesList.size(), heroes);
	EXPECT_FALSE(saved.lineupDatas.empty());
	EXPECT_EQ(saved.m_user.m_gold, 12450);
}

TEST_F(LobbyTest, EveryButtonCanBeTapped) {
	open();
	// This has to be a copy, as setenv may invalidate what getenv points to.
	std::string path = getenv("PATH");
	setenv("PATH", "", 1);  // no browser opens
	// The buttons are collected before the first tap, because taps open pages and change the tree.
	std::vector<Button*> buttons;
	page().collect(buttons);
	EXPECT_GT(buttons.size(), 35u);
	for (auto* button : buttons) button->click();
	app->run(0.1);
	setenv("PATH", path.c_str(), 1);
	EXPECT_THAT(errors, IsEmpty());
}

TEST_F(LobbyTest, ButtonsThatArentOpenYetSayFromWhenOn) {
	change({{"userData", {{"level", 2}}}});
	open();
	auto toldAt = [&](std::string_view path) {
		page().at<Button>(path).click();
		Object* toast = page().find("toast(Clone)");
		std::string told = toast ? toast->at<Text>("bg_toast/tx_toast").text() : "";
		// Otherwise the next button could be credited with this toast, and the friends' button has
		// to come out with none.
		if (toast) toast->destroy();
		return told;
	};
	EXPECT_EQ(toldAt("btn_main/btn_longxizhidi"), "Opens at level 3");
	EXPECT_EQ(toldAt("btn_main/btn_mofashouwangzhe"), "Opens at level 5");
	EXPECT_EQ(toldAt("btn_friends"), "");
}

TEST_F(LobbyTest, TheWinBoxOpensOrTellsHowToFillIt) {
	constexpr std::string_view tip = "MainUITips(Clone)";
	change({{"mflsbox", {{{"Surplus", 4}, {"boxnum", 2}}}}});
	open();
	// With two wins a tap shows the tip for about three seconds and asks the server nothing; with
	// three it opens the box.
	int asked = server().count("/unbox");
	page().at<Button>("main_btn_goldbox").click();
	EXPECT_TRUE(isShown(tip));
	app->run(3.1);
	EXPECT_FALSE(isShown(tip));
	EXPECT_EQ(server().count("/unbox"), asked);

	change({{"mflsbox", {{{"Surplus", 4}, {"boxnum", 3}}}}});
	open();
	// The second tap comes while the first is still under way and must not open another box. One
	// box less leaves 3 of 4, and the gold grows by 300 from 12450.
	for (int taps = 0; taps < 2; ++taps) page().at<Button>("main_btn_goldbox").click();
	EXPECT_TRUE(wait([&] { return text("main_btn_goldbox/text_num2") == "3"; }));
	EXPECT_EQ(server().count("/unbox"), asked + 1);
	EXPECT_FALSE(isShown("main_btn_goldbox/img_tips"));
	EXPECT_EQ(text("store_ban_zong/common_ban_huobi (5)/mofabi"), "12750");
	EXPECT_TRUE(UIPage::registered("PublicUIRewardPage"));
}

TEST_F(LobbyTest, EscapeLeavesWhatLiesOnTopAndEnterConfirms) {
	canvas.add<KeyTaps>();
	open();
	auto press = [&](std::string_view key) {
		screen.key(key);
		app->run(0.1);
	};
	GlobalVariables::platform = 2;
	page().at<Button>("btn_main/btn_longxizhidi").click();
	ASSERT_TRUE(isShown("RoomUIDaodanguiA"));
	press("Return");
	EXPECT_TRUE(isShown("RoomUIDaodanguiA")) << "there is nothing to confirm, and what lies below isn't meant";
	press("Escape");
	EXPECT_FALSE(isShown("RoomUIDaodanguiA"));
	// Two things are left one after the other: first the open menu, then, with nothing on top,
	// Escape leaves the main page where it is and Return goes on to the room.
	page().at("main_other").setActive(true);
	press("Escape");
	EXPECT_FALSE(isShown("main_other"));
	press("Escape");
	EXPECT_EQ(UIPage::currentPageNodes().back()->name, "MainUIPage");
	press("Return");
	EXPECT_EQ(UIPage::currentPageNodes().back()->name, "RoomUIPrepare");
}

TEST_F(LobbyTest, AFeatureIsUnlockedOnceAndNothingStaysCovered) {
	std::string uid = SavedData::s_instance->m_user.m_uid;
	change({{"userData", {{"level", 15}, {"exp", 9000}}}});
	UIPage::ShowPage<MainUIPage>();
	// The answer reaches a page that is already hidden. It must not start the unlocking there, or
	// the cover would stay on with nothing to take it off.
	UIPage::registered<MainUIPage>()->Hide();  // before the answer is there
	ASSERT_TRUE(wait([] { return SavedData::s_instance->m_user.m_level == 15; }));
	EXPECT_FALSE(page().at("Image").isActive());
	open();
	EXPECT_TRUE(isShown("Image"));
	// Hiding the page halfway doesn't use the unlocking up: the cover is back at the next visit,
	// and goes once 0.7 seconds have run.
	UIPage::registered<MainUIPage>()->Hide();
	open();
	EXPECT_TRUE(isShown("Image"));
	app->run(0.7);
	EXPECT_FALSE(isShown("Image"));
	EXPECT_FALSE(isShown("btn_talent/main_dh_suoding"));
	open();  // the next one's turn
	EXPECT_FALSE(isShown("Image"));
	// The key ends in the player's id, so each account on the device has its own unlockings.
	EXPECT_EQ(Preferences::getInt("swz_" + uid), 1);
	EXPECT_EQ(Preferences::getInt("qh_" + uid), 0);  // nobody has explained it yet

	// Its dot is lit as long as there is something to grow, and to pay for it.
	struct {
		int points, coins, level;
		bool isLit;
	} cases[] = {{9, 9000, 0, true}, {0, 9000, 0, false}, {9, 1, 0, false}, {9, 9000, 5, false}};
	// The first case has all that is needed, and each of the others lacks one thing: the points,
	// the coins, or a talent that can still grow.
	for (auto& c : cases) {
		onServer([&](Player& player) {
			for (auto& talent : GlobalConfigureTable::talentDic) setTalentLevel(player, talent.id, c.level);
			return 0;
		});
		has({{"userData", {{"talent", c.points}, {"gold", c.coins}}}});
		EXPECT_EQ(isShown("btn_talent/xiaohongdian"), c.isLit) << c.points << " " << c.coins << " " << c.level;
	}
}

TEST_F(LobbyTest, NoticesCrossTheTickerOneByOne) {
	open();
	EXPECT_FALSE(isShown("Notice/Image"));
	for (auto notice : {"first", "second"}) ListenDataContent::noticeList.push(notice);
	app->run(0.1);
	EXPECT_TRUE(isShown("Notice/Image"));
	EXPECT_EQ(text("Notice/Image/window/text_Notice"), "first");
	// A notice takes about nine seconds to cross. After 9.1 in all the second has just set out
	// from the right, hence the x above 800, and 9.1 more see it through.
	app->run(9);
	EXPECT_EQ(text("Notice/Image/window/text_Notice"), "second");
	EXPECT_GT(page().at("Notice/Image/window/text_Notice").localPosition().x, 800);
	app->run(9.1);
	EXPECT_FALSE(isShown("Notice/Image"));
}

TEST_F(LobbyTest, TheSceneBringsTheFirstPageAndCountsOn) {
	auto& home = canvas.at("Home").add<HomeSceneController>();
	GlobalVariables::timeLt = 120;
	home.LoadMain();
	EXPECT_EQ(home.times, 120);
	app->run(1.1);
	EXPECT_EQ(home.times, 119);
	EXPECT_EQ(text("lefticons/zaixianjiangli/text_time"), "00:01:59");
	home.Destory();
	EXPECT_EQ(canvas.at("Home").childCount(), 0u);
	// The count belongs to the controller and not to the page, so it goes on while the page is
	// gone: LoadMain finds 117 and doesn't begin at 120 again.
	app->run(1);
	home.LoadMain();
	EXPECT_EQ(home.times, 117);
	GlobalVariables::timeLt = 0;
	home.LoadMain();
	EXPECT_EQ(home.times, 0) << "the next account has a count of its own";
	// Loading three times has not piled up pages.
	EXPECT_EQ(UIPage::currentPageNodes().size(), 1u);
}

}  // namespace
