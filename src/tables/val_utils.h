#pragma once

#include <fmt/format.h>

#include <set>
#include <string_view>
#include <utility>
#include <vector>

#include "framework/state/data_errors.h"
#include "tables/table.h"

// Small things to do with rows outside the registry. What throws, throws a DataCorruptException.
struct ValUtils {
	// The first row with that id; none when there is none.
	template <class Rows>
	static auto GetValById(const Rows& rows, int id) -> decltype(&*rows.begin()) {
		for (auto& row : rows)
			if (row.id == id) return &row;
		return nullptr;
	}

	// The same in a List or Dictionary, which must have it.
	template <class Rows>
	static auto& getValByKeyOrThrow(const Rows& rows, int idKey) {
		if (auto* row = rows.find(idKey)) return *row;
		throw DataCorruptException(fmt::format("id not found in table {}", idKey));
	}

	template <class Row>
	static Dictionary<Row> listToDict(std::vector<Row> rows) {
		Dictionary<Row> dictionary;
		dictionary.assign(std::move(rows));
		return dictionary;
	}

	// The first general item (ValGlobal) with that sid.
	template <class Rows>
	static auto& getGValBySidOrThrow(const Rows& gvalList, int sid) {
		for (auto& row : gvalList)
			if (row.sid == sid) return row;
		throw DataCorruptException(fmt::format("sid not found in val_global: {}", sid));
	}

	// "12:34" as two numbers. With a set, the first must not be in it yet and is added.
	static std::pair<int, int> parsePair(std::set<int>* checkRepeatSidOrNull, std::string_view pairStr);
};
