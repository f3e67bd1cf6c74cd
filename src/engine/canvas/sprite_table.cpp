/*
 * Turns a picture's name into a sprite by way of a table of looks, read from the XML files of one
 * folder. Lookups go through find, which loads the folder at first need and compares names without
 * their folder or capitals. load empties the table and lets loadFile add one file after another,
 * so a later entry replaces an earlier one of the same name. sprite copies what it finds into a
 * new object, or falls back on a labelled tile.
 */
#include "engine/canvas/sprite_table.h"

#include <cctype>
#include <filesystem>
#include <map>
#include <pugixml.hpp>
#include <set>
#include <stdexcept>

#include "engine/assets/assets.h"
#include "engine/canvas/theme.h"
#include "engine/core/log.h"

namespace {

struct Row {
	std::string look;
	Vec2 size {100, 100};
	bool isStyle = false;
};
std::map<std::string, Row, std::less<>> rows;
bool isLoaded = false;

std::string folded(std::string_view name) {
	if (size_t slash = name.rfind('/'); slash != name.npos) name.remove_prefix(slash + 1);
	std::string out(name);
	for (char& c : out) c = char(std::tolower(static_cast<unsigned char>(c)));
	return out;
}

// One number counts for both sides: "64" gives 64 x 64, "64,32" gives each its own, and an empty
// text gives the fallback.
Vec2 toPair(const char* text, Vec2 missing) {
	float x = 0, y = 0;
	int count = std::sscanf(text, "%f,%f", &x, &y);
	return count == 2 ? Vec2 {x, y} : count == 1 ? Vec2 {x, x} : missing;
}

std::vector<std::string_view> words(std::string_view text) {
	std::vector<std::string_view> out;
	while (!text.empty()) {
		size_t end = std::min(text.find_first_of(" \t\r\n"), text.size());
		if (end > 0) out.push_back(text.substr(0, end));
		text.remove_prefix(std::min(end + 1, text.size()));
	}
	return out;
}

std::string filled(std::string_view text, std::string_view value) {
	std::string out(text);
	// Goes on behind what was put in, so a value that itself holds {v} can't keep the loop going
	// for ever.
	for (size_t at = 0; (at = out.find("{v}", at)) != out.npos; at += value.size()) out.replace(at, 3, value);
	return out;
}

const Row* find(std::string_view name) {
	if (!isLoaded) {  // painters on other threads only read
		// Set before the attempt, so a folder that fails to load is not read again at every
		// lookup.
		isLoaded = true;
		guarded("pictures", [] { SpriteTable::load(Assets::contentFolder() + "/theme/pictures"); });
	}
	auto found = rows.find(folded(name));
	return found == rows.end() ? nullptr : &found->second;
}

// A tile with the name on it, in a colour of its own.
std::string labelled(std::string_view name) {
	static constexpr const char* colors[] {"#5b3fb5>#33217c", "#2f6fbd>#1b3f7d", "#b5487f>#6d2350", "#2f9486>#17564f",
	                                       "#b06a2c>#6b3a14"};
	std::string words;
	// A quote would end the label and a semicolon the shape, so both become blanks.
	for (char c : name) words += c == '\'' || c == ';' ? ' ' : c;
	return fmt::format("rect round:12 fill:{} stroke:#ffffff@.35/2; label '{}' size:16",
	                   colors[std::hash<std::string_view> {}(name) % std::size(colors)], words);
}

}  // namespace

static void loadFile(const std::string& file) {
	pugi::xml_document doc;
	auto result = doc.load_file(file.c_str());
	if (!result) throw std::runtime_error(fmt::format("{}: {}", file, result.description()));
	for (auto p : doc.child("pictures").children("picture")) {
		// A picture can be a style of the theme; it keeps its corners at any size.
		if (auto* style = Theme::style(p.attribute("style").value())) {
			bool off = std::string_view(p.attribute("pose").value()) == "disabled";
			Row row {off ? style->disabled : style->normal, toPair(p.attribute("size").value(), {100, 100}), true};
			for (auto name : words(p.attribute("name").value())) rows[folded(name)] = row;
			continue;
		}
		Row row {p.text().get(), toPair(p.attribute("size").value(), {100, 100})};
		auto kinds = words(p.attribute("for").value());
		// One empty kind lets the loop below run once for a picture without kinds. With the name
		// "gem_{v}" and the kinds "red blue" it makes gem_red and gem_blue, with the look filled
		// in likewise.
		if (kinds.empty()) kinds.push_back({});
		for (auto name : words(p.attribute("name").value()))
			for (auto kind : kinds) rows[folded(filled(name, kind))] = {filled(row.look, kind), row.size};
	}
}

void SpriteTable::load(const std::string& folder) {
	isLoaded = true;
	rows.clear();
	std::set<std::string> files;  // by name, so that the same one wins everywhere
	for (auto& entry : std::filesystem::directory_iterator(folder)) files.insert(entry.path().string());
	for (auto& file : files) loadFile(file);
}

std::vector<std::string> SpriteTable::names() {
	// Asked just so that the table gets loaded; the answer doesn't matter.
	find({});
	std::vector<std::string> out;
	for (auto& [name, row] : rows) out.push_back(name);
	return out;
}

bool SpriteTable::has(std::string_view name) {
	return find(name);
}

SpritePtr SpriteTable::sprite(std::string_view name, std::string_view texture) {
	auto sprite = std::make_shared<Sprite>();
	sprite->name = std::string(name.substr(name.rfind('/') == name.npos ? 0 : name.rfind('/') + 1));
	sprite->texture = std::string(texture);
	const Row* row = find(name);
	sprite->look = row ? row->look : labelled(sprite->name);
	if (row) sprite->size = row->size, sprite->isStyle = row->isStyle;
	// Four bytes for each pixel: 100 x 100 gives 40,000.
	sprite->bytes = size_t(sprite->size.x * sprite->size.y) * 4;
	return sprite;
}
