#include <gmock/gmock.h>

#include <chrono>
#include <filesystem>
#include <thread>

#include "client/client.h"
#include "devserver/devserver.h"
#include "engine/assets/assets.h"
#include "engine/canvas/graphic.h"
#include "engine/core/log.h"
#include "engine/platform/device.h"
#include "engine/platform/preferences.h"
#include "engine/platform/settings.h"
#include "framework/state/global_variables.h"
#include "framework/state/pref_val_set.h"
#include "rooms/listen_data_content.h"
#include "startup/start_cs.h"

namespace {

// A player with a device of their own, who starts the program as it is and taps what is there. Game time runs as fast
// as it can; the servers and the waits for them take real time.
class WholeRoadTest : public testing::Test {
protected:
	WholeRoadTest() {
		std::filesystem::remove_all(device);
		Paths::setPersistentData(device);
		Preferences::reload();
		Settings::set("api.base", server.http.apiBase());
		Settings::set("update.base", server.http.updateBase());
		Settings::set("patch.public_key", Paths::readWhole(Assets::contentFolder() + "/patch_key.pub"));
		Settings::set("gate.host", "127.0.0.1");
		Settings::set("gate.port", std::to_string(server.sockets.gatePort()));
	}
	~WholeRoadTest() override {
		client = nullptr;
		removeLogListener(listener);
		Paths::setPersistentData(before);
		Preferences::reload();
		std::filesystem::remove_all(device);
		GlobalVariables::platform = guestBuild;
	}

	void launch() {
		client = nullptr;
		client = std::make_unique<Client>(Screen::Options());
	}
	Object* find(std::string_view path) { return client->start.object().find(path); }
	bool isShown(std::string_view path) {
		Object* object = find(path);
		return object && object->isActiveInTree();
	}
	std::string textAt(std::string_view path) { return client->start.object().at<Text>(path).text(); }
	template <class F>
	bool waitFor(F holds, double limit = 20) {
		auto last = std::chrono::steady_clock::now() + std::chrono::duration<double>(limit);
		while (!holds()) {
			if (std::chrono::steady_clock::now() > last) return false;
			std::this_thread::sleep_for(std::chrono::microseconds(200));
			client->app.step(1 / 60.0);
		}
		return true;
	}
	// Waits until a tap reaches the widget, as a player does.
	testing::AssertionResult tap(const std::string& path) {
		if (!waitFor([&] { return isShown(path) && !isShown("Loading/LoadingUIPage(Clone)"); }))
			return testing::AssertionFailure() << path << " doesn't show";
		client->app.run(0.5);  // it may still be on its way in
		if (!client->screen.tap(path)) return testing::AssertionFailure() << path << " can't be tapped";
		client->app.run(0.1);
		return testing::AssertionSuccess();
	}
	bool arrivesInLobby() {
		return waitFor([&] { return isShown(lobby) && !isShown("Loading/LoadingUIPage(Clone)"); });
	}
	// For looking at: every station ends up in the build folder.
	void save(const std::string& name) {
		static const std::string folder = Assets::contentFolder() + "/../pages/";
		std::filesystem::create_directories(folder);
		client->app.run(0.5);
		EXPECT_TRUE(client->screen.savePng(folder + "road_" + name + ".png"));
	}
	void sendInvitation() {
		server.sockets.push("invite",
		                    {{"roomNum", "4711"}, {"uid", "9"}, {"nickname", "Hazel"}, {"head", 1}, {"type", 1}});
	}

	static constexpr int accountBuild = 1, guestBuild = 2;
	const std::string startPage = "Login/StartUIPage(Clone)/", lobby = "Home/MainUIPage(Clone)";
	const std::string dialog = "PopupRoot/DisconnectedUIPage(Clone)/", invitations = "FixedRoot/invite_panel(Clone)";
	const std::string before = Paths::persistentData(), device = before + "/device-of-test";
	std::vector<std::string> complaints;
	int listener = addLogListener([this](LogLevel level, std::string_view text) {
		if (level != LogLevel::Info) complaints.emplace_back(text);
	});
	DevServer server;
	std::unique_ptr<Client> client;
};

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
	ASSERT_TRUE(tap("Movie/openning_main_caozuo(Clone)/skip"));
	ASSERT_TRUE(tap(startPage + "Tourist_landingPanel/btn_register"));
	ASSERT_TRUE(tap(startPage + "startPanel/btn_start"));
	ASSERT_TRUE(arrivesInLobby());
	EXPECT_EQ(textAt(lobby + "/btn_head/main_text_nickname"), "Juniper");
	EXPECT_THAT(complaints, testing::IsEmpty());
}

TEST_F(WholeRoadTest, ADuelBeginsInTheRoom) {
	server.rooms.setPace({.newcomer = 20, .start = 40});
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
	EXPECT_TRUE(waitFor([&] { return find("Game")->childCount() > 0 && !isShown("Loading/LoadingUIPage(Clone)"); }));
	client->app.run(2);
	save("20_duel");
}

TEST_F(WholeRoadTest, TheLobbyOutlivesADropAndAKickLeadsBackToTheLogin) {
	PrefValSet::savefirst(1);
	GlobalVariables::platform = accountBuild;
	launch();
	ASSERT_TRUE(tap("Movie/openning_main_caozuo(Clone)/skip"));
	for (auto button : {"startPanel/btn_start", "loginModelPanel/btn_uidlogin", "loginPanel/btn_reregister",
	                    "registerPanel/btn_register", "createNamePanel/btn_random", "createNamePanel/btn_confim"})
		ASSERT_TRUE(tap(startPage + button));
	ASSERT_TRUE(arrivesInLobby());

	int entered = server.sockets.requests("area.reloadHandler.reload");
	server.sockets.disconnectAll();
	ASSERT_TRUE(waitFor([&] { return server.sockets.requests("area.reloadHandler.reload") > entered; }));
	client->app.run(0.5);
	server.sockets.push("chat", {{"text", "back again"}});
	sendInvitation();
	ASSERT_TRUE(waitFor([&] { return isShown(invitations); }));
	EXPECT_EQ(ListenDataContent::testList.size(), 1u);
	EXPECT_TRUE(isShown(lobby) && !isShown(dialog));
	save("11_back_after_a_drop");

	server.sockets.kick();
	ASSERT_TRUE(waitFor([&] { return isShown(dialog); }));
	save("12_kicked");
	ASSERT_TRUE(tap(dialog + "content/btn_cancel"));
	ASSERT_TRUE(waitFor([&] { return isShown(startPage + "startPanel"); }));
	EXPECT_FALSE(find(dialog) || find(invitations) || find(lobby));
	ASSERT_TRUE(tap(startPage + "startPanel/btn_start")) << "the account is remembered";
	ASSERT_TRUE(arrivesInLobby());
	EXPECT_FALSE(find(dialog) || find(invitations)) << "what was closed stays closed";
	sendInvitation();
	EXPECT_TRUE(waitFor([&] { return isShown(invitations); }));
	save("13_signed_in_again");
	EXPECT_THAT(complaints, testing::ElementsAre(testing::HasSubstr("End of file"))) << "only the drop";
}

}  // namespace
