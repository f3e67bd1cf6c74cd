#pragma once

#include "engine/core/component.h"
#include "tables/rows/shop_rows.h"

// One of the goods on the shop's shelves: what it is, what it costs, how many are left.
class StoreUIItem : public Component {
public:
	void SetDate(const ValStore& row);
	// How often the player has bought it. Sold out, it turns grey.
	void SetGoodsbugTime(int count);
	void ShowText();  // on the shelf of magic stones: what a first purchase brings on top

	ValStore valStore;
	int goodsbugTime = 0;

	FIELDS(StoreUIItem, Component, goodsbugTime)
};
