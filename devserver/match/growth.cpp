/*
 * Turns what a mage brings along and what it scores into its hp, spirit and speed. Bonuses add up
 * in role.bonus, and measure works the numbers out anew from these and the score, so gain, lose
 * and choose call it after changing one of the two. dress adds to the bonuses instead of setting
 * them, so it has to run once per role. An offer of passives stays open in role.offer until choose
 * takes one of them.
 */
#include "devserver/match/growth.h"

#include "devserver/match/match.h"

namespace duel {

namespace {

// Talents by their item; their third field is how much.
const std::map<int, float Bonus::*> talents = {
    {1001, &Bonus::hp},      {1002, &Bonus::speed},   {1003, &Bonus::spirit},   {1004, &Bonus::atk},
    {100102, &Bonus::flash}, {1006, &Bonus::spells},  {1007, &Bonus::traps},    {1008, &Bonus::recovery},
    {1009, &Bonus::effects}, {1010, &Bonus::crystal}, {1011, &Bonus::defiance}, {1012, &Bonus::revival},
    {1013, &Bonus::freedom}, {1014, &Bonus::guard},   {1015, &Bonus::boxes},    {1016, &Bonus::thumb},
    {1017, &Bonus::sleeve},  {1018, &Bonus::profit},  {1019, &Bonus::hp},
};
// Type 3 isn't here, since dress turns it into one more use and not into an added amount.
const std::map<int, float Bonus::*> pets = {
    {1, &Bonus::hp}, {2, &Bonus::spirit}, {4, &Bonus::speed}, {5, &Bonus::magnet}, {6, &Bonus::crystal},
};
// As awakening numbers them.
constexpr std::array awakenings = {&Bonus::atk, &Bonus::hp, &Bonus::speed, &Bonus::spirit};
// What the client has to know of, too, it does by the same types.
const std::map<int, float Bonus::*> passives = {
    {2, &Bonus::spirit},    {4, &Bonus::hp},     {7, &Bonus::guard},
    {8, &Bonus::breakfast}, {10, &Bonus::flash}, {12, &Bonus::magnet},
};
// Indexed by how many passives a role has: the first needs level 3, the second 5, the third 8.
constexpr std::array offerLevels = {3, 5, 8};

}  // namespace

void Growth::dress(Role& role) {
	for (size_t from = 0; from < role.who.genius.size();) {
		// The last entry has no ';' behind it: npos becomes the size, from then passes the end and
		// the loop stops.
		size_t to = std::min(role.who.genius.find(';', from), role.who.genius.size());
		auto fields = role.who.genius.substr(from, to - from);
		from = to + 1;
		auto numbers = numbersIn(fields, ':');
		// The amount is read from the text behind the last colon and keeps its fraction:
		// "1004:1:2.5" adds 2.5 to atk.
		size_t last = fields.rfind(':');
		if (numbers.size() < 3 || last == fields.npos) continue;
		if (auto found = talents.find(numbers[0]); found != talents.end())
			role.bonus.*found->second += float(std::atof(fields.c_str() + last + 1));
	}
	for (auto& bonus : entriesIn(role.who.awakening))
		if (bonus[0] >= 0 && bonus[0] < int(awakenings.size()))
			role.bonus.*awakenings[size_t(bonus[0])] += float(bonus[1]);
	if (auto pet = match.rules.pets.find(role.who.pet); pet != match.rules.pets.end()) {
		constexpr int oneMoreUse = 3;
		if (pet->second.type == oneMoreUse) role.bonus.uses = 1;
		if (auto found = pets.find(pet->second.type); found != pets.end())
			role.bonus.*found->second += float(pet->second.power);
	}
	if (auto book = match.rules.books.find(role.who.magicBook); book != match.rules.books.end())
		role.book = book->second;
	// After all the bonuses, which it reads, and before the filling up, since it can lower hp but
	// not raise it.
	measure(role);
	role.hp = role.maxHp;
	role.spirit = float(role.maxSpirit);
	if (match.hasTasks() && !match.rules.tasks.empty()) {
		auto task = std::next(match.rules.tasks.begin(), match.pick(int(match.rules.tasks.size())));
		role.task = role.taskReward = task->first;
	}
}

void Growth::measure(Role& role) {
	role.level = match.rules.levelOf(role.score);
	auto& level = match.rules.level(role.level);
	role.maxHp = level.hp + int(role.bonus.hp);
	// With 240 by the level and 30 by the bonus it stays at 255.
	role.maxSpirit = std::min(255, level.spirit + int(role.bonus.spirit));
	role.hp = std::min(role.hp, role.maxHp);
	role.speed = match.combat.speedOf(role);
}

bool Growth::gain(Role& role, int score) {
	int before = role.level;
	role.score = std::min(65000, role.score + score);
	// role.level still stems from the last measure, so this notices when the score has crossed
	// into another level.
	if (match.rules.levelOf(role.score) == before) return false;
	measure(role);
	role.hp = role.maxHp;
	role.spirit = float(role.maxSpirit);
	if (role.who.pet && !role.isBot) match.push(role, "single", {{"type", 4}});  // it is proud
	if (match.plan.type == League) makeOffer(role);
	return true;
}

void Growth::lose(Role& role, int score) {
	role.score = std::max(0, role.score - score);
	measure(role);
}

// --- passive skills ---

void Growth::makeOffer(Role& role) {
	auto taken = size_t(std::ranges::count_if(role.passives, [](int id) { return id != 0; }));
	if (taken >= offerLevels.size() || role.level < offerLevels[taken]) return;
	if (role.offer[0]) return offer(role);  // who fell below the level meanwhile doesn't see it any more
	std::vector<int> free;
	for (auto& [id, passive] : match.rules.passives)
		if (!std::ranges::count(role.passives, id)) free.push_back(id);
	// Fewer candidates than places in the offer would make copy_n read past their end.
	if (free.size() < role.offer.size()) return;
	std::ranges::shuffle(free, match.dice);
	std::copy_n(free.begin(), role.offer.size(), role.offer.begin());
	if (role.isBot)
		choose(role, role.offer[size_t(match.pick(3))]);
	else
		offer(role);
}

void Growth::offer(Role& role) {
	if (role.offer[0])
		match.tellOnly(
		    role, Record(role.id, Command::Passive).one(role.offer[0]).one(role.offer[1]).one(role.offer[2]).one(0));
}

void Growth::choose(Role& role, int id) {
	// A cleared offer is all zeros, so an id of 0 would be found in it and has to be refused
	// first.
	if (!id || !std::ranges::count(role.offer, id)) return;
	*std::ranges::find(role.passives, 0) = id;
	// Cleared before makeOffer runs below, which would otherwise send the old offer again.
	role.offer = {};
	match.tellOnly(role, Record(role.id, Command::Passive).one(0).one(0).one(0).one(id));
	auto& passive = match.rules.passives.at(id);
	if (auto found = passives.find(passive.type); found != passives.end()) {
		role.bonus.*found->second += float(std::atof(passive.power.c_str()));
		// At 80 of 100 hp, a passive that lifts the maximum to 120 leaves 100 of 120.
		int before = role.maxHp;
		measure(role);
		if (role.isAlive()) {
			role.hp += std::max(0, role.maxHp - before);  // whoever was unhurt still is
			match.combat.numbers(role);
		}
	}
	makeOffer(role);  // it may have grown past the next one meanwhile
}

// --- the task ---

void Growth::progress(Role& role, Deed deed) {
	auto found = match.rules.tasks.find(role.task);
	if (found == match.rules.tasks.end() || found->second.type != deed || role.isTaskDone) return;
	auto& task = found->second;
	// Levels count from 1, so level 1 has its goal at index 0.
	if (size_t(role.taskLevel) > task.goals.size()) return;
	++role.taskCount;
	constexpr int progressOfTask = 4;
	match.tellOnly(role,
	               Record(role.id, Command::Count).one(progressOfTask).one(role.taskLevel).one(role.taskCount).time(0));
	// With goals of 5 and 10, the second level takes 10 more deeds if the task starts anew,
	// otherwise 5 more.
	if (role.taskCount < task.goals[size_t(role.taskLevel) - 1]) return;
	if (role.taskLevel == 3) {
		role.isTaskDone = true;
		return;
	}
	++role.taskLevel;
	if (task.startsAnew) role.taskCount = 0;
}

}  // namespace duel
