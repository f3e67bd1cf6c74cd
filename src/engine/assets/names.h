#pragma once

#include <string>
#include <string_view>
#include <vector>

// Helpers for the names and small texts of content.

inline std::string lowered(std::string_view text) {
	std::string out(text);
	for (char& c : out)
		if (c >= 'A' && c <= 'Z') c = char(c + 32);
	return out;
}

inline std::string_view trimmed(std::string_view text) {
	size_t from = text.find_first_not_of(" \t\r\n");
	if (from == text.npos) return {};
	return text.substr(from, text.find_last_not_of(" \t\r\n") - from + 1);
}

// The parts without the blanks around them; none of an empty text.
inline std::vector<std::string_view> split(std::string_view text, char separator) {
	std::vector<std::string_view> out;
	while (!text.empty()) {
		size_t cut = text.find(separator);
		out.push_back(trimmed(text.substr(0, cut)));
		text = cut == text.npos ? std::string_view() : text.substr(cut + 1);
	}
	return out;
}

inline std::string_view lastPart(std::string_view path) {
	return path.substr(path.rfind('/') + 1);
}
