#pragma once

#include <atomic>
#include <string>
#include <string_view>
#include <vector>

#include "devserver/players.h"

// How players pay and receive. Every menu route that takes or gives something does it here, in one step under the
// players' lock: the file is written whole, so nobody ever paid for what he didn't get.

// So many of an item, as tables write it: "1:100043:500".
struct Goods {
	int category = 0, id = 0, count = 1;
};
std::vector<Goods> goodsOf(std::string_view text);  // "1:100043:500;2:203:5"; what can't be read is left out
std::string goodsText(const std::vector<Goods>& goods);

// Rows of the game's code table.
enum TradeCode : int { Traded = 200, BadRequest = 500, TooFewPieces = 1019, NoCoins = 1020, NoStones = 1021, NoGrails = 1022, TooPoor = 1028 };

// Takes the cost and gives the goods, or changes nothing and answers with the code of what is short. Costs and goods of
// less than 1 are no trade: BadRequest.
int trade(Player& player, const std::vector<Goods>& cost, const std::vector<Goods>& goods);
inline int pay(Player& player, const std::vector<Goods>& cost) {
	return trade(player, cost, {});
}
inline void receive(Player& player, const std::vector<Goods>& goods) {
	trade(player, {}, goods);
}

// The currency that a table's pay_type stands for: 1 magic stones, 2 magic coins. Type 0, real money, is none: no trade.
Goods price(int payType, int amount);
// Nobody ever pays the local servers. What costs real money is handed out for nothing (devserver --money 1), or not at all.
struct RealMoney {
	static inline std::atomic<bool> isFree = false;
};

// All balances by the names that answers give them: {"gold": 300, "stone": 20, ...}.
nlohmann::json balances(const Player& player);

// Experience, and the levels that it makes with the rewards that the level table lists for them.
void gainExp(Player& player, int exp);
