#pragma once

#include <set>

#include "devserver/players.h"
#include "devserver/rooms/mage.h"

// Everybody whom a player may meet in lists, on boards and in profiles: those who play here, the pupils whom he can
// ask into a room, and classmates who are too busy for that. Whoever asks holds the players' lock.

// How somebody stands. Those who are made up stand the same way every time.
struct Person {
	Mage mage;
	int win = 0, lose = 0;
	bool exists = true;
};
Person personOf(Players& players, const std::string& uid);
// In any letter case; empty when nobody is called that.
std::string uidOfName(Players& players, const std::string& nickname);

const std::vector<std::string>& classmates();

// --- who follows whom ---

// New players follow the pupils. Pupils and classmates follow back after a while.
std::set<std::string>& followsOf(Player& player);
std::set<std::string> fansOf(Players& players, const std::string& uid);
// How many they are, and how many fans are new to him, as "/getdata" tells it.
void countFriends(Players& players, Player& player, bool seesThem = false);

enum FollowCode { Followed = 200, NobodyThere = 2068, FollowsTooMany = 2073 };
int follow(Players& players, Player& player, const std::string& uid);
void unfollow(Players& players, Player& player, const std::string& uid);
void sendFanAway(Players& players, Player& player, const std::string& uid);
