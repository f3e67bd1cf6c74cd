#include <algorithm>
#include <cmath>

#include "devserver/dice.h"
#include "devserver/menus/shop.h"

using json = nlohmann::json;

// Odo Crumb has three things on his cart, new ones at noon and at nine in the evening. For a few magic stones he
// unpacks others at once, a few times a day. Everybody finds different goods.

namespace {

constexpr int onCart = 3, restockPrice = 20;

int64_t deliveries() {
	int hour = std::stoi(ServerClock::text(ServerClock::now()).substr(11, 2));
	return ServerClock::dayNumber() * 2 + (hour >= 12) + (hour >= 21);
}

std::vector<Goods> goodsIn(const json& row) {
	auto goods = goodsOf(row.value("gsid", ""));
	for (auto& one : goods) one.count = row.value("deb_num", 1);
	return goods;
}

// Nothing twice, and nothing that the player can't use any more. What has more weight turns up more often.
json unpack(const Player& player) {
	std::vector<int> rows;
	std::vector<double> weights;
	for (auto& row : designTable("val_profiteer")) {
		if (hasAlready(player, goodsIn(row))) continue;
		rows.push_back(row["id"]);
		weights.push_back(row.value("weight", 1));
	}
	json goods = json::array();
	while (goods.size() < onCart) {
		auto chosen = size_t(std::discrete_distribution<>(weights.begin(), weights.end())(dice()));
		goods.push_back(rows[chosen]);
		weights[chosen] = 0;
	}
	return goods;
}

json& cartFor(Player& player) {
	json& cart = player.notes("merchant");
	if (cart.is_null() || cart.value("delivery", int64_t()) != deliveries())
		cart = {{"delivery", deliveries()}, {"goods", unpack(player)}, {"buy", json::array()}};
	return cart;
}

int restocksLeft(Player& player) {
	constexpr size_t aDay = 58;  // the row's place in the table
	auto& used = player.today("merchant");
	return designTable("val_num")[aDay].value("num", 0) - (used.is_number() ? used.get<int>() : 0);
}

json look(Player& player) {
	json& cart = cartFor(player);
	return {{"goods", cart["goods"]}, {"buy", cart["buy"]}, {"num", restocksLeft(player)}, {"addnum", 0}};
}

json restock(Player& player) {
	int left = restocksLeft(player);
	if (left < 1) return {{"code", NoMoreRestocks}};
	if (int code = pay(player, {price(MagicStones, restockPrice)}); code != Traded) return {{"code", code}};
	json& used = player.today("merchant");
	used = (used.is_number() ? used.get<int>() : 0) + 1;
	json& cart = cartFor(player);
	cart["goods"] = unpack(player);
	cart["buy"] = json::array();
	return {{"goods", cart["goods"]}};
}

}  // namespace

Offer merchantOffer(Player& player, int id) {
	json& cart = cartFor(player);
	auto* row = designRow("val_profiteer", id);
	auto lists = [&](const char* list) { return std::ranges::find(cart[list], json(id)) != cart[list].end(); };
	if (!row || !lists("goods")) return {.refused = OfferOver};
	if (lists("buy")) return {.refused = SoldOut};
	if (hasAlready(player, goodsIn(*row))) return {.refused = OwnedAlready};  // he found one elsewhere meanwhile
	return {.payType = row->value("pay_type", 0),
	        .price = int(std::lround(std::stod(row->value("price", "0")) * row->value("deb_num", 1))),
	        .goods = goodsIn(*row),
	        .sold = [&player, &cart, id] {
		        cart["buy"].push_back(id);
		        player.did("merchant");
	        }};
}

void addMerchantRoutes(DevServer& servers) {
	servers.http.route("/profiteer", [](auto&, auto* player) { return look(*player); });
	servers.http.route("/refreshprofiteer", [](auto&, auto* player) { return restock(*player); });
}
