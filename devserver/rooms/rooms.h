#pragma once

#include <memory>

#include "devserver/match/matches.h"

// The area server's rooms: who sits where, who is ready, who is looking for opponents. When enough have come, or
// bots have taken the empty places, the match begins.
class Rooms {
public:
	Rooms(SocketServers& sockets, Players& players, Matches& matches);
	~Rooms();

private:
	struct Impl;
	std::unique_ptr<Impl> impl;
};
