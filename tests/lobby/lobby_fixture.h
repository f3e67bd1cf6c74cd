#pragma once

#include "devserver/clock.h"
#include "engine/canvas/screen.h"
#include "engine/platform/paths.h"
#include "framework/state/match_flags.h"
#include "framework/utils/time_utils.h"
#include "lobby/lobby.h"
#include "lobby/main_ui_page.h"
#include "net/http_client.h"
#include "net/records/heroes.h"
#include "pushes/listen_data_content.h"
#include "rooms/rooms.h"
#include "tables/global_configure_table.h"
#include "tests/net/http_fixture.h"
#include "widgets/widgets.h"

// The lobby of a signed-in player, with the shipped tables and the local API server.
class LobbyTest : public HttpTest {
protected:
	LobbyTest() {
		registerFramework();
		registerWidgets();
		registerRooms();
		registerLobby();
		ABManager::LocalAddress = Paths::shippedBundles() + "/";
		ABManager::LoadAB("data");
		if (GlobalConfigureTable::globals.empty()) GlobalConfigureTable::InitTable();
		canvas.setTag("MainCanvas");
		for (auto name : {"Camera", "Login", "Home", "Game"}) canvas.addChild(name).stretch();
		canvas.add<UIRoot>().InitRoot();
		GlobalVariables::guidetype = 1;
		signIn();
		hearServersTime();
		change({{"userData", {{"nickname", "Wisp Marlow"}}}});
	}
	~LobbyTest() override {
		removeLogListener(listener);
		GlobalVariables::guidetype = 0;
		LeagueRank::change = LeagueRank::None;
		ListenDataContent::clear();
	}

	// As the game server tells it when one enters.
	static void hearServersTime() { MatchFlags::timeDeffer = TimeUtils::GetUtcTime() - ServerClock::now(); }

	// Shows the page and waits until it has drawn the server's state.
	void open(PageData data = {}) {
		static int serial = 0;
		change({{"userData", {{"fans", ++serial}}}});
		UIPage::ShowPage<MainUIPage>(std::move(data));
		ASSERT_TRUE(wait([&] { return SavedData::s_instance->m_user.m_fans == serial; }));
	}
	// What the servers know of the player, under their lock.
	template <class Look>
	auto onServer(Look look) {
		std::lock_guard hold(servers().players.lock);
		return look(*servers().players.byUid(SavedData::s_instance->m_user.m_uid));
	}
	// Changes what the server knows of the player, part by part.
	void change(const nlohmann::json& parts) {
		onServer([&](Player& player) { return player.state.merge_patch(parts), 0; });
	}
	// The same, and the lobby has heard of it.
	void has(const nlohmann::json& parts) {
		change(parts);
		open();
	}
	// Asks the server past all pages.
	int codeOf(const std::string& api, nlohmann::json request) {
		request["token"] = SavedData::s_instance->m_user.m_token;
		request["checkID"] = Utils::uuid();
		int code = 0;
		run(Ask(ServerAddress::getApiUrl(api), request.dump(), code));
		return code;
	}
	static Routine Ask(std::string url, std::string request, int& code) {
		auto answer = co_await HttpClient::DoPost(RespThirdEquipment(), url, request);
		code = answer.code;
	}
	static void tap(Object& object, std::string_view button) { object.at<Button>(button).click(); }
	static bool shows(const Object& object, std::string_view part) { return object.at(part).isActiveInTree(); }
	Object& page() { return canvas.at("Home/MainUIPage(Clone)"); }
	bool isShown(std::string_view path) { return page().at(path).isActiveInTree(); }
	std::string text(std::string_view path) { return page().at<Text>(path).text(); }

	// What went wrong without taking the game down.
	std::vector<std::string> errors;
	int listener = addLogListener([this](LogLevel level, std::string_view text) {
		if (level == LogLevel::Error) errors.emplace_back(text);
	});
	Object& canvas = app->root().addChild("Canvas");
	Screen screen {{}};
};
