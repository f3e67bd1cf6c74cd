/*
 * Keeps at most one connection and routes its traffic. What goes out is passed to the link; what
 * comes back waits in the inbox until runInbox hands the events of the current connection to
 * handle, which leads an answer to its callback by id and a push to its listeners by route.
 * initClient has to come before connect, and Dispose drops link, callbacks and listeners together
 * whenever a connection ends or is replaced.
 */
#include "net/tamber_client.h"

#include "engine/core/app.h"
#include "framework/looper/main_looper.h"
#include "framework/utils/time_utils.h"
#include "match_state/map_data_content.h"
#include "net/match_decoder.h"
#include "net/socket_link.h"

TamberClient::TamberClient() : inbox(std::make_shared<SocketInbox>()) {
	if (!App::exists()) return;
	App::instance().onPhase(Phase::Inbox, [self = Ref<TamberClient>(this)] {
		if (self) self->runInbox();
	});
}

TamberClient::~TamberClient() = default;

// --- connecting ---

void TamberClient::initClient(const std::string& hostUrl, int port, Delegate<> callback) {
	if (link) Dispose();
	link = std::make_unique<SocketLink>(thread, inbox, ++connection, times);
	connected = std::move(callback);
	link->open(hostUrl, port);
	NetWorkChanged(NetWorkState::CONNECTING);
}

void TamberClient::connect(JsonObject user, Callback handshakeCallback) {
	handshaken = std::move(handshakeCallback);
	if (link) link->shakeHands(std::move(user));
}

void TamberClient::disconnect() {
	Dispose();
	NetWorkChanged(NetWorkState::DISCONNECTED);
}

void TamberClient::close() {
	Dispose();
	NetWorkChanged(NetWorkState::CLOSED);
}

void TamberClient::Dispose() {
	// The link goes first: dropping callbacks may run their owners' onLost, and a request made
	// there finds no link and leaves the map that is being cleared alone.
	link.reset();
	connected = nullptr;
	handshaken = nullptr;
	callBackMap.clear();
	eventMap.clear();
}

void TamberClient::NetWorkChanged(NetWorkState state) {
	netWorkState = state;
	NetWorkStateChangedEvent.fire(state);
}

// --- asking and listening ---

void TamberClient::request(const std::string& route, JsonObject msg, Callback action) {
	if (MapDataContent::isGuide) return;
	if (link) {
		if (action) callBackMap.emplace(reqId, std::move(action));
		link->send(route, reqId, std::move(msg));
	}
	++reqId;
}

void TamberClient::request(const std::string& route, Callback action) {
	request(route, JsonObject::object(), std::move(action));
}

void TamberClient::request(std::string body) {
	if (link) link->send(std::move(body));
}

void TamberClient::notify(const std::string& route, JsonObject msg) {
	if (link) link->send(route, 0, std::move(msg));
}

void TamberClient::on(const std::string& eventName, Callback action) {
	eventMap[eventName].push_back(std::move(action));
}

void TamberClient::Remove(const std::string& eventName, const Callback& action) {
	auto found = eventMap.find(eventName);
	if (found == eventMap.end()) return;
	auto& handlers = found->second;  // stays, though it may be empty: the route has had a listener
	if (auto equal = std::find(handlers.begin(), handlers.end(), action); equal != handlers.end())
		handlers.erase(equal);
}

// --- what comes in ---

Milliseconds TamberClient::arrivedAt() const {
	// An event that came in at 20.0 and is handled at 20.25 gives the present time less 250 ms.
	return TimeUtils::GetUtcTime() - Milliseconds((Clock::realSeconds() - arrived) * 1000);
}

void TamberClient::runInbox() {
	// The link is checked for each event, since the one before may have ended or replaced it.
	for (auto& event : inbox->takeAll())
		if (link && event.connection == connection) handle(event);
}

void TamberClient::handle(SocketEvent& event) {
	arrived = event.arrived;
	using Kind = SocketEvent::Kind;
	try {
		switch (event.kind) {
			case Kind::Connected:
				NetWorkChanged(NetWorkState::CONNECTED);
				// Emptied before the call: cleared afterwards, it would lose the callback that a
				// new initClient has just stored.
				return std::exchange(connected, {})();  // it may well begin the next connection
			case Kind::Unreachable:
				// First the clean-up, then the news: a listener that calls initClient at once
				// would otherwise have its new link disposed of.
				Dispose();
				return NetWorkChanged(NetWorkState::ERROR);
			case Kind::TimedOut:
				Dispose();
				return NetWorkChanged(NetWorkState::TIMEOUT);
			case Kind::Handshaken:
				return std::exchange(handshaken, {})(event.message.data);
			case Kind::Message:
				return processMessage(event.message);
			case Kind::Game:
				return decodeMatch({PackageType::PKG_GAME, event.body}, arrivedAt());
			case Kind::Kicked:
				if (auto* looper = MainLooper::instance()) looper->Kicking();
				return;
			case Kind::Lost:
				return disconnect();
		}
	} catch (...) {  // an answer that its own asker can't take: whatever follows would build on it
		logCaught("connection");
		// The handler may have begun another connection before it threw; that one stays.
		if (event.connection == connection) disconnect();
	}
}

void TamberClient::processMessage(const Message& message) {
	if (message.type == MessageType::MSG_RESPONSE) {
		// Taken out before it runs, so the callback may send or disconnect. With empty data it is
		// dropped without running, which a SocketRequest takes as lost.
		auto asked = callBackMap.extract(message.id);
		if (asked && !message.data.empty()) asked.mapped()(message.data);
		return;
	}
	auto listeners = eventMap.find(message.route);
	if (listeners == eventMap.end() || message.data.empty()) return;
	auto now = listeners->second;  // a handler may register or remove
	guarded(message.route, [&] {
		for (auto& handler : now) handler(message.data);
	});
}
