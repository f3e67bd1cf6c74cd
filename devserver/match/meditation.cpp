/*
 * Gives a living role the skill it has learnt at the moment it has use for it. step() picks out
 * those whose cooldown is over, and helps() checks the need and answers it with a heal or a buff.
 * The cooldown starts only when helps() returns true, so a skill that wasn't needed stays ready
 * and is asked about again on the next step.
 */
#include "devserver/match/meditation.h"

#include "devserver/match/match.h"

namespace duel {

namespace {
enum Skill { CandleBreath = 1, StillWater, OpenWindow, LongAfternoon };
constexpr int guard = 5, slow = 6, cleansing = 7;  // buffs
constexpr int justNow = 300;                       // ms since a hit

bool isWorthIt(const ActiveBuff& buff) {
	return isBad(buff) && buff.kind != Rules::Pushed;  // that is over by itself
}
}  // namespace

void Meditation::step() {
	for (auto& role : match.roles) {
		auto skill = match.rules.meditations.find(role->who.meditation);
		if (skill == match.rules.meditations.end() || !role->isAlive() || role->isGone || match.now < role->nextTrance)
			continue;
		if (helps(*role)) role->nextTrance = match.now + skill->second.cooldown;
	}
}

bool Meditation::helps(Role& role) {
	auto& combat = match.combat;
	auto& rules = match.rules;
	switch (role.who.meditation) {
		case CandleBreath:
			if (role.hp * 2 >= role.maxHp) return false;
			// With maxHp 900 it waits until hp is below 450 and then asks for 300.
			combat.heal(role, role.id, role.maxHp / 3, 0, 1);
			return true;
		case StillWater:
			if (!role.lastHurt || match.now > role.lastHurt + justNow) return false;
			combat.buff(role, role.id, *rules.buff(guard, 1));
			return true;
		case OpenWindow:
			if (std::ranges::none_of(role.buffs, isWorthIt)) return false;
			combat.buff(role, role.id, *rules.buff(cleansing, 1));
			return true;
		case LongAfternoon: {
			bool isAnyone = false;
			for (auto& other : match.roles) {
				// at() would throw for a missing key, but step() has just found this one.
				bool isNear = distance(other->middle(), role.middle()) <= rules.meditations.at(LongAfternoon).radius;
				if (!isNear || !other->isAlive() || other->isGone || match.areFriends(role, *other)) continue;
				combat.buff(*other, role.id, *rules.buff(slow, 3));
				isAnyone = true;
			}
			return isAnyone;
		}
		default:
			return false;
	}
}

}  // namespace duel
