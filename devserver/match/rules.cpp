#include "devserver/match/rules.h"

#include <algorithm>
#include <sstream>

#include "devserver/tables.h"

namespace duel {

using json = nlohmann::json;

std::vector<int> numbersIn(const std::string& text, char between) {
	std::vector<int> out;
	std::istringstream in(text);
	for (std::string part; std::getline(in, part, between);) out.push_back(std::atoi(part.c_str()));
	return out;
}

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

int number(const json& row, const char* key, int missing = 0) {
	auto value = row.find(key);
	if (value == row.end()) return missing;
	return value->is_string() ? std::atoi(value->get<std::string>().c_str()) : value->get<int>();
}

std::string text(const json& row, const char* key) {
	auto value = row.find(key);
	return value == row.end() ? "" : value->is_string() ? value->get<std::string>() : value->dump();
}

}  // namespace

Rules::Rules() {
	for (auto& row : designTable("val_role_battle"))
		levels.push_back(
		    {number(row, "res"), number(row, "atk"), number(row, "hp"), number(row, "speed"), number(row, "spirit")});

	std::map<int, int> kinds;
	for (auto& row : designTable("val_buff")) kinds[number(row, "id")] = number(row, "type");
	for (auto& row : designTable("val_buff_up"))
		buffs[number(row, "id")] = {.id = number(row, "buffid"),
		                            .kind = kinds[number(row, "buffid")],
		                            .level = number(row, "level"),
		                            .lasts = number(row, "ctrl"),
		                            .power = float(std::atof(text(row, "num").c_str()))};

	for (auto& row : designTable("val_magic")) {
		Spell& spell = spells[number(row, "id")];
		spell.id = number(row, "id");
		spell.flies = number(row, "type") == 3 || spell.id == 1;
		spell.isHurtful = number(row, "hurt") > 0;
		spell.speed = float(number(row, "speed"));
		spell.range = float(number(row, "dist"));
		spell.uses = number(row, "count");
		spell.warning = number(row, "warning_time");
		spell.friends = number(row, "buff_target");
		spell.contact = number(row, "hurt_type2");
	}
	for (auto& row : designTable("val_magic_up"))
		if (int level = number(row, "magiclevel"); level >= 1 && level <= 3)
			spells[number(row, "magicid")].at[level] = {number(row, "num"), number(row, "remarkNum"),
			                                            number(row, "radius"), number(row, "buffupid")};

	for (auto& row : designTable("val_magic_effect"))
		if (number(row, "tier") > 0) spells[number(row, "magicid")].walks = true;

	for (auto& row : designTable("val_magic_caltar")) {
		altars[number(row, "id")] = number(row, "effect");
		altarOdds.emplace_back(number(row, "id"), number(row, "probability"));
	}
	for (auto& row : designTable("val_battlefield"))
		items[number(row, "id")] = {number(row, "type"), number(row, "num")};
	for (auto& row : designTable("val_magic_passive"))
		passives[number(row, "id")] = {number(row, "type"), text(row, "num")};
	for (auto& row : designTable("val_task_battlefield"))
		tasks[number(row, "id")] = {number(row, "type"), numbersIn(text(row, "num")), number(row, "countType") == 1};
	for (auto& row : designTable("val_coordinate_crystal"))
		mine.push_back({number(row, "id"), float(number(row, "x")), float(number(row, "y")), number(row, "value")});
	if (auto& row = designTable("val_boss").at(0); true)
		boss = {number(row, "hp"),
		        number(row, "perHp"),
		        number(row, "atk"),
		        number(row, "score"),
		        number(row, "magicId"),
		        number(row, "magic2Id"),
		        float(number(row, "disAttack")),
		        number(row, "interval")};
	for (auto& row : designTable("val_pet"))
		if (auto item = numbersIn(text(row, "sid"), ':'); item.size() > 1)
			pets[item[1]] = {number(row, "type"), number(row, "num")};

	for (auto& row : designTable("val_meditation"))
		meditations[number(row, "id")] = {number(row, "cd"), float(number(row, "radius"))};
	for (auto& row : designTable("val_magicbook")) books[number(row, "sid")] = number(row, "buffId");
	for (auto& row : designTable("val_collect")) heroes[number(row, "id")] = number(row, "rel");

	for (auto& row : designTable("val_num"))
		if (row.contains("key")) nums[text(row, "key")] = number(row, "num");
	for (auto& row : designTable("val_str"))
		if (number(row, "id") == 28) {  // six of the places belong to the ring
			std::istringstream in(text(row, "num"));
			for (std::string pair; std::getline(in, pair, ';');)
				if (auto at = numbersIn(pair, ','); at.size() == 2) thorns.emplace_back(float(at[0]), float(at[1]));
			thorns.erase(thorns.begin(), thorns.begin() + std::min<long>(4, long(thorns.size())));
		}
	for (auto& row : designTable("val_num_overlook")) watchNums[text(row, "key")] = number(row, "num");
	for (auto& row : designTable("val_gametype"))
		times[number(row, "id")] = {number(row, "gameT"), number(row, "altarT")};
}

int Rules::levelOf(int score) const {
	auto next = std::ranges::find_if(levels, [&](auto& level) { return level.score > score; });
	return std::max(1, int(next - levels.begin()));
}
const Rules::Level& Rules::level(int number) const {
	return levels[size_t(std::clamp(number, 1, int(levels.size())) - 1)];
}

const Rules::Spell* Rules::spell(int id) const {
	auto found = spells.find(id);
	return found == spells.end() ? nullptr : &found->second;
}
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
