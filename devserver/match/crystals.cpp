/*
 * Keeps what lies around by id and turns it into score for whoever picks it up. The first
 * scattering, drops and mine nuggets all land in `lying`, with ids that run on from lastId.
 * Messages about drops carry a seed and the last id instead of positions, so that clients work out
 * the same ids and spots. step() pays for hits, lets bots gather, and opens and spills the mines.
 */
#include "devserver/match/crystals.h"

#include "devserver/match/match.h"

namespace duel {

namespace {
constexpr float reachTolerance = 150;  // a client's mage is a little further on than the server knows
constexpr int mineEvery = 15000, spillAfter = 900;
constexpr int gatherEvery = 300;
constexpr int flame = 20;  // what it counts for by itself
}  // namespace

float Crystals::reachOf(const Role& role) const {
	return float(match.rules.num("ciXi", 200)) + role.bonus.magnet;
}

void Crystals::scatter(int count) {
	// A blocked spot uses up its turn as well, so fewer than `count` may end up lying there.
	while (count-- > 0) {
		Vec at {match.chance() * match.arena.width, match.chance() * match.arena.height};
		if (!match.arena.isFree(at)) continue;
		float luck = match.chance();
		lying[++lastId] = {at, luck < 0.6f ? 5 : luck < 0.93f ? 10 : 40};
	}
	nextMine = match.begin + mineEvery / 2;
}

// Splits the value into hundreds, tens and ones: 163 becomes 1 + 6 + 3 = 10 crystals, with ids in
// that order, whose scores add up to 163 again.
void Crystals::place(Vec from, int value, int seed, int flames, float radius) {
	int hundreds = value / 100, tens = value % 100 / 10, all = hundreds + tens + value % 10;
	for (int i = 1; i <= all; ++i) {
		// The seed counts in half degrees: 36 sets neighbours 18 degrees apart. The rounded 3.14
		// is part of the rule shared with clients, so another value here would move crystals away
		// from where they are seen.
		float turn = float(seed * i) * 3.14f / 360;
		lying[++lastId] = {from + Vec {std::cos(turn), std::sin(turn)} * radius, i <= hundreds          ? 100
		                                                                         : i <= hundreds + tens ? 10
		                                                                                                : 1};
	}
	while (flames-- > 0) lying[++lastId] = {from + toFeet, flame, true};
}

void Crystals::drop(int from, Vec at, int value, int flames, float radius) {
	// Ten points of the circle or so: neither all in one place nor a heap.
	int seed = 36 + match.pick(30);
	// Has to go out before place(), which raises the lastId that clients count on from.
	match.tell(Record(from, Command::Crystals)
	               .one(1)
	               .two(0)
	               .two(0)
	               .one(0)
	               .one(0)
	               .one(seed)
	               .two(lastId)
	               .two(value)
	               .one(flames));
	place(at, value, seed, flames, radius);
}

void Crystals::dropFrom(Role& role, int value, int flames) {
	int seed = 36 + match.pick(30);
	match.tell(Record(role.id, Command::Crystals)
	               .one(1)
	               .two(role.score)
	               .two(role.maxHp)
	               .one(role.maxSpirit)
	               .one(role.speed)
	               .one(seed)
	               .two(lastId)
	               .two(value)
	               .one(flames));
	place(role.at, value, seed, flames, 75);
}

bool Crystals::pick(Role& role, const std::vector<int>& ids) {
	std::vector<int> got;
	int score = 0;
	bool isRefilled = false;
	if (!role.isAlive()) return false;
	// An id that no longer lies there is skipped: the first to ask gets the crystal, and an id
	// sent twice counts once.
	for (int id : ids) {
		auto found = lying.find(id);
		if (found == lying.end() || distance(found->second.at, role.middle()) > reachOf(role) + reachTolerance)
			continue;
		score += found->second.score + int(role.bonus.crystal);
		// Without a spell in hand a flame still gives its score, but raises nothing.
		if (found->second.isFlame && role.uses > 0) {
			role.spellLevel = std::min(3, role.spellLevel + 1);
			role.uses = 5;
			isRefilled = true;
		}
		lying.erase(found);
		got.push_back(id);
		match.growth.progress(role, Growth::Gathered);
	}
	if (got.empty()) return false;
	role.crystals += int(got.size());
	role.deeds["crystal"] += int(got.size());
	role.deeds["points"] += score;
	earn(role, score, got);
	// One bonus counts per call, the other per crystal: 5 and 2 with three crystals heal 5 + 3 * 2
	// = 11. earn() has run by now, so the limit is the maxHp after any growth.
	int healing = int(role.bonus.breakfast) + int(role.bonus.thumb) * int(got.size());
	if (healing > 0 && role.hp < role.maxHp) {
		role.hp = std::min(role.maxHp, role.hp + healing);
		match.combat.numbers(role);
	}
	return isRefilled;
}

void Crystals::earn(Role& role, int score, const std::vector<int>& ids) {
	bool grown = match.growth.gain(role, score);
	Record record(role.id, Command::Crystals);
	record.one(grown ? 3 : 2).two(role.score);
	if (grown) record.two(role.maxHp).one(role.maxSpirit).one(role.speed);
	for (int id : ids) record.two(id);
	match.tell(record.alone());
}

void Crystals::payForHits() {
	// What is owed is cleared before the check for life, so the dead lose it.
	for (auto& role : match.roles)
		if (int points = std::exchange(role->owed, 0); points && role->isAlive()) earn(*role, points, {});
}

void Crystals::step(int) {
	// gatherForBots() sets the next time for both calls.
	if (match.now >= nextGathering) {
		payForHits();
		gatherForBots();
	}
	if (spillAt && match.now >= spillAt) {
		spillAt = 0;
		// Nuggets have fixed offsets from this lastId. It must stay put until all are placed, then
		// moves to the highest id used so that later ones don't collide.
		match.tell(Record(0, Command::Crystals).one(4).two(lastId));
		int last = lastId;
		for (auto& nugget : match.rules.mine) {
			lying[lastId + nugget.id] = {mineAt + Vec {nugget.x, nugget.y}, nugget.score};
			last = std::max(last, lastId + nugget.id);
		}
		lastId = last;
	}
	if (match.now >= nextMine && match.now < match.end - 5000) openMine();
}

void Crystals::openMine() {
	// 15 seconds, or 22.5 with fewer than seven roles.
	nextMine = match.now + mineEvery + (match.roles.size() < 7 ? mineEvery / 2 : 0);
	mineAt = match.arena.mines[mine++ % match.arena.mines.size()];
	constexpr int aMine = 5;
	match.tell(Record(0, Command::Count).one(aMine).place(mineAt));
	spillAt = match.now + spillAfter;
}

void Crystals::gatherForBots() {
	nextGathering = match.now + gatherEvery;
	std::vector<int> near;
	for (auto& role : match.roles) {
		if (!role->isBot || !role->isAlive()) continue;
		// Collected first, because pick() erases from `lying` and would upset a loop over it.
		near.clear();
		Vec middle = role->middle();
		float reach = reachOf(*role) * 0.55f;  // bots leave some for the others
		for (auto& [id, crystal] : lying)
			if (std::abs(crystal.at.x - middle.x) < reach && distance(crystal.at, middle) < reach) near.push_back(id);
		if (!near.empty()) pick(*role, near);
	}
}

}  // namespace duel
