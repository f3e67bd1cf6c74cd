/*
 * Turns away text that doesn't open with "[" after blanks; `error` is filled beforehand, so it
 * means something only after false.
 */
#include "tables/table.h"

#include "engine/core/json.h"

bool readTable(std::string_view text, void* rows, const ListType& type, std::string& error) {
	error = "not a list of rows";
	size_t start = text.find_first_not_of(" \t\r\n");
	return start != text.npos && text[start] == '[' && readJsonList(text, rows, type, &error);
}
