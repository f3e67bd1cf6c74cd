/*
 * Works out which gift packs, score boxes and lucky bags a player has or may get, and describes
 * each purchase as an Offer. An offer carries the price, the goods and a "sold" callback; only
 * that callback writes the purchase into the player's notes, so asking for an offer doesn't use it
 * up. Packs bring points, pointsOf() feeds the states of the boxes, and bags() is the one place
 * that decides which bags are on offer, for the list, the lobby and the purchase alike. Passes
 * that ran out are taken back whenever the packs or the lobby news are asked for.
 */
#include <algorithm>
#include <ranges>

#include "devserver/menus/shop.h"

using json = nlohmann::json;

// Gift packs: passes and month cards run for some days, others hold cards to use up. Every day that was bought is a
// point, and points open the boxes beside them. Lucky bags are on offer for a few days of every player's own week.

namespace {

// --- packs ---

int daysOf(const json& pack) {
	// The table keeps the days as text; a missing or unreadable number counts as 0 days.
	return std::atoi(pack.value("pur_time", "0").c_str());
}

struct Held {
	int64_t time = 0;  // ms left
	int cards = 0;
	explicit operator bool() const { return time > 0 || cards > 0; }
};

// A pack without "tryCard" is held until the time saved under its id. Any other is held as long as
// cards of its kind are left in "giftCard", so packs with the same kind share one count.
Held held(Player& player, const json& pack) {
	int kind = pack.value("tryCard", 0);
	if (kind == 0) {
		json& until = player.notes("packs")[std::to_string(pack.value("id", 0))];
		// A pack that was never bought has no number here. The max() stops an end that has passed
		// from showing as negative time.
		return {.time = until.is_number() ? std::max<int64_t>(0, until.get<int64_t>() - ServerClock::now()) : 0};
	}
	for (auto& card : player.state["giftCard"])
		if (card.value("type", 0) == kind) return {.cards = card.value("num", 0)};
	return {};
}

// What a pass allows ends with it.
void takeBackOldPasses(Player& player) {
	for (auto& pack : designTable("val_giftbag")) {
		// The full count goes at once, not one by one.
		int pass = pack.value("jurisdictionID", 0), count = pass ? player.owned(Goods::Privileges, pass) : 0;
		if (count > 0 && !held(player, pack)) player.give(Goods::Privileges, pass, -count);
	}
}

int pointsOf(Player& player) {
	json& points = player.notes("giftPoints");
	return points.is_number() ? points.get<int>() : 0;
}

int boxState(Player& player, const json& box) {
	json& claimed = player.notes("giftBoxes");
	// Claimed comes before the score. Opening a box costs no points, so a claimed one would
	// otherwise look ready again.
	if (std::ranges::find(claimed, box["id"]) != claimed.end()) return Claimed;
	return pointsOf(player) >= box.value("score", 0) ? Ready : Locked;
}

std::string boxStates(Player& player) {
	std::string states;
	for (auto& box : designTable("val_month_card"))
		states += (states.empty() ? "" : ":") + std::to_string(boxState(player, box));
	return states;
}

json packs(const json& request, Player& player) {
	enum { Time = 1, Uses = 2 };
	takeBackOldPasses(player);
	json all = json::array();
	for (auto& pack : designTable("val_giftbag")) {
		if (pack.value("classify", 0) != numberOf(request, "type")) continue;
		if (auto left = held(player, pack))
			all.push_back({{"giftID", pack["id"]},
			               {"giftNumber", 0},
			               {"giftTime", std::to_string(left.time)},
			               {"cardTimes", left.cards},
			               {"effectType", left.cards ? Uses : Time},
			               {"isDisappear", 0}});
	}
	return {{"number", all}, {"giftDay", pointsOf(player)}, {"giftState", boxStates(player)}};
}

// --- lucky bags ---

struct BagOffer {
	// Row and "bought" are references, into the design table and into the player's notes: writing
	// to "bought" changes what is saved.
	const json& row;
	int64_t left;  // ms
	json& bought;  // the week in which it was
	int64_t week;
	// Only the last week of a purchase is kept, so each bag can be bought once in every week of
	// his.
	bool canBuy() const { return bought != json(week); }
};

// They cost real money: where nobody can pay any, none is held out to him.
std::vector<BagOffer> bags(Player& player) {
	if (!RealMoney::isFree) return {};
	json& notes = player.notes("luckyBags");
	// His own week begins on the day when the bags are first worked out for him.
	if (notes.is_null()) notes = {{"since", ServerClock::dayNumber()}};
	// Days of the week count from 1 to 7: 9 days after the start it is day 3 of week 1, the weeks
	// counting from 0.
	int64_t days = ServerClock::dayNumber() - notes["since"].get<int64_t>(), today = days % 7 + 1;
	std::vector<BagOffer> all;
	for (auto& row : designTable("val_luckybag")) {
		// The last day is exclusive: a bag that begins on day 3 with a limit of two days has ends
		// = 5 and is there on days 3 and 4.
		int64_t begins = row.value("day", 0), ends = begins + row.value("timeLimit", int64_t()) / ServerClock::day;
		int level = 0;
		// Where the condition has another form, sscanf leaves the level at 0 and nobody is kept
		// out.
		std::sscanf(row.value("condition", "").c_str(), "level:%d", &level);
		if (today < begins || today >= ends || player.state["userData"].value("level", 1) < level) continue;
		if (hasAlready(player, goodsOf(row.value("reward", "")))) continue;
		// A bag never bought gets a null here, which equals no week. The reference survives
		// further entries, because a JSON object keeps its members in a std::map.
		json& bought = notes["bought"][std::to_string(row.value("id", 0))];
		// On day 3 with ends = 5 this is the midnight two days on.
		int64_t end = ServerClock::midnight(ServerClock::dayNumber() + ends - today);
		all.push_back({row, end - ServerClock::now(), bought, days / 7});
	}
	return all;
}

json bagList(Player& player) {
	json list = json::array();
	for (auto& bag : bags(player))
		list.push_back({{"commodityID", bag.row["id"]},
		                {"canBuy", int(bag.canBuy())},
		                {"Remainingtime", std::to_string(bag.left)},
		                {"show", 0}});
	return list;
}

}  // namespace

Offer packOffer(Player& player, int id) {
	auto* pack = designRow("val_giftbag", id);
	if (!pack) return {.refused = OfferOver};
	// A pack can't be extended while it still runs or has cards left.
	if (held(player, *pack)) return {.refused = OwnedAlready};
	return {.payType = pack->value("pay_type", 0),
	        .price = pack->value("price", 0),
	        .goods = goodsOf(pack->value("content", "")),
	        .sold = [&player, pack] {
		        int days = daysOf(*pack);
		        // With 30 days bought on day 100, the pass ends at the midnight that begins day
		        // 131. Packs without days get no end here.
		        if (days > 0)  // full ones: today is a present
			        player.notes("packs")[std::to_string(pack->value("id", 0))] =
			            ServerClock::midnight(ServerClock::dayNumber() + days + 1);
		        player.notes("giftPoints") = pointsOf(player) + days;
	        }};
}

Offer scoreBox(Player& player, int id) {
	auto* box = designRow("val_month_card", id);
	if (!box) return {.refused = BadRequest};
	if (auto state = boxState(player, *box); state != Ready)
		return {.refused = state == Claimed ? HaveItAlready : NotYet};
	return {.payType = Offer::Free, .goods = goodsOf(box->value("reward", "")), .sold = [&player, id] {
		        player.notes("giftBoxes").push_back(id);
	        }};
}

Offer bagOffer(Player& player, int id) {
	// Bags outside their days or above his level aren't in this list, so they are refused just
	// like an unknown id.
	for (auto& bag : bags(player)) {
		if (bag.row["id"] != id) continue;
		if (!bag.canBuy()) return {.refused = SoldOut};
		// The callback outlives the list of bags, so it binds to the note itself and copies the
		// week.
		return {.price = bag.row.value("price", 0),
		        .goods = goodsOf(bag.row.value("reward", "")),
		        .sold = [&bought = bag.bought, week = bag.week] { bought = week; }};
	}
	return {.refused = OfferOver};
}

void addGiftNews(Player& player, json& state) {
	takeBackOldPasses(player);
	json offered = bagList(player);
	std::erase_if(offered.get_ref<json::array_t&>(), [](auto& bag) { return bag["canBuy"] == 0; });
	state["isclose"] = int(!offered.empty());
	state["redlabel"]["lucky"] = offered.size();
	// Finds the state 1 in a text of states joined by colons, which works as long as each state
	// has a single digit.
	state["redlabel"]["privilege"] = int(boxStates(player).find('1') != std::string::npos);
	// Moved last, since the lines above still count the offers.
	state["luckybag"] = std::move(offered);
	if (!RealMoney::isFree) state["userData"]["isRecharge"] = 1;  // no gift for a first purchase that nobody can make
}

void addGiftRoutes(DevServer& servers) {
	servers.http.route("/gift", [](auto& request, auto* player) { return packs(request, *player); });
	servers.http.route("/lucky", [](auto&, auto* player) -> json { return {{"luckybag", bagList(*player)}}; });
}
