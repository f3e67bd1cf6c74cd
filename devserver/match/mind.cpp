/*
 * Plays one bot. In step() a push overrides everything, and one that cannot move stands still;
 * otherwise think() chooses a goal now and then, shoot() uses the hands, steer() turns the goal
 * into a direction, walk() moves the role and tell() announces it. The weigh functions propose
 * goals, and the one with the highest worth stays in best. weighEnemies() has to run first,
 * because it sets the threat on which the hunt, the map and the spells depend. Temper shifts what
 * things are worth, skill how well it aims and dodges.
 */
#include "devserver/match/mind.h"

#include "devserver/match/match.h"

namespace duel {

namespace {
constexpr float sight = 850;
constexpr float boltRange = 470;
constexpr int swing = 320;  // ms that a mage stands still to attack

// The setting is for those whom a player has against him; his own side plays as ever. Without a setting they are a
// little weaker, the fewer the more, so that he makes the difference and not the dice.
float skillOf(const MatchPlan& plan, int group) {
	constexpr float usual = 0.5f;
	constexpr std::array bySetting = {usual, 0.1f, 0.35f, 0.8f};
	bool hasPlayers = false, helpsOne = false;
	int friends = 0;
	for (auto& fighter : plan.fighters) {
		hasPlayers |= !fighter.isBot;
		helpsOne |= !fighter.isBot && fighter.group == group;
		friends += fighter.group == group;
	}
	// The setting counts for neither a match of bots alone nor the side that has a player.
	if (!hasPlayers || helpsOne) return usual;
	// Settings above 3 count as 3: 1 gives 0.1, 2 gives 0.35, 3 gives 0.8.
	if (plan.hard > 0) return bySetting[size_t(std::min(plan.hard, 3))];
	// One or two fighters in the group lose the full 0.2 and get 0.3; three lose 1.8 / 10 and get
	// 0.32; five lose about 0.07 and get 0.43.
	return usual - std::min(0.2f, 1.8f / float(friends * friends + 1));
}
}  // namespace

Mind::Mind(Match& match, Role& self) : match(match), self(self) {
	auto hero = match.rules.heroes.find(self.who.skin);
	temper = temperOf(hero == match.rules.heroes.end() ? 0 : hero->second);
	skill = skillOf(match.plan, self.who.group) + (match.chance() - 0.5f) * 0.25f;
	// In somebody's first duels his friends know what they do, and the others dawdle.
	float best = match.hasPlayer(self.who.group) ? 1.f : 0.f;
	// A blend: gentleness 0 changes nothing, 1 replaces skill by best. At 0.5 a skill of 0.3
	// becomes 0.65 beside a player and 0.15 against him.
	skill += (best - skill) * match.gentleness;
	temper.greedy += (best - temper.greedy) * match.gentleness;
}

void Mind::wakeUp() {
	goal = {};
	way.clear();
	told = {};
	// Makes the next step() think at once. The old path led from the place of death, and with told
	// back at nothing the first step is news for the clients.
	nextThought = 0;
}

void Mind::hurtBy(int id) {
	// A later hit that wins the roll replaces the older grudge. weighEnemies() then finds that
	// enemy more attractive.
	if (match.chance() < 0.3f + temper.vengeful * 0.5f) grudge = id;
	nextThought = std::min(nextThought, match.now + 150);  // nobody is quicker than that
}

void Mind::step(int ms) {
	// While pushed it neither thinks nor shoots; power is the distance for each ms.
	if (auto* pushed = self.buffOf(Rules::Pushed)) return tell(walk(pushed->push, pushed->power * float(ms)));
	if (!match.combat.canMove(self)) return tell({});
	if (match.now >= nextThought) {
		nextThought = match.now + 220 + match.pick(160);
		think();
	}
	shoot();
	// The pause after an attack or a spell counts as wishing to stand, so it doesn't look like
	// being stuck further down.
	Vec wish = match.now < standsUntil ? Vec() : steer();
	// speed is per second: 250 in a step of 40 ms makes 10.
	Vec walked = walk(wish, float(self.speed * ms) / 1000);
	// Blocked altogether: circle the other way and have walkTo() search a new path.
	if (wish != Vec() && walked == Vec()) {
		side = -side;
		nextWay = 0;
	}
	tell(walked);
	// Whoever gets nowhere changes plans.
	if (distance(stuckAt, self.at) > 25 || wish == Vec()) {
		stuckAt = self.at;
		stuckSince = match.now;
	} else if (match.now - stuckSince > 900) {
		stuckSince = match.now;
		way.clear();
		goal = {Goal::Wander, 0,
		        match.arena.freeNear(self.middle() + Vec {match.chance() - 0.5f, match.chance() - 0.5f} * 700), 0.9f};
		// Without this delay think() could go straight back to the goal that got it stuck. A hit
		// still shortens it through hurtBy().
		nextThought = match.now + 700;
	}
}

// --- looking and deciding ---

bool Mind::sees(const Role& other) const {
	if (!other.isAlive() || other.isGone || match.areFriends(other, self)) return false;
	float far = distance(other.at, self.at);
	// Whoever is Secret is noticed only from close by.
	return far < (other.visible == Secret ? 170 : sight);
}

float Mind::strength(const Role& role) const {
	float own = 0;
	for (auto& other : match.roles)
		if (other->isAlive() && match.areFriends(*other, role)) {
			float far = distance(other->at, role.at);
			// Health times attack, in full for the role itself and at 0.6 for friends within 550.
			// 1000 hp with attack 50 count 50000, and the same friend beside it adds 30000.
			if (far < 550) own += float(other->hp * match.combat.attackOf(*other)) * (other.get() == &role ? 1 : 0.6f);
		}
	return own;
}

float Mind::oddsAgainst(const Role& enemy) const {
	float mine = strength(self), theirs = strength(enemy);
	// From 0 to 1, with 0.5 for an even fight. The lower limit of 1 prevents a division by zero
	// when neither side has any strength.
	return mine / std::max(1.f, mine + theirs);
}

void Mind::think() {
	best = {};
	// The fallback when no proposal is worth more than 0.05: wander on to the old place while it
	// is over 120 away, otherwise to a mine picked at random. That needs at least one mine in the
	// arena.
	best.worth = 0.05f;
	best.at = goal.kind == Goal::Wander && goal.at != Vec() && distance(goal.at, self.middle()) > 120
	              ? goal.at
	              : match.arena.mines[size_t(match.pick(int(match.arena.mines.size())))];
	threat = nullptr;
	weighEnemies();
	weighLastRival();
	if (!threat) weighHunt();
	weighCrystals();
	weighMap();
	// The path survives as long as the goal is the same, even if its place has moved; walkTo()
	// notices when it has moved too far.
	if (best.kind != goal.kind || best.id != goal.id) {
		way.clear();
		nextWay = 0;
	}
	goal = best;
	if (self.uses > 0) useSpell(threat);
}

void Mind::weighEnemies() {
	float nearest = sight;
	for (auto& enemy : match.roles) {
		if (!sees(*enemy)) continue;
		float far = distance(enemy->at, self.at);
		if (far < nearest) {
			nearest = far;
			threat = enemy.get();
		}
		float odds = oddsAgainst(*enemy);
		// Boldness lowers the odds it asks for. With bold 0.5, even odds and an enemy 180 away:
		// 0.9 + 0.05 * 2.2 - 0.2 = 0.81.
		float worth = 0.9f + (odds - 0.56f + 0.22f * temper.bold) * 2.2f - far / 900;
		if (enemy->hp < enemy->maxHp * 2 / 5) worth += 0.35f;
		worth += 0.6f * itch();
		if (enemy->id == grudge) worth += 0.6f * temper.vengeful;
		if (match.now < enemy->invincibleUntil) worth -= 0.8f;
		if (goal.kind == Goal::Fight && goal.id == enemy->id) worth += 0.25f;  // has begun it
		// Counts everybody else who looks at this enemy. One of them is free, three take off 0.5.
		int others = 0;
		for (auto& other : match.roles) others += other->lookAt == enemy->id && other.get() != &self;
		if (others > 1) worth -= 0.25f * float(others - 1);  // nobody likes a queue
		// Nor to be beaten by the same mage again; the one whom nobody has stopped is everybody's business.
		constexpr int mercy = 25000;
		if (enemy->killedBy == self.id && match.now < enemy->diedAt + mercy) worth -= 0.5f;
		// Streaks count up to 5, so this moves the worth by 0.6 at most, in either direction.
		worth += 0.12f * float(std::min(enemy->streak, 5) - std::min(self.streak, 5));
		weigh({Goal::Fight, enemy->id, enemy->middle(), worth});
	}
	if (!threat || nearest > 560) return;
	float health = float(self.hp) / float(self.maxHp), fear = 0.45f - 0.2f * temper.bold;
	// Flight begins at fear but ends only 0.15 above it, or it would waver between running and
	// fighting. With bold 0.5 that is 0.35 and 0.5 of its health.
	if (health > fear && !(goal.kind == Goal::Flee && health < fear + 0.15f)) return;
	if (oddsAgainst(*threat) > 0.6f) return;
	// Away from them, but not into a corner; grass is as good as distance.
	Vec away = (self.middle() - threat->middle()).normalized();
	// Groups count from 1 and spawns from 0. The remainder keeps a high group number, such as 99,
	// within the list.
	Vec home = match.arena.spawns[size_t(std::max(0, self.who.group - 1)) % match.arena.spawns.size()].front();
	Vec refuge = match.arena.freeNear(self.middle() + away * 450 + (home - self.middle()).normalized() * 200);
	if (temper.tricky > 0.4f)
		for (auto& [id, build] : match.arena.builds)
			if (build.type == Build::Grass && distance(build.middle(), self.middle()) < 420 &&
			    away.dot(build.middle() - self.middle()) > 0)
				refuge = build.middle() + (toMiddle - toFeet);
	weigh({Goal::Flee, threat->id, refuge, 2.5f});
}

// The last two of Last Light go for each other from wherever they are, hurt or not, and leave the Snuffer standing:
// neither a map nor a clock helps them to meet.
void Mind::weighLastRival() {
	// Distance doesn't matter here, but a rival who isn't Shown is left out, or the bot would walk
	// towards somebody hidden.
	if (match.plan.type != LastLight || match.standing() > 2 || self.id == Night::snuffer) return;
	for (auto& other : match.roles)
		if (!other->isGone && other->id != Night::snuffer && other.get() != &self && other->visible == Shown)
			weigh({Goal::Fight, other->id, other->middle(), 2});
}

// Nobody comes to a duel to pick crystals only: after a quiet while they go where the noise is.
void Mind::weighHunt() {
	if (self.hp < self.maxHp * 3 / 4) return;
	const Role* nearest = nullptr;
	for (auto& other : match.roles)
		if (other->isAlive() && !other->isGone && other->visible == Shown && !match.areFriends(*other, self) &&
		    (!nearest || distance(other->at, self.at) < distance(nearest->at, self.at)))
			nearest = other.get();
	// Only a Wander, since the enemy is out of sight: it leads there, and weighEnemies() takes
	// over once sees() is true.
	if (nearest) weigh({Goal::Wander, nearest->id, nearest->middle(), 1.3f * itch()});
}

float Mind::itch() const {
	// Seconds since the last fight, the start of the match or its own birth, whichever came last.
	// The first 5 count nothing; with bold 0.5 the itch is 0.5 after 12.5 seconds and full after
	// 20.
	float quiet = float(match.now - std::max(lastFight, std::max(match.begin, self.bornAt))) / 1000;
	return std::clamp((quiet - 5) / (22 - 14 * temper.bold), 0.f, 1.f);
}

void Mind::weighCrystals() {
	Vec middle = self.middle();
	float most = 0;
	Vec there;
	for (auto& [id, crystal] : match.crystals.lying) {
		Vec d = crystal.at - middle;
		if (std::abs(d.x) > 1200 || std::abs(d.y) > 1200) continue;
		// The 250 keeps a crystal underfoot from outweighing everything: a score of 10 is worth
		// 0.1 there and 0.05 at a distance of 250.
		float worth = float(crystal.score + 15) / (d.length() + 250);
		// isFree() is asked last, only about a crystal that would win.
		if (worth > most && match.arena.isFree(crystal.at)) {
			most = worth;
			there = crystal.at;
		}
	}
	// With greedy 0.5 a most of 0.1 becomes 1.05; the cap leaves room for better goals.
	if (most > 0) weigh({Goal::Gather, 0, there, std::min(1.25f, most * (6 + 9 * temper.greedy))});
}

void Mind::weighMap() {
	Vec middle = self.middle();
	bool isQuiet = !threat || distance(threat->at, self.at) > 500;
	// 1 at the place itself, 0.5 at the distance half, 0.25 at three times that.
	auto near = [&](Vec place, float half) { return 1 / (1 + distance(place, middle) / half); };
	for (auto& [id, build] : match.arena.builds) {
		if (build.isBox() && isQuiet)
			weigh({Goal::Break, id, build.target(), (0.75f + 0.5f * temper.greedy) * near(build.middle(), 450)});
		if (build.type == Build::Stage && self.uses < 1 && match.ground.stages.contains(id))
			weigh({Goal::Learn, id, build.middle(), (1.1f + 0.8f * temper.tricky) * near(build.middle(), 700)});
	}
	for (auto& [id, item] : match.ground.items) weigh({Goal::Fetch, id, item.at, 1.3f * near(item.at, 350)});
	if (match.boss.isThere() && self.hp > self.maxHp / 2)
		weigh({Goal::AnnoyBoss, 0, match.boss.middle(), (0.6f + 0.7f * temper.bold) * near(match.boss.middle(), 900)});
}

// --- feet ---

Vec Mind::steer() {
	// A bolt on its way comes before any goal.
	if (Vec aside = dodge(); aside != Vec()) return aside;
	if (goal.kind == Goal::Fight)
		if (Role* enemy = match.role(goal.id); enemy && enemy->isAlive()) return dance(*enemy);
	// flash() may move the role at once, so what follows reads its place anew.
	if (goal.kind == Goal::Flee && threat && distance(threat->at, self.at) < 330)
		flash(self.middle() - threat->middle());
	bool fromAfar = goal.kind == Goal::Break || goal.kind == Goal::AnnoyBoss;
	// 330 is less than the reach that shoot() allows for boxes and the boss, so it can fire from
	// where it stops.
	float enough = fromAfar ? 330 : goal.kind == Goal::Gather ? 60 : 20;
	if (distance(goal.at, self.middle()) < enough &&
	    (!fromAfar || match.arena.canShoot(self.muzzle(), goal.at, goal.id))) {
		if (fromAfar) return circle(goal.at, 300);
		// It has arrived, so it thinks again soon instead of standing about until the usual time.
		nextThought = std::min(nextThought, match.now + 100);
		return {};
	}
	return walkTo(goal.at);
}

Vec Mind::walkTo(Vec place) {
	Vec middle = self.middle();
	// A path is kept for at least 900 ms unless the place moves by more than 140, which spares a
	// search on each step.
	if (match.now >= nextWay || distance(place, wayFor) > 140) {
		nextWay = match.now + 900 + match.pick(500);
		wayFor = place;
		way = match.arena.way(middle, place);
	}
	while (!way.empty() && distance(way.front(), middle) < 16) way.erase(way.begin());
	return way.empty() ? Vec() : (way.front() - middle).normalized();
}

// Around the enemy at the distance of its liking, now to one side, now to the other.
Vec Mind::dance(const Role& enemy) {
	Vec to = enemy.middle() - self.middle();
	// With patient 0.5 it likes 315, well within boltRange.
	float far = to.length(), liking = 265 + 100 * temper.patient;
	// A few steps further than just into sight, or the next one leads out of it again.
	if (far > boltRange || !match.arena.canShoot(self.middle(), enemy.middle())) closesInUntil = match.now + 450;
	if (match.now < closesInUntil && far > 150) return walkTo(enemy.middle());
	// The roll is repeated on each step, hence the small chance.
	if (enemy.hp < match.combat.attackOf(self) * 2 && far > 330 && match.chance() < 0.02f * temper.tricky) flash(to);
	return circle(enemy.middle(), liking);
}

Vec Mind::circle(Vec place, float liking) {
	Vec to = place - self.middle();
	if (match.now >= sideUntil) {
		sideUntil = match.now + 700 + match.pick(1100);
		side = match.chance() < 0.5f ? -1.f : 1.f;
	}
	// Full speed in or out from 120 off the liking, less when nearer: 60 too far gives 0.5, mixed
	// with 0.8 to the side.
	float closer = std::clamp((to.length() - liking) / 120, -1.f, 1.f);
	auto stepTo = [&] { return (to.normalized() * closer + to.normalized().across() * (side * 0.8f)).normalized(); };
	auto endsBadly = [&] { return match.arena.isTrap(self.middle() + stepTo() * 40); };
	// endsBadly() reads side anew on each call, so the second one tests the other way round. Who
	// already stands in a trap isn't held back, or it might never get out.
	if (endsBadly() && self.traps.empty()) {
		side = -side;
		sideUntil = match.now + 600;
		if (endsBadly()) return {};
	}
	return stepTo();
}

// Out of the way of a bolt, if it is noticed.
Vec Mind::dodge() {
	if (match.now < dodgesUntil) return dodges;
	for (auto& effect : match.spells.active()) {
		if (!effect.spell->flies || effect.left <= 0 || match.now > effect.from + 500) continue;
		Role* owner = match.role(effect.owner);
		if (!owner || match.areFriends(*owner, self)) continue;
		// A judged effect has its place reckoned from origin, way and time; for others the stored
		// place is used.
		Vec at = effect.isJudged
		             ? effect.origin + effect.way * (effect.spell->speed * float(match.now - effect.from) / 1000)
		             : effect.at;
		Vec to = self.middle() - at;
		float ahead = to.dot(effect.way), beside = to.dot(effect.way.across());
		// ahead is measured along the bolt's way, beside across it. A bolt 200 off whose line
		// passes at 30 is a danger; below 60 it is too late, and beyond 55 to the side it misses.
		if (ahead < 60 || ahead > 300 || std::abs(beside) > 55) continue;
		// Rolled again on each step while the bolt is in that window, so slow bolts are noticed
		// more easily. Skill 0.5 gives a limit of 0.21.
		if (match.chance() > 0.1f + 0.22f * skill) continue;
		// To the side on which it already is, the shorter way off the line.
		dodges = effect.way.across() * (beside >= 0 ? 1.f : -1.f);
		dodgesUntil = match.now + 260;
		if (threat) {  // and on that way, instead of back into the next one
			side = (threat->middle() - self.middle()).across().dot(dodges) >= 0 ? 1.f : -1.f;
			sideUntil = dodgesUntil + 600;
		}
		return dodges;
	}
	return {};
}

// Along walls, when there is one. What is left of the way then: clients show what they are told.
Vec Mind::walk(Vec direction, float far) {
	Vec step = direction * far, middle = self.middle(), from = self.at;
	if (step == Vec()) return {};
	// The whole step first, then its x or its y alone, which makes it slide along a wall. From a
	// place that isn't free any part is allowed, or it could never leave.
	for (Vec part : {step, Vec {step.x, 0}, Vec {0, step.y}})
		if (part != Vec() && (match.arena.isFree(middle + part) || !match.arena.isFree(middle))) {
			self.at.x = std::clamp(from.x + part.x, -4.f, match.arena.width - 76);
			self.at.y = std::clamp(from.y + part.y, -14.f, match.arena.height - 86);
			// As a share of far, so that clients get a direction and not a distance: a full step
			// along (0.6, 0.8) that keeps only its x returns (0.6, 0).
			return (self.at - from) * (1 / far);
		}
	return {};
}

// Clients go on by themselves until they hear something new.
void Mind::tell(Vec direction) {
	int look = goal.kind == Goal::Fight ? goal.id : 0;
	bool isNew = distance(direction, told) > 0.12f || look != toldLook;
	// Standing still is told once, an unchanged walk again after 600 ms.
	if (!isNew && (direction == Vec() || match.now - toldAt < 600)) return;
	told = direction;
	toldLook = look;
	toldAt = match.now;
	self.way = direction;
	self.lookAt = look;
	// aim keeps the last real direction while it stands, because muzzle() and spells without an
	// enemy need one.
	if (direction != Vec()) self.aim = direction;
	match.tell(Record(self.id, Command::Move).direction(direction).place(self.at).two(look));
}

// --- hands ---

void Mind::shoot() {
	if (match.now < nextShot || !match.combat.canAct(self)) return;
	// In a fight only the chosen enemy is shot at; with any other goal, whoever is nearest.
	Role* enemy = goal.kind == Goal::Fight ? match.role(goal.id) : threat;
	if (enemy && sees(*enemy) && distance(enemy->at, self.at) < boltRange) {
		// Being in range is enough to calm itch(), even if shootAt() finds something in the way.
		lastFight = match.now;
		return shootAt(enemy->middle(), enemy->way, float(enemy->speed), 0);
	}
	if (goal.kind == Goal::Break && distance(goal.at, self.middle()) < 400 && match.arena.builds.contains(goal.id))
		return shootAt(goal.at, {}, 0, goal.id);
	if (goal.kind == Goal::AnnoyBoss && match.boss.isThere() && distance(goal.at, self.middle()) < 420)
		return shootAt(goal.at, {}, 0, 0);
}

void Mind::shootAt(Vec place, Vec direction, float speed, int allowed) {
	if (!match.arena.canShoot(self.muzzle(), place, allowed)) return;
	float flight = distance(place, self.muzzle()) / 900;
	// Skill 0.5 leads by 0.65 of what is needed: an enemy 450 away with speed 200 walks 100 during
	// the flight, and the aim goes 65 ahead.
	float lead = 0.35f + 0.6f * skill;
	Vec aim = (place + direction * (speed * flight * lead) - self.muzzle()).normalized();
	std::normal_distribution<float> hand(0, speed > 0 ? 0.2f - 0.13f * skill : 0.03f);
	// When the attack is refused no timer starts, so the next step tries again.
	if (!match.spells.attack(self, aim.turned(hand(match.dice)))) return;
	told = {2, 2};  // the step after it is news again
	standsUntil = match.now + swing;
	// With skill and patience both 0.5 that is 850 ms and the random part.
	nextShot = match.now + int(925 - 400 * skill + 250 * temper.patient) + match.pick(250);
}

void Mind::useSpell(const Role* enemy) {
	const Rules::Spell* spell = match.rules.spell(self.spell);
	if (!spell || match.chance() > 0.25f + 0.4f * temper.tricky) return;
	auto& numbers = spell->at[std::clamp(self.spellLevel, 1, 3)];
	// Without an enemy the huge distance fails the range tests below before enemy is dereferenced,
	// while a healing spell can still be cast.
	float far = enemy ? distance(enemy->middle(), self.middle()) : 1e6f, health = float(self.hp) / float(self.maxHp);
	auto buff = match.rules.buffs.find(numbers.buff);
	bool heals = buff != match.rules.buffs.end() && buff->second.kind == Rules::Healing;
	// The first kind that fits decides, so a healing spell asks only about health.
	bool isGood = heals              ? health < 0.55f
	              : spell->flies     ? far < spell->range * 0.8f && match.arena.canShoot(self.muzzle(), enemy->middle())
	              : spell->range > 0 ? far < spell->range
	              : numbers.radius > 0 ? far < float(numbers.radius) * 1.1f
	                                   : far < 480 && health < 0.85f;
	if (!isGood) return;
	Vec aim = enemy ? (enemy->middle() - self.muzzle()).normalized() : self.aim;
	if (match.spells.cast(self, enemy ? enemy->id : 0, aim)) standsUntil = match.now + swing;
}

void Mind::flash(Vec direction) {
	float cost = float(match.rules.num("xiaoHao_SX", 30));
	// Keeps a reserve: a cost of 30 needs 45 spirit.
	if (self.spirit < cost * 1.5f || match.chance() > 0.08f + 0.2f * temper.tricky) return;
	Vec goal = self.middle() + direction.normalized() * 290;
	if (!match.arena.isFree(goal)) return;
	self.spirit -= cost;
	// goal is where the middle shall be, at is the corner. The path from the old place is of no
	// use afterwards.
	self.at = goal - toMiddle;
	way.clear();
	nextWay = 0;
	match.tell(Record(self.id, Command::Flash).place(self.at).one(0));
}

}  // namespace duel
