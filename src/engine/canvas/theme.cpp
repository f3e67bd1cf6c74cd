/*
 * Reads the theme's colours, fonts and styles from XML into one shared store and answers questions
 * about them. Lookups by name go through theme(), which loads the file at first need and settles
 * for an empty theme with just a nameless font if that fails. References and pointers handed out
 * last until the next load, which replaces the whole store.
 */
#include "engine/canvas/theme.h"

#include <charconv>
#include <map>
#include <optional>
#include <pugixml.hpp>
#include <stdexcept>

#include "engine/assets/assets.h"
#include "engine/core/log.h"

namespace {

struct Loaded {
	std::map<std::string, Color, std::less<>> colors;
	std::map<std::string, Theme::Font, std::less<>> fonts;
	std::map<std::string, Theme::Style, std::less<>> styles;
};
std::optional<Loaded> loaded;

Loaded& theme() {
	if (!loaded) guarded("theme", [] { Theme::load(Assets::contentFolder() + "/theme"); });
	if (!loaded) loaded.emplace().fonts[""];
	return *loaded;
}

}  // namespace

void Theme::load(const std::string& folder) {
	pugi::xml_document file;
	auto result = file.load_file((folder + "/theme.xml").c_str());
	if (!result) throw std::runtime_error(fmt::format("{}/theme.xml: {}", folder, result.description()));
	// Comes after the check, so a broken file leaves the theme in use as it was. It must come
	// before the colours are read: color() asks theme(), which would start loading again if there
	// were none. The nameless font is there from the start because font() falls back on it without
	// a test.
	loaded.emplace().fonts[""];
	auto root = file.child("theme");
	for (auto c : root.children("color"))
		loaded->colors[c.attribute("name").value()] = color(c.attribute("is").value());
	for (auto f : root.children("font")) {
		Font& font = loaded->fonts[f.attribute("name").value()];
		for (auto part : f.children("file")) font.files.push_back(part.text().get());
		font.scale = f.attribute("scale").as_float(1);
		font.raise = f.attribute("raise").as_float(0);
		if (auto top = f.attribute("top")) font.top = color(top.value());
		if (auto bottom = f.attribute("bottom")) font.bottom = color(bottom.value());
	}
	for (auto s : root.children("style")) {
		Style& style = loaded->styles[s.attribute("name").value()];
		// Copies a style as read so far, so that one must stand further up in the file; the looks
		// given below then replace single parts.
		if (auto like = s.attribute("like")) style = loaded->styles[like.value()];
		for (auto [name, look] : {std::pair {"look", &style.normal},
		                          {"pressed", &style.pressed},
		                          {"disabled", &style.disabled},
		                          {"on", &style.on}})
			if (auto child = s.child(name)) *look = child.text().get();
	}
}

Color Theme::color(std::string_view text) {
	float alpha = 1;
	if (size_t at = text.find('@'); at != text.npos) {
		std::from_chars(text.data() + at + 1, text.data() + text.size(), alpha);
		text = text.substr(0, at);
	}
	Color c;
	if (text.starts_with("#"))
		c = Color::hex(text);
	else if (auto found = theme().colors.find(text); found != theme().colors.end())
		c = found->second;
	else if (!text.empty())
		logWarning("the theme has no colour \"{}\"", text);
	// Both transparencies count: "#ffffff80@.5" comes to about a quarter.
	return c.withAlpha(c.a * alpha);
}

bool Theme::hasColor(std::string_view text) {
	text = text.substr(0, text.find('@'));
	if (!text.starts_with('#')) return theme().colors.contains(text);
	return (text.size() == 7 || text.size() == 9) && text.find_first_not_of("0123456789abcdefABCDEF", 1) == text.npos;
}

const Theme::Font& Theme::font(std::string_view name) {
	auto& fonts = theme().fonts;
	auto found = fonts.find(name);
	return found == fonts.end() ? fonts.find("")->second : found->second;
}

const Theme::Style* Theme::style(std::string_view name) {
	auto found = theme().styles.find(name);
	return found == theme().styles.end() ? nullptr : &found->second;
}

std::vector<std::string> Theme::styleNames() {
	std::vector<std::string> out;
	for (auto& [name, style] : theme().styles) out.push_back(name);
	return out;
}
