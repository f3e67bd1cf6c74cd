/*
 * Plays sign-in, loss and return of the connection against local servers, up to the scene the
 * player ends in. signIn sends the panel through gate, connector, entry and reload, and the
 * outcome is a call of SceneSwitch::Load, which the fixture records. After a loss the
 * ReconnectRoutine on the canvas asks the servers again. Clock, hooks and ServerLink::limit are
 * shared by the whole process, so what a test changes has to be put back. The constructor already
 * signs in, so a test first waits for the lobby.
 */
#include "engine/canvas/widgets.h"
#include "engine/platform/settings.h"
#include "framework/looper/main_looper.h"
#include "framework/scene_switch.h"
#include "match_state/map_data_content.h"
#include "net/push_listener.h"
#include "startup/disconnected_ui_plane.h"
#include "startup/link_server_ui_panel.h"
#include "startup/reconnect_routine.h"
#include "tables/global_configure_table.h"
#include "tests/net/socket_fixture.h"

namespace {

using Json = SocketServers::Json;

// A player who has just signed in, on a canvas with the scene roots. The scene switch empties one root and fills
// another.
class ServerLinkTest : public SocketTest {
protected:
	ServerLinkTest() {
		Settings::set("gate.host", "127.0.0.1");
		Settings::set("gate.port", std::to_string(servers.gatePort()));
		MainLooper::checkSetup();
		std::vector<MapEntity> maps(1);
		maps[0].name = "me002";
		GlobalConfigureTable::mapEntities.assign(std::move(maps));
		canvas.setTag("MainCanvas");
		for (auto name : names)
			if (*name) canvas.addChild(name);
		canvas.addChild("Camera");
		canvas.add<UIRoot>().InitRoot();
		canvas.add<ReconnectRoutine>();
		panel = &canvas.at("Loading").addChild("LoadingUIPage").add<LinkServerUIPanel>();
		panel->object().setActive(false);
		SceneSwitch::Load = [this](int from, int to) {
			switches.emplace_back(from, to);
			// The Connecting root keeps its children because the panel lives there and is used for
			// the next sign-in.
			if (from != SceneSwitch::Connecting) canvas.at(names[from]).destroyChildren();
			UIRoot::Instance->popupRoot->destroyChildren();
			panel->object().setActive(to == SceneSwitch::Connecting);
			if (to != SceneSwitch::Connecting) canvas.at(names[to]).addChild("scene").addChild("UIPanel");
		};
		PushListener::RemoveListener = [] {};
		PushListener::AddListener = [this] {
			// GetEvenKeys turns false with this listener, which is how a test sees that the
			// listeners are back after a reconnect.
			client.on("match", [](const JsonObject&) {});
			client.on("notice", [this](const JsonObject&) { ++notices; });
		};
		signIn();
	}
	~ServerLinkTest() override {
		// The hooks capture this and must be gone before the object is.
		SceneSwitch::Load = nullptr;
		PushListener::AddListener = PushListener::RemoveListener = nullptr;
		ServerLink::limit = 10;
		Settings::set("gate.port", "");
	}

	void signIn() {
		// A new SavedData for each sign-in, so a room found afterwards comes from this one and not
		// from the one before.
		SavedData::s_instance = std::make_unique<SavedData>();
		SavedData::s_instance->m_user.m_uid = "u1";
		SavedData::s_instance->m_user.m_thirdId = "device";
		SavedData::s_instance->m_user.m_token = "token";
		SceneSwitch::Load(SceneSwitch::Login, SceneSwitch::Connecting);
		panel->InitClient();
	}
	std::pair<int, int> nextSwitch() {
		// Only switches after this call count, so call it before frames run. If none comes in time
		// the last one is returned: after signIn that is (5, 9), which fails the comparison.
		size_t before = switches.size();
		waitFor([&] { return switches.size() > before; });
		return switches.back();
	}
	void enterLobby() { ASSERT_EQ(nextSwitch(), std::pair(9, 6)); }
	Object* dialog() {
		auto* found = canvas.getInChildren<DisconnectedUIPlane>();
		return found ? &found->object() : nullptr;
	}

	// Indexed by scene number: 5 is Login, 6 Home, 7 Game, 9 Connecting, so the pair (9, 6) means
	// that signing in ended in the lobby.
	static constexpr const char* names[] = {"",      "Logo", "UpdateTable", "Movie",     "Tuning",
	                                        "Login", "Home", "Game",        "GuideGame", "Loading"};
	Object& canvas = app.root().addChild("canvas");
	LinkServerUIPanel* panel;
	std::vector<std::pair<int, int>> switches;
	int notices = 0;
};

TEST_F(ServerLinkTest, SigningInEndsWhereThePlayerIs) {
	enterLobby();
	EXPECT_EQ(servers.lastMessage("gate.gateHandler.queryEntry").dump(), R"({"uid":"u1","deviceID":"device"})");
	EXPECT_EQ(servers.lastMessage("connector.entryHandler.entry").dump(), R"({"uid":"u1"})");
	EXPECT_EQ(SavedData::s_instance->real_clientPort, servers.connectorPort());
	EXPECT_NEAR(double(TimeUtils::GetServerTime()), double(Clock::utcMs()), 1000);

	Json relink {{"utcMs", "1000"}, {"type", 2}, {"roomNum", "4711"}, {"group", 2}, {"gameType", 5}};
	// Captures relink by reference, so the changes below alter the answer without a new handler.
	servers.handle("area.reloadHandler.reload", [&](auto&) { return relink; });
	signIn();
	EXPECT_EQ(nextSwitch(), std::pair(9, 6));
	EXPECT_EQ(GlobalVariables::reloadType, 1);
	EXPECT_EQ(SavedData::s_instance->room.roomNum, "4711");
	EXPECT_EQ(SavedData::s_instance->room.group, 2);

	relink["type"] = 3;
	// playerInfo is JSON text inside JSON text. The group comes from the entry with the player's
	// own uid, so it's 3 and not the 2 beside it.
	relink["fieldData"] = R"({"map":"me002","endTime":"123","playerInfo":"[{\"id\":7,\"uid\":\"u1\",\"group\":3}]"})";
	signIn();
	EXPECT_EQ(nextSwitch(), std::pair(9, 7));
	EXPECT_EQ(MapDataContent::GetPlayer(7)->uid, "u1");
	EXPECT_EQ(SavedData::s_instance->room.group, 3);

	relink["fieldData"] = R"({"map":"me002"})";
	signIn();
	EXPECT_EQ(nextSwitch(), std::pair(9, 6)) << "a match that can't be read leads to the lobby";
	EXPECT_GT(UIRoot::Instance->popupRoot->childCount(), 0u) << "which says so";
	EXPECT_EQ(SavedData::s_instance->room.roomNum, "");
}

TEST_F(ServerLinkTest, AFailedSignInSaysSoOnTheLoginPage) {
	enterLobby();
	// Shortened only now so that the first sign-in has the usual time; the silent cases end by
	// this limit.
	ServerLink::limit = 0.3;
	struct {
		const char *what, *route;
		SocketServers::Failure failure;
	} cases[] = {
	    {"refused", "gate.gateHandler.queryEntry", {.code = 2092}},
	    {"another code", "gate.gateHandler.queryEntry", {.code = 500}},
	    {"no handshake", "handshake", {.silent = true}},
	    {"a bad handshake", "handshake", {.code = 501}},
	    {"no answer", "area.reloadHandler.reload", {.silent = true}},
	    {"dropped", "connector.entryHandler.entry", {.drop = true}},
	    {"cut in the middle", "area.reloadHandler.reload", {.cut = true}},
	};
	for (auto& c : cases) {
		servers.fail(c.route, c.failure);
		signIn();
		EXPECT_EQ(nextSwitch(), std::pair(9, 5)) << c.what;
		// Each switch empties popupRoot, so the one child belongs to this case.
		EXPECT_EQ(UIRoot::Instance->popupRoot->childCount(), 1u) << c.what << ": a message on the page";
		app.run(0.1);
		EXPECT_EQ(client.netWorkState, NetWorkState::CLOSED) << c.what;
		EXPECT_FALSE(MainLooper::instance()->reConnect) << c.what << ": nothing tries again by itself";
		servers.behave();
	}
	signIn();
	EXPECT_EQ(nextSwitch(), std::pair(9, 6));
}

TEST_F(ServerLinkTest, ALostConnectionComesBackAndPushesArriveOnce) {
	enterLobby();
	auto lost = std::chrono::steady_clock::now();
	int attempts = servers.requests("gate.gateHandler.queryEntry");
	servers.disconnectAll();
	ASSERT_TRUE(waitFor([&] { return client.netWorkState == NetWorkState::DISCONNECTED; }));
	ASSERT_TRUE(waitFor([&] { return !client.GetEvenKeys(); }));
	EXPECT_GE(std::chrono::steady_clock::now() - lost, std::chrono::milliseconds(600));
	EXPECT_EQ(servers.requests("gate.gateHandler.queryEntry"), attempts + 1);
	EXPECT_FALSE(MapDataContent::isConntctIng || MainLooper::instance()->reConnect);
	servers.push("notice", {{"text", "hello"}});
	ASSERT_TRUE(waitFor([&] { return notices > 0; }));
	// The condition never holds: this runs frames for 0.05 seconds, time for a second call if the
	// listeners had been added twice.
	waitFor([] { return false; }, 0.05);
	EXPECT_EQ(notices, 1);
	// The two are 5 to 9 on signing in and 9 to 6 into the lobby.
	EXPECT_EQ(switches.size(), 2u) << "the player stays in the lobby";

	// It was searching, and is again; the next way home leads to the lobby.
	struct Search : UIPage {
		Search() : UIPage(UIType::Normal, UIMode::HideOther, UICollider::None) {}
		void Refresh() override { ++shown(); }
		static int& shown() {
			static int times = 0;
			return times;
		}
	};
	UIPage::registerPage<Search>("RoomUIMatch");
	servers.handle("area.reloadHandler.reload", [](auto&) {
		return Json {{"utcMs", "1"}, {"type", 2}, {"roomNum", "4711"}, {"group", 2}, {"gameType", 5}};
	});
	servers.disconnectAll();
	ASSERT_TRUE(waitFor([] { return Search::shown() == 1; }));
	// The same answer gave 1 on signing in, where the lobby was still to be loaded; here the
	// search page opens in place.
	EXPECT_EQ(GlobalVariables::reloadType, 0);

	// The match began meanwhile: the lobby is what's left.
	servers.handle("area.reloadHandler.reload", [](auto&) {
		return Json {{"utcMs", "1"},
		             {"type", 3},
		             {"fieldData", R"({"map":"me002","endTime":"1","playerInfo":"[{\"uid\":\"u1\"}]"})"}};
	});
	servers.disconnectAll();
	EXPECT_EQ(nextSwitch(), std::pair(6, 7));
	servers.disconnectAll();
	// Lost again during the match, the scene loads anew, hence 7 to 7.
	EXPECT_EQ(nextSwitch(), std::pair(7, 7));
}

TEST_F(ServerLinkTest, AfterFourAttemptsTheDialogLeadsBackToSigningIn) {
	enterLobby();
	Clock::useManual(Clock::utcMs());  // frames pass faster than the pauses between attempts
	std::vector<double> attempts;      // when they began
	client.NetWorkStateChangedEvent.add([&](NetWorkState state) {
		if (state == NetWorkState::CONNECTING) attempts.push_back(Clock::realSeconds());
	});
	servers.setListening(false);
	// Each round advances the game by 0.05 seconds and sleeps about a millisecond, so the pauses
	// between four attempts fit into pollFor's five real seconds.
	bool came = pollFor([&] { return app.step(0.05), dialog(); });
	// Back to the system clock before a failed assertion can leave the test.
	Clock::useSystem();
	ASSERT_TRUE(came);
	ASSERT_EQ(attempts.size(), 4u);
	// The pause before the second attempt isn't checked; the two after it must last at least 4
	// seconds.
	for (int later : {2, 3}) EXPECT_GE(attempts[later] - attempts[later - 1], 4) << "another network may take a while";
	EXPECT_EQ(dialog()->parent(), UIRoot::Instance->popupRoot.get());
	app.step(0.01);

	servers.setListening(true);
	dialog()->at<Button>("content/btn_cancel").click();
	EXPECT_EQ(switches.back(), std::pair(6, 5));
	bool looperRuns = false;
	MainLooper::instance()->sendMessage(MessageHandler([&](HandlerMessage&) { looperRuns = true; }));
	app.step(0.01);
	EXPECT_TRUE(looperRuns);
	EXPECT_FALSE(dialog());
	signIn();
	EXPECT_EQ(nextSwitch(), std::pair(9, 6));
}

TEST_F(ServerLinkTest, AKickShowsTheDialogAtOnceAndNothingReconnects) {
	enterLobby();
	SceneSwitch::Load(SceneSwitch::Home, SceneSwitch::Game);
	int attempts = servers.requests("handshake");
	servers.kick();
	// Ends at the first sign of the kick; the dialog must exist by then without another frame.
	ASSERT_TRUE(waitFor([&] { return MainLooper::instance()->iskicking || dialog(); }));
	ASSERT_TRUE(dialog());
	EXPECT_EQ(dialog()->parent()->name(), "UIPanel") << "over the match";
	// Loading the match again destroys the scene with the dialog in it, so the one awaited next is
	// a new one.
	SceneSwitch::Load(SceneSwitch::Game, SceneSwitch::Game);
	EXPECT_FALSE(dialog());
	ASSERT_TRUE(waitFor([&] { return dialog(); })) << "it outlives the scene";
	EXPECT_TRUE(MapDataContent::isConntctIng);
	servers.disconnectAll();
	ASSERT_TRUE(waitFor([&] { return client.netWorkState == NetWorkState::DISCONNECTED; }));
	// Longer than the 600 ms or so after which a lost connection is tried again, so an attempt
	// would show in the count.
	waitFor([] { return false; }, 0.8);
	EXPECT_EQ(servers.requests("handshake"), attempts);
	dialog()->at<Button>("content/btn_cancel").click();
	EXPECT_EQ(switches.back(), std::pair(7, 5));
	signIn();
	EXPECT_EQ(nextSwitch(), std::pair(9, 6));
}

TEST_F(ServerLinkTest, WhoeverSignsOutWhileTheConnectionIsLostStaysAway) {
	enterLobby();
	servers.disconnectAll();
	// From here on the routine knows of the loss, so signing out falls into the pause before its
	// next attempt.
	ASSERT_TRUE(waitFor([] { return MainLooper::instance()->isDisContent; }));
	int attempts = servers.requests("handshake");
	SavedData::s_instance->room.roomNum = "4711";
	ServerLink::leave();
	Clock::useManual(Clock::utcMs());
	// Two seconds outlast that pause, so an attempt still pending would have raised the count.
	app.run(2);
	Clock::useSystem();
	EXPECT_EQ(client.netWorkState, NetWorkState::CLOSED);
	EXPECT_EQ(servers.requests("handshake"), attempts);
	EXPECT_EQ(SavedData::s_instance->room.roomNum, "");
	EXPECT_EQ(SavedData::s_instance->m_user.m_token, "") << "or what is still asked brings a second start page";
}

}  // namespace
