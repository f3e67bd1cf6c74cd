/*
 * Registers a setup step that makes one ValLoader and shares it with the ValTableCache, which
 * loads through it.
 */
#include "tables/tables.h"

#include "framework/state/saved_context.h"
#include "tables/val_table_cache.h"

void registerTables() {
	SavedContext::onSetup([] {
		SavedContext::s_valLoader = std::make_shared<ValLoader>();
		SavedContext::s_valTableCache = std::make_shared<ValTableCache>(SavedContext::s_valLoader);
	});
}
