/*
 * Turns map tables into text and back, and stops at values that would get lost on the way. A read
 * takes the designer's file if there is one and the shipped table otherwise; the rows it
 * understood are then held against the source text. A write puts each row on a line of its own.
 */
#include "map_tools/map_files.h"

#include <filesystem>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "engine/platform/paths.h"
#include "framework/resources/ab_manager.h"

namespace {

// As people write tables: {"id": 1, "x": 2}. The rows of maps hold numbers only.
std::string spaced(const std::string& json) {
	std::string out;
	for (char c : json) (out += c) += c == ':' || c == ',' ? " " : "";
	return out;
}

}  // namespace

std::string MapFiles::fileOf(std::string_view name) const {
	if (!Paths::isPlainName(name)) fail(name, "no file can have that name");
	return fmt::format("{}/{}.json", folder, name);
}

std::string MapFiles::textOf(std::string_view name) const {
	std::string file = fileOf(name);
	if (std::filesystem::exists(file)) {
		std::string text = Paths::readWhole(file);
		// A lone bracket isn't valid JSON, whereas an empty text would tell read that there is no
		// such table.
		return text.empty() ? "[" : text;  // an empty file is a broken one
	}
	auto shipped = ABManager::LoadResSingle<TextAsset>("data", name);
	return shipped ? shipped->text : "";
}

// Reading passes over what doesn't fit. In a table that is a slip of somebody's pen.
void MapFiles::compare(std::string_view name, const std::string& text, const std::string& understood) {
	auto table = nlohmann::json::parse(text), rows = nlohmann::json::parse(understood);
	if (!table.is_array()) fail(name, "it is no list");
	for (size_t i = 0; i < table.size(); ++i) {
		if (!table[i].is_object()) fail(name, fmt::format("row {} is no object", i + 1));
		// A key that only one side has is passed over. A quoted "3" where the row holds a number
		// is unequal and throws.
		for (auto& [key, value] : rows[i].items())
			if (table[i].contains(key) && table[i][key] != value)
				fail(name, fmt::format("row {} has a strange {}", i + 1, key));
	}
}

void MapFiles::writeLines(std::string_view name, const std::vector<std::string>& lines) const {
	std::string file = fileOf(name);
	std::error_code ignored;
	// The error can be dropped, since a folder that couldn't be made shows when the file is
	// written.
	std::filesystem::create_directories(folder, ignored);
	std::string text = "[";
	for (auto& line : lines) text += (&line == &lines[0] ? "\n" : ",\n") + spaced(line);
	if (!Paths::writeWhole(file, text + "\n]\n")) fail(name, "can't write " + file);
}

void MapFiles::fail(std::string_view name, std::string_view why) {
	throw std::runtime_error(fmt::format("map table {}: {}", name, why));
}
