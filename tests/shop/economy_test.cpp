#include <map>
#include <regex>

#include "devserver/ledger.h"
#include "devserver/tables.h"

namespace {

using json = nlohmann::json;
using Item = std::pair<int, int>;  // category and id

struct Trade {
	std::string name;
	Item paid;
	double cost;
	std::vector<std::pair<Item, double>> got;
};

// Everything that anybody can be given for something else.
std::vector<Trade> allTrades() {
	std::vector<Trade> all;
	auto add = [&](std::string name, Goods cost, const std::vector<Goods>& goods) {
		if (cost.count == 0) return;  // for real money
		Trade trade {std::move(name), {cost.category, cost.id}, double(cost.count), {}};
		for (auto& one : goods) trade.got.push_back({{one.category, one.id}, double(one.count)});
		all.push_back(std::move(trade));
	};
	for (auto& row : designTable("val_store"))
		add(row["name"], price(row["pay_type"], std::stoi(row["price"].get<std::string>())),
		    goodsOf(row["reward"].get<std::string>()));
	for (auto& row : designTable("val_store_exchange"))
		add(row["name"], price(row["pay_type"], row["price"]), goodsOf(row["reward"].get<std::string>()));
	for (auto& row : designTable("val_store_convenience"))
		add("in a hurry", price(row["pay_type"], row["price"]), goodsOf(row["sid"].get<std::string>()));
	for (auto& row : designTable("val_giftbag"))
		add(row["name"], price(row["pay_type"], row["price"]), goodsOf(row["content"].get<std::string>()));
	for (auto& row : designTable("val_profiteer")) {
		auto goods = goodsOf(row["gsid"].get<std::string>());
		for (auto& one : goods) one.count = row["deb_num"];
		add("from the cart",
		    price(row["pay_type"], int(std::stod(row["price"].get<std::string>()) * row["deb_num"].get<int>())), goods);
	}
	// A star box at its very best: the most of everything that may be in it.
	for (auto& row : designTable("val_str")) {
		int box = std::atoi(row.value("key", "").c_str());
		if (box == 0) continue;
		Trade trade {"star box", {1, box}, 1, {}};
		std::istringstream in(row["num"].get<std::string>());
		for (std::string entry; std::getline(in, entry, ';');) {
			int category = 0, id = 0, least = 0, most = 0;
			if (std::sscanf(entry.c_str(), "%d:%d:%d:%d", &category, &id, &least, &most) == 4)
				trade.got.push_back({{category, id}, double(most)});
		}
		all.push_back(std::move(trade));
	}
	return all;
}

// How much of `wanted` one can make of one piece of everything, whatever ways there are.
std::map<Item, double> worthIn(const Item& wanted, const std::vector<Trade>& trades) {
	constexpr int longestWay = 12;
	std::map<Item, double> worth {{wanted, 1}};
	for (int step = 0; step < longestWay; ++step)
		for (auto& trade : trades) {
			double sum = 0;
			for (auto& [item, count] : trade.got) sum += worth[item] * count;
			worth[trade.paid] = std::max(worth[trade.paid], sum / trade.cost);
		}
	return worth;
}

TEST(Economy, NothingCanBeTradedInACircleForGain) {
	auto trades = allTrades();
	std::set<Item> paidWith;
	for (auto& trade : trades) paidWith.insert(trade.paid);
	ASSERT_GT(paidWith.size(), 8u);
	for (auto& item : paidWith) EXPECT_LE(worthIn(item, trades)[item], 1) << item.first << ":" << item.second;

	// The search would find one.
	trades.push_back({"coins back into stones", {1, 100043}, 90, {{{1, 100042}, 1}}});
	EXPECT_GT((worthIn({1, 100042}, trades)[{1, 100042}]), 1);
}

// Five duels, of which every second is won, and what everybody is given on the first day.
TEST(Economy, AfterTheFirstEveningThereIsSomethingToBuy) {
	constexpr int coins = 100043, forWinning = 240, forLosing = 150, pets = 27, recommended = 2;
	int earned = 2 * forWinning + 3 * forLosing;
	auto add = [&](const json& reward) {
		for (auto& one : goodsOf(reward.get<std::string>())) earned += one.id == coins ? one.count : 0;
	};
	add(designTable("val_signin7")[0]["day1"]);
	add(designTable("val_7days")[0]["reward"]);
	for (int step : {0, 3}) add(designTable("val_stronger")[step]["reward"]);  // a duel, and the wheel

	auto isPet = [](const Goods& one) {
		return one.category == 4 && std::ranges::any_of(designTable("val_collect"), [&](auto& row) {
			       return row["id"] == one.id && row["type"] == pets;
		       });
	};
	EXPECT_TRUE(std::ranges::any_of(designTable("val_store"),
	                                [&](auto& row) {
		                                return row["classify"] == recommended &&
		                                       price(row["pay_type"], 1).id == coins &&
		                                       isPet(goodsOf(row["reward"].template get<std::string>())[0]) &&
		                                       std::stoi(row["price"].template get<std::string>()) <= earned;
	                                }))
	    << "no pet for " << earned;
}

// Some pages show what these tables say, not what the server gave: it must be nothing that turns into coins for those
// who have it.
TEST(Economy, PresentsThatAreShownFromTablesAreOfUseToEverybody) {
	constexpr int theDraw = 8;  // its answers name what was drawn
	Player collector;
	collector.state = {{"userData", json::object()}, {"fragment", json::array()}};
	for (auto& item : designTable("val_collect")) collector.give(Goods::Collection, item["id"], 1);
	static const std::regex entry(R"((\d+:\d+:\d+)(?=[,;]|$))");
	for (auto* table : {"val_signin7", "val_signinadd", "val_achieve", "val_lev", "val_guide", "val_activity"})
		for (auto& row : designTable(table))
			for (auto& [column, value] : row.items()) {
				if (!value.is_string() || (table == std::string("val_activity") && row["id"] == theDraw)) continue;
				std::string text = value.get<std::string>();
				for (std::sregex_iterator found(text.begin(), text.end(), entry), end; found != end; ++found)
					EXPECT_FALSE(hasAlready(collector, goodsOf(found->str()))) << table << " " << found->str();
			}
}

}  // namespace
