/*
 * Plays through the collecting of heroes, pets, outfits and diaries, with the game's pages on one
 * side and a server in the same process on the other. A test seeds the player's state, opens a
 * page, taps, and then polls with wait, because answers arrive some time after the tap. OwnPlayer
 * and SavedData tell what the client believes, onServer and lineupOnServer what the server holds,
 * and many tests compare the two. Scripted answers and delays make the server refuse or dawdle.
 * The line breaking of ChangePage is tested apart from all that.
 */
#include "devserver/clock.h"
#include "devserver/lineups.h"
#include "devserver/match/credit.h"
#include "framework/scene_switch.h"
#include "framework/state/hero_choice.h"
#include "heroes/diary_widgets.h"
#include "match_state/map_data_content.h"
#include "tests/heroes/heroes_fixture.h"
#include "widgets/own_player.h"

namespace {

using json = nlohmann::json;
using testing::ElementsAre;

// A win brings the missing pages, the pages a hero, the hero two levels, the levels a second lineup; and who stands in
// it goes into the room and the fight.
TEST_F(HeroesTest, AWonDuelLeadsToAHeroWhoFightsAtOnesSide) {
	// Gsid 203 stands for the pages of hero 3, who costs twenty. With eighteen the cell cannot
	// offer the hero until the duel has brought at least two more.
	has({{"userData", {{"level", 3}, {"exp", 590}, {"gold", 5000}, {"iswinFst", 1}}},
	     {"heroData", {{{"gsid", 1}, {"level", 0}, {"skin", 0}}}},
	     {"lineupData", {{{"id", 1}, {"sid", 1}, {"pet", 0}, {"attackSkin", 41}, {"flag", 1}}}},
	     {"fragment", {{{"surface", 2}, {"gsid", 203}, {"num", 18}}, {{"surface", 2}, {"gsid", 322}, {"num", 20}}}}});
	// The duel isn't played: its outcome is booked straight into the server's state, and before
	// the roster opens, so that the pages are there when the cell is looked at.
	onServer([](Player& player) {
		SocketServers::Json result {
		    {"userList",
		     {{{"uid", player.uid}, {"KDA", "3.0"}, {"gRanking", 1}, {"section", 30}, {"hero", 1}},
		      {{"uid", "b"}, {"KDA", "2.0"}, {"gRanking", 2}, {"hero", 3}}}},
		    {"reward", SocketServers::Json::array()}};
		credit(player, 1, result);
		return 0;
	});

	Object& roster = show("PackageUIPage", "HeroUI");
	Object& nell = cell(roster, "Nell Saltmarsh");
	ASSERT_TRUE(wait([&] { return shows(nell, "btn_hecheng"); }));
	EXPECT_TRUE(isGrey(nell));
	EXPECT_TRUE(shows(roster, "kuaijiezhenrong/btn_two/suo"));
	tap(nell, "btn_hecheng");
	ASSERT_TRUE(wait([&] { return !isGrey(nell); }));
	EXPECT_EQ(levelNews(), 2u);
	save("level_up");
	EXPECT_EQ(OwnPlayer::user().m_level, 5);
	// The hero costs 500 and the two levels pay 400 and 500, so 5000 becomes 5400, the same number
	// the client's balance must show.
	EXPECT_EQ(onServer([](Player& player) { return player.state["userData"]["gold"].get<int>(); }),
	          5000 - 500 + 400 + 500);
	EXPECT_EQ(OwnPlayer::balance(100043), 5400) << "the levels' rewards included";
	EXPECT_FALSE(shows(roster, "kuaijiezhenrong/btn_two/suo"));
	// Each level has a message of its own. The open ones are collected anew in each round, because
	// a pointer from the round before may belong to a closed page.
	for (size_t left = 2; left > 0; --left) {
		EXPECT_EQ(levelNews(), left);
		std::vector<UpLevelPage*> news;
		roster.collect(news);
		news.back()->Des();
		app->run(0.1);
	}

	tap(roster, "kuaijiezhenrong/btn_two/off");
	ASSERT_TRUE(wait([&] { return OwnPlayer::lineup() && OwnPlayer::lineup()->id == 2; }));
	tap(nell, "Button");
	tap(nell, "ban_shangzhen");
	ASSERT_TRUE(wait([&] { return shows(nell, "hero/ban_shangzhenzhong"); }));

	tap(roster, "awaken_btn_kongzhiban/awaken_btn_02");
	Object& pets = canvas.at("Home/HeroUICollect(Clone)");
	Object& grid = pets.at(HeroesTest::grid);
	ASSERT_TRUE(wait([&] { return shows(cell(pets, "Professor Hoot"), "btn_hecheng"); }));
	tap(cell(pets, "Professor Hoot"), "btn_hecheng");
	// The pet moves to the front of the grid once it is there, so from here on its cell is the
	// first child and is looked up afresh.
	ASSERT_TRUE(wait([&] { return nameOf(*grid.child(0)) == "Professor Hoot" && !isGrey(*grid.child(0)); }));
	app->run(0.5);
	tap(*grid.child(0), "ban_shangzhen");
	ASSERT_TRUE(wait([&] { return shows(*grid.child(0), "hero/ban_shangzhenzhong"); }));

	auto lineup = lineupOnServer(2);
	EXPECT_EQ(lineup["sid"], 3);
	EXPECT_EQ(lineup["pet"], 22);
	EXPECT_EQ(lineup["flag"], 1);
	std::string file = testing::TempDir() + "players.json";
	// A second Players object reads the saved file, as a restarted server would. Index 1 is the
	// lineup with id 2, and it must equal the copy fetched above.
	servers().players.save(file);
	Players restarted;
	restarted.load(file);
	EXPECT_EQ(restarted.byUid(OwnPlayer::user().m_uid)->state["lineupData"][1], lineup);

	servers().rooms.setPace({.newcomer = 20, .start = 100, .friendly = 5});
	std::vector<int> scenes;
	// Notes the scene change instead of carrying it out, which is how the wait below learns that
	// the match has begun. The hook writes into a local vector, so it is taken away as soon as
	// that wait is over.
	SceneSwitch::Load = [&](int from, int to) { scenes = {from, to}; };
	openRoom(1);
	auto& seat = *roomPage().getInChildren<TeamItem>();
	ASSERT_TRUE(wait([&] { return seat.GetData().has_value(); }));
	EXPECT_EQ(seat.GetData()->skin, 3);
	EXPECT_EQ(seat.GetData()->pet, 22);
	tap(roomPage(), "awaken_dh_jinjiea");
	ASSERT_TRUE(wait([&] { return !scenes.empty(); }));
	SceneSwitch::Load = nullptr;
	for (auto& role : MapDataContent::players)
		if (role->uid == OwnPlayer::user().m_uid) {
			EXPECT_EQ(role->skin, 3);
			EXPECT_EQ(role->pet, 22);
		}
	EXPECT_THAT(errors, testing::IsEmpty());
}

TEST_F(HeroesTest, TheRosterBeginsWithThoseWhoAreThere) {
	has({{"heroData", {{{"gsid", 7}}, {{"gsid", 2}}, {{"gsid", 11}}}},
	     {"lineupData", {{{"id", 1}, {"sid", 11}, {"flag", 1}}}},
	     {"fragment", {{{"surface", 2}, {"gsid", 206}, {"num", 45}}}}});
	Object& roster = show("PackageUIPage", "HeroUI");
	// Waiting for this button also makes sure that the fragments have reached the page before the
	// order of the cells is read.
	ASSERT_TRUE(wait([&] { return shows(cell(roster, "Tobias Frost"), "btn_hecheng"); }));
	auto names = cells(roster);
	ASSERT_EQ(names.size(), 12u);
	// Three heroes are owned, so the first three of the twelve cells must be theirs; the order of
	// the other nine is left open.
	names.resize(3);
	EXPECT_THAT(names, ElementsAre("Wren Starling", "Mirabel Moth", "Bramble Oakes"));
	EXPECT_TRUE(HeroChoice::isHave);
	EXPECT_EQ(HeroChoice::hero, 11);

	// A struck-out rarity is hidden.
	tap(roster, "ban_kuang/ban_heikuang_01/five");
	for (auto& name : cells(roster)) EXPECT_NE(name, "Wren Starling");
	tap(roster, "ban_kuang/ban_heikuang_01/five");
	EXPECT_EQ(cells(roster).size(), 12u);

	// A refused lineup gives its mark back.
	server().script("/changecast", {.answer = {{"code", 1059}}, .times = 1});
	change({{"lineupData", {{{"id", 1}, {"sid", 11}, {"flag", 1}}, {{"id", 2}, {"sid", 2}, {"flag", 0}}}}});
	// The client's copy is set by hand to match the server's, so the second lineup can be tapped
	// without opening the page again.
	SavedData::s_instance->lineupDatas = {{.id = 1, .sid = 11, .flag = 1}, {.id = 2, .sid = 2}};
	tap(roster, "kuaijiezhenrong/btn_two/off");
	// There is no wait here on purpose: the mark moves with the tap. The refusal comes later, and
	// the next line waits for the mark to return to the first lineup.
	EXPECT_TRUE(shows(roster, "kuaijiezhenrong/btn_two/on"));
	EXPECT_TRUE(wait([&] { return shows(roster, "kuaijiezhenrong/btn_one/on"); }));
	EXPECT_EQ(OwnPlayer::lineup()->id, 1);
}

// Whatever is tapped while an answer is out, it goes where it was meant for.
TEST_F(HeroesTest, LateAnswersReachTheLineupAndThePartTheyWereAskedFor) {
	Object& page = show("CollectUIPage", "HeroUICollect", 3);
	ASSERT_TRUE(wait([&] { return !isGrey(cell(page, "Soot")); }));
	tap(cell(page, "Soot"), "Button");
	// The answer about Soot is still out when the player turns to another tab. It must land in the
	// pet of the third lineup, 21, and leave attackSkin at 41, although the page no longer shows
	// pets by then.
	server().script("/equipment", {.delay = .15, .times = 1});
	tap(cell(page, "Soot"), "ban_shangzhen");
	tap(page, "btn_main/btn_faqiu");
	EXPECT_EQ(cells(page).size(), 6u);
	auto third = [] { return SavedData::s_instance->lineupDatas.at(2); };
	EXPECT_TRUE(wait([&] { return third().pet == 21; }));
	EXPECT_EQ(third().attackSkin, 41);
	EXPECT_EQ(lineupOnServer(3)["pet"], 21);

	// With times = 1 the delay hits the first request, the one about books. The one about sprays
	// is answered at once, so the answers arrive in the opposite order to the taps and the late
	// one must not repaint the page.
	server().script("/collect", {.delay = .2, .times = 1});
	tap(page, "btn_main/btn_mofashu");
	tap(page, "btn_main/btn_penqi");
	app->run(0.3);
	wait([&] { return !isGrey(cell(page, "Winking Moon")); });
	settle();
	EXPECT_FALSE(isGrey(cell(page, "Winking Moon"))) << "the answer about books came after that about sprays";
	EXPECT_TRUE(isGrey(cell(page, "Teapot")));
}

// Answers that come late, say little or refuse for a reason nobody knows: what the player has done since stays done,
// and he can try again.
TEST_F(HeroesTest, PoorAnswersUndoNothing) {
	has({{"heroData", {{{"gsid", 1}}, {{"gsid", 2}}}},
	     {"lineupData", {{{"id", 1}, {"sid", 1}, {"flag", 1}}, {{"id", 2}, {"sid", 2}, {"flag", 0}}}},
	     {"fragment", {{{"surface", 2}, {"gsid", 203}, {"num", 20}}}}});
	json before = onServer([](Player& player) { return player.state["lineupData"]; });
	// This answer carries the lineups as they were before the tap, with the first one in use. The
	// test waits until the request has reached the server and then picks the second lineup, so the
	// answer is out of date when it comes.
	server().script("/getdata", {.answer = {{"lineupData", before}}, .delay = .3, .times = 1});
	int asked = server().count("/getdata");
	UIPage::ShowPage("MainUIPage");
	ASSERT_TRUE(wait([&] { return server().count("/getdata") > asked; }));
	Object& roster = show("PackageUIPage", "HeroUI");
	tap(roster, "kuaijiezhenrong/btn_two/off");
	ASSERT_TRUE(wait([&] { return OwnPlayer::lineup()->id == 2; }));
	// One request more than asked is the delayed one; a second one more shows that the client
	// dropped the old answer and asked again. The run after it leaves time for a wrong overwrite
	// to show.
	EXPECT_TRUE(wait([&] { return server().count("/getdata") > asked + 1; })) << "it was out of date";
	app->run(.2);
	EXPECT_EQ(OwnPlayer::lineup()->id, 2);

	Object& nell = cell(roster, "Nell Saltmarsh");
	ASSERT_TRUE(wait([&] { return shows(nell, "btn_hecheng"); }));
	// Code 777 has no meaning to the client. The button must become usable again all the same, or
	// the player could not make the second attempt below.
	server().script("/synthetize", {.answer = {{"code", 777}}, .times = 1});
	tap(nell, "btn_hecheng");
	ASSERT_TRUE(wait([&] { return nell.at<Button>("btn_hecheng").isInteractable(); }));
	EXPECT_TRUE(isGrey(nell));
	// Success without any further data: the hero must still light up.
	server().script("/synthetize", {.answer = {{"code", 200}}, .times = 1});
	tap(nell, "btn_hecheng");
	EXPECT_TRUE(wait([&] { return !isGrey(nell); }));
}

TEST_F(HeroesTest, AnOutfitIsWornByTheHeroItWasSewnFor) {
	has({{"heroData", {{{"gsid", 1}, {"skin", 0}}, {{"gsid", 2}, {"skin", 0}}}},
	     {"lineupData", {{{"id", 1}, {"sid", 1}, {"flag", 1}}, {{"id", 2}, {"sid", 2}, {"flag", 0}}}},
	     {"fragment", {{{"surface", 2}, {"gsid", 401}, {"num", 30}}, {{"surface", 2}, {"gsid", 201}, {"num", 99}}}}});
	openRoom(1);
	tap(roomPage(), "btn_huanfu");
	Object& panel = roomPage().at("HeroUIhuanfu(Clone)");
	ASSERT_TRUE(wait([&] { return panel.isActiveInTree(); }));
	Object& rows = panel.at("ban/rows/pifu");
	ASSERT_EQ(rows.childCount(), 3u) << "each outfit once, behind the one they are copied from";
	tap(*rows.child(2), "btn/btn_hecheng");
	ASSERT_TRUE(wait([&] { return shows(*rows.child(2), "btn/btn_use_off"); }));
	save("outfits");
	// The three taps follow each other without a wait, so the second lineup, with hero 2 in it, is
	// picked while the outfit may still be under way. Outfit 101 has to end up on hero 1, on the
	// client and on the server.
	tap(*rows.child(2), "btn/btn_use_off");
	tap(panel, "return_btn");
	tap(roomPage(), "kuaijiezhenrong/btn_two/off");
	ASSERT_TRUE(wait([&] { return OwnPlayer::hero(1)->skin == 101 && OwnPlayer::lineup()->id == 2; }));
	EXPECT_EQ(OwnPlayer::hero(2)->skin, 0);
	auto heroes = onServer([](Player& player) { return player.state["heroData"]; });
	EXPECT_EQ(heroes[0]["skin"], 101);
	EXPECT_EQ(heroes[1]["skin"], 0);
}

TEST_F(HeroesTest, ADiaryOpensWithWhatHasBeenLivedThrough) {
	// Four duels with the places 1, 2, 1, 2 make two wins, hence the 50% below, and one kill3 in
	// each adds up to 4.
	onServer([](Player& player) {
		for (int i = 0; i < 4; ++i) {
			SocketServers::Json result {
			    {"userList",
			     {{{"uid", player.uid}, {"KDA", "3.0"}, {"gRanking", 1 + i % 2}, {"hero", 1}, {"kill3", 1}}}}};
			credit(player, 33, result);
		}
		return 0;
	});
	Object& roster = show("PackageUIPage", "HeroUI");
	tap(cell(roster, "Pip Tallow"), "Button");
	ASSERT_TRUE(wait([&] { return shows(roster, "btn_zizhuan/xiaohongdian"); }));
	tap(roster, "btn_zizhuan");
	Object& book = canvas.at("Home/HeroUIBook(Clone)");
	ASSERT_TRUE(wait([&] { return book.at<Text>("shuju_yemian/ban_wuyeshike/text_03").text() == "4"; }));
	EXPECT_EQ(book.at<Text>("shuju_yemian/ban_wuyeshike/text_04").text(), "50%");
	EXPECT_EQ(book.at<Text>("shuju_yemian/kill_group/kill_3/tx_count").text(), "4");
	EXPECT_TRUE(shows(book, "btn_riji/xiaohongdian"));
	save("memoir_duels");

	tap(book, "btn_riji");
	Object& entries = book.at("riji_yemian/ban_rijis");
	ASSERT_TRUE(wait([&] { return shows(*entries.child(1), "tu_item/light"); }));
	EXPECT_FALSE(shows(*entries.child(2), "tu_item/light"));
	// Taken from the client before the first entry is opened and compared with the server's gold
	// afterwards. The two entries pay 300 together.
	int gold = OwnPlayer::balance(100043);
	for (int entry : {0, 1}) {
		tap(*entries.child(size_t(entry)), "tu_item/Button");
		ASSERT_TRUE(wait([&] { return shows(*entries.child(size_t(entry)), "fangda"); }));
		app->run(2);
		UIPage::ClosePage("PublicUIRewardPage");
	}
	EXPECT_EQ(onServer([](Player& player) { return player.state["userData"]["gold"].get<int>(); }), gold + 300);
	EXPECT_TRUE(wait([&] { return !shows(book, "btn_riji/xiaohongdian"); }));
	save("memoir_diary");
	// Entry 2 isn't lit, so this tap must have no effect; the text read next belongs to entry 0.
	tap(*entries.child(2), "tu_item/Button");  // too early
	tap(*entries.child(0), "text_riji");
	EXPECT_TRUE(shows(book, "jianjie_yemian"));
	EXPECT_THAT(book.at<Text>("jianjie_yemian/yemian_left").text(), testing::HasSubstr("wrong end"));
	save("memoir_reading");
	tap(book, "btn_jianjie");
	save("memoir_about");

	// Somebody else's diary begins at the beginning, whatever the server takes its time for.
	tap(book, "btn_close");
	tap(cell(roster, "Corvin Inkwell"), "Button");
	// The book is the same object that showed the other hero's diary. With the answer held back,
	// an entry that is still enlarged could come from that visit alone, so the check is made at
	// once and without a wait.
	server().script("/memoir", {.delay = .2});
	tap(roster, "btn_zizhuan");
	tap(book, "btn_riji");
	for (auto* entry : entries.children()) EXPECT_FALSE(shows(*entry, "fangda"));
}

TEST_F(HeroesTest, ADiaryPaysCoinsForAnOutfitThatOneHas) {
	auto gold = [&] { return onServer([](Player& player) { return player.owned(1, 100043); }); };
	onServer([](Player& player) {
		player.give(4, 101, 1);
		// Sid 99 is refused with 1039 in the accounts test; what is noted here as taken for hero 1
		// makes the same request succeed. As outfit 101 is owned already, 2000 coins are paid and
		// the outfit's count stays at 1.
		return player.notes("memoir")["1"] = {{"taken", {6}}};
	});
	int before = gold();
	EXPECT_EQ(codeOf("/receive", {{"gsid", 1}, {"sid", 99}}), 200);
	EXPECT_EQ(gold(), before + 2000);
	EXPECT_EQ(onServer([](Player& player) { return player.owned(4, 101); }), 1);
}

// Nothing is given for less than it costs, and nothing worn or taken along that isn't the player's.
TEST_F(HeroesTest, TheServerKeepsAccounts) {
	change({{"userData", {{"gold", 1000}}},
	        {"fragment",
	         {{{"surface", 2}, {"gsid", 203}, {"num", 19}},
	          {{"surface", 2}, {"gsid", 209}, {"num", 80}},
	          {{"surface", 2}, {"gsid", 201}, {"num", 40}}}}});
	struct {
		std::string api;
		json request;
		int code;
	} cases[] = {{"/synthetize", {{"gsid", 203}}, 1019},  // a page is missing
	             {"/synthetize", {{"gsid", 209}}, 1020},
	             {"/synthetize", {{"gsid", 201}}, 1038},  // he is there already
	             {"/synthetize", {{"gsid", 501}}, 500},
	             {"/equipment", {{"gsid", 3}, {"type", 1}, {"ishero", 1}}, 1059},
	             {"/equipment", {{"gsid", 24}, {"type", 1}, {"ishero", 2}}, 1059},
	             {"/equipment", {{"gsid", 1}, {"type", 4}, {"ishero", 1}}, 500},
	             {"/changecast", {{"type", 4}}, 1059},
	             {"/receive", {{"gsid", 1}, {"sid", 1}}, 1039},
	             {"/receive", {{"gsid", 1}, {"sid", 99}}, 1039},
	             {"/receive", {{"gsid", 1}, {"sid", 7}}, 500}};
	// The lambda returns by value, so this is a copy. Comparing it once after all cases shows that
	// no refusal changed anything, neither gold nor pages nor lineups.
	auto before = onServer([](Player& player) { return player.state; });
	for (auto& one : cases) {
		SCOPED_TRACE(one.api + one.request.dump());
		EXPECT_EQ(codeOf(one.api, one.request), one.code);
	}
	EXPECT_EQ(onServer([](Player& player) { return player.state; }), before);

	// Today's guest may come along, and goes home when his day is over.
	change({{"heroData", {{{"gsid", 1}}}}, {"lineupData", {{{"id", 1}, {"sid", 1}, {"flag", 1}}}}});
	EXPECT_EQ(codeOf("/equipment", {{"gsid", heroToTry()}, {"type", 1}, {"ishero", 1}}), 200);
	EXPECT_EQ(heroIn(lineupOnServer(1)["sid"]), heroToTry());
	// One day in milliseconds. The guest is sent home by the /getdata request, so that has to be
	// made while the clock is ahead. The clock is set back right after it, since other tests share
	// it, and the lineup falls back to hero 1.
	ServerClock::setAhead(24 * 60 * 60 * 1000);
	codeOf("/getdata", json::object());
	ServerClock::setAhead(0);
	EXPECT_EQ(lineupOnServer(1)["sid"], 1);
}

// A word longer than the width is cut: 25 letters at width 10 give 10, 10 and 5. A line may fill
// the width exactly, as "one two" does with 7, and the space at the break is dropped. Blank lines
// survive, an empty text gives one empty line and not none, and width counts characters, not
// bytes: "äöü" fits into 3.
TEST(ChangePage, BreaksLinesBetweenWords) {
	struct {
		std::string text;
		size_t width;
		std::vector<std::string> lines;
	} cases[] = {{std::string(25, 'x'), 10, {std::string(10, 'x'), std::string(10, 'x'), std::string(5, 'x')}},
	             {"one two three", 7, {"one two", "three"}},
	             {"a\r\n\r\nb", 5, {"a", "", "b"}},
	             {"", 5, {""}},
	             {"äöü äöü", 3, {"äöü", "äöü"}}};
	for (auto& one : cases) EXPECT_EQ(ChangePage::lines(one.text, one.width), one.lines) << one.text;
}

TEST_F(HeroesTest, Pictures) {
	// Made with json::array() because a plain json would be null, not an empty list. Heroes go in
	// by id from 1, so all[10] below is the one with gsid 11.
	json all = json::array(), none = json::array();
	for (int id = 1; id <= 12; ++id) all.push_back({{"gsid", id}, {"level", id % 4}, {"skin", 0}});
	has({{"heroData", none}, {"lineupData", none}});
	show("PackageUIPage", "HeroUI");
	save("heroes_0");
	has({{"heroData", {all[0], all[1], all[3], all[6], all[10]}},
	     {"lineupData", {{{"id", 1}, {"sid", 11}, {"flag", 1}}}}});
	Object& roster = show("PackageUIPage", "HeroUI");
	save("heroes_5");
	tap(cell(roster, "Sable Quill"), "Button");
	save("heroes_wanted");
	tap(roster, "btn_help");
	save("heroes_help");
	roster.at("hero(Clone)").setActive(false);
	has({{"heroData", all}});
	show("PackageUIPage", "HeroUI");
	save("heroes_12");
	tap(roster, "ban_renwukuang/awaken_tu_renwubig");
	save("heroes_large");
	Object& collection = show("CollectUIPage", "HeroUICollect", 1);
	app->run(0.5);
	save("collection");
	tap(*collection.at(grid).child(0), "btn_xiangqing");
	save("collection_details");
	tap(collection, "HeroUIDetails/ban_paper/btn_zhidaole");
	tap(collection, "btn_main/btn_mofashu");
	save("collection_books");
	tap(collection, "btn_main/btn_penqi");
	tap(*collection.at(grid).child(0), "btn_xiangqing");
	save("collection_spray");
	show("StrengthenUIPage", "StrengthenUIPage");
	save("strengthen");
	show("UISkillPage", "UISkillPage");
	// The pictures are for looking at; what the test itself checks is that nothing on the way
	// reported an error.
	EXPECT_THAT(errors, testing::IsEmpty());
}

}  // namespace
