/*
 * Prices the entries to the costly modes and takes the coins. The number of entries lies under
 * today("entries") by mode, so the free ones come back with the new day.
 */
#include "devserver/rooms/entries.h"

#include <algorithm>

#include "devserver/ledger.h"
#include "devserver/match/match.h"

namespace {

struct Entry {
	int type, free, price, more;
};
constexpr Entry costly[] = {{duel::GhostCabin, 2, 40, 80}, {duel::LastLight, 3, 50, 100}};

int priceOf(Player& player, int type) {
	auto* entry = std::ranges::find(costly, type, &Entry::type);
	if (entry == std::end(costly)) return 0;
	// The third entry to GhostCabin finds two behind it: beyond is 0 and it costs 40. The fourth
	// costs 40 + 80 = 120.
	int beyond = entriesToday(player, type) - entry->free;
	return beyond < 0 ? 0 : entry->price + entry->more * beyond;
}

}  // namespace

int entriesToday(Player& player, int type) {
	auto& times = player.today("entries")[std::to_string(type)];
	return times.is_number() ? times.get<int>() : 0;
}

bool canEnter(Player& player, int type) {
	return player.owned(Goods::Items, magicCoins) >= priceOf(player, type);
}

// Who has spent his coins since pays what is left.
void payEntry(Player& player, int type) {
	if (std::ranges::count(costly, type, &Entry::type) == 0) return;
	if (int price = std::min(priceOf(player, type), player.owned(Goods::Items, magicCoins)))
		pay(player, {{Goods::Items, magicCoins, price}});
	// Counted after paying, because priceOf() reads this number and would already ask for the next
	// price.
	player.today("entries")[std::to_string(type)] = entriesToday(player, type) + 1;
}
