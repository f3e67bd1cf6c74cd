#pragma once

// For pages that read a table of their own instead of the registry's.
struct ValUtils {
	// The first row with that id; none when there is none.
	template <class Rows>
	static auto GetValById(const Rows& rows, int id) -> decltype(&*rows.begin()) {
		for (auto& row : rows)
			if (row.id == id) return &row;
		return nullptr;
	}
};
