#pragma once

// Visits to the Ghost Cabin and to Last Light: some are free each day. The first one after them has a price, and each
// further one costs more.
struct EntryCost {
	static constexpr int ghostCabin = 4, lastLight = 33;  // types of rooms

	int free = 0, left = 0;  // a day, and today
	int price = 0;           // of the next one; 0 while it is free
	static EntryCost of(int type, int entriesToday);
};
