#pragma once

#include <algorithm>
#include <bit>
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <vector>

struct GlobalConfigureTable;
struct ListType;

// Reads a table's text, a JSON list of rows, into a vector of that type. False when it is anything else, and why.
bool readTable(std::string_view text, void* rows, const ListType& type, std::string& error);

// How rows are found by one of their keys: a field, or a function that reads it out of the row. Of rows with the
// same key it answers the first in file order, in constant time.
template <class Row, auto key>
class RowIndex {
	using Value = std::remove_cvref_t<std::invoke_result_t<decltype(key), const Row&>>;

public:
	using Key = std::conditional_t<std::is_same_v<Value, std::string>, std::string_view, Value>;

	void reset(size_t rowCount) { places.assign(std::bit_ceil(rowCount * 2 + 1), 0); }

	// The row's number plus one, or 0, which may be filled in.
	uint32_t& place(const std::vector<Row>& rows, Key wanted) { return places[slotOf(rows, wanted)]; }
	const Row* find(const std::vector<Row>& rows, Key wanted) const {
		if (rows.empty()) return nullptr;
		uint32_t found = places[slotOf(rows, wanted)];
		return found ? &rows[found - 1] : nullptr;
	}

private:
	size_t slotOf(const std::vector<Row>& rows, Key wanted) const {
		size_t last = places.size() - 1;
		size_t slot = (std::hash<Key>()(wanted) * 0x9E3779B97F4A7C15ull >> 20) & last;
		while (places[slot] && Key(std::invoke(key, rows[places[slot] - 1])) != wanted) slot = (slot + 1) & last;
		return slot;
	}

	std::vector<uint32_t> places;
};

// The rows of one table, in file order, with one or more ways to find them.
//
//	GlobalConfigureTable::valopens.find(4)						  by the first key, nearly always the id
//	GlobalConfigureTable::valopens.find<&ValOpen::buttonId>(4)	  by another one
template <class Row, auto firstKey, auto... moreKeys>
class Table {
public:
	template <auto key = firstKey>
	const Row* find(typename RowIndex<Row, key>::Key wanted) const {
		return std::get<RowIndex<Row, key>>(indexes).find(rows, wanted);
	}
	auto begin() const { return rows.begin(); }
	auto end() const { return rows.end(); }
	size_t size() const { return rows.size(); }
	bool empty() const { return rows.empty(); }

protected:
	friend struct GlobalConfigureTable;

	std::vector<Row> rows;
	std::tuple<RowIndex<Row, firstKey>, RowIndex<Row, moreKeys>...> indexes;
};

// All rows of the table, also those that repeat a key. They are found by id, and by more keys where it names some.
template <class Row, auto... keys>
class List : public Table<Row, &Row::id, keys...> {
public:
	const Row& operator[](size_t position) const { return this->rows[position]; }

	void assign(std::vector<Row> loaded) {
		this->rows = std::move(loaded);
		std::apply([this](auto&... index) { (this->fill(index), ...); }, this->indexes);
	}

private:
	template <auto key>
	void fill(RowIndex<Row, key>& index) {
		index.reset(this->rows.size());
		for (uint32_t i = 0; i < this->rows.size(); ++i) {
			uint32_t& place = index.place(this->rows, std::invoke(key, this->rows[i]));
			if (!place) place = i + 1;
		}
	}
};

// One row for each key: of rows that repeat one, the first stays.
template <class Row, auto key = &Row::id>
class Dictionary : public Table<Row, key> {
public:
	bool contains(typename RowIndex<Row, key>::Key wanted) const { return this->find(wanted) != nullptr; }

	void assign(std::vector<Row> loaded) {
		auto& rows = this->rows = std::move(loaded);
		auto& index = std::get<0>(this->indexes);
		index.reset(rows.size());
		uint32_t kept = 0;
		for (uint32_t i = 0; i < rows.size(); ++i) {
			uint32_t& place = index.place(rows, std::invoke(key, rows[i]));
			if (place) continue;
			place = kept + 1;
			if (kept != i) rows[kept] = std::move(rows[i]);
			++kept;
		}
		rows.resize(kept);
	}
};
