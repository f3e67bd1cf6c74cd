#pragma once

#include <array>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "devserver/match/arena.h"
#include "devserver/match/matches.h"

namespace duel {

using Time = int64_t;  // ms since 1970, by the match's own steady clock

enum Visibility { Shown = 1, Secret = 3 };

struct ActiveBuff {
	int id = 0, kind = 0;
	float power = 0;
	Time until = 0;
	int from = 0;       // who put it there
	Vec push;           // where it sends its victim
	Time nextBite = 0;  // of fire
	int level = 1;
};

// What a lineup gives beyond the level: talents, a pet, and passive skills on the way.
struct Bonus {
	float hp = 0, speed = 0, spirit = 0, atk = 0, flash = 0, magnet = 0, crystal = 0;
	float breakfast = 0, thumb = 0;  // health for a handful of crystals, for each single one
	float defiance = 0;              // attack below half of its health
	float spells = 0, traps = 0, revival = 0, boxes = 0, guard = 0;  // per cent, as what follows
	float recovery = 0;                                              // faster, in peace
	float effects = 0;                                               // how much longer what its spells do lasts
	float freedom = 0;                                               // how much sooner ice and vines let go of it
	float sleeve = 0;                                                // how often it comes back with a spell ready
	float profit = 0;  // of the harm that its spells do, for its own health
	int uses = 0;
};

// One who fights.
struct Role {
	int id = 0;
	Fighter who;
	Bonus bonus;

	// --- where ---
	Vec at, way;     // place and direction of walking
	Vec aim {1, 0};  // the last one that wasn't nothing
	int lookAt = 0;
	float stride = 500;  // how far a client may still move it at once
	Vec middle() const { return at + toMiddle; }
	Vec feet() const { return at + toFeet; }
	Vec muzzle() const { return at + (aim.x >= 0 ? Vec {80, 40} : Vec {-20, 40}); }

	// --- how well ---
	int score = 0, skillScore = 0, level = 1;
	int owed = 0;  // points for hits, paid with a moment's delay
	int hp = 1, maxHp = 1, speed = 0, maxSpirit = 0;
	float spirit = 0;
	int spell = 0, spellLevel = 0, uses = 0;
	std::vector<ActiveBuff> buffs;
	std::array<int, 3> passives {}, offer {};
	int visible = Shown;
	bool isInvincible = true;
	bool hasUmbrella = false;
	int lanterns = 0;          // lives to spare
	int book = 0;              // kind of the buff in its magic book
	std::map<int, int> items;  // taken in Last Light
	bool isAlive() const { return hp > 0; }
	const ActiveBuff* buffOf(int kind) const {
		for (auto& buff : buffs)
			if (buff.kind == kind) return &buff;
		return nullptr;
	}

	// --- since when ---
	Time invincibleUntil = 0, diedAt = 0, bornAt = 0, nextAttack = 0, seenUntil = 0;
	Time heardOf = 0;  // its client's last word
	Time lastHurt = 0, nextBreath = 0, nextTrance = 0;
	bool wantsBack = false, isLoaded = false, isGone = false;

	// --- what it stands in ---
	std::set<int> traps, grass;
	Time nextTrapBite = 0;

	// --- what it did ---
	int kills = 0, deaths = 0, assists = 0, streak = 0, bestStreak = 0, rush = 0, hits = 0, boxes = 0, crystals = 0;
	std::array<int, 4> rushes {};  // 3, 4, 5 in a rush; and while the others despaired
	Time lastKill = 0;
	std::map<std::string, int> deeds;  // that quests and achievements count; see Player::did()
	int leading = 0, lived = 0;        // ms
	Time goneAt = 0;                   // when its lantern went out for good
	std::map<int, Time> hurtBy;        // for assists
	enum Killer { Nobody, AnotherMage = 2, ATrap, TheBoss };
	Killer killer = Nobody;
	int killedBy = 0;
	int task = 0, taskReward = 0, taskLevel = 1, taskCount = 0;
	bool isTaskDone = false;
	int toldSpellScore = 0;

	// --- who plays it ---
	bool isBot = false;
	std::string judge;  // uid of the client that says what this bot hits; the server if empty
};

}  // namespace duel
