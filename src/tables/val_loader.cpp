/*
 * Reads table files from the external folder into rows the caller owns, and forgets loaded ones by
 * name.
 */
#include "tables/val_loader.h"

#include "engine/platform/paths.h"
#include "framework/state/saved_context.h"

void ValLoader::unloadTable(std::string_view valFileName) {
	// Drops only the loader's share: whoever still holds the TableFile keeps its rows.
	if (auto loaded = m_dict.find(valFileName); loaded != m_dict.end()) m_dict.erase(loaded);
}

bool ValLoader::read(std::string_view valFileName, void* rows, const ListType& type) {
	std::string error;
	auto text = Paths::readWhole(SavedContext::getExternalPath(fmt::format("data/{}", valFileName)));
	if (readTable(text, rows, type, error)) return true;
	logWarning("table file {}: {}", valFileName, error);
	return false;
}
