#pragma once

#include <vector>

#include "devserver/match/role.h"
#include "devserver/match/temper.h"

namespace duel {

class Match;

// One bot: looks around a few times a second, decides what is worth doing, and does it with human hands.
class Mind {
public:
	Mind(Match& match, Role& self);

	void step(int ms);
	void hurtBy(int id);
	void wakeUp();  // after a death

private:
	struct Goal {
		enum Kind { Wander, Gather, Fight, Flee, Break, Learn, Fetch, AnnoyBoss } kind = Wander;
		int id = 0;
		Vec at;
		float worth = 0;
	};

	// --- looking and deciding ---
	void think();
	void weigh(Goal goal) {
		if (goal.worth > best.worth) best = goal;
	}
	void weighEnemies();
	void weighLastRival();
	void weighHunt();
	float itch() const;  // to fight again, from 0 to 1
	void weighCrystals();
	void weighMap();
	bool sees(const Role& other) const;
	float strength(const Role& role) const;  // with the friends around it
	float oddsAgainst(const Role& enemy) const;

	// --- feet ---
	Vec steer();
	Vec walkTo(Vec goal);
	Vec dance(const Role& enemy);
	Vec circle(Vec place, float liking);
	Vec dodge();
	Vec walk(Vec way, float far);
	void tell(Vec way);

	// --- hands ---
	void shoot();
	void shootAt(Vec place, Vec way, float speed, int allowed);
	void useSpell(const Role* enemy);
	void flash(Vec way);

	Match& match;
	Role& self;
	Temper temper;
	float skill = 0.5f;  // of the hands, from 0 to 1

	Goal goal, best;
	Role* threat = nullptr;  // the nearest enemy in sight
	int grudge = 0;
	std::vector<Vec> way;
	Vec wayFor;
	Time nextThought = 0, nextWay = 0, nextShot = 0, standsUntil = 0;
	float side = 1;
	Time sideUntil = 0, dodgesUntil = 0, closesInUntil = 0;
	Vec dodges;
	Vec stuckAt;
	Time stuckSince = 0, lastFight = 0;
	Vec told;
	int toldLook = 0;
	Time toldAt = 0;
};

}  // namespace duel
