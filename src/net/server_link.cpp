/*
 * Brings the player into the game servers through a chain of callbacks: start() connects to the
 * gate, whose answer names the connector; there the player enters, and the area server tells the
 * standing that apply() puts into the shared state. Each step begins when the one before it has
 * been answered, on the same client. While a run lasts, Update() watches its deadline and
 * onState() the connection. Both outcomes call cancel() first, so the callbacks find the run over.
 */
#include "net/server_link.h"

#include <nlohmann/json.hpp>
#include <stdexcept>
#include <utility>

#include "engine/core/json.h"
#include "engine/platform/preferences.h"
#include "framework/looper/main_looper.h"
#include "framework/scene_switch.h"
#include "framework/state/global_variables.h"
#include "framework/state/saved_context.h"
#include "framework/state/saved_data.h"
#include "match_state/map_data_content.h"
#include "net/changes.h"
#include "net/server_address.h"

namespace {

TamberClient& client() {
	return static_cast<TamberClient&>(*SavedContext::s_client);
}
SavedData& saved() {
	return *SavedData::s_instance;
}

// Lessons keep their requests to themselves, but the way back to the servers stays open during one.
void ask(const std::string& route, JsonObject message, TamberClient::Callback answered) {
	// Down only while request() runs, not until the answer comes; exchange() hands back the old
	// value to restore.
	bool inLesson = std::exchange(MapDataContent::isGuide, false);
	client().request(route, std::move(message), std::move(answered));
	MapDataContent::isGuide = inLesson;
}

// What the area server's answer changes, whichever way the player came.
void apply(JsonReLink& link, Milliseconds serverTime) {
	// How far the local clock is ahead of the server's: an answer that arrived at 5000 and carries
	// 4200 gives 800, to be taken off local time to get the server's.
	MapDataContent::timeDeffer = client().arrivedAt() - serverTime;
	auto& room = saved().room;
	if (link.type == JsonReLink::InMatch) {
		// Kept because reading the start message may fail after the room has been changed; the
		// catch block puts it back.
		Room before = room;
		room.roomNum = link.roomNum;
		room.type = link.gameType;
		bool inLesson = std::exchange(MapDataContent::isGuide, false);  // the match goes before
		try {
			auto start = parseObject(link.fieldData);
			if (!start) throw std::runtime_error("no start message");
			MapDataContent::InitData(*start);
			MapDataContent::isReEntry = true;
		} catch (const std::exception& error) {
			logError("the running match can't be entered: {}", error.what());
			room = before;
			MapDataContent::isGuide = inLesson;
			// From here on this counts as no match: reloadType becomes 0, and a fight still up
			// gets its onStart call below.
			link.type = JsonReLink::InNoRoom;
			link.lostMatch = true;
		}
	} else if (link.type == JsonReLink::InRoom) {
		room.roomNum = link.roomNum;
		room.group = link.group;
		room.type = link.gameType;
	}
	GlobalVariables::reloadType = link.type == JsonReLink::InRoom;
	// A fight that is still up goes on; the lost connection had taken its listeners along.
	if (link.type != JsonReLink::InMatch && MapDataContent::isGame && MapDataContent::onStart)
		MapDataContent::onStart();
	MainLooper::instance()->reConnect = false;
	MapDataContent::isConntctIng = false;
}

}  // namespace

void ServerLink::start() {
	// Ends a run still under way without calling failed, so the listener isn't added twice.
	cancel();
	if (!SavedData::s_instance) {  // nobody has signed in
		if (failed) failed(0);
		return;
	}
	running = true;
	deadline = Clock::realSeconds() + limit;
	client().NetWorkStateChangedEvent.add(this, &ServerLink::onState);
	client().initClient(ServerAddress::clientUrl(), ServerAddress::clientPort(), {this, &ServerLink::onGateConnected});
}

void ServerLink::cancel() {
	if (!running) return;
	running = false;
	client().NetWorkStateChangedEvent.remove({this, &ServerLink::onState});
}

void ServerLink::fail(int code) {
	// Comes before disconnect(), so a state change raised by disconnecting can't reach onState()
	// and report the failure a second time.
	cancel();
	client().disconnect();
	if (failed) failed(code);
}

void ServerLink::Update() {
	if (!running || Clock::realSeconds() < deadline) return;
	logWarning("the game servers don't answer");
	fail(0);
}

void ServerLink::onState(NetWorkState state) {
	// A closed client ends the run silently; connecting and connected are the normal course, and
	// any other state is a failure with code 0.
	if (state == NetWorkState::CLOSED) return cancel();
	if (state == NetWorkState::CONNECTING || state == NetWorkState::CONNECTED) return;
	cancel();
	if (failed) failed(0);
}

void ServerLink::leave() {
	client().close();
	auto& looper = *MainLooper::instance();
	looper.reConnect = looper.isDisContent = false;
	MapDataContent::isConntctIng = false;
	GlobalVariables::reloadType = 0;
	if (SavedData::s_instance) {
		saved().room = {};
		saved().m_user.m_token.clear();  // asked with it, the servers would send him to the start page once more
	}
	Changes::all().signedOut();
}

void ServerLink::signOut() {
	leave();
	saved().m_user = {};
	GlobalVariables::quite = 1;
	GlobalVariables::loadFromSceneId = SceneSwitch::Login;
	GlobalVariables::loadToSceneId = SceneSwitch::Movie;
	Preferences::setInt("OnorOff", -1);
	SceneSwitch::Load(SceneSwitch::Home, SceneSwitch::Login);
}

// --- the gate ---

void ServerLink::onGateConnected() {
	client().connect(JsonObject::object(), {this, &ServerLink::onGateHandshake});
}

void ServerLink::onGateHandshake(const JsonObject&) {
	auto& user = saved().m_user;
	ask("gate.gateHandler.queryEntry", {{"uid", user.m_uid}, {"deviceID", user.m_thirdId}},
	    {this, &ServerLink::onGateAnswer});
}

void ServerLink::onGateAnswer(const JsonObject& result) {
	// A missing code reads as 0 and counts as a refusal. With code 200 but no host, or a port such
	// as 0 or 70000, the failure is reported as 0; a refusal with 500 passes 500 on.
	auto code = int(numberIn(result, "code").value_or(0));
	logInfo("OnTamberEvent_Request{}", code);
	auto host = result.value("host", "");
	auto port = numberIn(result, "port").value_or(0);
	if (code != 200 || host.empty() || port < 1 || port > 65535) return fail(code == 200 ? 0 : code);
	saved().real_clientUrl = host;
	saved().real_clientPort = int(port);
	client().initClient(host, int(port), {this, &ServerLink::onConnectorConnected});
}

// --- the connector, and the area behind it ---

void ServerLink::onConnectorConnected() {
	client().connect({{"uid", saved().m_user.m_uid}}, {this, &ServerLink::onConnectorHandshake});
}

void ServerLink::onConnectorHandshake(const JsonObject&) {
	ask("connector.entryHandler.entry", {{"uid", saved().m_user.m_uid}}, {this, &ServerLink::onEntered});
}

void ServerLink::onEntered(const JsonObject&) {
	ask("area.reloadHandler.reload", JsonObject::object(), {this, &ServerLink::onReLink});
}

void ServerLink::onReLink(const JsonObject& data) {
	JsonReLink link;
	readJson(writeObject(data), link);
	logInfo("area.reloadHandler.reload: type {}", link.type);
	auto serverTime = numberIn(data, "utcMs");
	// Checked before apply(), so an answer without a usable time changes neither the room nor the
	// clock difference.
	if (!serverTime) throw std::runtime_error("the server's time is no number");
	apply(link, *serverTime);
	// The run is over before the callback, which may therefore call start() again.
	cancel();
	if (linked) linked(link);
}
