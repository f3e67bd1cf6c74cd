#pragma once

#include <functional>

#include "devserver/clock.h"
#include "devserver/ledger.h"
#include "devserver/menus/menus.h"
#include "devserver/tables.h"

// The counters of the shop: goods, exchange, the travelling merchant, gift packs and lucky bags. Each looks up in its
// own books what it offers, at what price and whether it still has any; only the till (shop.cpp) takes and gives
// anything.

// Rows of the game's code table.
enum ShopCode : int { SoldOut = 1023, OfferOver = 1024, OwnedAlready = 1025, NoMoney = 1026, NoMoreRestocks = 1027 };

struct Offer {
	enum { Free = -1, Money = 0 };  // everything else is a pay_type of the tables
	int refused = 0;                // a code: why it isn't to be had
	int payType = Money, price = 0;
	std::vector<Goods> goods;
	std::function<void()> sold;  // writes it into the counter's books
};

// By the type that "/goodsbuy" names.
Offer shelfOffer(Player& player, int goods);     // 1
Offer merchantOffer(Player& player, int goods);  // 2
Offer packOffer(Player& player, int pack);       // 3 privileges, 4 month cards
Offer scoreBox(Player& player, int box);         // 5, for nothing
Offer bagOffer(Player& player, int bag);         // 6
Offer firstWeekGift(Player& player);             // 7

// How often something was bought of late. Limits are for a day, a week, a month or for ever, as the tables' appear_time
// says, and each starts afresh by itself.
struct Tally {
	Tally(Player& player, const std::string& counter) : book(player.notes("bought." + counter)) {}
	int count(const nlohmann::json& row) const;
	void add(const nlohmann::json& row, int times = 1);

	nlohmann::json& book;
};

void addMerchantRoutes(DevServer& servers);
void addGiftRoutes(DevServer& servers);
// Adds to what "/getdata" answers: the bags on offer, whether anything waits on the pages of gifts, and whether a first
// purchase still brings one.
void addGiftNews(Player& player, nlohmann::json& state);
