#include "devserver/rooms/rooms.h"

struct Rooms::Impl {
	SocketServers& sockets;
	Players& players;
	Matches& matches;
};

Rooms::Rooms(SocketServers& sockets, Players& players, Matches& matches) : impl(new Impl {sockets, players, matches}) {}
Rooms::~Rooms() = default;
