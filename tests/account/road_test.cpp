/*
 * Runs the whole client from its launch through the movie and the title screen to a connection
 * with the game server, with the local servers beside it. SignInRoad points the gate at the local
 * port, and its press() waits for a button before it taps. One test has the gate refuse a guest
 * once, the other starts with an account that the device remembers.
 */
#include "framework/state/pref_val_set.h"
#include "framework/utils/hash_utils.h"
#include "tables/global_configure_table.h"
#include "tests/startup/startup_fixture.h"

namespace {

// Signing in within the whole client, on to the game servers and back.
class SignInRoad : public StartupTest {
protected:
	const std::string page = "Login/StartUIPage(Clone)/";

	SignInRoad() {
		Settings::set("gate.host", "127.0.0.1");
		Settings::set("gate.port", std::to_string(server.sockets.gatePort()));
		PrefValSet::savefirst(1);
	}
	// The platform is global and one test sets it to 1, so it is put back for the tests that
	// follow.
	~SignInRoad() override { GlobalVariables::platform = 2; }

	void toTheTitle() {
		launch();
		ASSERT_TRUE(waitForScene("Movie"));
		app->run(1);
		ASSERT_TRUE(screen->tap("Movie/openning_main_caozuo(Clone)/skip"));
		app->run(1);
	}
	bool press(const std::string& button) {
		// A visible button isn't enough: while input is held, the tap would be lost.
		return waitFor([&] { return isShown(page + button) && !InputHold::active(); }) && screen->tap(page + button);
	}
};

TEST_F(SignInRoad, AGuestIsRefusedAtTheGateOnceAndThenGetsIn) {
	toTheTitle();
	ASSERT_TRUE(press("PolicyPanel/btn_uidlogin") && press("Tourist_landingPanel/btn_register"));
	ASSERT_TRUE(press("createNamePanel/btn_random"));
	app->step(0.02);
	ASSERT_TRUE(press("createNamePanel/btn_confim"));
	// Set before the tap that leads to the query, and for one query only, so the second start gets
	// through.
	server.sockets.fail("gate.gateHandler.queryEntry", {.code = 2092, .times = 1});
	ASSERT_TRUE(press("startPanel/btn_start"));
	EXPECT_FALSE(find("Login")->childCount()) << "the title screen is gone";
	const std::string words = "PopupRoot/toast(Clone)/bg_toast/tx_toast";
	ASSERT_TRUE(waitFor([&] { return isShown(words); }));
	EXPECT_EQ(textAt(words), codeText(2092));

	app->run(1);
	ASSERT_TRUE(press("Tourist_landingPanel/btn_register") && press("startPanel/btn_start"));
	EXPECT_TRUE(waitFor([&] { return server.sockets.connections() == 1; }));
}

TEST_F(SignInRoad, ARememberedAccountGetsInWithOneTap) {
	{
		std::lock_guard hold(server.players.lock);
		Player& player = server.players.create();
		player.account = "pip";
		// The server keeps the MD5 that a sign-in sends, while the device below remembers the
		// password itself. Both have to come from the same word.
		player.password = Md5Util::GetMd5FromStr("candles");
		player.hasName = true;
		player.state["userData"]["level"] = 12;
	}
	PrefValSet::saveUid("pip");
	PrefValSet::savePasswd("candles");
	GlobalVariables::platform = 1;
	toTheTitle();
	ASSERT_TRUE(press("startPanel/btn_start"));
	EXPECT_TRUE(waitFor([&] { return server.sockets.connections() == 1; }));
	EXPECT_EQ(SavedData::s_instance->m_user.m_level, 12);
}

}  // namespace
