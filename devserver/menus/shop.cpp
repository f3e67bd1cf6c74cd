/*
 * Sells goods at several counters and keeps count of what has a limit. For most purchases offerOf
 * asks the counter for an Offer, which holds either a refusal or the price, the goods and a
 * function to call once it is sold; sell then does the trade. The exchange and the quick shop
 * trade by themselves, as they take an amount. Tally stores the counts together with the period
 * they belong to, so a new day, week or month starts from 0 without any clearing.
 */
#include "devserver/menus/shop.h"

#include <algorithm>

using json = nlohmann::json;

// --- what the counters share ---

static std::string period(const json& row) {
	enum { Day, Week, Month };
	// Shifts the weeks to begin on Monday: day 3, a Sunday, gives 6 / 7 = 0, and day 4 gives 7 / 7
	// = 1.
	constexpr int thursday = 3;  // that is how 1970 began
	switch (row.value("appear_time", 0)) {
		case Day:
			return ServerClock::today();
		case Week:
			return std::to_string((ServerClock::dayNumber() + thursday) / 7);
		case Month:
			return ServerClock::today().substr(0, 7);
		default:
			return "ever";
	}
}

int Tally::count(const json& row) const {
	auto entry = book.find(std::to_string(row.value("sid", 0)));
	// A count from another period is out of date and reads as 0.
	return entry != book.end() && entry->value("in", "") == period(row) ? entry->value("num", 0) : 0;
}

void Tally::add(const json& row, int times) {
	// Read through count, so an entry from an earlier period starts afresh instead of being added
	// to.
	int before = count(row);
	book[std::to_string(row.value("sid", 0))] = {{"in", period(row)}, {"num", before + times}};
}

// --- the shelves ---

Offer shelfOffer(Player& player, int id) {
	auto* row = designRow("val_store", id, "sid");
	if (!row) return {.refused = OfferOver};
	int limit = row->value("pur_time", 0);
	// A limit of 0 means that there is none.
	if (limit > 0 && Tally(player, "store").count(*row) >= limit) return {.refused = SoldOut};
	auto goods = goodsOf(row->value("reward", ""));
	if (hasAlready(player, goods)) return {.refused = OwnedAlready};
	// Keeps a reference to the player and a pointer into the table, so the offer must be used
	// while both are there.
	return {.payType = row->value("pay_type", 0),
	        .price = std::atoi(row->value("price", "0").c_str()),
	        .goods = goods,
	        .sold = [&player, row] { Tally(player, "store").add(*row); }};
}

namespace {

json received(const std::vector<Goods>& goods, const std::vector<Goods>& extras = {}) {
	constexpr int asExtra = 2;
	json list = json::array();
	auto add = [&](auto& all, int type) {
		for (auto& one : all)
			list.push_back({{"surface", one.category}, {"gsid", one.id}, {"num", one.count}, {"type", type}});
	};
	// Type 0 marks what was bought, 2 what came on top.
	add(goods, 0);
	add(extras, asExtra);
	return list;
}

// Whoever pays with money for the first time gets his magic stones twice, and the gift that the lobby promises.
std::vector<Goods> firstGift(Player& player, const std::vector<Goods>& goods) {
	constexpr int gift = 3;
	// Not yet set counts as not paid. It is set before the extras are gathered, so they come only
	// once.
	json& hasPaid = player.state["userData"]["isRecharge"];
	if (hasPaid == 1) return {};
	hasPaid = 1;
	std::vector<Goods> extras;
	// Bought stones are listed a second time with the same count: 60 bought bring 60 more.
	for (auto& one : goods)
		if (one.id == magicStones) extras.push_back(one);
	for (auto& one : goodsOf(designRow("val_str", gift)->value("num", "")))
		if (!hasAlready(player, {one})) extras.push_back(one);
	return extras;
}

// The types are the counters' numbers in the request; 3 and 4 both lead to the packs.
Offer offerOf(Player& player, int type, int id) {
	switch (type) {
		case 1:
			return shelfOffer(player, id);
		case 2:
			return merchantOffer(player, id);
		case 3:
		case 4:
			return packOffer(player, id);
		case 5:
			return scoreBox(player, id);
		case 6:
			return bagOffer(player, id);
		case 7:
			return firstWeekGift(player);
	}
	return {.refused = BadRequest};
}

// All or nothing.
json sell(Player& player, const Offer& offer) {
	if (offer.refused) return {{"code", offer.refused}};
	bool isFree = offer.payType == Offer::Free, isMoney = offer.payType == Offer::Money;
	// Offers for money go through only where it is free, and then cost stays empty, so trade takes
	// nothing for them.
	if (isMoney && !RealMoney::isFree) return {{"code", NoMoney}};
	std::vector<Goods> cost;
	if (!isFree && !isMoney) cost.push_back(price(offer.payType, offer.price));
	// From here on these goods count, not offer.goods: trade, the first gift and the answer must
	// all speak of the same list.
	auto goods = withoutDoubles(player, offer.goods);
	if (int code = trade(player, cost, goods); code != Traded) return {{"code", code}};
	// Only after the trade has succeeded, or a refused purchase would use up the first gift. The
	// same goes for sold, which counts against the limit.
	auto extras = receive(player, isMoney ? firstGift(player, goods) : std::vector<Goods>());
	offer.sold();
	if (!isFree) player.did("buy");
	return {{"Receives", received(goods, extras)}};
}

// --- the exchange ---

json exchange(const json& request, Player& player) {
	constexpr int most = 9999;
	auto* row = designRow("val_store_exchange", numberOf(request, "goodsID"), "sid");
	// row may be null here, so the limit is read only if it was found; the next line turns the
	// request down.
	int times = numberOf(request, "num"), limit = row ? row->value("pur_time", 0) : 0;
	if (!row || times < 1 || times > most) return {{"code", BadRequest}};
	Tally tally(player, "exchange");
	// The whole amount must fit: with a limit of 10 and 8 taken, asking for 3 gets SoldOut and not
	// the 2 that are left.
	if (limit > 0 && tally.count(*row) + times > limit) return {{"code", SoldOut}};
	auto goods = goodsOf(row->value("reward", ""));
	// What can be owned only once can't be taken several times in one go either.
	if (hasAlready(player, goods) || (times > 1 && isUnique(goods))) return {{"code", OwnedAlready}};
	// Goods and price are both multiplied by times, so the rate stays that of the row.
	for (auto& one : goods) one.count *= times;
	int code = trade(player, {price(row->at("pay_type"), row->at("price").get<int>() * times)}, goods);
	if (code != Traded) return {{"code", code}};
	tally.add(*row, times);
	player.did("exchange", times);
	return {{"Receives", received(goods)}};
}

// What was bought of each shelf or exchange within its limit.
json counts(Player& player, const char* table, const char* counter) {
	Tally tally(player, counter);
	json list = json::array();
	for (auto& row : designTable(table))
		if (int count = tally.count(row)) list.push_back({{"sid", row["sid"]}, {"num", count}});
	return list;
}

json exchangeCounts(Player& player) {
	// Lists how many he has of each material that the exchange offers, not what he would pay with.
	json held = json::array();
	for (auto& row : designTable("val_store_exchange"))
		for (auto& one : goodsOf(row.value("reward", "")))
			if (one.category == Goods::Materials)
				held.push_back({{"gsid", one.id}, {"num", player.owned(Goods::Materials, one.id)}});
	return {{"store", counts(player, "val_store_exchange", "exchange")}, {"Fragment", held}};
}

// The counter in the corner of other pages.
json quickShop(const json& request, Player& player) {
	constexpr int most = 9999;
	int count = numberOf(request, "num");
	auto* row = designRow("val_store_convenience", numberOf(request, "goodsID"));
	if (!row || count < 1 || count > most) return {{"code", BadRequest}};
	// Here "sid" holds the goods as text, unlike in the other tables, where it is a number.
	auto goods = goodsOf(row->at("sid").get<std::string>());
	// Sets the count instead of multiplying it, so a count in the row's text has no effect and the
	// price is for a single piece.
	for (auto& one : goods) one.count = count;
	int code = trade(player, {price(row->at("pay_type"), row->at("price").get<int>() * count)}, goods);
	if (code == Traded) player.did("buy", count);
	// Success is answered by its code as well, without a list of goods.
	return {{"code", code}};
}

}  // namespace

void addShopRoutes(DevServer& servers) {
	auto& http = servers.http;
	http.route("/store", [](auto&, auto* player) -> json {
		return {{"store", counts(*player, "val_store", "store")}};
	});
	http.route("/goodsbuy", [](auto& request, auto* player) {
		return sell(*player, offerOf(*player, numberOf(request, "type"), numberOf(request, "goodsID")));
	});
	http.route("/storeExchange", [](auto&, auto* player) { return exchangeCounts(*player); });
	http.route("/exchange", [](auto& request, auto* player) { return exchange(request, *player); });
	http.route("/quickshop", [](auto& request, auto* player) { return quickShop(request, *player); });
	addMerchantRoutes(servers);
	addGiftRoutes(servers);
}
