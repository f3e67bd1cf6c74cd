/*
 * Runs the boss by the match clock: step brings it in, announces a blow, lands it later and leaves
 * the last treasure, while hit wears it down. landsAt and leavesAt are match times, with 0 for
 * nothing pending. A cast fixes target and isAngry, and strike reads them when the blow lands, so
 * mages have the time between to step aside.
 */
#include "devserver/match/boss.h"

#include "devserver/match/match.h"

namespace duel {

namespace {
constexpr int warning = 700;  // ms between the sign and the blow
}

void Boss::step() {
	if (!hasCome && match.plan.type != LastLight && match.plan.type != GhostCabin &&
	    match.now >= (match.begin + match.end) / 2) {
		hasCome = true;
		hp = match.rules.boss.hp;
		at = match.arena.bossAt;
		nextStrike = match.now + 4000;
		match.tell(Record(id, Command::Boss).place(at).two(hp));
	}
	// Has to come before the test of isThere, because a boss that leaves treasure is already dead.
	if (leavesAt && match.now >= leavesAt) {
		leavesAt = 0;
		match.crystals.drop(id, at + Vec {130, 50} - toFeet, 0, 1);
	}
	if (!isThere()) return;
	if (landsAt && match.now >= landsAt) {
		landsAt = 0;
		strike();
	}
	if (match.now < nextStrike) return;
	Role* nearest = nullptr;
	float reach = match.rules.boss.reach;
	for (auto& role : match.roles)
		if (role->isAlive() && !role->isGone && role->visible == Shown && distance(role->middle(), middle()) < reach) {
			// The reach shrinks to each one found, so the last one kept is the nearest.
			reach = distance(role->middle(), middle());
			nearest = role.get();
		}
	// nextStrike stays as it is, so the boss looks again at the very next step.
	if (!nearest) return;
	nextStrike = match.now + match.rules.boss.interval;
	landsAt = match.now + warning;
	isAngry = hp <= match.rules.boss.angryBelow;
	target = isAngry ? middle() : nearest->feet();
	int spell = isAngry ? match.rules.boss.angrySpell : match.rules.boss.spell;
	match.tell(Record(id, Command::Cast)
	               .one(spell)
	               .two(nearest->id)
	               .target(target)
	               .one(0)
	               .one(0)
	               .time(match.now + 1200)
	               .one(1));
}

void Boss::strike() {
	auto* spell = match.rules.spell(isAngry ? match.rules.boss.angrySpell : match.rules.boss.spell);
	if (!spell) return;
	auto push = match.rules.buffs.find(spell->at[1].buff);
	for (auto& role : match.roles) {
		if (!role->isAlive() || role->isGone ||
		    distance(role->feet(), target) > float(std::max(90, spell->at[1].radius)))
			continue;
		match.combat.hurt(id, *role, spell->at[1].power, spell->id);
		if (push != match.rules.buffs.end())
			match.combat.buff(*role, id, push->second, spell->id, (role->middle() - middle()).normalized());
	}
}

void Boss::hit(Role& role, int damage, int spell) {
	if (!isThere()) return;
	hp = std::max(0, hp - damage);
	match.tell(Record(role.id, Command::Hurt).two(id).two(hp).one(0).one(spell));
	match.growth.progress(role, Growth::HitBoss);
	++role.deeds["boss"];
	// It loses its treasure by thirds; the last blow leaves one thing where it stood.
	int thirds = 3 - hp * 3 / std::max(1, match.rules.boss.hp);
	// With 900 hp in full, 600 left gives thirds = 1 and drops nothing, 599 gives 2 and drops the
	// first, 299 gives 3 and drops the second. One hit drops one at most.
	if (!hp)
		leavesAt = match.now + 400;  // clients have to see it die first
	else if (thirds - 1 > dropped) {
		++dropped;
		match.crystals.drop(id, at, match.rules.boss.score, 0, 300);
	}
}

}  // namespace duel
