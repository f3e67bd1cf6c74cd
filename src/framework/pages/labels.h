#pragma once

#include <initializer_list>
#include <string>
#include <string_view>

#include "engine/core/object.h"

// A text widget and the key of the language table that fills it. Pages keep a table of these:
//
//	static constexpr Label labels[] = {{"content/tx_title", "StoreUIPage_1"}, {"btn_buy/Text", "StoreUIPage_2"}};
//	fillLabels(go, labels);
struct Label {
	std::string_view path, key;
};

template <size_t N>
void fillLabels(const Object& below, const Label (&labels)[N]) {
	for (auto& label : labels) fillLabel(below, label);
}
void fillLabel(const Object& below, const Label& label);

// The text of a key in the player's language; the fallback when there is none.
std::string textOf(std::string_view key, std::string_view missing = {});
