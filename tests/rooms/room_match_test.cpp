/*
 * Checks the page on which a match gathers: who gets which place, what happens when somebody
 * leaves, and how a search ends in the game scene or back in the lobby. A test reaches the page in
 * two ways: gather fills the room by hand and shows it without a search, while search starts from
 * the player's own room and lets the servers send the others. Places are then read as text, one
 * side at a time, with "-" for a free one.
 */
#include <gmock/gmock.h>

#include "framework/scene_switch.h"
#include "match_state/map_data_content.h"
#include "rooms/room_ui_match_panel.h"
#include "tests/rooms/room_fixture.h"

namespace {

class MatchPageTest : public RoomTest {
protected:
	// Load is static and may hold a lambda that refers to locals of a finished test.
	~MatchPageTest() override { SceneSwitch::Load = nullptr; }

	Object& matchPage() { return canvas.at("Home/RoomUIMatch(Clone)"); }
	RoomUIMatchPanel& panel() { return *matchPage().get<RoomUIMatchPanel>(); }
	// Opens the page as the push for that match does, without a search at the servers.
	void gather(int type, int group) {
		// Emptied first, so nothing of an earlier case stays. The number is one that the servers
		// don't know, but it isn't empty, so the player counts as being in a room.
		room() = {};
		room().roomNum = "none";
		room().type = type;
		room().group = group;
		UIPage::ShowPage("RoomUIMatch", type);
		app->run(0.3);
	}
	// From the player's own room.
	void search(int type) {
		openRoom(type);
		roomPage().at<Button>("awaken_dh_jinjiea").click();
		ASSERT_TRUE(wait([&] { return canvas.find("Home/RoomUIMatch(Clone)") && matchPage().isActiveInTree(); }));
	}
	std::vector<UserItem*> places(std::string_view side) {
		std::vector<UserItem*> all;
		matchPage().at(side).collect(all);
		return all;
	}
	// Who stands on that side, from left to right.
	std::string standing(std::string_view side) {
		auto all = places(side);
		// The order in the tree needn't be the one on screen, so the places are sorted by x.
		std::ranges::sort(all, {}, [](auto* place) { return place->object().localPosition().x; });
		std::string text;
		for (auto* place : all) text += place->GetData() ? place->GetData()->nickname : "-";
		// A hidden side gives "" even if it has places, which sets it apart from an open but empty
		// one, "---".
		return matchPage().at(side).isActive() ? text : "";
	}
	MatchUser user(const std::string& name, int group) {
		MatchUser user;
		user.uid = user.nickname = name;
		user.group = group;
		// Gives a skin from 1 to 12 by the first letter: 'a' is 97, 97 % 12 is 1, so skin 2. The
		// uid equals the name, so the same name twice is the same player twice.
		user.skin = 1 + name[0] % 12;
		return user;
	}
	MatchUser own(int group) {
		MatchUser own = user("Me", group);
		own.uid = SavedData::s_instance->m_user.m_uid;
		return own;
	}
};

TEST_F(MatchPageTest, EverybodyHasAPlaceOnTheRightSide) {
	// Three others of the groups 1, 2 and 3 come in each case. With type 1 the player's group
	// stands in the middle: in group 2 that is b, with a on the left and c on the right. The types
	// 29 and 32 have no middle, and c of the third group appears nowhere. With type 4, b stands
	// beside the player although his group is another.
	struct {
		int type, group;
		std::string middle, left, right;
	} cases[] = {{29, 2, "", "Meb-", "--a"},  // the others stand on the right, whatever their number
	             {32, 1, "", "Me--a-", "----b"},
	             {1, 2, "-Meb", "a--", "--c"},
	             {1, 1, "-Mea", "b--", "--c"},
	             {4, 1, "bMea", "c--", "---"}};
	for (auto& match : cases) {
		SCOPED_TRACE(match.type);
		gather(match.type, match.group);
		for (auto side : {"Panel1", "Panel2", "Panel3"})
			for (auto* place : places(side))
				EXPECT_EQ(place->object().at("Hero").childCount(), 0u) << "nobody of the last search";
		for (auto& one : {user("a", 1), user("b", 2), user("c", 3)}) panel().AddUser(one);
		// The player himself comes last, so his place must have stayed free while the others were
		// put up.
		panel().AddUser(own(match.group));
		app->run(0.1);
		EXPECT_EQ(standing("Panel1") + "|" + standing("Panel2") + "|" + standing("Panel3"),
		          match.middle + "|" + match.left + "|" + match.right);
		if (match.type == 4) save("match_4");
		app->run(0.5);
	}
}

TEST_F(MatchPageTest, WhoeverLeavesStaysAwayAndTheOthersMoveUp) {
	gather(1, 1);
	for (auto name : {"a", "b", "c"}) panel().AddUser(user(name, 2));
	panel().AddUser(user("b", 2));  // told twice
	app->run(0.1);
	EXPECT_EQ(standing("Panel2"), "abc");
	panel().AddMatchData({.uid = "b", .win = 3, .lose = 1, .keepWin = 2});
	EXPECT_EQ(panel().selected(), "b");
	save("match_record");
	// News of type 2 needs only the uid and takes the player away. As b was told twice, a second
	// entry of his would show up now; instead c moves up, and the record shown for b is no longer
	// selected.
	ListenDataContent::addPlayerList.push(GatherNews::of({{"type", "2"}, {"info", {{"uid", "b"}}}}));
	app->run(0.1);
	EXPECT_EQ(standing("Panel2"), "ac-");
	EXPECT_EQ(panel().selected(), "");
	panel().AddUser(user("d", 2));
	app->run(0.1);
	EXPECT_EQ(standing("Panel2"), "acd");
}

TEST_F(MatchPageTest, ASearchFillsUpShowsWhoFightsWhomAndBegins) {
	std::vector<int> scenes;
	// Only notes the change of scene, so the test stays on the page.
	SceneSwitch::Load = [&](int from, int to) { scenes = {from, to}; };
	// Newcomers arrive quickly here, so the search fills up by itself.
	servers().rooms.setPace({.newcomer = 20, .start = 600, .friendly = 5});
	search(1);
	ASSERT_TRUE(wait([&] { return matchPage().at("room_dh_vs").isActive(); }));
	for (auto side : {"Panel1", "Panel2", "Panel3"}) EXPECT_EQ(standing(side).find('-'), std::string::npos) << side;
	save("match_versus");
	// Together with the second that save has run, the versus view has to last 1.5 s and to be over
	// by 2.1 s.
	app->run(0.5);
	EXPECT_TRUE(scenes.empty());
	app->run(0.6);
	EXPECT_THAT(scenes, testing::ElementsAre(SceneSwitch::Home, SceneSwitch::Game));
}

TEST_F(MatchPageTest, ASearchThatWasLeftStaysLeft) {
	auto tansy = mate("Tansy");
	search(1);
	// He searches and then accepts an invitation, so the room lies over the page of the search.
	// Going back must lead to the lobby and not to that page.
	follow(*tansy, tansy->open(1));
	roomPage().at<Button>("return_btn").click();
	EXPECT_TRUE(wait([&] { return isShown("btn_main"); })) << "the page of the search lay below the room";

	// Counted before the news comes, so only a new request can end the wait. A match for a player
	// without a room is answered by leaving it.
	int left = servers().sockets.requests("area.gloryHandler.leaveMatchRoom");
	ListenDataContent::matchList.push({.roomNum = "5", .group = 1});  // for the room that he has just left
	EXPECT_TRUE(wait([&] { return servers().sockets.requests("area.gloryHandler.leaveMatchRoom") > left; }));
	EXPECT_TRUE(isShown("btn_main"));
	// Nothing waits here, so the room has no number yet when the match news comes. It must not put
	// the match page over the room that is being opened.
	UIPage::ShowPage<RoomUIPrepare>(4);
	ListenDataContent::matchList.push({.roomNum = "5", .group = 1});  // he is on his way into the next one
	ASSERT_TRUE(wait([&] { return !room().roomNum.empty(); }));
	app->run(.1);
	EXPECT_TRUE(roomPage().isActiveInTree());

	gather(1, 1);  // the server knows nothing of it
	matchPage().at<Button>("Image").click();
	EXPECT_TRUE(wait([&] { return isShown("btn_main"); }));
}

// At once, while others come, and when all are there.
TEST_F(MatchPageTest, TheQueueCanBeLeftAtEveryMoment) {
	// Start is put far off, so the full queue of the last case doesn't turn into a match before he
	// leaves it.
	servers().rooms.setPace({.newcomer = 30, .start = 600000, .friendly = 5});
	struct {
		int type;
		// The count to wait for, such as 5 of the 10 players in a 5V5. An empty one means to leave
		// at once.
		std::string there;
	} moments[] = {{1, ""}, {32, "5 / 10"}, {31, "18 / 18"}};
	for (auto& moment : moments) {
		SCOPED_TRACE(moment.there);
		search(moment.type);
		auto& count = matchPage().at<Text>("search/count");
		ASSERT_TRUE(wait([&] { return moment.there.empty() || count.text() == moment.there; }));
		if (!moment.there.empty()) save("match_" + std::to_string(moment.type));
		matchPage().at<Button>("Image").click();
		ASSERT_TRUE(wait([&] { return isShown("btn_main"); }));
		EXPECT_EQ(room().roomNum, "");
	}
	EXPECT_THAT(errors, testing::IsEmpty());
}

}  // namespace
