/*
 * Sells levels of talents for points and magic coins, and takes them all back for magic stones.
 * learn and forget both get a level's price from costOf, so the points that come back are those
 * the table asks for the levels held. Levels change only after the ledger has taken the payment.
 */
#include "devserver/growth.h"
#include "devserver/ledger.h"
#include "devserver/match/rules.h"
#include "devserver/menus/menus.h"
#include "devserver/tables.h"

using json = nlohmann::json;

namespace {

constexpr int talentPoints = 100182;
enum { TooFewPoints = 1045, NothingToForget = 1046 };

// level is the one already reached, so the entry at 0 is the price of level 1. Past the end of a
// column the price is 0.
std::vector<Goods> costOf(const json& talent, int level) {
	auto costs = [&](const char* column) {
		auto all = duel::numbersIn(talent.value(column, ""));
		return size_t(level) < all.size() ? all[size_t(level)] : 0;
	};
	return {{Goods::Items, talentPoints, costs("inc")}, price(MagicCoins, costs("inc_gold"))};
}

// One level, or as many as the player can pay.
json learn(const json& request, Player& player) {
	constexpr int toTheTop = 2;
	int item = numberOf(request, "gsid");
	for (auto& talent : designTable("val_talent")) {
		if (auto learnt = goodsOf(talent.value("sid", "")); learnt.empty() || learnt[0].id != item) continue;
		int id = talent["id"], before = talentLevel(player, id), level = before, parent = talent.value("deblocking", 0);
		if (level >= topTalent || (parent && talentLevel(player, parent) < 1)) return {{"code", BadRequest}};
		int code = Traded;
		// Pays level by level. From level 2 with enough for two more, the third payment fails and
		// level stays at 4; the failure is answered only if nothing was learnt.
		do {
			code = pay(player, costOf(talent, level));
		} while (code == Traded && ++level < topTalent && numberOf(request, "type") == toTheTop);
		if (level == before) return {{"code", code == TooPoor ? int(TooFewPoints) : code}};
		setTalentLevel(player, id, level);
		player.did("talent", level - before);
		json answer = balances(player);
		answer["grade"] = level;
		return answer;
	}
	return {{"code", BadRequest}};
}

// For magic stones all talents are forgotten, and the points for them come back.
json forget(Player& player) {
	int points = 0;
	// Adds up the points of each level held: with costs of 1, 2 and 4, level 3 gives 4 + 2 + 1 =
	// 7. The coins stay spent.
	for (auto& talent : designTable("val_talent"))
		for (int level = talentLevel(player, talent["id"]); level > 0; --level)
			points += costOf(talent, level - 1)[0].count;
	if (!points) return {{"code", int(NothingToForget)}};
	int code = trade(player, {price(MagicStones, duel::Rules::get().num("xiDian", 50))},
	                 {{Goods::Items, talentPoints, points}});
	if (code != Traded) return {{"code", code}};
	forgetTalents(player);
	return {{"talent", player.owned(Goods::Items, talentPoints)}};
}

}  // namespace

void addTalentRoutes(DevServer& servers) {
	servers.http.route("/genius", [](auto& request, auto* player) { return learn(request, *player); });
	servers.http.route("/wash", [](auto&, auto* player) { return forget(*player); });
}
