/*
 * Runs what belongs to the map: boxes that break into crystals and items, stages that hand out
 * spells, and traps, grass and paint. Calls for a role check distance and life where it matters,
 * then change the role and tell the others. step() refills stages and boxes on timers, acts for
 * bots through the same takeSpell(), takeItem() and enter() that take a role's requests, and then
 * applies traps and grass. prepare() has to come first, since it fills the stages and sets the
 * time for the first new boxes.
 */
#include "devserver/match/ground.h"

#include "devserver/match/match.h"

namespace duel {

namespace {
constexpr int boxesEvery = 30000, boxesAtOnce = 3;
constexpr int crateWorth = 80, chestWorth = 160;
constexpr int trapDamage = 18, trapEvery = 600;
constexpr int paintTime = 30000;
constexpr float reach = 260;  // for what a client says it touches

// The order matters: drop() takes everything from Lantern on as reserved for LastLight.
enum ItemType { Bun = 1, Fizz, Socks, Umbrella, Lantern, Whistle };
}  // namespace

void Ground::prepare() {
	for (auto& [id, build] : match.arena.builds) {
		if (build.type == Build::Stage) stages[id] = randomAltar();
		// A box that comes without hit points gets some, so that it takes hits to break it.
		if (build.isBox() && !build.hp) build.hp = 60;
	}
	nextBoxes = match.begin + boxesEvery;
}

// Draws by weight. With odds of 50, 30 and 20, a luck of 60 leaves 10 after the first and falls
// below zero at the second, which is taken.
int Ground::randomAltar() {
	int all = 0;
	for (auto& [altar, odds] : match.rules.altarOdds) all += odds;
	int luck = match.pick(all);
	for (auto& [altar, odds] : match.rules.altarOdds)
		if ((luck -= odds) < 0) return altar;
	return match.rules.altarOdds.front().first;
}

void Ground::step(int) {
	refillStages();
	if (match.now >= nextBoxes) refreshBoxes();
	if (match.now >= nextLook) lookForBots();
	for (auto& role : match.roles) {
		if (!role->isAlive()) continue;
		// However many traps a role stands in, one bites at a time, every 600 ms. A bonus of 25
		// turns 18 into 13.5, cut to 13.
		if (!role->traps.empty() && match.now >= role->nextTrapBite) {
			role->nextTrapBite = match.now + trapEvery;
			match.combat.hurt(*role->traps.begin(), *role, int(trapDamage * (100 - role->bonus.traps) / 100), 0);
		}
		// Grass hides whoever keeps quiet in it.
		if (!role->grass.empty()) match.combat.show(*role, match.now < role->seenUntil ? Shown : Secret);
	}
}

// --- boxes ---

void Ground::refreshBoxes() {
	nextBoxes = match.now + boxesEvery;
	auto boxes =
	    std::ranges::count_if(match.arena.builds, [](auto& entry) { return entry.second.type == Build::Chest; });
	Record record(0, Command::NewBoxes);
	int added = 0;
	// Adds up to three chests while fewer than 14 stand, so 12 standing leave room for two. The
	// limit on tries ends the search on a crowded map.
	for (int tries = 0; tries < 40 && added < boxesAtOnce && boxes + added < 14; ++tries) {
		Build box = match.arena.buildOf(match.arena.boxKind);
		// The kind is the same at each try, so an arena whose box kind isn't a chest gets no new
		// ones at all.
		if (box.type != Build::Chest) return;
		box.x = 1 + match.pick(int(match.arena.width / Arena::cell) - 2);
		box.y = 1 + match.pick(int(match.arena.height / Arena::cell) - 2);
		// Keeps new chests clear of the boss, the roles and whatever is already built, so that
		// none appears on top of somebody.
		auto isNear = [&](Vec place) { return distance(place, box.middle()) < 130; };
		if (!match.arena.isFree(box.middle()) || isNear(match.boss.middle())) continue;
		if (std::ranges::any_of(match.roles, [&](auto& role) { return isNear(role->middle()); })) continue;
		if (std::ranges::any_of(match.arena.builds, [&](auto& entry) { return isNear(entry.second.middle()); }))
			continue;
		box.id = ++lastBox;
		box.hp = match.rules.watchNum("baoXiangHP", 120);
		match.arena.add(box);
		newBoxes.push_back(box.id);
		record.two(box.id).one(box.x).one(box.y);
		++added;
	}
	if (added) match.tell(record.alone());
}

void Ground::hitBox(Role& role, int id) {
	auto found = match.arena.builds.find(id);
	if (found == match.arena.builds.end() || !found->second.isBox()) return;
	Build& box = found->second;
	// Held at zero, which is both what clients are told and the sign that the box is broken.
	box.hp = std::max(0, box.hp - match.combat.attackOf(role));
	match.tell(Record(role.id, Command::Hurt).two(id).two(box.hp).one(0).one(Spells::bolt));
	if (box.hp) return;
	++role.boxes;
	++role.deeds["crate"];
	match.growth.progress(role, Growth::BrokeBox);
	// A crate with a bonus of 15 is worth 92, rounded to 90, and so falls apart into nine tens.
	float worth = float(box.type == Build::Chest ? chestWorth : crateWorth) * (100 + role.bonus.boxes) / 100;
	match.crystals.drop(id, box.at(), int(std::lround(worth / 10)) * 10, 0);  // without small change
	drop(box);
	// An id that isn't among the new boxes belongs to the map itself and is noted as broken. `box`
	// refers into the arena's builds, so removing it comes last.
	if (std::erase(newBoxes, id) == 0) brokenBoxes.push_back(id);
	match.arena.remove(id);
}

void Ground::drop(const Build& box) {
	bool isLast = match.plan.type == LastLight;
	// Outside LastLight about four boxes in ten hold an item, if chance() is even between 0 and 1.
	// In LastLight each one does.
	if (!isLast && match.chance() > 0.4f) return;
	std::vector<int> kinds;
	for (auto& [goods, item] : match.rules.items)
		if (isLast || item.type < Lantern) kinds.push_back(goods);
	if (kinds.empty()) return;
	int goods = kinds[size_t(match.pick(int(kinds.size())))], seed = match.pick(200);
	// Clients are sent the seed and not the place, so this has to match how they work it out. A
	// seed of 100 means 50 degrees.
	float turn = float(seed) * 3.14f / 360;
	items[++lastItem] = {goods, 1, box.at() + Vec {std::cos(turn), std::sin(turn)} * 75};
	match.tell(Record(box.id, Command::BoxItem).one(seed).two(lastItem).one(goods).one(1).alone());
}

void Ground::takeItem(Role& role, int id) {
	auto found = items.find(id);
	if (found == items.end() || !role.isAlive() || distance(found->second.at, role.middle()) > reach) return;
	// Copied, because erasing ends the entry. It is gone before use(), so nobody else can take it.
	Item item = found->second;
	items.erase(found);
	match.tell(Record(role.id, Command::ItemTaken).two(id).alone());
	use(role, item);
}

void Ground::use(Role& role, const Item& item) {
	role.items[item.goods] += item.count;
	auto& kind = match.rules.items.at(item.goods);
	switch (kind.type) {
		case Bun:
			// The power is a percentage of the maximum: 30 with 200 hit points heals 60.
			return match.combat.heal(role, role.id, role.maxHp * kind.power / 100, 0, 1);
		case Fizz:
			role.spirit = std::min(float(role.maxSpirit), role.spirit + float(role.maxSpirit * kind.power) / 100);
			return match.combat.numbers(role);
		case Socks:
			if (auto* swift = match.rules.buff(Rules::Swift, 2)) match.combat.buff(role, role.id, *swift);
			return;
		case Umbrella:
			role.hasUmbrella = true;
			return;
		case Lantern:
			++role.lanterns;
			return;
		case Whistle:
			// Foes within 900 can't hide in grass for five seconds, since step() checks seenUntil.
			for (auto& other : match.roles)
				if (!match.areFriends(*other, role) && distance(other->at, role.at) < 900)
					other->seenUntil = match.now + 5000;
	}
}

// --- magic stages ---

bool Ground::takeSpell(Role& role, int stage) {
	auto found = stages.find(stage);
	auto build = match.arena.builds.find(stage);
	if (found == stages.end() || build == match.arena.builds.end() || !role.isAlive()) return false;
	if (distance(build->second.middle(), role.middle()) > reach) return false;
	int id = match.rules.altars.at(found->second);
	auto* spell = match.rules.spell(id);
	if (!spell) return false;
	// Has to be worked out before the spell and its uses are replaced. The same spell taken again
	// while uses are left goes up a level, to 3 at most; a different or spent one starts at 1.
	role.spellLevel = role.spell == id && role.uses > 0 ? std::min(3, role.spellLevel + 1) : 1;
	role.spell = id;
	role.uses = spell->uses + role.bonus.uses;
	stages.erase(found);
	// Starts the wait after which refillStages() puts something new there.
	emptySince[stage] = match.now;
	match.push("syncStatus",
	           {{"type", 6}, {"info", Json {{"magic", std::to_string(stage)}, {"uid", role.who.uid}}.dump()}});
	return true;
}

void Ground::refillStages() {
	Json filled = Json::object();
	// In milliseconds. In GhostCabin the wait is 40 percent of the usual: 10 seconds become 4.
	int empty = match.rules.altarSeconds(match.plan.type) * (match.plan.type == GhostCabin ? 400 : 1000);
	// Whatever is due is refilled and dropped from the waiting list in one pass, and a single
	// message covers all of it.
	std::erase_if(emptySince, [&](auto& entry) {
		if (match.now - entry.second < empty) return false;
		filled[std::to_string(entry.first)] = stages[entry.first] = randomAltar();
		return true;
	});
	if (!filled.empty()) match.push("items", {{"type", 3}, {"addMagic", filled.dump()}});
}

// --- traps, grass, paint ---

void Ground::enter(Role& role, int id, bool isIn) {
	auto found = match.arena.builds.find(id);
	if (found == match.arena.builds.end() || !role.isAlive()) return;
	const Build& build = found->second;
	// Distance is checked on the way in but not on the way out, so a role that has been moved far
	// off can still leave.
	if (isIn && distance(build.middle(), role.feet()) > std::max(build.w, build.h) + reach) return;
	auto& inside = build.type == Build::Trap ? role.traps : role.grass;
	if (isIn)
		inside.insert(id);
	else if (inside.erase(id) && &inside == &role.grass && inside.empty() && !role.buffOf(Rules::Hidden))
		match.combat.show(role, Shown);
}

// What their clients would notice for them.
void Ground::lookForBots() {
	nextLook = match.now + 200;
	for (auto& role : match.roles) {
		if (!role->isBot || !role->isAlive()) continue;
		Vec feet = role->feet();
		for (auto& [id, build] : match.arena.builds) {
			if (build.type != Build::Trap && build.type != Build::Grass) continue;
			bool isIn = build.holds(feet);
			// Calls enter() just when something has changed, not at every look.
			if (isIn != (role->traps.contains(id) || role->grass.contains(id))) enter(*role, id, isIn);
		}
		for (auto& [stage, altar] : stages)
			if (distance(match.arena.builds[stage].middle(), role->middle()) < 70 && role->uses < 1) {
				// Taking a spell erases from `stages`, so the loop has to end here. The same goes
				// for items below.
				takeSpell(*role, stage);
				break;
			}
		for (auto& [item, lying] : items)
			if (distance(lying.at, role->middle()) < 70) {
				takeItem(*role, item);
				break;
			}
	}
}

void Ground::paint(Role& role) {
	auto& marks = paints.get_ref<Json::array_t&>();
	// Old marks go when somebody paints again, not on a timer, so expired ones can stay in the
	// list until then.
	std::erase_if(marks, [&](auto& mark) { return mark["time"] < match.now; });
	Json mark {{"uid", role.who.uid},
	           {"x", int(role.at.x * 100)},
	           {"y", int(role.at.y * 100)},
	           {"time", match.now + paintTime}};
	paints.push_back(mark);
	match.push("items", {{"type", 6}, {"footprint", mark.dump()}});
}

}  // namespace duel
