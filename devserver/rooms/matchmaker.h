#pragma once

#include <functional>
#include <map>
#include <optional>

#include "devserver/rooms/mage.h"

// How a kind of duel is filled: so many teams, and how many mages each has.
struct Mode {
	int type, teams, perTeam;
	int seats;               // in its room
	bool isPrivate = false;  // nobody else comes in: friends, practice
	bool isLonely = false;   // everybody fights everybody; teams only say who stands where on the matching page
	static const Mode& of(int type);  // without seats when there is no such kind
};

// Gathers players until a duel is full. Whoever searches for the same meets the others; people from the city take the
// places that stay empty, a few at a time, and make room again for players who come before it begins. All on the socket
// servers' thread.
class Matchmaker {
public:
	using Json = SocketServers::Json;

	Matchmaker(SocketServers& sockets, Matches& matches) : sockets(sockets), matches(matches) {}

	int pace = 450;                                               // ms between newcomers
	int breath = 900;                                             // ms from the last one to the start
	std::function<bool(int type)> isAwaited;                      // somebody is about to start the same
	std::function<void(const std::string& uid, int type)> began;  // a match, for a player

	// Those who come together stay together. Where both teams come from one room, the mages' own groups say who is
	// where.
	void search(int type, std::vector<Mage> party, int hard = 0);
	bool isSearching(const std::string& uid) const;
	bool leave(const std::string& uid);  // false when it has begun
	Json members(const std::string& roomNum) const;
	std::optional<Json> reload(const std::string& uid) const;  // where a reconnection finds the player

	int newNumber() { return ++lastNumber; }  // of rooms and matches alike

private:
	struct Gathering {
		int type = 0, hard = 0;
		std::vector<Mage> mages;
		bool isFull = false;
		int calls = 0;  // to begin; only the last one counts
	};
	struct Place {
		std::string number;
		int team;
	};
	Place placeFor(int type, size_t party);
	void fill(const std::string& number);
	void makeRoom(Gathering& gathering, int team, size_t party);
	void beginSoon(const std::string& number, bool hasAsked = false);  // whether somebody else is about to come
	void begin(const std::string& number);
	void tell(const Gathering& gathering, int type, const Json& info);

	SocketServers& sockets;
	Matches& matches;
	std::map<std::string, Gathering> gatherings;  // by number
	int lastNumber = 1000, lastBot = 80000;
};
