/*
 * Works out what happens to the mages' health, buffs and lives, and tells the clients. At every
 * step the dead wait for their return, while the living regain spirit and health and their buffs
 * bite or run out. Burns and blows go through hurt, which hands over to die when no health is
 * left; die clears the victim and scatters what it had gathered, and revive sets it up again.
 * Speed is derived from level, bonus and buffs, so a change of swift or slow has to be followed by
 * speedOf and numbers.
 */
#include "devserver/match/combat.h"

#include "devserver/match/match.h"

namespace duel {

namespace {
constexpr int assistTime = 8000, rushTime = 10000;
constexpr int soonestReturn = 3000, latestReturn = 9000, botReturn = 6500;  // after a death, ms
constexpr int guarded = 2000;                                               // after coming back
constexpr int healingBuff = 11, pushBuff = 13;
constexpr int damagePerPoint = 10, spellDamagePerPoint = 4;
constexpr int peace = 5000, breath = 1000;  // ms without a hit, then between two steps of getting better
}  // namespace

bool isBad(const ActiveBuff& buff) {
	using enum Rules::BuffKind;
	constexpr std::array bad = {Burning, Frozen, Bound, Slow, Pushed, Silenced};
	return std::ranges::count(bad, buff.kind) > 0;
}

// Percentages are added up before they are applied: base 200 with a swift of 30 and a slow of 50
// gives 80 percent, 160.
int Combat::speedOf(const Role& role) const {
	float speed = float(match.rules.level(role.level).speed) + role.bonus.speed, percent = 100;
	if (auto* swift = role.buffOf(Rules::Swift)) percent += swift->power;
	if (auto* slow = role.buffOf(Rules::Slow)) percent -= slow->power;
	return std::clamp(int(speed * percent / 100), 60, 255);  // it travels in one byte
}

int Combat::attackOf(const Role& role) const {
	// Strictly below half: 49 of 100 hp brings the bonus, 50 does not.
	float defiance = role.hp * 2 < role.maxHp ? role.bonus.defiance : 0;
	return match.rules.level(role.level).atk + int(role.bonus.atk + defiance);
}

bool Combat::canMove(const Role& role) const {
	return role.isAlive() && !role.buffOf(Rules::Frozen) && !role.buffOf(Rules::Bound);
}
// Whoever is being pushed can still move by canMove, but not act.
bool Combat::canAct(const Role& role) const {
	return canMove(role) && !role.buffOf(Rules::Pushed);
}

void Combat::numbers(const Role& role, int spell) {
	match.tell(Record(role.id, Command::Numbers)
	               .one(role.speed)
	               .two(role.hp)
	               .one(!role.isAlive())
	               .two(role.maxHp)
	               .one(int(role.spirit))
	               .one(role.maxSpirit)
	               .one(spell));
}

void Combat::show(Role& role, int visibility) {
	if (role.visible == visibility) return;
	role.visible = visibility;
	match.tell(Record(role.id, Command::Visible).one(visibility));
}

void Combat::step(int ms) {
	for (auto& owned : match.roles) {
		Role& role = *owned;
		if (role.isGone) continue;
		if (!role.isAlive()) {
			if (match.plan.type == LastLight) continue;
			if (match.now >= role.diedAt + restOf(role, role.isBot       ? botReturn
			                                            : role.wantsBack ? soonestReturn
			                                                             : latestReturn))
				revive(role);
			continue;
		}
		role.lived += ms;
		// The table's number is per second: 5 at a step of 100 ms adds 0.5, which is why spirit is
		// a float.
		role.spirit = std::min(float(role.maxSpirit), role.spirit + float(match.rules.num("huiFu_SX", 5) * ms) / 1000);
		if (role.isInvincible && match.now >= role.invincibleUntil) {
			role.isInvincible = false;
			match.tell(Record(role.id, Command::Loaded).one(0));
		}
		breathe(role);
		bool changesSpeed = false;
		// i moves on only when nothing was erased, as the next buff slides into the gap. A burn
		// can kill, hence the test for life in each round.
		for (size_t i = 0; i < role.buffs.size() && role.isAlive();) {
			auto& buff = role.buffs[i];
			if (match.now >= buff.until) {
				changesSpeed |= buff.kind == Rules::Swift || buff.kind == Rules::Slow;
				// Grass hides as well, so the end of the buff shows only those who stand in none.
				if (buff.kind == Rules::Hidden && role.grass.empty()) show(role, Shown);
				role.buffs.erase(role.buffs.begin() + long(i));
				continue;
			}
			if (buff.kind == Rules::Burning && match.now >= buff.nextBite) {
				// Set before the bite, because hurt may clear the buffs and leave this reference
				// dangling.
				buff.nextBite = match.now + 1000;
				constexpr int fire = 2;
				hurt(buff.from, role, int(buff.power), fire);  // may end all buffs
			}
			++i;
		}
		// After the loop, so that several buffs ending together make one message.
		if (changesSpeed && role.isAlive()) {
			role.speed = speedOf(role);
			numbers(role);
		}
	}
}

void Combat::hurt(int by, Role& victim, int damage, int spell) {
	Role* from = match.role(by);
	// Both are tested, since revive sets only the time and not the flag.
	if (!victim.isAlive() || victim.isInvincible || match.now < victim.invincibleUntil) return;
	if (from && from != &victim && match.areFriends(*from, victim)) return;
	// The umbrella is used up by one hit. The hit still counts as one, with 0 damage: it
	// interrupts recovery and is told to the clients.
	if (victim.hasUmbrella) {
		victim.hasUmbrella = false;
		damage = 0;
	}
	float less = victim.bonus.guard;
	if (auto* shell = victim.buffOf(Rules::Guarded)) less += shell->power;
	// Guard and shell are added up but stop at 80 percent: of 100 damage at least 20 gets through.
	damage = int(float(damage) * (100 - std::min(less, 80.f)) / 100);
	victim.hp = std::max(0, victim.hp - damage);
	victim.lastHurt = match.now;
	// A lantern steps in before anything asks for a death, so no kill is counted and the streak
	// goes on.
	if (!victim.hp && victim.lanterns > 0) {
		--victim.lanterns;
		victim.hp = victim.maxHp / 2;
	}
	if (from) {
		victim.hurtBy[by] = match.now;
		// Whole numbers round down: 45 damage by a spell earns 11 points of skill score, by a bolt
		// 4 and only in the Ghost Cabin. Either way 4 are owed.
		if (spell != Spells::bolt)
			earnBySpell(*from, damage / spellDamagePerPoint);
		else if (match.plan.type == GhostCabin)
			earnBySpell(*from, damage / damagePerPoint);
		from->owed += damage / damagePerPoint;
		// Bolts give no health back. A spell that did 45 damage with a profit of 20 heals 9.
		if (int gain = int(float(damage) * from->bonus.profit / 100);
		    gain > 0 && spell != Spells::bolt && from->isAlive()) {
			from->hp = std::min(from->maxHp, from->hp + gain);
			numbers(*from);
		}
		// One hit in ten throws the attacker back, away from a victim who carries that book.
		if (auto* hiccup = match.rules.buff(pushBuff, 1); hiccup && victim.book == pushBuff && match.chance() < 0.1f)
			buff(*from, victim.id, *hiccup, 0, (from->at - victim.at).normalized());
	}
	// titleOf counts the kill into streaks, so it must run once per kill and before die resets the
	// victim's streak.
	int title = victim.hp || !from ? PlainKill : titleOf(*from, victim);
	// Told before die, so that clients see the last blow before its consequences.
	match.tell(Record(by, Command::Hurt).two(victim.id).two(victim.hp).one(title).one(spell));
	match.bots.hurt(victim, by);
	if (!victim.hp) die(victim, by);
}

// The Ghost Cabin's boards show it to everybody.
void Combat::earnBySpell(Role& role, int points) {
	constexpr int spellScore = 6;
	if (points <= 0) return;
	role.skillScore += points;
	match.tell(Record(role.id, Command::Count).one(spellScore).two(role.skillScore).time(0));
}

int Combat::titleOf(Role& killer, const Role& victim) {
	// The ten seconds run from the latest kill, not from the first, so a rush can go on for long.
	killer.rush = match.now - killer.lastKill < rushTime ? killer.rush + 1 : 1;
	killer.lastKill = match.now;
	killer.bestStreak = std::max(killer.bestStreak, ++killer.streak);
	// A rush of 3 counts in slot 0, of 4 in slot 1, of 5 or more in slot 2. Slot 3 is for streaks
	// that reach 6.
	if (killer.rush >= 3) ++killer.rushes[size_t(std::min(killer.rush, 5) - 3)];
	if (killer.streak == 6) ++killer.rushes[3];
	// The first kill of the match takes precedence over every other title.
	if (!std::exchange(hadBlood, true)) return FirstKill;
	if (killer.rush > 1) return std::min(int(PentaKill), DoubleKill + killer.rush - 2);
	if (killer.streak >= 6) return Unstoppable;
	return victim.streak >= 4 ? StreakEnded : PlainKill;
}

void Combat::die(Role& victim, int by) {
	enum { AKill = 1, ADeath, AnAssist };
	auto count = [&](Role& role, int what) {
		match.tellOnly(role, Record(role.id, Command::Count).one(what).time(0).two(0));
	};
	Role* killer = match.role(by);
	victim.killer = killer ? Role::AnotherMage : by == Boss::id ? Role::TheBoss : Role::ATrap;
	victim.killedBy = by;
	victim.diedAt = match.now;
	victim.wantsBack = false;
	victim.way = {};
	++victim.deaths;
	victim.buffs.clear();
	victim.traps.clear();
	victim.grass.clear();
	// Without a streak it is 20 percent, with 3 kills 35, from 4 on 40.
	int percent = std::min(40, 20 + 5 * victim.streak);  // who was on top falls deepest
	// Rounded down to tens: a score of 1234 at 20 percent loses 24680 / 1000 = 24, times 10 = 240.
	int lost = victim.score * percent / 1000 * 10;
	victim.streak = 0;
	match.growth.lose(victim, lost);
	numbers(victim);
	show(victim, Shown);
	count(victim, ADeath);
	if (killer) {
		++killer->kills;
		earnBySpell(*killer, 50);
		count(*killer, AKill);
		match.growth.progress(*killer, Growth::Killed);
	}
	// Everybody but the killer who hurt the victim within the last 8 seconds has helped.
	for (auto [id, when] : victim.hurtBy)
		if (Role* helper = match.role(id); helper && helper != killer && match.now - when < assistTime) {
			++helper->assists;
			count(*helper, AnAssist);
		}
	victim.hurtBy.clear();
	// What it had gathered falls out of it, most of it for others to find.
	int flames = victim.uses > 0;
	// Only after flames was read from uses, which this clears.
	victim.spell = victim.spellLevel = victim.uses = 0;
	// A victim of level 3 that lost 240 leaves 240 + 60 + 60 = 360.
	match.crystals.dropFrom(victim, lost + 60 + 20 * victim.level, flames);
	if (match.plan.type == LastLight) match.leave(victim);
}

int Combat::restOf(const Role& role, int usual) const {
	// A revival bonus of 20 turns 3000 ms into 2400.
	return usual * (100 - int(role.bonus.revival)) / 100;
}
Time Combat::backAt(const Role& role) const {
	return role.diedAt + restOf(role, soonestReturn);
}

// Near friends, if there are any, and not far from the fight: neither into the next bolt nor to the end of the world.
Vec Combat::wayBack(const Role& role) {
	constexpr float inPeace = 650, beside = 320;
	// Groups count from 1. Group 0 shares the first home, and numbers beyond the last begin again.
	auto& home = match.arena.spawns[size_t(std::max(0, role.who.group - 1)) % match.arena.spawns.size()];
	std::vector<const Role*> friends;
	for (auto& other : match.roles)
		if (other.get() != &role && other->isAlive() && !other->isGone && match.areFriends(*other, role))
			friends.push_back(other.get());
	Vec best = home.front();
	float least = 1e6;
	// Of twelve random places it keeps the one whose nearest enemy is closest to 650 away. Without
	// enemies the first place wins, as 1e6 - 650 is still below least. If all lie in traps, the
	// front of the home remains.
	for (int tries = 0; tries < 12; ++tries) {
		Vec place = home[size_t(match.pick(int(home.size())))];
		if (!friends.empty())
			place = friends[size_t(match.pick(int(friends.size())))]->middle() +
			        Vec {beside, 0}.turned(match.chance() * 6.28f);
		place = match.arena.freeNear(place);
		if (match.arena.isTrap(place)) continue;
		float nearest = 1e6;
		for (auto& other : match.roles)
			if (other->isAlive() && !other->isGone && !match.areFriends(*other, role))
				nearest = std::min(nearest, distance(other->middle(), place));
		if (float off = std::abs(nearest - inPeace); off < least) {
			least = off;
			best = place;
		}
	}
	return match.arena.freeNear(best);
}

void Combat::revive(Role& role) {
	// wayBack gives the middle of the body, while at is the mage's own place.
	role.at = wayBack(role) - toMiddle;
	role.way = {};
	role.buffs.clear();
	role.speed = speedOf(role);
	role.hp = role.maxHp;
	role.spirit = float(role.maxSpirit);
	role.stride = 400;
	role.invincibleUntil = match.now + guarded;
	match.tell(Record(role.id, Command::Revive).place(role.at));
	numbers(role);  // it may have learnt something on the ground
	// Comes last, or the clearing above would take away the buff it gives.
	setOut(role);
}

void Combat::setOut(Role& role) {
	if (auto* buff = match.rules.buff(role.book, 1);
	    buff && (buff->kind == Rules::Swift || buff->kind == Rules::Guarded || buff->kind == Rules::Hidden))
		this->buff(role, role.id, *buff);
	// In the Cabin the spells do the talking. Elsewhere only a passive skill or a talent has one ready.
	constexpr int spareSpell = 6;
	bool hasSpare =
	    match.plan.type == GhostCabin || (role.bonus.sleeve > 0 && match.chance() * 100 < role.bonus.sleeve);
	// The passive's row sets uses and level for everybody, even for those who have a spell by
	// talent or by the Cabin. Owning the passive only decides whether there is one.
	std::vector<int> spare {1, 1};  // uses, level
	for (auto& [id, passive] : match.rules.passives)
		if (passive.type == spareSpell) {
			spare = numbersIn(passive.power, ',');
			hasSpare |= std::ranges::count(role.passives, id) > 0;
		}
	if (!hasSpare || spare.size() < 2) return;
	role.spell = std::next(match.rules.altars.begin(), match.pick(int(match.rules.altars.size())))->second;
	role.uses = spare[0];
	role.spellLevel = spare[1];
	numbers(role, role.spell);
}

// Whoever is left in peace for a while gets better.
void Combat::breathe(Role& role) {
	if (role.hp >= role.maxHp || match.now < role.lastHurt + peace || match.now < role.nextBreath) return;
	role.nextBreath = match.now + breath;
	int percent = role.book == healingBuff ? 8 : 4;
	// Of 1000 hp, 4 percent is 40, and a recovery bonus of 50 makes it 60.
	float better = float(role.maxHp * percent) / 100 * (100 + role.bonus.recovery) / 100;
	role.hp = std::min(role.maxHp, role.hp + int(better));
	numbers(role);
}

void Combat::buff(Role& role, int by, const Rules::Buff& buff, int spell, Vec push) {
	if (!role.isAlive()) return;
	bool holds = buff.kind == Rules::Frozen || buff.kind == Rules::Bound || buff.kind == Rules::Pushed;
	// Only the same kind is refused, so somebody frozen can still be bound.
	if (holds && (role.isInvincible || role.buffOf(buff.kind))) return;  // nobody is held for ever
	float percent = 100;
	// The caster's bonus lengthens spells only. With effects of 20 and a freedom of 30, a freeze
	// of 2000 ms lasts 90 percent, 1800.
	if (Role* from = match.role(by); from && spell) percent += from->bonus.effects;
	if (buff.kind == Rules::Frozen || buff.kind == Rules::Bound) percent -= role.bonus.freedom;
	Time until = match.now + Time(float(buff.lasts) * percent / 100);
	ActiveBuff news {buff.id, buff.kind, buff.power, until, by, push, match.now + 1000, buff.level};
	if (auto same = std::ranges::find(role.buffs, buff.id, &ActiveBuff::id); same != role.buffs.end()) {
		// Of two that come together, the stronger one as long as either lasts.
		news.until = until = std::max(until, same->until);
		// Keeps the old time of the bite, or renewing a burn again and again would put it off.
		news.nextBite = same->nextBite;
		if (news.power < same->power)
			same->until = until;
		else
			*same = news;
	} else
		role.buffs.push_back(news);
	Record record(by, Command::Buff);
	record.two(role.id).one(spell).one(buff.id).two(role.hp).time(until);
	// The direction stands between time and level, and only in the record of a push.
	if (buff.id == pushBuff) record.direction(push);
	match.tell(record.one(buff.level));
	// After the record is sent, since cleanse tells again which good buffs go on.
	if (buff.kind == Rules::Cleansed) cleanse(role);
	if (buff.kind == Rules::Hidden) show(role, Secret);
	if (buff.kind == Rules::Swift || buff.kind == Rules::Slow) {
		role.speed = speedOf(role);
		numbers(role);
	}
}

// The end is a time of the match, not a duration, so telling it twice prolongs nothing.
static Record reminderOf(const Role& role, const ActiveBuff& buff) {
	return Record(buff.from, Command::Buff)
	    .two(role.id)
	    .one(0)
	    .one(buff.id)
	    .two(role.hp)
	    .time(buff.until)
	    .one(buff.level);
}

void Combat::remind(const Role& client) {
	for (auto& role : match.roles)
		for (auto& buff : role->buffs)
			if (!role->isGone && buff.id != pushBuff)  // a push is over in a moment
				match.tellOnly(client, reminderOf(*role, buff));
}

void Combat::heal(Role& role, int by, int points, int spell, int level) {
	if (!role.isAlive()) return;
	// Raised first, because the buff's record carries the new hp to the clients.
	role.hp = std::min(role.maxHp, role.hp + points);
	if (auto* healing = match.rules.buff(healingBuff, level)) buff(role, by, *healing, spell);
}

// Clients have dropped the good ones, too.
void Combat::cleanse(Role& role) {
	std::erase_if(role.buffs, isBad);
	for (auto& buff : role.buffs)
		if (buff.kind != Rules::Cleansed) match.tell(reminderOf(role, buff));
	// A slow may have been among those erased.
	role.speed = speedOf(role);
	numbers(role);
}

}  // namespace duel
