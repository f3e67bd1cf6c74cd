#include "devserver/ledger.h"
#include "devserver/menus/menus.h"

using json = nlohmann::json;

namespace {

// An outfit from its pieces, which have their numbers 300 above.
json sew(const json& request, Player& player) {
	constexpr int pieces = 2, collection = 4, needed = 30, cost = 500, coins = 2, experience = 60;
	int piece = numberOf(request, "gsid"), outfit = piece - 300;
	int code = trade(player, {{pieces, piece, needed}, price(coins, cost)}, {{collection, outfit, 1}});
	if (code != Traded) return {{"code", code}};
	gainExp(player, experience);
	json answer = balances(player);
	answer.update({{"exp", player.state["userData"]["exp"]}, {"sid", outfit}});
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
