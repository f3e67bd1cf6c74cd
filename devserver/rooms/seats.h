#pragma once

#include <map>
#include <string>
#include <vector>

#include "devserver/rooms/mage.h"

// Friends who get ready together, in the order in which they came.
struct WaitingRoom {
	int type = 1;
	std::vector<Mage> mages;

	Mage* find(const std::string& uid);
	int freeSeat() const;
	bool isFull() const;
	bool isDeserted() const;  // by all but the city's people
};

// Who sits in which room. Whatever changes there, everybody in the room is told. On the socket servers' thread.
class Seats {
public:
	using Json = SocketServers::Json;
	enum class News { Joined = 1, NewHost = 2, Left = 3, Ready = 4, Dressed = 5, Skin = 6, Removed = 7 };

	explicit Seats(SocketServers& sockets) : sockets(sockets) {}

	void open(const std::string& number, int type, Mage host);
	WaitingRoom* find(const std::string& number);  // none when there is no such room
	WaitingRoom* roomOf(const std::string& uid);   // none when he sits nowhere
	void add(WaitingRoom& room, Mage mage);
	void move(WaitingRoom& room, Mage& mage, int seat);
	void tellMoves(const WaitingRoom& room, const std::string& uid);  // how others moved, to one who comes later
	void setReady(WaitingRoom& room, Mage& mage, bool isReady);
	void remove(const std::string& uid);                 // the next one is host; a deserted room is closed
	std::vector<Mage> close(const std::string& number);  // they go on together, or nobody has come
	void tell(const WaitingRoom& room, News news, const Json& info);

private:
	void tell(const WaitingRoom& room, const char* route, int type, const Json& info);

	SocketServers& sockets;
	std::map<std::string, WaitingRoom> rooms;  // by number
};
