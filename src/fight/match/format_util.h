#pragma once

#include <string>

#include "engine/core/math.h"
#include "net/key_num.h"

// What a client tells the server about the roles it runs. Every message is a whole package, ready for
// TamberClient::request, but for a position, of which several travel in one.
// All throw when the room's number is none.
struct FormatUtil {
	static std::string FormatMove(int id, Vec2 pos, Vec2 distance, int lockId);
	static std::string FormatAttack(int id, Vec2 target);
	static std::string FormatSkill(int id, int otherID, int skillID, Vec2 target);
	static std::string FormatFlash(int id, Vec2 target);
	static std::string FormatReceive(int id);  // a revival
	static std::string FormatHurt(int id, int otherID, int skillID);
	static std::string FormatBuffer(int id, int otherID, int skillID);
	static std::string FormatInvisible(int id, int buildId, KeyNum keyNum, int type);  // grass or a trap: 1 in, 0 out
	static std::string FormatInvincible(int id);                                       // everything has been loaded
	static std::string FormatPassiveSkill(int id, int skillId);
	static std::string EatGoodsGame(int id, int goodsID);

	static std::string FormatSyncPos(int id, Vec2 pos);
	static std::string packPositions(const std::string& entries);
};

// Hands a package to the game server, if there is a connection.
void sendAction(std::string package);
