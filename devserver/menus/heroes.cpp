/*
 * Handles a player's heroes and his collection: making them from pieces, putting them into
 * lineups, listing them, and the pages of a hero's memoir. What an item is follows from the "type"
 * in its design row, and the kinds table turns that type into a lineup slot or a tab. Making goes
 * through trade(), which settles the cost and the goods together, while equipping changes the
 * lineup directly after checking that the player has the item.
 */
#include "devserver/ledger.h"
#include "devserver/lineups.h"
#include "devserver/memoir.h"
#include "devserver/menus/menus.h"
#include "devserver/tables.h"

using json = nlohmann::json;

namespace {

enum Asks { aHero = 1 };  // "ishero"; anything else is about the collection

// The kinds of the collection, the slots they fill in a lineup, the kinds of their pieces and the tabs that show them.
struct Kind {
	int type;
	const char* slot;
	int pieces, tab;
};
// The first row reads: items of type 27 go into the slot "pet", their pieces have type 3, and tab
// 1 shows both. The numbers must match the design tables.
constexpr Kind kinds[] = {{27, "pet", 3, 1}, {7, "attackSkin", 4, 2}, {4, "magicBook", 5, 3}, {17, "footprint", 6, 4}};
constexpr int heroPieces = 1, outfitPieces = 7;

json withBalances(json answer, const Player& player) {
	answer.update(balances(player));
	answer["exp"] = player.state["userData"].value("exp", 0);
	return answer;
}

// A hero, an outfit or something of the collection, from its pieces and for the coins that its card shows.
json make(const json& request, Player& player) {
	// The experience for an outfit and for everything else, heroes included, where the row itself
	// gives none.
	constexpr int coins = 2, sewing = 60, collecting = 40;
	// The request names the piece, not the thing to be made; "rel" in the row of the piece leads
	// to that.
	auto* piece = designRow("val_global_material", numberOf(request, "gsid"));
	int type = piece ? piece->value("type", 0) : 0, id = piece ? piece->value("rel", 0) : 0;
	bool isHero = type == heroPieces;
	auto* row = designRow(isHero ? "val_enchanter" : "val_collect", id);
	// "sum" is how many pieces it takes. A row without it can't be made from pieces.
	if (!row || row->value("sum", 0) < 1) return {{"code", BadRequest}};
	Goods made {isHero ? Goods::Heroes : Goods::Collection, id, 1};
	// Asked before the trade, so that nobody pays for a second one.
	if (player.owned(made.category, id) > 0) return {{"code", HaveItAlready}};
	// With a sum of 50 and 200 gold the cost is 50 pieces and 200 coins; without gold it is the
	// pieces alone.
	std::vector<Goods> cost {{Goods::Materials, piece->value("id", 0), row->value("sum", 0)}};
	if (int gold = row->value("gold", 0)) cost.push_back(price(coins, gold));
	// Deed and experience come after this, so a trade that fails earns neither.
	if (int code = trade(player, cost, {made}); code != Traded) return {{"code", code}};
	player.did(isHero ? "hero" : type == outfitPieces ? "skin" : "collect");
	int exp = row->value("exp", 0);
	gainExp(player, exp ? exp : type == outfitPieces ? sewing : collecting);
	return withBalances({{"sid", id}}, player);
}

int equip(const json& request, Player& player) {
	int item = numberOf(request, "gsid");
	keepLineups(player);
	json* one = lineup(player, numberOf(request, "type"));
	if (!one) return BadRequest;
	if (numberOf(request, "ishero") == aHero) {
		// The lineup keeps the outfit that outfitOf() gives, not the number from the request. An
		// item without an outfit is refused.
		if (!outfitOf(item) || !mayTake(player, item)) return NotYours;
		(*one)["sid"] = outfitOf(item);
		// Only a change of hero counts as this deed; the collection below returns without it.
		player.did("lineup");
		return Traded;
	}
	if (player.owned(Goods::Collection, item) < 1) return NotYours;
	auto* row = designRow("val_collect", item);
	// The type picks the slot: an item of type 17 is written to "footprint". Items of a type
	// outside the table, such as pieces, can't be worn.
	for (auto& kind : kinds)
		if (row && row->value("type", 0) == kind.type) return (*one)[kind.slot] = item, Traded;
	return BadRequest;
}

// Of one tab, or everything.
json collected(const Player& player, int tab) {
	json list = json::array();
	for (auto& item : player.state["fragment"]) {
		int category = item.value("surface", 0);
		bool isPiece = category == Goods::Materials;
		// Pieces and finished items have their rows in different tables; anything else that he
		// owns has none and is left out.
		auto* row = isPiece || category == Goods::Collection
		                ? designRow(isPiece ? "val_global_material" : "val_collect", item.value("gsid", 0))
		                : nullptr;
		int type = row ? row->value("type", 0) : 0;
		// A tab that belongs to no kind shows everything with a row.
		bool isShown = row != nullptr;
		// Pieces and items need separate numbers, since these overlap: tab 2 shows items of type 7
		// and pieces of type 4, while an item of type 4 belongs to tab 3.
		for (auto& kind : kinds)
			if (kind.tab == tab) isShown = type == (isPiece ? kind.pieces : kind.type);
		if (isShown) list.push_back(item);
	}
	return list;
}

json roster(const Player& player) {
	json pieces = json::array();
	for (auto& item : player.state["fragment"]) {
		auto* row = item.value("surface", 0) == Goods::Materials
		                ? designRow("val_global_material", item.value("gsid", 0))
		                : nullptr;
		// Only pieces of heroes go to this page; the others are left to collected().
		if (row && row->value("type", 0) == heroPieces)
			pieces.push_back({{"gsid", item["gsid"]}, {"num", item["num"]}});
	}
	return {{"debris", pieces}, {"redHero", heroesWithNews(player)}};
}

}  // namespace

void addHeroRoutes(DevServer& servers) {
	auto& server = servers.http;
	server.route("/mage", [](auto&, auto* player) { return roster(*player); });
	server.route("/awaken", [](auto&, auto* player) -> json {
		json list = json::array();
		for (auto& hero : player->state["heroData"])
			list.push_back({{"surface", int(Goods::Heroes)}, {"sid", hero["gsid"]}});
		return {{"hero", list}};
	});
	server.route("/synthetize", [](auto& request, auto* player) { return make(request, *player); });
	server.route("/equipment", [](auto& request, auto* player) -> json { return {{"code", equip(request, *player)}}; });
	server.route("/changecast", [](auto& request, auto* player) -> json {
		keepLineups(*player);
		return {{"code", use(*player, numberOf(request, "type")) ? int(Traded) : int(NotYours)}};
	});
	server.route("/collect", [](auto& request, auto* player) {
		return withBalances({{"data", collected(*player, numberOf(request, "type"))}}, *player);
	});
	server.route("/memoir", [](auto& request, auto* player) -> json {
		int hero = numberOf(request, "gsid");
		return {{"data", statisticsOf(*player, hero)}, {"diary", diaryOf(*player, hero)}};
	});
	server.route("/receive", [](auto& request, auto* player) -> json {
		std::string reward;
		// Comes before the answer is put together, because takePage() fills in the reward and the
		// list of heroes with news should be taken after it.
		int code = takePage(*player, numberOf(request, "gsid"), numberOf(request, "sid"), reward);
		return {{"code", code}, {"receiveReward", reward}, {"redHero", heroesWithNews(*player)}};
	});
}
