#pragma once

#include "devserver/players.h"

// What a player's heroes have grown into beside the duels: the talents that all of them share, and what awakening has
// made of each.

constexpr int topTalent = 5, topAwakening = 7;

int talentLevel(const Player& player, int talent);  // a row of the talent table
void setTalentLevel(Player& player, int talent, int level);
void forgetTalents(Player& player);
// As lineups have them and duels read them: "1019:3:15;100102:1:0.1", a talent's item, its level and what that gives.
std::string talentsOf(const Player& player);

// Attributes as awakening numbers them.
enum Attribute { Attack, Health, Speed, Spirit, AttributeCount };

struct Awakening {
	std::vector<std::string> bonuses;  // one a level, "1:20": an attribute and by how much
	int meditation = 0;                // a row of the table of meditations
	int64_t until = 0;                 // when it ends

	int level() const { return int(bonuses.size()); }
	std::string text() const;  // "1:20;0:2"
	bool isMeditating() const;
};
Awakening awakeningOf(const Player& player, int hero);
void setAwakening(Player& player, int hero, const Awakening& awakening);
// The materials for his next level; none when there is no next one.
std::string awakeningCost(const Player& player, int hero);

// What the lobby is told of all this.
void keepGrowth(Player& player);
