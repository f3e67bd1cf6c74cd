#pragma once

#include "devserver/socket_servers.h"

// News of the city for the lobby's ticker, one after the other for as long as the servers run.
void cryNews(SocketServers& sockets, int everyMs = 75'000);
