#pragma once

#include <map>
#include <memory>
#include <string>

#include "devserver/http_server.h"
#include "devserver/match/matches.h"
#include "devserver/rooms/mage.h"

// The area server's rooms: who sits where, who is ready, who is looking for opponents. When enough have come, or
// bots have taken the empty places, the match begins.
class Rooms {
public:
	Rooms(SocketServers& sockets, Players& players, Matches& matches);
	~Rooms();

	// How long the people of the city take, in ms. Tests are in a hurry.
	struct Pace {
		int newcomer = 450;     // between two who join a search
		int start = 900;        // from the last one to the match
		int friendly = 1400;    // until a friend has answered, and again until he is ready
		int patience = 60'000;  // how long a seat waits for somebody who is offline, and an invitation for an answer
	};
	void setPace(Pace pace);
	// From now on friends ask idle players into their rooms.
	void liven(int everyMs = 150'000);
	void inviteFromFriend(const std::string& uid);  // one does so now

	// Everybody who has been here, and where they are. From any thread; a moment old.
	std::map<std::string, Whereabouts> whereabouts() const;

private:
	struct Impl;
	std::unique_ptr<Impl> impl;
};
