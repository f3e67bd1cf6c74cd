#pragma once

#include <functional>
#include <string>

#include "engine/core/record.h"
#include "net/tamber_client.h"

// Where the player stands, as the area server tells whoever enters.
struct JsonReLink {
	enum Type { InNoRoom = 1, InRoom = 2, InMatch = 3 };
	int code = 0;
	std::string utcMs, endTime;
	int type = 0;
	std::string roomNum;
	int group = 0, gameType = 0;
	std::string fieldData;   // the start message of the match under way
	bool lostMatch = false;  // there is one, but it couldn't be read: the player is told, and counts as in no room
	FIELDS(JsonReLink, NoBase, code, utcMs, endTime, type, roomNum, group, gameType, fieldData)
};

// The way into the game servers, for signing in and for coming back alike: ask the gate which connector to use,
// enter there, have the area server tell where the player stands. Then the room, a running match and the server's
// time are in place. Each run ends in exactly one of `linked` and `failed`, unless it is cancelled.
class ServerLink : public Trackable {
public:
	std::function<void(const JsonReLink&)> linked;
	std::function<void(int code)> failed;  // the gate's code when it refused; 0 when a server didn't do its part

	static inline double limit = 10;  // seconds for all of it

	void start();
	void cancel();
	bool isRunning() const { return running; }
	void Update();  // once a frame: gives up at the limit

	// Leaves the game servers for good: nothing reconnects until the player signs in again.
	static void leave();
	// The same from the menus, to the start page: it asks who is there, instead of signing the same player in again.
	static void signOut();

private:
	void onState(NetWorkState state);
	void onGateConnected();
	void onGateHandshake(const JsonObject&);
	void onGateAnswer(const JsonObject& result);
	void onConnectorConnected();
	void onConnectorHandshake(const JsonObject&);
	void onEntered(const JsonObject&);
	void onReLink(const JsonObject& data);
	void fail(int code);

	bool running = false;
	double deadline = 0;
};
