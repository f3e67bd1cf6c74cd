/*
 * Follows, finds, invites and removes people through the friends page and asks the server, partly
 * as another player, whether it agrees. One fixture serves both lists and rooms, since an
 * invitation leads from the one to the other. Lists fill when an answer arrives, so the tests wait
 * for a name and look a row up anew before each use.
 */
#include "devserver/menus/people.h"
#include "social/ui_friend_item.h"
#include "tests/rooms/room_fixture.h"
#include "tests/social/social_fixture.h"
#include "tests/work_time.h"

namespace {

using testing::Contains;
using testing::HasSubstr;
using testing::SizeIs;

class FriendsTest : public SocialPages<RoomTest> {
protected:
	Object& page() { return *UIPage::registered("FriendUIPage")->gameObject; }
	// Tab 0 holds those whom the player follows, 1 his fans and 2 the people found.
	Object& panel(int tab) { return page().at(fmt::format("tabcontrol/Panels/panel{}", tab)); }
	std::vector<std::string> names(int tab) { return texts(panel(tab).at("Panel"), "tx_nickname"); }
	void tab(int tab) { page().at<Button>(fmt::format("tabcontrol/Tabs/tab{}", tab)).click(); }
	Object& rowOf(int tab, const std::string& nickname) {
		std::vector<UIFriendItem*> rows;
		panel(tab).at("Panel").collect(rows);
		for (auto* row : rows)
			if (row->object().isActiveInTree() && row->object().at<Text>("tx_nickname").text() == nickname)
				return row->object();
		// A reference has to come back even without a match: the failure is noted and the panel
		// stands in for the row.
		ADD_FAILURE() << "nobody called " << nickname;
		return panel(tab);
	}
	bool waitFor(int tab, const std::string& nickname) {
		return wait([&] { return std::ranges::count(names(tab), nickname) > 0; });
	}
};

TEST_F(FriendsTest, TwoPlayersFollowEachOtherAndMeetInARoom) {
	auto tansy = mate("Tansy");
	show("FriendUIPage");
	ASSERT_TRUE(waitFor(0, "Mo Wicket"));
	save("friends_following");

	// Another player, whose name differs only in the case of its first letter; the row is then
	// picked by the exact spelling.
	auto namesake = mate("tansy");
	page().at<InputField>("bottom/input_uid").setText("Tansy");
	page().at<Button>("bottom/btn_find").click();
	ASSERT_TRUE(waitFor(2, "Tansy"));
	EXPECT_TRUE(page().at("bottom/btn_refresh").isActive());
	rowOf(2, "Tansy").at<Button>("select").click();
	ASSERT_TRUE(wait([&] { return panel(2).at("bg_playerinfo").isActive(); }));
	save("friends_found");
	rowOf(2, "Tansy").at<Button>("btn_adduser").click();
	ASSERT_TRUE(wait([&] { return !rowOf(2, "Tansy").at("btn_adduser").isActive(); }));

	Player& other = *servers().players.byUid(tansy->uid);
	EXPECT_THAT(askAs(other, "/friend", {{"type", 3}}).value("friends", ""), HasSubstr("Wisp Marlow"));
	EXPECT_EQ(askAs(other, "/addfriends", {{"uid", me().uid}})["code"], 200);
	// Unfollowing and following again must not count a second time, or the tally could be driven
	// up.
	for (auto api : {"/movefriend", "/addfriends"}) askAs(other, api, {{"uid", me().uid}, {"type", 1}});
	EXPECT_EQ(other.timesDone("follow"), 1) << "the same one counts once";
	EXPECT_EQ(askAs(other, "/queryplayer", {{"nickname", "MO WICKET"}})["uid"], "9002");
	EXPECT_EQ(askAs(other, "/queryplayer", {{"nickname", personOf(servers().players, "8004").mage.nickname}})["status"],
	          2);
	tab(1);
	ASSERT_TRUE(waitFor(1, "Tansy"));
	EXPECT_FALSE(rowOf(1, "Tansy").at("btn_adduser").isActive());
	save("friends_fans");
	page().at<Button>("bottom/btn_friend").click();
	// The list may be empty for a moment while it is redrawn; names(1)[0] is read only after that
	// has been ruled out.
	ASSERT_TRUE(wait([&] { return !names(1).empty() && rowOf(1, names(1)[0]).at("followed").isActive(); }));
	EXPECT_THAT(names(1), Contains("Tansy"));

	// He asks her into his room. She comes; whoever declines stays where he is.
	openRoom(1);
	std::string number = room().roomNum;
	ASSERT_TRUE(wait([&] { return roomPage().at("bg_yaoqing").isActiveInTree(); }));
	EXPECT_EQ(tansy->code("invited", {{"roomNum", number}, {"uid", me().uid}}), 200);
	ASSERT_TRUE(wait([&] { return seats().find("Tansy") != std::string::npos; }));
	auto mo = mate("Mo");
	// Mo sits in a room of his own. A call to a room that doesn't exist is refused with 2002 and
	// must not have taken him out of it.
	std::string own = mo->open(1);
	ASSERT_EQ(mo->code("invited", {{"roomNum", "no such room"}, {"uid", me().uid}}), 2002);
	EXPECT_EQ(mo->ask("getRoomMembers", {{"roomNum", own}})["code"], 200);
}

TEST_F(FriendsTest, OnlyTheNewestListIsDrawnAndRemovingTakesTheRightOne) {
	// The first answer is held back for .2 seconds while three clicks change the tab, so lists can
	// overtake each other; two drawn together would show somebody twice.
	server().script("/friend", {.delay = .2, .times = 1});
	show("FriendUIPage");
	tab(1);
	tab(0);
	tab(1);
	ASSERT_TRUE(wait([&] { return !names(1).empty(); }));
	app->run(.1);
	auto fans = names(1);
	EXPECT_THAT(std::set(fans.begin(), fans.end()), SizeIs(fans.size())) << "nobody twice";

	tab(0);
	ASSERT_TRUE(waitFor(0, "Ida Crumpet"));
	rowOf(0, "Ida Crumpet").at<Button>("select").click();
	save("friends_chosen");
	rowOf(0, "Ida Crumpet").at<Button>("group_hid/btn_two").click();
	Object& ask = *UIPage::registered("MoveFriendUIPage")->gameObject;
	EXPECT_EQ(ask.at<Text>("content/tx_name").text(), "Ida Crumpet");
	save("friends_remove");
	ask.at<Button>("content/btn_confirm").click();
	// An empty list wouldn't contain her either, so it has to be filled before her absence counts.
	ASSERT_TRUE(wait([&] { return !names(0).empty() && !std::ranges::count(names(0), "Ida Crumpet"); }));
	EXPECT_THAT(names(0), Contains("Mo Wicket"));
	EXPECT_FALSE(me().follows.contains("9003"));

	{  // nobody left: somebody says so, and the way out is there
		std::lock_guard hold(servers().players.lock);
		me().follows.clear();
	}
	show("FriendUIPage");
	ASSERT_TRUE(wait([&] { return panel(0).at("Desc").isActive(); }));
	save("friends_nobody");
	panel(0).at<Button>("Desc/btn_checkt2").click();
	ASSERT_TRUE(wait([&] { return !names(2).empty(); }));
	EXPECT_TRUE(page().at("bottom/btn_refresh").isActive());
}

TEST_F(FriendsTest, AThousandFriendsOpenWithoutAHitch) {
	{
		std::lock_guard hold(servers().players.lock);
		for (int i = 0; i < 1000; ++i) me().follows.insert(std::to_string(100000 + i));
	}
	double slowest = 0;
	auto opens = [&](const Object& list, const char* name) {
		return wait([&] {
			double before = workedMs();
			app->step(.01);
			// Counts the work done in one step, not the time spent waiting, and keeps the worst
			// over both lists.
			slowest = std::max(slowest, workedMs() - before);
			return !texts(list, name).empty();
		});
	};
	show("FriendUIPage");
	ASSERT_TRUE(opens(panel(0), "tx_nickname"));
	// A thousand are followed, yet fewer than 20 rows may be showing.
	EXPECT_LT(names(0).size(), 20u);
	openRoom(1);
	ASSERT_TRUE(opens(roomPage().at("bg_yaoqing/list"), "name"));
	EXPECT_LT(slowest, 100);
}

TEST(FriendItem, ShowsTheShareOfWonDuelsCutToWholes) {
	struct Case {
		int win, lose;
		const char* shown;
	};
	// 2 of 3 is 66.67, shown as 66% where rounding would give 67%. No duels at all give 0% rather
	// than a division by zero.
	for (auto& [win, lose, shown] : {Case {0, 0, "0%"}, {3, 0, "100%"}, {2, 1, "66%"}, {1, 2, "33%"}, {0, 4, "0%"}})
		EXPECT_EQ(UIFriendItem::winRate(win, lose), shown);
}

}  // namespace
