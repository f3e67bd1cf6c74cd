/*
 * Turns the design tables into typed maps and lists that the rest of a fight looks things up in.
 * The constructor runs once, on the first call of Rules::get, and walks table after table; some
 * entries are joined from several tables, so a table that fills in details comes after the one it
 * refers to. From then on callers share one const object. Its lookups answer an unknown key with
 * null, a given default or a fixed fallback, and a level out of range with the nearest one.
 */
#include "devserver/match/rules.h"

#include <algorithm>
#include <sstream>

#include "devserver/tables.h"

namespace duel {

using json = nlohmann::json;

// Parts go through atoi, so one without a number counts as 0: "3;;8" gives 3, 0, 8. An empty text
// gives an empty list, and a separator at the very end adds nothing.
std::vector<int> numbersIn(const std::string& text, char between) {
	std::vector<int> out;
	std::istringstream in(text);
	for (std::string part; std::getline(in, part, between);) out.push_back(std::atoi(part.c_str()));
	return out;
}

// "1:20;0:2" gives {1, 20} and {0, 2}; an entry with a single number, like the 7 in "7;1:20", is
// dropped silently.
std::vector<std::vector<int>> entriesIn(const std::string& text) {
	std::vector<std::vector<int>> out;
	std::istringstream in(text);
	for (std::string part; std::getline(in, part, ';');)
		if (auto numbers = numbersIn(part, ':'); numbers.size() > 1) out.push_back(std::move(numbers));
	return out;
}

const Rules& Rules::get() {
	static const Rules rules;
	return rules;
}

namespace {

// Tables hold numbers both bare and quoted, and either comes out as int. The default stands in for
// an absent key only; a null under the key makes get throw.
int cell(const json& row, const char* key, int missing = 0) {
	auto value = row.find(key);
	if (value == row.end()) return missing;
	return value->is_string() ? std::atoi(value->get<std::string>().c_str()) : value->get<int>();
}

// A bare number is dumped to its digits, so 5 and "5" look the same to whoever parses the text.
std::string text(const json& row, const char* key) {
	auto value = row.find(key);
	return value == row.end() ? "" : value->is_string() ? value->get<std::string>() : value->dump();
}

}  // namespace

Rules::Rules() {
	for (auto& row : designTable("val_role_battle"))
		levels.push_back(
		    {cell(row, "res"), cell(row, "atk"), cell(row, "hp"), cell(row, "speed"), cell(row, "spirit")});

	// The kind stands in the buff's own table, its strength in one row per level, so the kinds are
	// gathered first. A row whose buff is unknown gets kind 0.
	std::map<int, int> kinds;
	for (auto& row : designTable("val_buff")) kinds[cell(row, "id")] = cell(row, "type");
	for (auto& row : designTable("val_buff_up"))
		buffs[cell(row, "id")] = {.id = cell(row, "buffid"),
		                          .kind = kinds[cell(row, "buffid")],
		                          .level = cell(row, "level"),
		                          .lasts = cell(row, "ctrl"),
		                          .power = float(std::atof(text(row, "num").c_str()))};

	for (auto& row : designTable("val_magic")) {
		// Creates the entry; the loops for levels and effects below add to it by the same id.
		Spell& spell = spells[cell(row, "id")];
		spell.id = cell(row, "id");
		spell.flies = cell(row, "type") == 3 || spell.id == 1;
		spell.isHurtful = cell(row, "hurt") > 0;
		spell.speed = float(cell(row, "speed"));
		spell.range = float(cell(row, "dist"));
		spell.uses = cell(row, "count");
		spell.warning = cell(row, "warning_time");
		spell.friends = cell(row, "buff_target");
		spell.contact = cell(row, "hurt_type2");
	}
	// Levels index the array directly and slot 0 stays unused, hence the check for 1 to 3. The
	// values fill lasts, power, radius and buff by position, so the order of those fields must
	// match.
	for (auto& row : designTable("val_magic_up"))
		if (int level = cell(row, "magiclevel"); level >= 1 && level <= 3)
			spells[cell(row, "magicid")].at[level] = {cell(row, "num"), cell(row, "remarkNum"), cell(row, "radius"),
			                                          cell(row, "buffupid")};

	for (auto& row : designTable("val_magic_effect"))
		if (cell(row, "tier") > 0) spells[cell(row, "magicid")].walks = true;

	for (auto& row : designTable("val_magic_caltar")) {
		altars[cell(row, "id")] = cell(row, "effect");
		altarOdds.emplace_back(cell(row, "id"), cell(row, "probability"));
	}
	for (auto& row : designTable("val_battlefield")) items[cell(row, "id")] = {cell(row, "type"), cell(row, "num")};
	for (auto& row : designTable("val_magic_passive"))
		passives[cell(row, "id")] = {cell(row, "type"), text(row, "num")};
	for (auto& row : designTable("val_task_battlefield"))
		tasks[cell(row, "id")] = {cell(row, "type"), numbersIn(text(row, "num")), cell(row, "countType") == 1};
	for (auto& row : designTable("val_coordinate_crystal"))
		mine.push_back({cell(row, "id"), float(cell(row, "x")), float(cell(row, "y")), cell(row, "value")});
	// The condition is there only to give row a scope. at(0) throws if the table has no row.
	if (auto& row = designTable("val_boss").at(0); true)
		boss = {cell(row, "hp"),
		        cell(row, "perHp"),
		        cell(row, "atk"),
		        cell(row, "score"),
		        cell(row, "magicId"),
		        cell(row, "magic2Id"),
		        float(cell(row, "disAttack")),
		        cell(row, "interval")};
	// Pets are found by the second number of sid: "1:20" is stored under 20.
	for (auto& row : designTable("val_pet"))
		if (auto item = numbersIn(text(row, "sid"), ':'); item.size() > 1)
			pets[item[1]] = {cell(row, "type"), cell(row, "num")};

	for (auto& row : designTable("val_meditation"))
		meditations[cell(row, "id")] = {cell(row, "cd"), float(cell(row, "radius"))};
	for (auto& row : designTable("val_magicbook")) books[cell(row, "sid")] = cell(row, "buffId");
	for (auto& row : designTable("val_collect")) heroes[cell(row, "id")] = cell(row, "rel");

	for (auto& row : designTable("val_num"))
		if (row.contains("key")) nums[text(row, "key")] = cell(row, "num");
	for (auto& row : designTable("val_str"))
		if (cell(row, "id") == 28) {  // six of the places belong to the ring
			std::istringstream in(text(row, "num"));
			for (std::string pair; std::getline(in, pair, ';');)
				if (auto at = numbersIn(pair, ','); at.size() == 2) thorns.emplace_back(float(at[0]), float(at[1]));
			// Drops the first four places: of ten, the last six remain. The min keeps a list
			// shorter than four from being erased past its end.
			thorns.erase(thorns.begin(), thorns.begin() + std::min<long>(4, long(thorns.size())));
		}
	for (auto& row : designTable("val_num_overlook")) watchNums[text(row, "key")] = cell(row, "num");
	for (auto& row : designTable("val_gametype")) times[cell(row, "id")] = {cell(row, "gameT"), cell(row, "altarT")};
}

// The index of the first level that costs more than the score is also the number, from 1, of the
// level before it. With thresholds 0, 100 and 250, a score of 120 stops at index 2, so level 2.
// The levels have to be in rising order of score; beyond the last threshold the highest level
// stays.
int Rules::levelOf(int score) const {
	auto next = std::ranges::find_if(levels, [&](auto& level) { return level.score > score; });
	return std::max(1, int(next - levels.begin()));
}
// Numbers below 1 or above the top level are pulled to the nearest one. There has to be at least
// one level.
const Rules::Level& Rules::level(int number) const {
	return levels[size_t(std::clamp(number, 1, int(levels.size())) - 1)];
}

const Rules::Spell* Rules::spell(int id) const {
	auto found = spells.find(id);
	return found == spells.end() ? nullptr : &found->second;
}
// The map is keyed by row, not by buff, so this has to search; null when the buff has no such
// level.
const Rules::Buff* Rules::buff(int id, int level) const {
	for (auto& [row, buff] : buffs)
		if (buff.id == id && buff.level == level) return &buff;
	return nullptr;
}

static int valueOf(const std::map<std::string, int>& values, const std::string& key, int missing) {
	auto found = values.find(key);
	return found == values.end() ? missing : found->second;
}
int Rules::num(const std::string& key, int missing) const {
	return valueOf(nums, key, missing);
}
int Rules::watchNum(const std::string& key, int missing) const {
	return valueOf(watchNums, key, missing);
}
int Rules::gameSeconds(int type) const {
	auto found = times.find(type);
	return found == times.end() ? 240 : found->second.first;
}
int Rules::altarSeconds(int type) const {
	auto found = times.find(type);
	return found == times.end() ? 30 : found->second.second;
}

}  // namespace duel
