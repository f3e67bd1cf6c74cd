#pragma once

#include <string>
#include <vector>

#include "net/socket_requests.h"
#include "pushes/match_user.h"

// What the client and the game server's area say to each other about rooms. The answers that bring nothing but a code
// are SocketAnswers.

// --- requests, all below "area.gloryHandler." ---

// "enterRoom": opens one of that type, with the player as its host.
struct ReqEnterRoom {
	int type = 0;
	FIELDS(ReqEnterRoom, NoBase, type)
};
struct RespEnterRoom : SocketAnswer {
	std::string roomNum;
	FIELDS(RespEnterRoom, SocketAnswer, roomNum)
};

// "getRoomMembers", "leaveMatchRoom", "match", and "leaveRoom" for oneself.
struct ReqRoom {
	std::string roomNum;
	FIELDS(ReqRoom, NoBase, roomNum)
};
struct RespRoomMembers : SocketAnswer {
	std::vector<MatchUser> user;
	FIELDS(RespRoomMembers, SocketAnswer, user)
};

// "leaveRoom" for another one, whom the host shows out; "invite" for a friend; "invited" with the one who asked.
struct ReqRoomUser {
	std::string roomNum, uid;
	FIELDS(ReqRoomUser, NoBase, roomNum, uid)
};

// "exchange": to a free seat.
struct ReqExchange {
	std::string roomNum, order;
	FIELDS(ReqExchange, NoBase, roomNum, order)
};

// "switchFlag" in a room; in the lobbies that one enters alone "type" stands for the room.
struct ReqSwitchFlag {
	std::string roomNum, uid;
	int lineup = 0;  // 1 to 3
	FIELDS(ReqSwitchFlag, NoBase, roomNum, uid, lineup)
};
struct ReqLobbySwitchFlag {
	int type = 33;
	std::string uid;
	int lineup = 0;  // 1 to 4
	FIELDS(ReqLobbySwitchFlag, NoBase, type, uid, lineup)
};

// "skin", likewise.
struct ReqSkin {
	std::string roomNum;
	int skin = 0;
	FIELDS(ReqSkin, NoBase, roomNum, skin)
};
struct ReqLobbySkin {
	int type = 33, skin = 0;
	FIELDS(ReqLobbySkin, NoBase, type, skin)
};

// "prepare"
struct ReqPrepare {
	std::string roomNum;
	int type = 0;  // 1 ready, 0 not yet
	FIELDS(ReqPrepare, NoBase, roomNum, type)
};
struct RespPrepare : SocketAnswer {
	int isReady = 0;
	FIELDS(RespPrepare, SocketAnswer, isReady)
};

// "match" against the computer, without a room.
struct ReqMatchComputer {
	std::string hard;  // "1" to "3"
	FIELDS(ReqMatchComputer, NoBase, hard)
};

// "ghost" and "catcher"
struct ReqEntries {
	enum { Query = 1, Start = 2 };
	int type = Query;
	FIELDS(ReqEntries, NoBase, type)
};
struct RespEntries : SocketAnswer {
	std::string times;  // entries made so far; may be missing
	FIELDS(RespEntries, SocketAnswer, times)
};

// "invited": the others in the room that the player has come into.
struct RespInvited : SocketAnswer {
	std::vector<TeamUser> user;
	FIELDS(RespInvited, SocketAnswer, user)
};
// The same for one who may sit there already.
struct RespReturned : SocketAnswer {
	std::vector<TeamUser> user {TeamUser()};  // nobody by name when the answer has no list: not an empty room
	FIELDS(RespReturned, SocketAnswer, user)
};

// --- pushes ---

// "invite": somebody asks the player into a room.
struct Invitation {
	std::string roomNum, uid, nickname;
	int head = 0, type = 0;
	FIELDS(Invitation, NoBase, roomNum, uid, nickname, head, type)
};

// "match": opponents are being gathered, in a room of their own.
struct MatchFound {
	std::string roomNum;
	int group = -1;
	FIELDS(MatchFound, NoBase, roomNum, group)
};

// "roomInfo": what has changed in the player's room. Only some of the member's fields come along; numbers that don't
// are -1.
struct RoomNews {
	enum Type { Joined = 1, NewHost, Left, Ready, Dressed, Skin, Removed };
	int type = 0;
	TeamUser info {.skin = -1, .isReady = -1};
	FIELDS(RoomNews, NoBase, type, info)
};

// "gloryAdd": players come to a match that is being gathered, and leave it; or somebody takes another seat of the room.
struct GatherNews {
	enum Type { Joined = 1, Left, SeatMove };
	int type = 0;
	std::vector<MatchUser> info;  // one with only a uid when he leaves; with an order too when he moves
	FIELDS(GatherNews, NoBase, type, info)

	static GatherNews of(JsonObject message);
};

// "chat": a line of the world chat.
struct WorldChatLine {
	std::string uid, nickname, content, time, type, talkID;
	int id = 0, head = 0, headframe = 0;
	FIELDS(WorldChatLine, NoBase, id, uid, nickname, content, time, type, talkID, head, headframe)
};
