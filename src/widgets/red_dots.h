#pragma once

#include <string_view>

#include "engine/core/object.h"

// A red dot and the counter that lights it. Pages keep a table of these:
//
//	static constexpr RedDot<JsonThirdRedLabel> dots[] = {{"btn_mail/dot", &JsonThirdRedLabel::mail}, ...};
//	showRedDots(page, answer, dots);
template <class Record>
struct RedDot {
	std::string_view path;
	int Record::*count;
};

template <class Record, size_t N>
void showRedDots(const Object& below, const Record& news, const RedDot<Record> (&dots)[N]) {
	for (auto& dot : dots) below.at(dot.path).setActive(news.*dot.count > 0);
}
