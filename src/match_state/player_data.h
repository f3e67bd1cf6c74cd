#pragma once

#include <string>
#include <vector>

#include "tables/rows/base_val.h"

// A player or bot of the match, as the start message describes it; `id` is its role id. The role made from it
// shares this record.
struct PlayerData : BaseVal {
	std::string uid;
	int skin = 0, magicBook = 0;
	int magicSkill = 0, magicLev = 0, magicCount = 0;  // the skill held, its level and uses left
	int spirit = 0, maxSpirit = 0, attackSkin = 0;
	std::string genius;
	int pet = 0, footprint = 0, signBox = 0;
	float dx = 0, dy = 0;  // where it looks
	float mx = 0, my = 0;
	int x = 0, y = 0;  // hundredths of a map unit
	int v = 0, maxHp = 0, hp = 0;
	std::string nickname;
	int head = 0, group = 0, level = 0;
	int lookAtId = 0;  // whom or what it aims at
	std::vector<int> state;
	int score = 0, guidScore = 0, skillScore = 0, kill = 0, killed = 0, assists = 0;
	int invisible = 1;  // as in InvisibleData
	int invincible = 0, isAI = 0;
	std::vector<int> passiveSkill {0, 0, 0};
	std::string task, items;

	FIELDS(PlayerData, BaseVal, uid, skin, magicBook, magicSkill, magicLev, magicCount, spirit, maxSpirit, attackSkin,
	       genius, pet, footprint, signBox, dx, dy, mx, my, x, y, v, maxHp, hp, nickname, head, group, level, lookAtId,
	       state, score, guidScore, skillScore, kill, killed, assists, invisible, invincible, isAI, passiveSkill, task,
	       items)

	float GetX() const { return float(x) / 100; }
	float GetY() const { return float(y) / 100; }
};
