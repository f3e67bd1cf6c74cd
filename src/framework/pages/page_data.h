#pragma once

#include <concepts>
#include <string>
#include <string_view>
#include <variant>

// What a page is opened with: nothing, a number, or a text (often values joined by ":" or ";", or JSON).
// Each page says which.
class PageData {
public:
	PageData() = default;
	PageData(std::string text) : value(std::move(text)) {}
	PageData(std::string_view text) : value(std::string(text)) {}
	PageData(const char* text) : value(std::string(text)) {}
	template <std::integral N>
	requires(!std::same_as<N, bool>) PageData(N number) : value(int64_t(number)) {}

	explicit operator bool() const { return value.index() != 0; }
	bool isNumber() const { return std::holds_alternative<int64_t>(value); }
	// Also of a text that is one.
	int number(int missing = 0) const;
	std::string text() const;
	bool operator==(const PageData&) const = default;

private:
	std::variant<std::monostate, int64_t, std::string> value;
};
