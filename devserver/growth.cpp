/*
 * Keeps talents and awakenings in the player's notes and copies what follows from them into his
 * state. Lineups get the talents as text, and heroData gets each awakening level. Changing talents
 * ends in keepGrowth(), which rebuilds the lineups' text; setAwakening() writes the hero's level
 * itself and doesn't call it.
 */
#include "devserver/growth.h"

#include <algorithm>
#include <sstream>

#include "devserver/clock.h"
#include "devserver/ledger.h"
#include "devserver/tables.h"

using json = nlohmann::json;

namespace {

// Places count from 0: place 1 of "5;10;15" is "10". Past the end the result is empty.
std::string entryOf(const std::string& list, int place, char between = ';') {
	std::istringstream in(list);
	std::string entry;
	for (int i = 0; i <= place; ++i)
		if (!std::getline(in, entry, between)) return {};
	return entry;
}

json levelsOf(const Player& player) {
	auto found = player.kept.find("talents");
	return found != player.kept.end() && found->is_object() ? *found : json::object();
}

}  // namespace

int talentLevel(const Player& player, int talent) {
	return levelsOf(player).value(std::to_string(talent), 0);
}

void setTalentLevel(Player& player, int talent, int level) {
	player.notes("talents")[std::to_string(talent)] = level;
	keepGrowth(player);
}

void forgetTalents(Player& player) {
	player.notes("talents") = json::object();
	keepGrowth(player);
}

std::string talentsOf(const Player& player) {
	std::string text;
	for (auto& row : designTable("val_talent")) {
		int level = talentLevel(player, row.value("id", 0));
		auto item = goodsOf(row.value("sid", ""));
		// Untouched talents and rows whose sid can't be read as goods are left out.
		if (level < 1 || item.empty()) continue;
		// Levels start at 1 and entries at 0, so level 3 reads the third entry of text_num.
		text += (text.empty() ? "" : ";") + std::to_string(item[0].id) + ":" + std::to_string(level) + ":" +
		        entryOf(row.value("text_num", ""), level - 1);
	}
	return text;
}

// --- awakening ---

std::string Awakening::text() const {
	std::string text;
	for (auto& bonus : bonuses) text += (text.empty() ? "" : ";") + bonus;
	return text;
}

bool Awakening::isMeditating() const {
	return meditation && ServerClock::now() < until;
}

// Whoever was awakened before anybody wrote down how has a little of everything.
Awakening awakeningOf(const Player& player, int hero) {
	constexpr const char* usual[AttributeCount] = {"0:2", "1:15", "2:2", "3:5"};
	Awakening awakening;
	if (auto all = player.kept.find("awakening"); all != player.kept.end())
		if (auto kept = all->find(std::to_string(hero)); kept != all->end()) {
			awakening.bonuses = kept->value("bonuses", std::vector<std::string>());
			awakening.meditation = kept->value("meditation", 0);
			awakening.until = kept->value("until", int64_t(0));
		}
	// Fills up to the level in heroData: level 5 without notes gives "0:2", "1:15", "2:2", "3:5"
	// and "0:2" again. Each bonus raises level(), which ends the loop.
	for (auto& one : player.state["heroData"])
		if (one.value("gsid", 0) == hero)
			while (awakening.level() < std::min(topAwakening, one.value("level", 0)))
				awakening.bonuses.push_back(usual[awakening.level() % AttributeCount]);
	return awakening;
}

void setAwakening(Player& player, int hero, const Awakening& awakening) {
	json& kept = player.notes("awakening")[std::to_string(hero)];
	kept["bonuses"] = awakening.bonuses;
	kept["meditation"] = awakening.meditation;
	kept["until"] = awakening.until;
	// The level must follow the bonuses, or awakeningOf() would fill a shorter list up again.
	for (auto& one : player.state["heroData"])
		if (one.value("gsid", 0) == hero) one["level"] = awakening.level();
}

std::string awakeningCost(const Player& player, int hero) {
	int level = awakeningOf(player, hero).level();
	// The entry at place `level` is the price of the next one: at level 2 that is the third
	// between commas, itself a list of goods parted by semicolons.
	for (auto& row : designTable("val_awaken"))
		if (row.value("id", 0) == hero && level < topAwakening) return entryOf(row.value("items", ""), level, ',');
	return {};
}

void keepGrowth(Player& player) {
	std::string talents = talentsOf(player);
	for (auto& lineup : player.state["lineupData"]) lineup["genius"] = talents;

	// The garden opens as soon as somebody can awaken.
	for (auto& hero : player.state["heroData"]) {
		auto cost = goodsOf(awakeningCost(player, hero.value("gsid", 0)));
		auto isThere = [&](const Goods& goods) { return player.owned(goods.category, goods.id) >= goods.count; };
		// A hero without a next level has an empty cost, which all_of alone would take for
		// affordable.
		if (!cost.empty() && std::ranges::all_of(cost, isThere)) player.state["userData"]["guideAwaken"] = 1;
	}
}
