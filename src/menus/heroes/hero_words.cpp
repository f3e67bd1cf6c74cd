/*
 * Gathers a hero's phrases from the tag table, cutting each matching row's text at its semicolons.
 */
#include "heroes/hero_words.h"

#include "framework/utils/text.h"
#include "tables/global_configure_table.h"

std::vector<std::string> catchphrasesOf(int hero) {
	std::vector<std::string> phrases;
	for (auto& row : GlobalConfigureTable::tagDic)
		if (secondOfSid(row) == hero)
			for (auto phrase : splitText(row.text, ';')) phrases.emplace_back(phrase);
	return phrases;
}
