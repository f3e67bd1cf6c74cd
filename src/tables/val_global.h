#pragma once

#include "framework/state/saved_context.h"
#include "tables/rows/heroes_rows.h"
#include "tables/val_table_cache.h"

// The general items out of the table file "val_global.json". Making one throws when there is no such file.
class val_global {
public:
	const ValGlobal* getObj(int id) const { return m_list->find(id); }
	std::string getIcon(int id) const {  // empty when there is no such item
		auto* item = getObj(id);
		return item ? item->icon : std::string();
	}

private:
	TableFile<ValGlobal> m_list =
	    SavedContext::s_valTableCache->getValListOutPageScopeOrThrow<ValGlobal>("val_global.json");
};
