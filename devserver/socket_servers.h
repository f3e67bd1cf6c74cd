#pragma once

#include <functional>
#include <memory>
#include <nlohmann/json.hpp>
#include <string>
#include <string_view>

// The gate and one connector server (which speaks for the area and all others behind it), on loopback, in a thread
// of their own. They know what signing in needs; others add their routes with handle().
//
// Tests make them misbehave with fail(), and speak to the connected clients as the real servers would.
class SocketServers {
public:
	using Json = nlohmann::ordered_json;

	explicit SocketServers(int gatePort = 0, int connectorPort = 0);  // 0: any free port
	~SocketServers();

	int gatePort() const;
	int connectorPort() const;

	// Answers a route; runs on the servers' thread. An answer that is no object stays unsent.
	using Handler = std::function<Json(const Json& message)>;
	void handle(const std::string& route, Handler handler);

	// The same for routes that need to know who asks.
	using SessionHandler = std::function<Json(const Json& message, const std::string& uid)>;
	void handleFor(const std::string& route, SessionHandler handler);
	// What players do in a match, a package body at a time; and who has gone offline, which several may want to know.
	// On the servers' thread.
	void onGame(std::function<void(const std::string& uid, std::string_view actions)> handle);
	void onLeft(std::function<void(const std::string& uid)> handle);
	// Runs on the servers' thread: after that time, or again and again until it answers false.
	void later(int ms, std::function<void()> run);
	void every(int ms, std::function<bool()> run);

	// What goes wrong on a route, or on "handshake".
	struct Failure {
		int delayMs = 0;      // before anything else
		int code = 0;         // instead of the answer's own
		bool silent = false;  // no answer at all
		bool drop = false;    // the connection ends instead of an answer
		bool cut = false;     // it ends in the middle of the answer
		int times = -1;       // how often, -1 for always
	};
	void fail(const std::string& route, Failure failure);
	void behave();  // all failures are over

	// --- to one player, if there; from any thread ---
	void pushTo(const std::string& uid, const std::string& route, const Json& message);
	void gameTo(const std::string& uid, const std::string& records);
	bool isOnline(const std::string& uid) const;

	// --- to all clients of the connector ---
	void push(const std::string& route, const Json& message);
	void game(std::string records);  // the body of a match package
	void kick();
	void raw(std::string bytes);
	void disconnectAll();

	void stop();                 // for good, before those go whom the routes lead to
	void setListening(bool on);  // off: nobody answers at their ports, and connected clients are dropped
	// Routes get the codes 1, 2, ... in this order, from the next handshake on.
	void setDictionary(std::vector<std::string> routes);

	int requests(const std::string& route) const;  // received so far; "handshake", "heartbeat" and "game" count too
	int connections() const;                       // open at the connector
	Json lastMessage(const std::string& route) const;

private:
	struct Impl;
	std::unique_ptr<Impl> impl;
};
