/*
 * Walks the whole way of a player against the local servers: first start, second start, a duel, a
 * dropped connection and a login from elsewhere. The steps are taps on what is shown, so their
 * order has to follow the screens of the program, and a tap waits until its target is visible.
 * Pictures are saved at the stations, and the log complaints gathered by the fixture are judged at
 * the end of the two longer tests.
 */
#include "framework/state/saved_data.h"
#include "tests/road/road_fixture.h"
#include "tests/rooms/mate.h"

namespace {

TEST_F(WholeRoadTest, AGuestPlaysForTheFirstTimeAndComesBack) {
	launch();
	client->app.run(0.5);
	save("01_logo");
	ASSERT_TRUE(waitFor([&] { return isShown("UpdateTable/PatchingUIPage(Clone)"); }));
	save("02_update");
	ASSERT_TRUE(waitFor([&] { return isShown("Movie/openning_main_caozuo(Clone)"); }));
	client->app.run(6);
	save("03_story");
	ASSERT_TRUE(tap("Movie/openning_main_caozuo(Clone)/skip"));
	ASSERT_TRUE(waitFor([&] { return isShown("Tuning/set_huazhixuanze(Clone)"); }));
	save("04_graphics");
	ASSERT_TRUE(tap("Tuning/set_huazhixuanze(Clone)/Button"));
	ASSERT_TRUE(waitFor([&] { return isShown(startPage + "PolicyPanel"); }));
	save("05_policy");
	ASSERT_TRUE(tap(startPage + "PolicyPanel/btn_uidlogin"));
	save("06_guest");
	ASSERT_TRUE(tap(startPage + "Tourist_landingPanel/btn_register"));
	ASSERT_TRUE(waitFor([&] { return isShown(startPage + "createNamePanel"); }));
	save("07_name");
	ASSERT_TRUE(tap(startPage + "createNamePanel/input_name"));
	client->screen.type("Juniper");
	ASSERT_TRUE(tap(startPage + "createNamePanel/btn_confim"));
	ASSERT_TRUE(waitFor([&] { return isShown(startPage + "startPanel"); }));
	save("08_start");
	// Set before the tap that starts connecting, and for one handshake, so that the connecting
	// screen can be caught in the picture. The lobby must still be reached, without a toast.
	server.sockets.fail("handshake", {.delayMs = 300, .times = 1});
	ASSERT_TRUE(tap(startPage + "startPanel/btn_start"));
	save("09_connecting");
	ASSERT_TRUE(arrivesInLobby());
	EXPECT_FALSE(find("PopupRoot/toast(Clone)"));
	EXPECT_TRUE(isShown(lobby + "/hero/role_pip(Clone)"));
	EXPECT_EQ(textAt(lobby + "/btn_head/main_text_nickname"), "Juniper");
	server.sockets.push("notice", {{"type", "3"}, {"info", {{"text", "The Lamp flickered."}}}});
	EXPECT_TRUE(waitFor([&] { return textAt(lobby + "/Notice/Image/window/text_Notice") == "The Lamp flickered."; }));
	client->app.run(3);
	save("10_lobby");
	const std::string room = "Home/RoomUIDaodanguiB(Clone)/";
	ASSERT_TRUE(tap(lobby + "/btn_main/btn_rongyaoduijue/main_dh_rongyaoduijue"));
	ASSERT_TRUE(waitFor([&] { return isShown(room + "awaken_dh_jinjiea"); }));
	save("10_room");
	ASSERT_TRUE(tap(room + "return_btn"));
	EXPECT_TRUE(isShown(lobby));

	// Another day: the same player, without the questions of the first one.
	launch();
	// The new client finds the same device folder and the same server, so the way leads from the
	// story to the guest panel and on to the start button, with no graphics, policy or name in
	// between.
	ASSERT_TRUE(tap("Movie/openning_main_caozuo(Clone)/skip"));
	ASSERT_TRUE(tap(startPage + "Tourist_landingPanel/btn_register"));
	ASSERT_TRUE(tap(startPage + "startPanel/btn_start"));
	ASSERT_TRUE(arrivesInLobby());
	EXPECT_EQ(textAt(lobby + "/btn_head/main_text_nickname"), "Juniper");
	// Holds for both launches, as complaints are gathered from the construction of the fixture on.
	EXPECT_THAT(complaints, testing::IsEmpty());
}

TEST_F(WholeRoadTest, ADuelBeginsInTheRoom) {
	server.rooms.setPace({.newcomer = 20, .start = 40});
	// With this set the way goes from the story straight to the policy, past the choice of
	// graphics.
	PrefValSet::savefirst(1);
	launch();
	ASSERT_TRUE(tap("Movie/openning_main_caozuo(Clone)/skip"));
	ASSERT_TRUE(tap(startPage + "PolicyPanel/btn_uidlogin"));
	ASSERT_TRUE(tap(startPage + "Tourist_landingPanel/btn_register"));
	ASSERT_TRUE(tap(startPage + "createNamePanel/btn_random"));
	ASSERT_TRUE(tap(startPage + "createNamePanel/btn_confim"));
	ASSERT_TRUE(tap(startPage + "startPanel/btn_start"));
	ASSERT_TRUE(tap(lobby + "/btn_main/btn_rongyaoduijue/main_dh_rongyaoduijue"));
	ASSERT_TRUE(tap("Home/RoomUIDaodanguiB(Clone)/awaken_dh_jinjiea"));
	// A child under Game means that the fight has been put up; the loading page must be gone as
	// well.
	EXPECT_TRUE(waitFor([&] { return find("Game")->childCount() > 0 && !isShown("Loading/LoadingUIPage(Clone)"); }));
	client->app.run(2);
	save("20_duel");
}

TEST_F(WholeRoadTest, TheLobbyOutlivesADropAndWhoeverEntersElsewhereLeavesIt) {
	enterLobby();

	// Counted before the cut, so that the wait sees a new reload and not an earlier one.
	int entered = server.sockets.requests("area.reloadHandler.reload");
	server.sockets.disconnectAll();
	ASSERT_TRUE(waitFor([&] { return server.sockets.requests("area.reloadHandler.reload") > entered; }));
	client->app.run(0.5);
	server.sockets.push("chat", {{"text", "back again"}});
	sendInvitation();
	ASSERT_TRUE(waitFor([&] { return isShown(invitations); }));
	// Of the two pushes one ends up in this list.
	EXPECT_EQ(ListenDataContent::testList.size(), 1u);
	EXPECT_TRUE(isShown(lobby) && !isShown(dialog));
	save("11_back_after_a_drop");

	{
		// Given waitFor, so that the client goes on stepping while the mate waits for its own
		// answers. The block ends its life before the player signs in again.
		Mate elsewhere(
		    server, [this](auto holds) { return waitFor(holds); }, "Wick's other window");
		// With the player's own uid the servers see one account entering twice, which brings up
		// the dialog here.
		elsewhere.uid = SavedData::s_instance->m_user.m_uid;
		elsewhere.enter(server.sockets.connectorPort());
		ASSERT_TRUE(waitFor([&] { return isShown(dialog); }));
	}
	save("12_kicked");
	ASSERT_TRUE(tap(dialog + "content/btn_cancel"));
	ASSERT_TRUE(waitFor([&] { return isShown(startPage + "startPanel"); }));
	// Checked in the start page and again in the next lobby: leaving has to take the pages away,
	// and entering mustn't bring them back.
	EXPECT_FALSE(find(dialog) || find(invitations) || find(lobby));
	ASSERT_TRUE(tap(startPage + "startPanel/btn_start")) << "the account is remembered";
	ASSERT_TRUE(arrivesInLobby());
	EXPECT_FALSE(find(dialog) || find(invitations)) << "what was closed stays closed";
	sendInvitation();
	EXPECT_TRUE(waitFor([&] { return isShown(invitations); }));
	save("13_signed_in_again");
	// Cut connections may leave this one kind of complaint. An empty list passes too.
	EXPECT_THAT(complaints, testing::Each(testing::HasSubstr("End of file"))) << "of connections that were closed";
}

}  // namespace
