/*
 * Keeps the list of everything that flies or stands around after an attack or a cast, and decides
 * whom it strikes. Attack and cast check the mage, make it pay, tell the clients and put effects
 * on the list. From there two ways lead to a hit: effects judged by a client wait until touch
 * reports one, while step moves and tests the others through fly and stand. Both ways meet in
 * strike for mages; the boss and boxes are handed to their own classes. Striking can change the
 * list, so loops over it work on copies or indexes.
 */
#include "devserver/match/spells.h"

#include "devserver/match/match.h"

namespace duel {

namespace {
constexpr int attackPause = 380;  // ms between two attacks, at least
constexpr int early = 400;        // how much sooner a player's may come: an uneven line bunches them
constexpr float bodySize = 42;    // how near the middle of a mage a bolt has to come
constexpr int lag = 1500;         // how late a client's word may come, ms
constexpr float tolerance = 260;  // and how far off, map units
constexpr int inside = 700;       // ms before the same circle can strike the same mage again
}  // namespace

// A bolt does the mage's plain attack, without the bonus for spells. For the rest, with attack 150
// against 100 at level 1, grown is 1.25; a power of 40 and a bonus of 10 then make 40 * 1.25 * 110
// / 100 = 55. The max keeps the division from meeting a 0.
int Spells::damageOf(const Role& role, const Rules::Spell& spell, int level) const {
	int attack = match.combat.attackOf(role);
	if (spell.id == bolt) return attack;
	// They grow half as fast as the mage, or one comet too many decides a match.
	float grown = (1 + float(attack) / float(std::max(1, match.rules.level(1).atk))) / 2;
	return int(float(spell.at[level].power) * grown * (100 + role.bonus.spells) / 100);
}

Spells::Effect Spells::effectOf(const Role& role, const Rules::Spell& spell, int level) const {
	Effect effect;
	effect.owner = role.id;
	effect.spell = &spell;
	effect.level = level;
	// A bot is judged by a client too if it has a judge; otherwise the server tests its hits.
	effect.isJudged = !role.isBot || !role.judge.empty();
	effect.radius = float(spell.at[level].radius);
	effect.from = match.now + spell.warning;
	effect.until = match.now + spell.at[level].lasts;
	return effect;
}

// Refuses before anything has changed, so a false costs the mage nothing.
bool Spells::attack(Role& role, Vec aim) {
	Time soonest = role.nextAttack - (role.isBot ? 0 : early);
	if (!match.combat.canAct(role) || match.now < soonest || aim == Vec()) return false;
	// Counts from the planned time, not from the early arrival, so coming early gains no pace.
	// With nextAttack at 1000, an attack at 700 is let through and moves it to 1380.
	role.nextAttack = std::max(match.now, role.nextAttack) + attackPause;
	role.seenUntil = match.now + 1500;
	role.aim = aim;
	match.tell(Record(role.id, Command::Attack).direction(aim));
	const Rules::Spell& spell = *match.rules.spell(bolt);
	Effect effect = effectOf(role, spell, 1);
	effect.origin = effect.at = role.muzzle();
	effect.way = aim;
	effect.left = spell.range;
	// Time to fly the whole range plus the lag: 900 units at 600 a second give 1500 + 1500 ms.
	// This matters to judged bolts; fly goes by what is left of the range instead.
	effect.until = match.now + int(1000 * spell.range / spell.speed) + lag;
	effects.push_back(std::move(effect));
	return true;
}

// All checks come before the use is taken, so a refused cast leaves uses and deeds alone.
bool Spells::cast(Role& role, int other, Vec aim) {
	const Rules::Spell* spell = match.rules.spell(role.spell);
	if (!spell || role.uses < 1 || !match.combat.canAct(role) || role.buffOf(Rules::Silenced)) return false;
	if ((role.isBot && match.now < role.nextAttack) || aim == Vec()) return false;  // players have few enough
	int level = std::clamp(role.spellLevel, 1, 3);
	// Puts off the next attack to at least a pause from now, without adding to a longer wait.
	role.nextAttack = std::max(role.nextAttack, match.now + attackPause);
	role.seenUntil = match.now + 1500;
	--role.uses;
	++role.deeds["cast"];

	Effect effect = effectOf(role, *spell, level);
	Role* target = match.role(other);
	// A dead or departed target counts as none: the spell follows the aim and the record carries
	// 0.
	if (target && (!target->isAlive() || target->isGone)) target = nullptr;
	effect.origin = effect.at = spell->flies ? role.muzzle() : role.feet();
	if (spell->flies) {
		// The way is set once, at the cast; a projectile doesn't follow a target that moves on.
		effect.way = target ? (target->middle() - effect.at).normalized() : aim;
		effect.left = spell->range;
		effect.until = match.now + int(1000 * spell->range / std::max(1.f, spell->speed)) + lag;
	}
	Record record(role.id, Command::Cast);
	record.one(spell->id).two(target ? other : 0);
	if (spell->id == comet) {  // comes down where the target stands, or ahead
		Vec goal = target ? target->feet() : role.feet() + aim * spell->range;
		Vec way = goal - role.feet();
		// A target beyond the range pulls the comet only as far as it reaches: at range 500 and
		// 800 units away, it lands 500 along the way. Clamping to the map comes after that.
		effect.at = role.feet() + way.normalized() * std::min(way.length(), spell->range);
		effect.at = {std::clamp(effect.at.x, 0.f, match.arena.width), std::clamp(effect.at.y, 0.f, match.arena.height)};
		record.target(effect.at);
	} else
		record.direction(aim);
	Time shown = match.now + spell->at[level].lasts;
	match.tell(record.one(0).one(0).time(shown).one(level));

	// Has to come before the effect is moved into the list.
	help(effect, role);
	if (spell->id == thorns) {
		// Each thorn becomes an effect of its own with a third of the radius, 30 out of 90, and
		// its own record of whom it touched. The ring itself isn't added.
		for (Vec place : match.rules.thorns) {
			Effect thorn = effect;
			thorn.at = effect.at + place;
			thorn.radius = effect.radius / 3;
			effects.push_back(std::move(thorn));
		}
		return true;
	}
	effects.push_back(std::move(effect));
	return true;
}

// What a spell does for the one who casts it, at once.
void Spells::help(Effect& effect, Role& owner) {
	const Rules::Spell& spell = *effect.spell;
	auto& numbers = spell.at[effect.level];
	auto buff = match.rules.buffs.find(numbers.buff);
	// A hurtful spell's buff is meant for its victims, and strike gives it to them.
	if (buff == match.rules.buffs.end() || spell.isHurtful) return;
	// Wish is left out because stand heals in pulses. Other buffs go to the caster unless they are
	// given by contact to the other side.
	if (buff->second.kind == Rules::Healing) {
		if (spell.id != wish) match.combat.heal(owner, owner.id, numbers.power, spell.id, effect.level);
	} else if (spell.contact != Rules::Buffs || spell.friends == 2)
		match.combat.buff(owner, owner.id, buff->second, spell.id);
}

void Spells::strike(const Effect& effect, Role& owner, Role& victim, Vec way) {
	const Rules::Spell& spell = *effect.spell;
	auto& numbers = spell.at[effect.level];
	bool isFriend = match.areFriends(owner, victim);
	// Only a spell that buffs its own group on contact gets through to friends, and that one
	// passes over foes.
	if (isFriend != (spell.contact == Rules::Buffs && spell.friends == 2)) return;
	if (spell.isHurtful || spell.id == bolt)
		match.combat.hurt(owner.id, victim, damageOf(owner, spell, effect.level), spell.id);
	// Looked at after the damage, since a mage who has just died gets no buff. Invincibility keeps
	// out a foe's buff but not a friend's.
	auto buff = match.rules.buffs.find(numbers.buff);
	if (buff != match.rules.buffs.end() && victim.isAlive() && !(victim.isInvincible && !isFriend))
		match.combat.buff(victim, owner.id, buff->second, spell.id, way.normalized());
	if (spell.id != bolt && !isFriend) {
		match.growth.progress(owner, Growth::SpellHit);
		++owner.deeds["spellhit"];
	}
	if (!isFriend) ++owner.hits;
}

// Takes the first effect of this mage and spell that could have reached the other, and uses it up
// or marks it. If none fits, the report is dropped without an answer.
void Spells::touch(Role& role, int other, int spell) {
	Role* victim = match.role(other);
	bool isBoss = other == Boss::id && match.boss.isThere();
	Build* box = nullptr;
	if (auto found = match.arena.builds.find(other); !victim && !isBoss && found != match.arena.builds.end())
		box = &found->second;
	if (!victim && !isBoss && !box) return;
	Vec where = victim ? victim->middle() : isBoss ? match.boss.middle() : box->middle();

	for (size_t i = 0; i < effects.size(); ++i) {
		Effect& effect = effects[i];
		if (effect.owner != role.id || effect.spell->id != spell || !effect.isJudged) continue;
		float reach =
		    effect.spell->flies ? effect.spell->range : effect.radius + (effect.spell->id == thorns ? 60.f : 0.f);
		// Judged projectiles aren't moved here, so theirs is measured from where they started,
		// with the whole range as reach. What walks with a mage is measured from where the mage is
		// now.
		Vec from = effect.spell->walks ? role.middle() : effect.spell->flies ? effect.origin : effect.at;
		if (distance(where, from) > reach + tolerance + (isBoss ? 150.f : 0.f)) continue;
		auto [touched, isNew] = effect.touched.try_emplace(other, 0);
		if (match.now < touched->second) continue;
		// After a hit at 5000 this effect ignores the same target until 5700; others can still be
		// struck.
		touched->second = match.now + inside;
		// A copy, because the erase below and whatever a strike adds would leave the reference
		// dangling. Projectiles and thorns are spent by one touch, circles stay.
		Effect used = effect;
		if (used.spell->flies || spell == thorns) effects.erase(effects.begin() + long(i));
		Vec way = used.spell->flies ? used.way : where - from;
		if (victim)
			strike(used, role, *victim, way);
		else if (isBoss)
			match.boss.hit(role, damageOf(role, *used.spell, used.level), spell);
		else if (spell == bolt)
			match.ground.hitBox(role, other);
		return;
	}
}

void Spells::step(int ms) {
	// The index moves on only when the effect stays; after an erase the next one has slipped into
	// its place.
	for (size_t i = 0; i < effects.size();) {
		Effect effect = std::move(effects[i]);  // striking may add others
		Role* owner = match.role(effect.owner);
		bool isLeft = effect.spell->walks && !(owner && owner->isAlive());  // nobody to walk with
		// Judged effects outlive their end by the lag, so that a late report still finds them.
		bool goesOn = isLeft                ? false
		              : effect.isJudged     ? match.now < effect.until + lag
		              : effect.spell->flies ? fly(effect, ms)
		                                    : stand(effect);
		// Clients don't report healing, so a judged wish needs its pulses from here. One that
		// isn't judged has just been through stand, and nextPulse keeps it from healing twice.
		if (goesOn && effect.spell->id == wish) stand(effect);
		if (goesOn)
			effects[i++] = std::move(effect);
		else
			effects.erase(effects.begin() + long(i));
	}
}

bool Spells::fly(Effect& effect, int ms) {
	Role* owner = match.role(effect.owner);
	if (!owner) return false;
	float far = effect.spell->speed * float(ms) / 1000;
	// Small strides keep a fast projectile from jumping over a mage: 600 a second and a step of
	// 100 ms make 60 units, tested every 20.
	constexpr int parts = 3;
	for (int part = 0; part < parts; ++part) {
		effect.at += effect.way * (far / parts);
		effect.left -= far / parts;
		// The range ends before the place is tested, so nothing is hit at the very end of it.
		if (effect.left <= 0) return false;
		for (auto& victim : match.roles) {
			if (!victim->isAlive() || victim->isGone || match.areFriends(*owner, *victim)) continue;
			if (distance(victim->middle(), effect.at) > bodySize) continue;
			strike(effect, *owner, *victim, effect.way);
			return false;
		}
		if (match.boss.isHitAt(effect.at)) {
			match.boss.hit(*owner, damageOf(*owner, *effect.spell, effect.level), effect.spell->id);
			return false;
		}
		// Whatever is solid stops a projectile, but only a bolt damages a box.
		if (auto* build = match.arena.solidAt(effect.at)) {
			if (build->isBox() && effect.spell->id == bolt) match.ground.hitBox(*owner, build->id);
			return false;
		}
	}
	return true;
}

bool Spells::stand(Effect& effect) {
	Role* owner = match.role(effect.owner);
	if (!owner || match.now >= effect.until) return false;
	// Still in the warning time: it stays on the list and strikes nobody.
	if (match.now < effect.from) return true;
	if (effect.spell->walks) effect.at = owner->middle();
	if (effect.spell->id == wish) {
		// nextPulse starts at 0, so the first healing comes as soon as the warning is over, then
		// one a second.
		if (match.now < effect.nextPulse) return true;
		effect.nextPulse = match.now + 1000;
		for (auto& role : match.roles)
			if (role->isAlive() && match.areFriends(*role, *owner) && distance(role->feet(), effect.at) < effect.radius)
				match.combat.heal(*role, owner->id, effect.spell->at[effect.level].power, wish, effect.level);
		return true;
	}
	if (effect.spell->contact == Rules::Nothing) return true;
	for (auto& role : match.roles) {
		if (role.get() == owner || !role->isAlive() || role->isGone) continue;
		if (distance(role->feet(), effect.at) > effect.radius) continue;
		auto [touched, isNew] = effect.touched.try_emplace(role->id, 0);
		// Strikes on entering, not while standing in it. Each sighting extends the stay by 300 ms,
		// so a mage seen at 1000 and 1100 is struck once, and again only after being out of it
		// until 1400.
		bool enters = match.now >= touched->second;
		touched->second = match.now + 300;  // stays inside as long as it is seen there
		if (!enters) continue;
		// Points from the middle outwards, which is the way strike hands on with the buff.
		strike(effect, *owner, *role, role->feet() - effect.at);
		if (effect.spell->id == thorns) return false;
	}
	return true;
}

}  // namespace duel
