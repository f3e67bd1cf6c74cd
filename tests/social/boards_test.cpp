/*
 * Turns the tabs of the ranking page against a test server and compares the names, values and
 * notices on it. Answers come later than the clicks, so the checks wait on a condition;
 * server().script() sets the next answers, with a delay where two of them have to overlap.
 */
#include "devserver/clock.h"
#include "tests/social/social_fixture.h"

namespace {

using testing::IsEmpty;

class BoardsTest : public SocialPages<LobbyTest> {
protected:
	Object& page() { return *UIPage::registered("RankUIPage")->gameObject; }
	std::vector<std::string> names() { return texts(page(), "nichen"); }
	std::vector<std::string> values() { return texts(page(), "ranking_duanwei"); }
	void press(std::string_view path) { page().at<Button>(path).click(); }
	// The notice must be up before its text is read: && stops at a hidden one, so [0] isn't asked
	// of it.
	bool tells(std::string_view key) {
		return page().at("kongSj").isActiveInTree() && texts(page().at("kongSj"), "Text")[0] == textOf(key);
	}
};

TEST_F(BoardsTest, EachBoardShowsItsOwnValues) {
	{
		std::lock_guard hold(servers().players.lock);
		me().hasName = true;
		me().fights[1].win = 5000;
		auto& light = me().fights[33];
		light.today = ServerClock::today();
		light.todayScore = 99999;
	}
	show("RankUIPage");
	std::vector<std::string> last;  // who stood on the board before
	struct Case {
		const char *tab, *below, *name;
		bool isNumber;
	};
	for (auto& [tab, below, name, isNumber] :
	     {Case {"btn_main/btn_paihang_01", "btn_fenye/btn_ben", "season", false},
	      {"btn_main/btn_paihang_01", "btn_fenye/btn_shang", "last_season", false},
	      {"btn_main/btn_paihang_02", "", "fans", true},
	      {"btn_main/btn_paihang_03", "", "wins", true},
	      {"btn_main/btn_paihang_04", "btn_fenyeSwB/btn_ben", "today", true},
	      {"btn_main/btn_paihang_04", "btn_fenyeSwB/btn_shang", "yesterday", true}}) {
		SCOPED_TRACE(name);
		press(tab);
		if (*below) press(below);
		// Leaves last empty and keeps the former board's names. The wait fills last anew at each
		// try and passes once the names differ, so the rows of the tab just left can't be taken
		// for the new ones.
		auto before = std::exchange(last, {});
		ASSERT_TRUE(wait([&] { return values().size() > 6 && (last = names()) != before; }));
		EXPECT_EQ(std::isdigit(values()[0][0]) != 0, isNumber);
		app->run(.2);
		save(fmt::format("ranking_{}", name));
		if (std::string_view(name) == "wins") {
			Object& first = page().at("best/ranking_title01");
			EXPECT_EQ(first.at<Text>("nichen").text(), "Wisp Marlow");
			EXPECT_EQ(first.at<Text>("duanwei/ranking_duanwei").text(), "5000");
		}
	}
}

TEST_F(BoardsTest, AFailedBoardShowsNobodyAndALateAnswerIsDropped) {
	show("RankUIPage");
	ASSERT_TRUE(wait([&] { return names().size() > 6; }));
	server().script("/rank", {.answer = {{"code", 2077}}, .times = 1});
	press("btn_main/btn_paihang_02");
	ASSERT_TRUE(wait([&] { return page().at("kongSj").isActiveInTree(); }));
	EXPECT_THAT(names(), IsEmpty());
	EXPECT_EQ(texts(page().at("kongSj"), "Text")[0], codeText(2077));
	save("ranking_failed");

	server().script("/rank", {.answer = {{"rankData", ""}}, .delay = .2, .times = 1});
	int asked = server().count("/rank");
	press("btn_main/btn_paihang_04");
	// The slow request has to reach the server before the next tab is pressed, or it might not be
	// the older of the two.
	ASSERT_TRUE(wait([&] { return server().count("/rank") > asked; }));
	press("btn_main/btn_paihang_03");
	bool isLost = false;  // the boards' answers come in the order in which the server lets them go
	ASSERT_TRUE(wait([&] {
		// Kept over all tries: a single moment with the empty notice above a filled list means
		// that the late answer was drawn.
		isLost |= page().at("kongSj").isActiveInTree() && !names().empty();
		return names().size() > 6 && server().count("/rank") > asked + 1;
	}));
	EXPECT_FALSE(isLost);
	server().script("/rank", {.answer = {{"rankData", ""}}, .times = 1});
	press("btn_main/btn_paihang_04");
	EXPECT_TRUE(wait([&] { return tells("rankuipage_ShangweiKaiqi"); }));
}

}  // namespace
