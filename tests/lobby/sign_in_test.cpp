/*
 * Walks one guest from the launch through the film, the naming and the start button into the
 * lobby, by tapping what is on the screen. The program and the test's server run together, so each
 * stage is waited for. At the end the server pushes a notice and an invitation, which have to turn
 * up without a tap.
 */
#include "framework/state/pref_val_set.h"
#include "framework/widgets/widgets.h"
#include "lobby/lobby.h"
#include "rooms/rooms.h"
#include "tests/startup/startup_fixture.h"

namespace {

// From the title screen on, with everything that the program has.
TEST_F(StartupTest, AGuestSignsInAndFindsTheLobby) {
	registerWidgets();
	registerRooms();
	registerLobby();
	Settings::set("gate.port", std::to_string(server.sockets.gatePort()));
	PrefValSet::savefirst(1);
	PrefValSet::savePolicy(1);
	GlobalVariables::guide = GlobalVariables::guidetype = 0;
	launch();
	ASSERT_TRUE(waitForScene("Movie"));
	app->run(1);
	ASSERT_TRUE(screen->tap("Movie/openning_main_caozuo(Clone)/skip"));

	const std::string login = "Login/StartUIPage(Clone)/", lobby = "Home/MainUIPage(Clone)/";
	auto press = [&](const std::string& path) {
		// A button can be visible while the loading page still lies over it, so the tap waits for
		// both.
		return waitFor([&] { return isShown(path) && !isShown("Loading/LoadingUIPage(Clone)"); }) && screen->tap(path);
	};
	ASSERT_TRUE(press(login + "Tourist_landingPanel/btn_register"));
	ASSERT_TRUE(press(login + "createNamePanel/btn_random"));
	// The name is drawn at random and has to be read before the panel closes, to be compared in
	// the lobby.
	std::string name = start->object().at<InputField>(login + "createNamePanel/input_name").text();
	app->step(0.02);
	ASSERT_TRUE(press(login + "createNamePanel/btn_confim"));
	ASSERT_TRUE(press(login + "startPanel/btn_start"));

	ASSERT_TRUE(waitFor([&] { return isShown(lobby + "hero/role_pip(Clone)"); }));
	EXPECT_EQ(textAt(lobby + "btn_head/main_text_nickname"), name);
	EXPECT_FALSE(find("PopupRoot/toast(Clone)"));
	app->run(0.5);
	save("20_lobby");

	server.sockets.push("notice", {{"type", "3"}, {"info", {{"text", "The Lamp flickered."}}}});
	EXPECT_TRUE(waitFor([&] { return textAt(lobby + "Notice/Image/window/text_Notice") == "The Lamp flickered."; }));
	server.sockets.push("invite", {{"uid", "7"}, {"roomNum", "100"}, {"nickname", "Nell"}, {"head", 5}, {"type", 1}});
	EXPECT_TRUE(waitFor([&] { return isShown("FixedRoot/invite_panel(Clone)/list/badge"); }));
	EXPECT_EQ(textAt("FixedRoot/invite_panel(Clone)/list/badge/count"), "1");
	app->run(4);
	save("21_lobby_news");
	// Settings outlive the test, so the port of its server is taken out again.
	Settings::set("gate.port", "");
}

}  // namespace
