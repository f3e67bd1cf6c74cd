#pragma once

#include <algorithm>
#include <charconv>
#include <concepts>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/names.h"  // trimmed

// Small texts as servers and tables write them: "1:100043:500;3:1002:1".

// All parts, empty ones too; one empty part of an empty text.
inline std::vector<std::string_view> splitText(std::string_view text, char separator) {
	std::vector<std::string_view> parts;
	for (size_t cut; (cut = text.find(separator)) != text.npos; text.remove_prefix(cut + 1))
		parts.push_back(text.substr(0, cut));
	parts.push_back(text);
	return parts;
}

// None unless the whole text is one decimal number that fits.
template <std::integral N = int>
std::optional<N> parseInt(std::string_view text) {
	text = trimmed(text);
	if (text.starts_with('+')) text.remove_prefix(1);
	N number {};
	auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
	if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
	return number;
}

// Puts values in place of {0}, {1} and so on of a text from the language table.
inline std::string fillIn(std::string text, std::initializer_list<std::string_view> values) {
	char mark[] = "{0}";
	for (auto value : values) {
		for (size_t at = 0; (at = text.find(mark, at)) != text.npos; at += value.size()) text.replace(at, 3, value);
		++mark[1];
	}
	return text;
}

inline size_t letterCount(std::string_view utf8) {
	return size_t(std::count_if(utf8.begin(), utf8.end(), [](char c) { return (c & 0xC0) != 0x80; }));
}
