#pragma once

#include <string>

#include "devserver/match/matches.h"

// Where somebody is, as friend lists show it.
enum class Whereabouts { Free = 1, Offline, InRoom, Searching, Fighting };

// Somebody as others see them in rooms and queues: a player, or one of the city's people whom the server plays.
struct Mage {
	using Json = SocketServers::Json;

	static Mage of(Player& player);  // dressed for the lineup in use; whoever asks holds the players' lock
	static Mage of(const Fighter& fighter);
	Fighter fighter() const;
	Json json() const;  // a member's record

	std::string uid, nickname, genius, awakening, signature;
	int head = 4, headframe = 1, mmr = 0, level = 1;
	int gender = 0;  // 1 for a girl
	int skin = 0, pet = 0, magicBook = 0, attackSkin = 0, footprint = 0, meditation = 0;
	int group = 1, seat = 0;
	bool isReady = false, isHost = false, isBot = false;
	float isNew = 0;  // as a Fighter
};
