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
	enum { Items = 1, Materials, Heroes, Collection, Avatars, Frames, Privileges };  // categories
	int category = 0, id = 0, count = 1;
};
std::vector<Goods> goodsOf(std::string_view text);  // "1:100043:500;2:203:5"; what can't be read is left out
std::string goodsText(const std::vector<Goods>& goods);

// Rows of the game's code table.
enum TradeCode : int {
	Traded = 200,
	BadRequest = 500,
	CantSave = 1009,
	TooFewPieces = 1019,
	NoCoins = 1020,
	NoStones = 1021,
	NoGrails = 1022,
	TooPoor = 1028,
	HaveItAlready = 1038,
	NotYet = 1039,
	NotYours = 1059
};

constexpr int magicStones = 100042, magicCoins = 100043, grails = 100044;  // the items that are money

// How rewards stand, as most pages are told.
enum RewardState { Locked, Ready, Claimed };
inline int stateOf(bool isReached, bool isClaimed) {
	return isClaimed ? Claimed : isReached ? Ready : Locked;
}

// Takes the cost and gives the goods, or changes nothing and answers with the code of what is short. Costs and goods of
// less than 1 are no trade: BadRequest.
int trade(Player& player, const std::vector<Goods>& cost, const std::vector<Goods>& goods);
inline int pay(Player& player, const std::vector<Goods>& cost) {
	return trade(player, cost, {});
}
// Gives, with coins in place of what the player has no use for any more, and answers what it was in the end: that is
// what he is to be shown.
std::vector<Goods> receive(Player& player, const std::vector<Goods>& goods);
std::vector<Goods> withoutDoubles(const Player& player, std::vector<Goods> goods);

// Heroes, outfits, avatars and frames: one of each is enough.
bool isUnique(const std::vector<Goods>& goods);
// One of them, or a piece of something that he has put together. Heroes' pages are always of use: they awaken him.
bool hasAlready(const Player& player, const std::vector<Goods>& goods);

enum PayType { MagicStones = 1, MagicCoins };
// The currency that a table's pay_type stands for. Type 0, real money, is none: no trade.
Goods price(int payType, int amount);
// Nobody ever pays the local servers. What costs real money is handed out for nothing (devserver --money 1), or not at
// all.
struct RealMoney {
	static inline std::atomic<bool> isFree = false;
};

// All balances by the names that answers give them: {"gold": 300, "stone": 20, ...}.
nlohmann::json balances(const Player& player);

// Experience, and the levels that it makes with the rewards that the level table lists for them.
void gainExp(Player& player, int exp);
