#pragma once

#include <string_view>

// No letter that anybody could see.
bool isBlank(std::string_view utf8);

// What a client sent, as JSON; discarded if it is none. Nesting that no client needs is none either: copying it would
// take more stack than there is.
template <class Json>
Json parseFromOutside(std::string_view text) {
	constexpr int deepest = 32;
	bool isFine = true;
	Json value = Json::parse(
	    text, [&](int depth, auto, auto&) { return isFine &= depth <= deepest; }, false);
	return isFine ? value : Json(Json::value_t::discarded);
}
