#include "devserver/ledger.h"
#include "devserver/menus/menus.h"
#include "devserver/tables.h"

using json = nlohmann::json;

namespace {

const json* row(const char* table, const char* key, int value) {
	for (auto& row : designTable(table))
		if (row.value(key, 0) == value) return &row;
	return nullptr;
}

// An outfit from its pieces, for the coins that its card shows.
json sew(const json& request, Player& player) {
	constexpr int pieces = 2, collection = 4, coins = 2, experience = 60;
	int piece = numberOf(request, "gsid");
	auto* material = row("val_global_material", "id", piece);
	auto* outfit = material ? row("val_collect", "id", material->value("rel", 0)) : nullptr;
	if (!outfit || player.owned(collection, (*outfit)["id"])) return {{"code", BadRequest}};
	std::vector<Goods> cost {{pieces, piece, outfit->value("sum", 0)}};
	if (int gold = outfit->value("gold", 0)) cost.push_back(price(coins, gold));
	int code = trade(player, cost, {{collection, (*outfit)["id"], 1}});
	if (code != Traded) return {{"code", code}};
	gainExp(player, experience);
	json answer = balances(player);
	answer.update({{"exp", player.state["userData"]["exp"]}, {"sid", (*outfit)["id"]}});
	return answer;
}

}  // namespace

void addHeroRoutes(DevServer& servers) {
	servers.http.route("/collect", [](auto&, auto* player) {
		json answer = balances(*player);
		answer["data"] = player->state["fragment"];
		return answer;
	});
	servers.http.route("/synthetize", [](auto& request, auto* player) { return sew(request, *player); });
}
