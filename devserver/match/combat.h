#pragma once

#include "devserver/match/role.h"
#include "devserver/match/rules.h"

namespace duel {

class Match;

bool isBad(const ActiveBuff& buff);  // for whom it is on: what a cleansing takes away

// For the kill feed.
enum KillTitle { PlainKill, FirstKill, DoubleKill, TripleKill, QuadrupleKill, PentaKill, StreakEnded, Unstoppable };

// Hit points: who loses them to whom, what buffs do, who dies and who comes back.
class Combat {
public:
	explicit Combat(Match& match) : match(match) {}

	void step(int ms);
	// `by` is a mage's id, the boss's or a trap's.
	void hurt(int by, Role& victim, int damage, int spell);
	void heal(Role& role, int by, int points, int spell, int level);
	void buff(Role& role, int by, const Rules::Buff& buff, int spell = 0, Vec push = {});
	void remind(const Role& client);  // which buffs there are: whoever comes back knows of none
	void cleanse(Role& role);
	void revive(Role& role);
	int restOf(const Role& role, int usual) const;  // ms on the ground
	Time backAt(const Role& role) const;            // from when on a player may stand up
	void setOut(Role& role);                        // with what its book and its passives give at the start of a life
	void numbers(const Role& role, int spell = 0);  // tells everybody how it stands
	void show(Role& role, int visibility);
	int speedOf(const Role& role) const;
	int attackOf(const Role& role) const;
	bool canMove(const Role& role) const;
	bool canAct(const Role& role) const;

private:
	void die(Role& victim, int by);
	Vec wayBack(const Role& role);
	void earnBySpell(Role& role, int points);
	void breathe(Role& role);
	int titleOf(Role& killer, const Role& victim);
	Match& match;
	bool hadBlood = false;
};

}  // namespace duel
