/*
 * Draws random pictures and tips from the configuration tables: the fitting rows are gathered as
 * pointers, and anyOf picks one of them.
 */
#include "startup/loading_art.h"

#include "engine/core/random.h"
#include "framework/resources/ab_manager.h"
#include "tables/global_configure_table.h"

namespace {

constexpr int updatePage = 2;  // the type of its backgrounds

template <class Row>
const Row* anyOf(const std::vector<const Row*>& rows) {
	// An empty list gives null without asking for a random number; the callers turn that into no
	// picture or an empty text.
	return rows.empty() ? nullptr : rows[Random::below(rows.size())];
}

SpritePtr painting(bool forUpdate) {
	std::vector<const ValBackground*> fitting;
	// Rows of type 2 fit the update page, those of any other type, 1 or 3 say, the loading page.
	for (auto& row : GlobalConfigureTable::BGDic)
		if ((row.type == updatePage) == forUpdate) fitting.push_back(&row);
	auto* row = anyOf(fitting);
	return row ? ABManager::LoadResSingle<Sprite>("loading", row->image) : nullptr;
}

}  // namespace

SpritePtr LoadingArt::updatePainting() {
	return painting(true);
}
SpritePtr LoadingArt::loadingPainting() {
	return painting(false);
}

std::string LoadingArt::tip() {
	std::vector<const ValLoading*> tips;
	for (auto& row : GlobalConfigureTable::loadingDic) tips.push_back(&row);
	auto* row = anyOf(tips);
	return row ? row->text : "";
}
