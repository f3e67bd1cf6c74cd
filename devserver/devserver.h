#pragma once

#include "devserver/http_server.h"
#include "devserver/match/matches.h"
#include "devserver/players.h"
#include "devserver/rooms/rooms.h"
#include "devserver/socket_servers.h"

struct DevServer;
void addMenuRoutes(DevServer& servers);

// All servers that the game talks to, for playing and testing on one machine. They listen on loopback only, speak
// the real wire formats and keep everything in memory. Played, they are a program of their own; tests make one and
// point the client's settings at it.
struct DevServer {
	explicit DevServer(HttpServer::Options options = {}, int gatePort = 0)
	    : http(std::move(options), players),
	      sockets(gatePort),
	      matches(sockets, players),
	      rooms(sockets, players, matches) {
		addMenuRoutes(*this);
	}
	// Nobody may still be answered out of what goes first.
	~DevServer() {
		http.stop();
		sockets.stop();
	}

	Players players;
	HttpServer http;
	SocketServers sockets;
	Matches matches;
	Rooms rooms;
};
