/*
 * Lets one simulated client live through up to 300 days on a dev server in the same process, and
 * fails for each thing that is shown but can't be had. Each day moves the server's clock, plays
 * duels, opens boxes, spends, claims and crafts, mostly through the same requests a client sends.
 * What is still wanted is worked out anew from the design tables and the player's state, and
 * steers the purchases as well as the end of the test. Everything seen at a counter is remembered
 * too, to tell a slow source from none.
 */
#include "devserver/clock.h"
#include "devserver/devserver.h"
#include "devserver/dice.h"
#include "devserver/growth.h"
#include "devserver/ledger.h"
#include "devserver/match/credit.h"
#include "devserver/match/match.h"
#include "devserver/tables.h"

namespace {

using json = nlohmann::json;
using Item = std::pair<int, int>;  // category and id

// Somebody who comes every day for five league duels, of which he wins two, and one for the last lantern. He claims
// what waits and buys what he lacks, and asks the servers for it as any client does: what he can't get, nobody gets.
class Regular : duel::Outlet {
	// Has to stand before player: members are built in the order of their declaration, and player
	// refers to somebody inside servers.
	DevServer servers;

public:
	Regular() : player(servers.players.create()) {
		// A fixed seed makes the run repeatable, so a failure can be looked at again.
		dice().seed(7);
		token = servers.players.newToken(player);
		// Not even the pieces that are given to everybody: he has to find their like.
		std::erase_if(player.state["fragment"].get_ref<json::array_t&>(),
		              [](auto& item) { return item["surface"] == Goods::Materials; });
		// The cart no longer brings him cloth once he has bought the outfit.
		for (auto& row : designTable("val_profiteer"))
			for (auto& goods : goodsOf(row["gsid"].get<std::string>())) offered.insert({goods.category, goods.id});
	}
	~Regular() override { ServerClock::setAhead(0); }

	void playOneDay() {
		// The offset counts from the real time and not from the last one, so the minutes added by
		// yesterday's duels don't pile up.
		ServerClock::setAhead(++days * ServerClock::day);
		minutes = 0;
		ask("/getdata");
		ask("/signin");
		// Receive is 2 here, before the duels, and 1 in claim(), after them.
		for (int slot : {1, 2, 3}) ask("/dailyreward", {{"type", 2}, {"taskID", slot}, {"Receive", 2}});
		for (int place : {1, 2, 3, 1, 2}) fight(duel::League, place);
		fight(duel::LastLight, 4);
		player.did("chat");
		openStarBoxes();
		// What claim() brings is spent tomorrow, as this comes before it, while grow() can use it
		// today.
		spend();
		claim();
		grow();
	}

	// What the pages of heroes, the collection, talents and portraits show and he doesn't have yet.
	std::map<Item, int> lacking() {
		std::map<Item, int> all;
		auto need = [&](int category, int id, int count) { all[{category, id}] += count; };
		auto needWhole = [&](const json& row, int category) {
			// A sum below 1 means that the thing isn't made from pieces. Once he owns the whole,
			// its pieces are no longer wanted either.
			int id = row["id"], pieces = row.value("sum", 0);
			if (pieces < 1 || player.owned(category, id)) return;
			need(category, id, 1);
			// Heroes and the collection may use the same numbers in rel, so the type decides: 1
			// belongs to a hero, everything else to the collection.
			for (auto& piece : designTable("val_global_material"))
				if (piece.value("rel", 0) == id && (piece["type"] == 1) == (category == Goods::Heroes))
					need(Goods::Materials, piece["id"], pieces);
		};
		// The ids have to run from 1 without a gap, since the first missing row ends the loop.
		for (int id = 1; auto* hero = designRow("val_enchanter", id); ++id) {
			needWhole(*hero, Goods::Heroes);
			std::istringstream levels((*designRow("val_awaken", id))["items"].get<std::string>());
			std::string cost;
			// The costs are separated by commas, one for each level. At level 2 the first two are
			// skipped and the rest still count.
			for (int level = 0; std::getline(levels, cost, ','); ++level)
				if (level >= awakeningOf(player, id).level())
					for (auto& goods : goodsOf(cost)) need(goods.category, goods.id, goods.count);
		}
		for (auto& item : designTable("val_collect")) needWhole(item, Goods::Collection);
		for (auto& talent : designTable("val_talent")) {
			auto points = duel::numbersIn(talent["inc"].get<std::string>());
			for (int level = talentLevel(player, talent["id"]); level < int(points.size()); ++level)
				need(Goods::Items, talentPoints, points[size_t(level)]);
		}
		json owned = ask("/head");
		auto needLooks = [&](const char* table, int category, const char* list) {
			// Commas on both sides keep 1 from being found inside 11: ",1," isn't in ",11,12,".
			std::string ids = "," + owned[list].get<std::string>() + ",";
			for (auto& row : designTable(table))
				if (ids.find("," + row["id"].dump() + ",") == ids.npos) need(category, row["id"], 1);
		};
		needLooks("val_portrait", Goods::Avatars, "data");
		needLooks("val_photoframe", Goods::Frames, "headframe");
		// Taken off once, after all needs are summed. If two heroes want 10 and 20 of a cloth and
		// he has 12, he lacks 18; taken off for each hero, it would be 8.
		for (auto& [item, count] : all) count -= player.owned(item.first, item.second);
		std::erase_if(all, [](auto& entry) { return entry.second <= 0; });
		return all;
	}

	// Whether he has ever been given any, or could have bought some.
	bool hasMet(const Item& item) {
		// An offer counts even if he never bought it, and an entry in his state counts whatever
		// its number, so things used up since are still met.
		return offered.contains(item) || std::ranges::any_of(player.state["fragment"], [&](auto& one) {
			       return Item(one["surface"], one["gsid"]) == item;
		       });
	}

	int days = 0;
	Player& player;

private:
	// The request is a copy, so the token doesn't end up in the caller's. A refusal is no error
	// here: most callers simply ask and ignore the answer.
	json ask(const std::string& api, json request = json::object()) {
		request["token"] = token;
		return servers.http.ask(api, request);
	}
	bool gets(const std::string& api, const json& request) { return ask(api, request)["code"] == Traded; }

	// --- duels, as they end for somebody in that place ---
	void fight(int type, int place) {
		constexpr int teams = 3, mages = 9, usualScore = 600;
		MatchPlan plan {.type = type};
		// In a league duel the nine mages fall into groups 1, 2 and 3; for the last lantern each
		// is a group of its own.
		for (int i = 0; i < mages; ++i)
			plan.fighters.push_back(servers.matches.bot(1 + (type == duel::LastLight ? i : i % teams)));
		auto& heroes = player.state["heroData"];
		// Taken only after the loop, because push_back may move the fighters and leave an earlier
		// reference dangling.
		Fighter& me = plan.fighters[0];
		me.uid = player.uid;
		me.isBot = false;
		me.section = player.state["userData"]["section"];
		me.skin = heroes[size_t(days) % heroes.size()]["gsid"];
		duel::Match match(std::move(plan), *this, ServerClock::now(), uint32_t(days));
		// The scores decide the place. For place 2, group 2 gets 1200 against his 600 and group 3
		// gets 0 and is gone, so his group 1 comes second.
		for (auto& role : match.roles) {
			int group = role->who.group;
			role->score = group == 1 ? usualScore : group <= place ? 2 * usualScore : 0;
			role->kills = role->assists = 2;
			role->isGone = group > place;
		}
		match.leave(*match.role(player.uid));
		// Each duel takes six minutes, so the day's sixth ends 36 minutes after its start.
		ServerClock::setAhead(days * ServerClock::day + (minutes += 6) * ServerClock::minute);
	}
	void game(const std::string&, const std::string&) override {}
	void push(const std::string&, const std::string&, const duel::Json&) override {}
	// The one message of a match that matters here: it books the result for the player, as nobody
	// listens to the others.
	void settle(const duel::Role& role, int type, duel::Json& result) override {
		credit(player, type, result, role.who.section);
	}

	void openStarBoxes() {
		enum Stage { First = 1, Last, Chest };
		for (auto& kind : designTable("val_astrology")) {
			json box {{"sid", kind["sid"]}, {"stage", int(Last)}, {"fraction", 200}};
			// Finishing is asked before starting, so that yesterday's box is out of the way when
			// today's is begun.
			ask("/unbox", box);
			box.update({{"stage", int(First)}, {"start", 1}});
			// Position 2 is tried first, and 1 only if that is refused.
			for (int fiveOrOne : {2, 1}) {
				box["position"] = fiveOrOne;
				if (gets("/unbox", box)) break;
			}
		}
		for (int chest : {1, 2, 3}) ask("/unbox", {{"stage", int(Chest)}, {"box_num", chest}});
	}

	// --- whatever waits ---
	void claim() {
		// Sends one request for each row of the table, with the row's id under the given key
		// beside the fixed fields.
		auto each = [&](const char* table, const char* api, const char* key, json request = json::object()) {
			for (auto& row : designTable(table)) {
				request[key] = row["id"];
				ask(api, request);
			}
		};
		ask("/emails");
		ask("/emailreward", {{"type", 2}});
		ask("/strong");
		for (int slot : {1, 2, 3}) ask("/dailyreward", {{"type", 2}, {"taskID", slot}, {"Receive", 1}});
		each("val_liveness", "/livenessreward", "id", {{"type", 1}});
		each("val_liveness_day", "/livenessreward", "id", {{"type", 2}});
		each("val_task_lev", "/dailyreward", "id", {{"type", 1}});
		each("val_7days", "/magicreward", "day");
		for (auto& row : designTable("val_signinadd")) ask("/signinadd", {{"day", row["day"]}});
		json waiting = ask("/active", {{"sid", 100}})["reddot"];
		for (int event : waiting) {
			constexpr int lottery = 6, everyDay = 100;
			bool isDraw = (*designRow("val_activity", event))["model"] == lottery;  // 2 is a dear one
			// In a lottery the id stays 1, which makes ten attempts at the same draw; elsewhere
			// the ten ids are tried in turn.
			for (int reward : {1, 2, 3, 4, 5, 6, 7, 8, 9, everyDay})
				ask("/activereward", {{"sid", event}, {"id", isDraw ? 1 : reward}});
		}
		if (days % 7) return;  // there is no hurry with the rest
		each("val_achieve", "/achievereward", "sid");
		for (auto& hero : player.state["heroData"])
			for (int page : {1, 2, 3, 4, 5, 6, 99}) ask("/receive", {{"gsid", hero["gsid"]}, {"sid", page}});
	}

	// --- what is on offer ---
	struct Offer {
		const char* api;
		json request;
		Goods cost;
		std::vector<Goods> goods;  // all that may be in it, for a star box
		bool isRare = true;
		// With several goods inside nobody can tell which one he gets, so wishFor() and spend()
		// treat such an offer as a chance and not as a supply.
		bool isBox() const { return goods.size() > 1; }
	};
	std::vector<Offer> offers() {
		std::vector<Offer> all;
		auto add = [&](const char* api, json request, const Goods& cost, std::vector<Goods> goods, bool isRare = true) {
			// If val_str has a row for the good's id, the list in that row takes the good's place.
			for (auto& row : designTable("val_str"))
				if (row["key"] == std::to_string(goods[0].id)) goods = goodsOf(row["num"].get<std::string>());
			for (auto& one : goods) offered.insert({one.category, one.id});
			all.push_back({api, std::move(request), cost, std::move(goods), isRare});
		};
		auto numberIn = [](const json& row, const char* key) { return std::stoi(row[key].get<std::string>()); };
		for (auto& row : designTable("val_store_exchange"))
			add("/exchange", {{"goodsID", row["sid"]}, {"num", 1}}, price(row["pay_type"], row["price"]),
			    goodsOf(row["reward"].get<std::string>()), row["pur_time"] != 0);
		for (auto& row : designTable("val_store"))
			if (row["pay_type"] != 0)
				add("/goodsbuy", {{"goodsID", row["sid"]}, {"type", 1}}, price(row["pay_type"], numberIn(row, "price")),
				    goodsOf(row["reward"].get<std::string>()));
		json cart = ask("/profiteer")["goods"];
		for (int id : cart) {
			auto& row = *designRow("val_profiteer", id);
			auto goods = goodsOf(row["gsid"].get<std::string>());
			// The table's price is for one piece: at 5 each, a row with a deb_num of 4 costs 20.
			int count = goods[0].count = row["deb_num"];
			add("/goodsbuy", {{"goodsID", id}, {"type", 2}}, price(row["pay_type"], numberIn(row, "price") * count),
			    goods);
		}
		return all;
	}

	// First what is to be had only so often, and of that what he soon has enough of. Star boxes are always good for the
	// chests of the week.
	enum Wish { Soon, Later, ForPoints, Never };
	static std::pair<Wish, int> wishFor(const Offer& offer, const std::map<Item, int>& lacks) {
		// Pairs compare by the wish first and the cost second, so the smallest is the most urgent
		// and, among equals, the cheapest to complete.
		std::pair wish {offer.isBox() ? ForPoints : Never, 0};
		for (auto& goods : offer.goods) {
			auto found = lacks.find({goods.category, goods.id});
			if (found == lacks.end() || found->second <= 0) continue;
			// Rounded up: 7 lacking at 3 a purchase take 3 purchases, and at a price of 20 the
			// wish costs 60.
			int times = offer.isBox() ? 1 : (found->second + goods.count - 1) / goods.count;
			wish = std::min(wish, {offer.isRare ? Soon : Later, times * offer.cost.count});
		}
		return wish;
	}
	void spend() {
		auto counters = offers();
		auto lacks = lacking();
		// Ends because each round buys something or strikes offers off the list; lacks is a copy
		// that is kept up to date by hand.
		while (!counters.empty()) {
			auto best = std::ranges::min_element(counters, {}, [&](auto& offer) { return wishFor(offer, lacks); });
			if (wishFor(*best, lacks).first == Never) return;
			// The currency is copied first, since erase_if moves the offers that best points into.
			// Dropping all offers in that currency keeps him from spending on lesser things.
			if (int currency = best->cost.id; player.owned(Goods::Items, currency) < best->cost.count)
				std::erase_if(counters, [&](auto& offer) { return offer.cost.id == currency; });  // he saves up for it
			else if (!gets(best->api, best->request))
				counters.erase(best);
			else if (!best->isBox())
				lacks[{best->goods[0].category, best->goods[0].id}] -= best->goods[0].count;
		}
	}

	void grow() {
		for (auto& piece : designTable("val_global_material"))
			if (player.owned(Goods::Materials, piece["id"]) >= piece["sum"])
				ask("/synthetize", {{"gsid", piece["id"]}});
		for (int hero = 1; hero <= int(designTable("val_awaken").size()); ++hero)
			if (gets("/choiceskills", {{"sid", hero}, {"type", 1}})) ask("/upgrade", {{"sid", hero}, {"index", 0}});
		// One request for each talent a day, so talents rise by small steps however many points he
		// has.
		for (auto& talent : designTable("val_talent"))
			ask("/genius", {{"gsid", goodsOf(talent["sid"].get<std::string>())[0].id}, {"type", 1}});
	}

	static constexpr int talentPoints = 100182;
	std::string token;
	int minutes = 0;  // of today
	std::set<Item> offered;
};

std::string nameOf(const Item& item) {
	// Categories count from 1 in the order of these tables, so 3 reads val_enchanter. Anything
	// outside 1 to 6, or an id without a row, must not get here.
	constexpr const char* tables[] = {"val_global",  "val_global_material", "val_enchanter",
	                                  "val_collect", "val_portrait",        "val_photoframe"};
	return (*designRow(tables[item.first - 1], item.second))["name"];
}

// Some months may go by until somebody has the very last things, but not years.
TEST(Sources, WhateverIsShownCanBeHad) {
	constexpr int patience = 300;  // days
	Regular regular;
	// shown stays as it was on the first day, while lacking is worked out again after each day.
	auto shown = regular.lacking(), lacking = shown;
	for (; !lacking.empty() && regular.days < patience; lacking = regular.lacking()) regular.playOneDay();
	for (auto& [item, count] : lacking)
		ADD_FAILURE() << nameOf(item) << ": " << count << " missing after " << patience << " days";
	// A piece drops out of lacking() as soon as its hero or collectible is owned whole, so one
	// without any source could slip through the check above. This one asks for every piece shown
	// at first.
	for (auto& [item, count] : shown)
		if (item.first == Goods::Materials && !regular.hasMet(item)) ADD_FAILURE() << nameOf(item) << " has no source";
}

}  // namespace
