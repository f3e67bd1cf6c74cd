#include "startup/loading_art.h"

#include <random>

#include "framework/resources/ab_manager.h"
#include "tables/global_configure_table.h"

namespace {

constexpr int updatePage = 2;  // the type of its backgrounds

template <class Row>
const Row* anyOf(const std::vector<const Row*>& rows) {
	static std::minstd_rand dice {std::random_device {}()};
	if (rows.empty()) return nullptr;
	return rows[std::uniform_int_distribution<size_t>(0, rows.size() - 1)(dice)];
}

SpritePtr painting(bool forUpdate) {
	std::vector<const ValBackground*> fitting;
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
