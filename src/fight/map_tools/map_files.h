#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/json.h"

// The tables that make up an arena, as the map tools read and write them: JSON lists in a folder of the designer's
// choice, one row a line like all tables. What the folder doesn't have (yet) is read from the game's own content.
class MapFiles {
public:
	explicit MapFiles(std::string folder) : folder(std::move(folder)) {}

	// No rows when there is no such table. Throws when there is one that can't be read, every value of it: what is
	// saved later must not have lost anything.
	template <class Row>
	std::vector<Row> read(std::string_view name) const {
		std::vector<Row> rows;
		std::string error, text = textOf(name);
		if (text.empty()) return rows;
		if (!readJson(text, rows, &error)) fail(name, error);
		compare(name, text, writeJson(rows));
		return rows;
	}
	// The old file stays as it is until the new one is complete. Throws when it can't be written.
	template <class Row>
	void write(std::string_view name, const std::vector<Row>& rows) const {
		std::vector<std::string> lines;
		for (auto& row : rows) lines.push_back(writeJson(row));
		writeLines(name, lines);
	}

private:
	std::string fileOf(std::string_view name) const;
	std::string textOf(std::string_view name) const;
	static void compare(std::string_view name, const std::string& text, const std::string& understood);
	void writeLines(std::string_view name, const std::vector<std::string>& lines) const;
	[[noreturn]] static void fail(std::string_view name, std::string_view why);
	std::string folder;
};
