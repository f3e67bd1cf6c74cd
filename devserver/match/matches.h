#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "devserver/players.h"
#include "devserver/socket_servers.h"

// Who goes into a match, with what the lineup gave.
struct Fighter {
	std::string uid;
	std::string nickname, signature, genius;
	int head = 0, headframe = 0, section = 0;
	int skin = 0, magicBook = 0, attackSkin = 0, pet = 0, footprint = 0;
	std::string awakening;  // "1:20;0:2": attributes and by how much
	int meditation = 0;     // what he has learnt by it
	int group = 1;
	bool isBot = false;
	float isNew = 0;  // 1 in somebody's first duels, less with each later one, then 0
};

struct MatchPlan {
	std::string roomNum;
	int type = 1;     // a game type
	int hard = 0;     // how well the bots play: 1 to 3, 0 for as usual
	std::string map;  // empty: one that suits the type
	std::vector<Fighter> fighters;
	int seconds = 0;  // how long it takes; 0: as the type has it
};

// The area server's matches: it holds the truth of every fight, speaks the match's wire formats and steers the bots.
// Everything runs on the socket servers' thread.
class Matches {
public:
	using Json = SocketServers::Json;

	Matches(SocketServers& sockets, Players& players);
	~Matches();

	// Begins one and pushes "start" to everybody in it. On the sockets' thread, as all of this.
	void start(MatchPlan plan);
	int seconds = 0;  // all matches from now on end after so long, for those who can't wait
	bool isFighting(const std::string& uid) const;
	// What the answer to "area.reloadHandler.reload" says to somebody who fights: type 3 and the start message as the
	// match is now. None for anyone else; who has missed the end of his match is told it then.
	std::optional<Json> reload(const std::string& uid);
	// A line of the quick chat. False when nobody fights there, so that it is meant for a room.
	bool chat(const std::string& uid, const Json& message);
	Fighter bot(int group);  // somebody from the city, ready to fight

private:
	struct Impl;
	std::shared_ptr<Impl> impl;
};
