#include "devserver/ledger.h"
#include "devserver/menus/menus.h"
#include "devserver/tables.h"

using json = nlohmann::json;

namespace {

// The counter in the corner of other pages.
json quickShop(const json& request, Player& player) {
	int count = numberOf(request, "num");
	constexpr int most = 9999;
	for (auto& row : designTable("val_store_convenience")) {
		if (row["id"] != numberOf(request, "goodsID") || count < 1 || count > most) continue;
		auto goods = goodsOf(row["sid"].get<std::string>());
		for (auto& one : goods) one.count = count;
		int code = trade(player, {price(row["pay_type"], row["price"].get<int>() * count)}, goods);
		if (code == Traded) player.did("buy", count);
		return {{"code", code}};
	}
	return {{"code", BadRequest}};
}

}  // namespace

void addShopRoutes(DevServer& servers) {
	servers.http.route("/quickshop", [](auto& request, auto* player) { return quickShop(request, *player); });
}
