/*
 * Reads a page's data as a number or as text, converting between the two. Empty data gives the
 * fallback or an empty text.
 */
#include "framework/pages/page_data.h"

#include "framework/utils/text.h"

int PageData::number(int missing) const {
	if (auto* n = std::get_if<int64_t>(&value)) return int(*n);
	if (auto* t = std::get_if<std::string>(&value)) return parseInt(*t).value_or(missing);
	return missing;
}

std::string PageData::text() const {
	if (auto* n = std::get_if<int64_t>(&value)) return std::to_string(*n);
	if (auto* t = std::get_if<std::string>(&value)) return *t;
	return {};
}
