#pragma once

#include <map>
#include <string>
#include <vector>

#include "devserver/match/vec.h"

namespace duel {

// What the design tables say of a fight, read once.
struct Rules {
	static const Rules& get();

	struct Level {
		int score = 0;  // from which it is reached
		int atk = 0, hp = 0, speed = 0, spirit = 0;
	};
	std::vector<Level> levels;  // from level 1
	int levelOf(int score) const;
	const Level& level(int number) const;

	enum Touch { Nothing, Hurts = 1, HurtsToo = 2, Buffs = 3 };
	struct Spell {
		int id = 0;
		bool flies = false;
		bool walks = false;  // with the one who cast it
		bool isHurtful = false;
		float speed = 0, range = 0;
		int uses = 0;
		int warning = 0;  // ms before it strikes
		int friends = 0;  // whom its buff is for: 2 the own group, 3 the others
		int contact = 0;  // a Touch of somebody's foot
		struct {
			int lasts = 0;  // ms
			int power = 0;  // damage, healing, per cent
			int radius = 0;
			int buff = 0;  // a row of buffs
		} at[4];           // by level, from 1
	};
	std::map<int, Spell> spells;
	const Spell* spell(int id) const;

	// Kinds of buffs that mean something to a fight.
	enum BuffKind {
		Burning = 1,
		Frozen,
		Bound,
		Swift,
		Guarded,
		Slow,
		Cleansed,
		Hidden,
		Pushed = 10,
		Healing,
		Silenced = 13
	};
	struct Buff {
		int id = 0, kind = 0, level = 1;
		int lasts = 0;  // ms
		float power = 0;
	};
	std::map<int, Buff> buffs;  // by row
	const Buff* buff(int id, int level) const;

	std::map<int, int> altars;                   // a stage's item -> the spell it holds
	std::vector<std::pair<int, int>> altarOdds;  // how often each comes
	struct Item {
		int type = 0, power = 0;
	};
	std::map<int, Item> items;  // that fall out of boxes
	struct Passive {
		int type = 0;
		std::string power;
	};
	std::map<int, Passive> passives;
	struct Task {
		int type = 0;
		std::vector<int> goals;
		bool startsAnew = false;  // counts from 0 again after a step
	};
	std::map<int, Task> tasks;
	struct Nugget {
		int id = 0;
		float x = 0, y = 0;
		int score = 0;
	};
	std::vector<Nugget> mine;  // what a crystal mine spills
	std::vector<Vec> thorns;   // of a ring, around the mage
	struct Boss {
		int hp = 0, angryBelow = 0, atk = 0, score = 0, spell = 0, angrySpell = 0;
		float reach = 0;
		int interval = 0;
	} boss;
	struct Pet {
		int type = 0, power = 0;
	};
	std::map<int, Pet> pets;  // by item
	struct Meditation {
		int cooldown = 0;  // ms
		float radius = 0;
	};
	std::map<int, Meditation> meditations;
	std::map<int, int> heroes;  // by skin
	std::map<int, int> books;   // by item: the buff that one reads out of it

	int num(const std::string& key, int missing) const;
	int watchNum(const std::string& key, int missing) const;  // of the watch mode
	int gameSeconds(int type) const;
	int altarSeconds(int type) const;

private:
	Rules();
	std::map<std::string, int> nums, watchNums;
	std::map<int, std::pair<int, int>> times;
};

// "3;5;8" and the like.
std::vector<int> numbersIn(const std::string& text, char between = ';');
// "1:20;0:2" and the like; at least two numbers each.
std::vector<std::vector<int>> entriesIn(const std::string& text);

}  // namespace duel
