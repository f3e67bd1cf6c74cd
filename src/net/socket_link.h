#pragma once

#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "net/message_protocol.h"
#include "net/socket_thread.h"

// Something that happened on a connection, on its way to the main thread.
struct SocketEvent {
	enum class Kind {
		Connected,
		Unreachable,  // no such host, or refused
		TimedOut,     // no connection in time
		Handshaken,   // message.data is the server's word to the user
		Message,      // an answer or a push
		Game,         // body holds records of the match
		Kicked,
		Lost,  // closed by the server, silent for too long, or sending what makes no sense
	};
	Kind kind {};
	uint32_t connection = 0;
	double arrived = 0;  // Clock::realSeconds
	Message message;
	std::string body;
};

// The one way from the network thread to the main thread, in order.
class SocketInbox {
public:
	void put(SocketEvent event);
	std::vector<SocketEvent> takeAll();

private:
	std::mutex lock;
	std::vector<SocketEvent> events;
};

// One connection, from the first look-up of the host to its end. It cuts the stream into packages, shakes hands,
// keeps the heartbeat and decodes messages on the network thread; everything else hears of it through the inbox.
// Every call returns at once and takes effect in order. Events already on their way when it is closed still arrive:
// the connection's number tells them apart.
class SocketLink {
public:
	SocketLink(SocketThread& thread, std::shared_ptr<SocketInbox> inbox, uint32_t number, SocketTimes times);
	~SocketLink();

	void open(std::string host, int port);
	void shakeHands(JsonObject user);
	// Messages go out only once hands are shaken; id 0 asks for no answer.
	void send(std::string route, uint32_t id, JsonObject message);
	void send(std::string package);  // as it is
	void close();

private:
	struct Impl;
	std::shared_ptr<Impl> impl;
};
