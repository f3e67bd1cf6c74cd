#pragma once

#include "tables/global_configure_table.h"
#include "tables/rows/common_rows.h"

// The level that so much experience makes, and the way to the next one.
struct PlayerLevel {
	const ValLev* row = nullptr;   // none without a table
	const ValLev* next = nullptr;  // none at the highest

	static PlayerLevel of(int exp) {
		PlayerLevel level;
		for (auto& row : GlobalConfigureTable::vallevs) {
			level.next = &row;
			if (level.row && row.exp > exp) return level;
			level.row = &row;
		}
		level.next = nullptr;
		return level;
	}
	// From 0 to 1.
	float progress(int exp) const {
		return row && next && next->exp > row->exp ? float(exp - row->exp) / float(next->exp - row->exp) : 1;
	}
};
