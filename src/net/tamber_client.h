#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/core/clock.h"
#include "engine/core/delegate.h"
#include "framework/looper/game_connection.h"
#include "net/json_object.h"
#include "net/socket_thread.h"

struct Message;
struct SocketEvent;
class SocketInbox;
class SocketLink;

// The client's one connection to the game servers; SavedContext::s_client holds it. Pages ask with request() and
// listen with on(). All handlers run on the main thread, at the start of a frame, in the order in which things
// came in: what an answer changes is in force before the push behind it.
//
// Every disconnect, planned or not, drops all callbacks and listeners: whoever needs pushes registers again.
class TamberClient : public GameConnection {
public:
	using Callback = Delegate<const JsonObject&>;

	TamberClient();
	~TamberClient() override;

	Signal<NetWorkState> NetWorkStateChangedEvent;
	SocketTimes times;  // for the next connection

	// Ends the connection there is, quietly, and begins another one. Whether that works out shows in netWorkState:
	// CONNECTED, when the callback runs, or ERROR or TIMEOUT.
	void initClient(const std::string& hostUrl, int port, Delegate<> callback);
	// Introduces the client to the server it is connected to. Requests may follow from the callback on.
	void connect(JsonObject user, Callback handshakeCallback);
	void disconnect();  // leaves DISCONNECTED, which starts a reconnection while the player is signed in
	void close();       // leaves CLOSED: nothing is to come after it

	virtual void request(const std::string& route, JsonObject msg, Callback action);
	void request(const std::string& route, Callback action);  // with nothing to say
	virtual void request(std::string body);  // a package that is ready to go: the player's actions in a match
	void notify(const std::string& route, JsonObject msg);

	void on(const std::string& eventName, Callback action);
	void Remove(const std::string& eventName, const Callback& action);  // the first equal one
	// True while nobody has registered for "match" since the last disconnect.
	bool GetEvenKeys() const { return !eventMap.contains("match"); }

	// The device's wall clock when what is being handled came in, however long the frame before took.
	Milliseconds arrivedAt() const;

	// Handles what has come in. The app calls it at the start of each frame.
	void runInbox();

protected:
	void processMessage(const Message& message);

private:
	void Dispose();
	void NetWorkChanged(NetWorkState state);
	void handle(SocketEvent& event);

	SocketThread thread;
	std::shared_ptr<SocketInbox> inbox;
	std::unique_ptr<SocketLink> link;  // none while there is no connection
	uint32_t connection = 0;           // the number of the latest; events of older ones are dropped
	uint32_t reqId = 1;
	double arrived = 0;

	Delegate<> connected;
	Callback handshaken;
	std::unordered_map<uint32_t, Callback> callBackMap;                  // by request
	std::map<std::string, std::vector<Callback>, std::less<>> eventMap;  // by route, in order of registration
};
