#pragma once

#include <cstdlib>
#include <string>
#include <vector>

#include "engine/core/record.h"

// What the server says of a match that has ended. It is read once, when it arrives; all end pages use it.

struct MatchReward {
	int surface = 0, gsid = 0, num = 0;  // item category, item, how many
	FIELDS(MatchReward, NoBase, surface, gsid, num)
};

// One player's line.
struct FightData {
	std::string uid;
	int score = 0, keepKill = 0, dead = 0, kill = 0, keepTime = 0, firstTime = 0;  // times in seconds
	std::string KDA;                                                               // the rating, a decimal number
	int head = 0, headframe = 0;
	std::string nickname;
	int assists = 0;
	int gRanking = 0;  // where the group came in: 1, 2 or 3
	int pet = 0;
	std::string signature;
	int section = 0;  // league points after the match
	int hero = 0, rewardDouble = 0;

	float rating() const { return std::strtof(KDA.c_str(), nullptr); }
	FIELDS(FightData, NoBase, uid, score, keepKill, dead, kill, keepTime, firstTime, KDA, head, headframe, nickname,
	       assists, gRanking, pet, signature, section, hero, rewardDouble)
};

struct MatchResult {
	std::vector<FightData> userList;
	std::vector<MatchReward> reward;  // of the local player

	// The watch mode's own.
	int kill = 0, keepTime = 0, score = 0;
	int dMaxScore = 0, hMaxScore = 0;  // the day's best and the best ever
	int place = 0;                     // among all who were there
	std::vector<MatchReward> rewards;
	FIELDS(MatchResult, NoBase, userList, reward, kill, keepTime, score, dMaxScore, hMaxScore, place, rewards)
};
