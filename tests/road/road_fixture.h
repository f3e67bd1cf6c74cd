#pragma once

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
#include "engine/platform/paths.h"
#include "engine/platform/preferences.h"
#include "engine/platform/settings.h"
#include "framework/state/global_variables.h"
#include "framework/state/pref_val_set.h"
#include "pushes/listen_data_content.h"
#include "startup/start_cs.h"
#include "tests/picture.h"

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
		server.players.stateTemplate["userData"]["isStrong"] = 1;  // the day's advice would lie over the lobby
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
		client = std::make_unique<Client>(window);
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
		waitFor([] { return !InputHold::active(); });
		if (!client->screen.tap(path)) return testing::AssertionFailure() << path << " can't be tapped";
		client->app.run(0.1);
		return testing::AssertionSuccess();
	}
	bool arrivesInLobby() {
		return waitFor([&] { return isShown(lobby) && !isShown("Loading/LoadingUIPage(Clone)"); });
	}
	// A new account, from the launch to the lobby.
	void enterLobby() {
		signUp();
		ASSERT_TRUE(arrivesInLobby());
	}
	void signUp() {
		PrefValSet::savefirst(1);
		GlobalVariables::platform = accountBuild;
		launch();
		ASSERT_TRUE(tap("Movie/openning_main_caozuo(Clone)/skip"));
		for (auto button : {"startPanel/btn_start", "loginModelPanel/btn_uidlogin"})
			ASSERT_TRUE(tap(startPage + button));
		signUpAs("Wick Barnaby");
	}
	// From the login panel on. A random name may belong to somebody else here.
	void signUpAs(const std::string& name) {
		for (auto button : {"loginPanel/btn_reregister", "registerPanel/btn_register"})
			ASSERT_TRUE(tap(startPage + button));
		ASSERT_TRUE(waitFor([&] { return isShown(startPage + "createNamePanel"); }));
		find(startPage + "createNamePanel/input_name")->get<InputField>()->setText(name);
		ASSERT_TRUE(tap(startPage + "createNamePanel/btn_confim"));
	}
	// For looking at: every station ends up in the build folder.
	void save(const std::string& name) {
		client->app.run(0.5);
		EXPECT_TRUE(savePicture(client->screen, "road_" + name));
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
	Screen::Options window;
	DevServer server;
	std::unique_ptr<Client> client;
};
