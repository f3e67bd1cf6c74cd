#pragma once

#include <memory>

// How long the client waits, in milliseconds.
struct SocketTimes {
	int connect = 3000;
	int heartbeat = 5000;  // between two; without traffic for four times as long the connection is lost
};

// The network thread. Connections live on it; ending it ends them.
class SocketThread {
public:
	SocketThread();
	~SocketThread();

private:
	friend class SocketLink;
	struct Impl;
	std::unique_ptr<Impl> impl;
};
