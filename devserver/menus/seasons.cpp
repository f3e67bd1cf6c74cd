/*
 * Closes the league's last month for everybody and pays the one who is here by letter. The two
 * halves meet in the "season" notes: the first leaves the rank under "unpaid", the second takes it
 * out. "last" remembers which month was closed, so running this at each lobby visit cuts the
 * points only once.
 */
#include "devserver/menus/seasons.h"

#include <fmt/format.h>

#include "devserver/menus/mail.h"
#include "devserver/tables.h"

using json = nlohmann::json;

namespace {

// What the profile shows on the page of that rank.
std::vector<Goods> seasonReward(int rank) {
	constexpr int seasonsEnd = 2;
	for (auto& row : designTable("val_reward"))
		if (row["type"] == seasonsEnd && row["rank"] == rank) {
			auto goods = goodsOf(row["reward"].get<std::string>());
			goods.push_back({Goods::Items, magicCoins, row["gold"]});
			return goods;
		}
	return {};
}

int rankOf(int points) {
	int rank = 0;
	// The last row that fits wins, so the table must rise by score. Points below all rows give 0.
	for (auto& row : designTable("val_ranking"))
		if (row["score"] <= points) rank = row["id"];
	return rank;
}

// In his notes: {"last": 202612, "unpaid": rank}.
void endSeason(Player& player) {
	// The step before this is his newest month before the running one: with 202611 and 202612
	// stored, January 2027 finds 202612.
	auto running = player.seasons.lower_bound(thisSeason());
	if (running == player.seasons.begin()) return;
	int last = std::prev(running)->first;
	json& notes = player.notes("season");
	if (notes.is_object() && notes["last"] >= last) return;
	json& points = player.state["userData"]["section"];
	// The rank is taken before the cut below, which turns 1234 points into 1234 - 123 = 1111.
	notes = {{"last", last}, {"unpaid", rankOf(points)}};
	points = points.get<int>() - points.get<int>() / 10;
}

// Only when he is here: letters don't keep for ever.
void payForSeason(Player& player) {
	json& notes = player.notes("season");
	auto* rank = notes.is_object() ? designRow("val_ranking", notes.value("unpaid", 0)) : nullptr;
	if (!rank) return;
	// Taken out before the letter goes, so it is sent once. rank points into the table and stays
	// good.
	notes.erase("unpaid");
	sendMail(
	    player, "The season is over",
	    fmt::format("You ended it as {}, and this is what the Lamp pays for that. Everybody begins the new season a "
	                "little lower: you with {} points.\n\nOttoline Vesper, Keeper of the Lamp",
	                (*rank)["title"].get<std::string>(), player.state["userData"].value("section", 0)),
	    seasonReward((*rank)["id"]));
}

}  // namespace

void endSeason(Players& players, Player& here) {
	players.each([](Player& player) { endSeason(player); });
	payForSeason(here);
}
