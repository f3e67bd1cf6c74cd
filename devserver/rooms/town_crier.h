#pragma once

#include "devserver/socket_servers.h"

// News of the city for the lobby's ticker, one after the other for as long as the servers run.
void cryNews(SocketServers& sockets, int everyMs = 75'000);
// The text of a code, for everybody at once: in a duel, too.
void cryWarning(SocketServers& sockets, int code);
