#pragma once

#include "engine/core/ref.h"

enum class NetWorkState { CLOSED, CONNECTING, CONNECTED, DISCONNECTED, TIMEOUT, ERROR };

// What the framework knows of the one game-server connection. The socket client derives from it.
class GameConnection : public Trackable {
public:
	// Changes on the main thread only. A planned hop from one server to the next isn't a DISCONNECTED.
	NetWorkState netWorkState = NetWorkState::CLOSED;
};

const char* toText(NetWorkState state);
