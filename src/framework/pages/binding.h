#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/core/delegate.h"
#include "engine/core/object.h"

// What pages and panels do with the widgets of their template, in one line each.

// A text widget and the key of the language table that fills it. Pages keep a table of these:
//
//	static constexpr Label labels[] = {{"content/tx_title", "StoreUIPage_1"}, {"btn_buy/Text", "StoreUIPage_2"}};
//	fillLabels(go, labels);
struct Label {
	std::string_view path, key;
};
void fillLabel(const Object& below, const Label& label);
template <size_t N>
void fillLabels(const Object& below, const Label (&labels)[N]) {
	for (auto& label : labels) fillLabel(below, label);
}

// The text of a key in the player's language; the fallback when there is none.
std::string textOf(std::string_view key, std::string_view missing = {});
std::string counted(int64_t count, std::string_view unit);  // "7 days", "1 day": one has a key of its own

void setText(const Object& below, std::string_view path, std::string text);

// A click there calls the handler from now on, after the click sound, and no longer what was said here before. An image
// without a button gets one.
void onClick(const Object& below, std::string_view path, Delegate<> handler);
template <class T, class B, class R>
void onClick(const Object& below, std::string_view path, T* self, R (B::*method)()) {
	onClick(below, path, Delegate<>(self, method));
}

// A toast below any object: a text that rises and is gone after 1.5 s.
void showToast(Object& parent, std::string_view text);
