#pragma once

#include <fmt/format.h>

#include <any>
#include <map>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>

#include "engine/core/delegate.h"
#include "engine/core/record.h"
#include "tables/table.h"

// A table read from a file: its rows in file order, and found by id. It stays valid for as long as someone holds it.
template <class Row>
using TableFile = std::shared_ptr<const List<Row>>;

// Reads tables that aren't in the bundle "data": JSON files in the folder "data" of the external folder, named with
// their extension. Pages reach them through the ValTableCache, which also lets go of them.
class ValLoader : public Trackable {
public:
	// For whoever finds a table broken to tell the others. A file that can't be read only makes a line in the log.
	Signal<ValLoader&> onTableLoadErr;

	bool isLoaded(std::string_view valFileName) const { return m_dict.contains(valFileName); }

	// Reads the file unless it is loaded; none when it can't be read. Throws when it was loaded as other rows.
	template <class Row>
	TableFile<Row> loadValListOrThrow(std::string_view valFileName) {
		if (!isLoaded(valFileName)) {
			std::vector<Row> rows;
			if (!read(valFileName, &rows, *record_detail::listOf<std::vector<Row>>())) return nullptr;
			auto table = std::make_shared<List<Row>>();
			table->assign(std::move(rows));
			m_dict.emplace(valFileName, TableFile<Row>(std::move(table)));
		}
		return getValList<Row>(valFileName);
	}

	// Of a file that is loaded; throws for any other.
	template <class Row>
	TableFile<Row> getValList(std::string_view valFileName) const {
		auto loaded = m_dict.find(valFileName);
		if (loaded == m_dict.end()) throw std::out_of_range(fmt::format("table file {} isn't loaded", valFileName));
		return std::any_cast<TableFile<Row>>(loaded->second);
	}

	void unloadTable(std::string_view valFileName);

private:
	static bool read(std::string_view valFileName, void* rows, const ListType& type);
	std::map<std::string, std::any, std::less<>> m_dict;  // TableFiles
};
