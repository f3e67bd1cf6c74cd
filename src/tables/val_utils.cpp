/*
 * Splits a pair of numbers at its first colon, throwing when a part is no number or the first one
 * repeats.
 */
#include "tables/val_utils.h"

#include "framework/utils/text.h"

std::pair<int, int> ValUtils::parsePair(std::set<int>* checkRepeatSidOrNull, std::string_view pairStr) {
	size_t colon = pairStr.find(':');
	if (colon == pairStr.npos) throw DataCorruptException(fmt::format("{} contains no pair", pairStr));
	auto key = parseInt(pairStr.substr(0, colon)), val = parseInt(pairStr.substr(colon + 1));
	if (!key || !val) throw DataCorruptException(fmt::format("{} can't parse int", pairStr));
	// Both parts are parsed by now, so a malformed pair leaves the set as it was.
	if (checkRepeatSidOrNull && !checkRepeatSidOrNull->insert(*key).second)
		throw DataCorruptException(fmt::format("sid repeated: {}", *key));
	return {*key, *val};
}
