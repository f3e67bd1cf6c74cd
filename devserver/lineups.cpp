/*
 * Looks up in the design tables which hero an outfit belongs to and whom a player may take along,
 * and edits the lineups and hero skins in the player's saved state. The lookups give 0 for nothing
 * found, and mayTake and wear refuse that. keepLineups builds on the rest: it adds the lineups
 * that the level has opened, then replaces heroes who may no longer be taken.
 */
#include "devserver/lineups.h"

#include "devserver/clock.h"
#include "devserver/ledger.h"
#include "devserver/tables.h"

using json = nlohmann::json;

namespace {

constexpr int outfits = 44;

int levelFor(int button) {
	// Without a row the level is 0, so that lineup opens at once.
	auto* row = designRow("val_open", button, "buttonId");
	return row ? row->value("num", 0) : 0;
}

}  // namespace

int heroIn(int outfit) {
	auto* row = designRow("val_collect", outfit);
	return row && row->value("type", 0) == outfits ? row->value("rel", 0) : 0;
}

int outfitOf(int hero) {
	for (auto& row : designTable("val_collect"))
		if (row.value("type", 0) == outfits && row.value("rel", 0) == hero && row.value("isOrigSkin", 0) == 1)
			return row["id"];
	return 0;
}

int heroToTry() {
	auto* row = designRow("val_trail", ServerClock::weekday() % 7);  // its week begins with Sunday, 0
	return row ? row->value("hero", 0) : 0;
}

bool owns(const Player& player, int hero) {
	return player.owned(Goods::Heroes, hero) > 0;
}
bool mayTake(const Player& player, int hero) {
	return hero && (owns(player, hero) || hero == heroToTry());
}

// The pointer leads into the player's own array, so it must not be kept across adding a lineup.
json* lineup(Player& player, int number) {
	for (auto& one : player.state["lineupData"])
		if (one.value("id", 0) == number) return &one;
	return nullptr;
}

bool use(Player& player, int number) {
	// Checked first, or an unknown number would clear every flag.
	if (!lineup(player, number)) return false;
	for (auto& one : player.state["lineupData"]) one["flag"] = int(one.value("id", 0) == number);
	return true;
}

bool wear(Player& player, int outfit) {
	int hero = heroIn(outfit);
	// The outfit a hero was born in needs no entry among the goods.
	if (!hero || (outfit != outfitOf(hero) && player.owned(Goods::Collection, outfit) < 1)) return false;
	for (auto& one : player.state["heroData"])
		if (one.value("gsid", 0) == hero) return one["skin"] = outfit, true;
	return false;
}

void keepLineups(Player& player) {
	constexpr int second = 1, third = 2;  // their rows of the table of openings
	constexpr int firstOutfit = 161, chalkOrb = 41, winkingMoon = 61;
	json& all = player.state["lineupData"];
	int level = player.state["userData"].value("level", 1);
	auto open = [&](int number, int orb, int spray) {
		if (!lineup(player, number))
			all.push_back({{"id", number},
			               {"sid", firstOutfit},
			               {"magicBook", 0},
			               {"attackSkin", orb},
			               {"pet", 0},
			               {"footprint", spray},
			               {"flag", 0},
			               {"genius", ""}});
	};
	open(1, chalkOrb, winkingMoon);
	if (level >= levelFor(second)) open(2, 0, winkingMoon);
	if (level >= levelFor(third)) open(3, chalkOrb, 0);
	auto& heroes = player.state["heroData"];
	// Without heroes there is nobody to put in, and heroes[0] needs one.
	for (auto& one : all)
		if (!heroes.empty() && !mayTake(player, heroIn(one.value("sid", 0))))
			one["sid"] = outfitOf(heroes[0].value("gsid", 0));
}
