#pragma once

#include <charconv>
#include <concepts>
#include <optional>
#include <string_view>
#include <vector>

// Small texts as servers and tables write them: "1:100043:500;3:1002:1".

inline std::string_view trimText(std::string_view text) {
	size_t from = text.find_first_not_of(" \t\r\n");
	if (from == text.npos) return {};
	return text.substr(from, text.find_last_not_of(" \t\r\n") - from + 1);
}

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
	text = trimText(text);
	if (text.starts_with('+')) text.remove_prefix(1);
	N number {};
	auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
	if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
	return number;
}
