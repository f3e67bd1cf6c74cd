#include "rooms/entry_cost.h"

#include <algorithm>

#include "framework/utils/text.h"
#include "tables/global_configure_table.h"

template <class Row>
static int numberOf(const Row* setting) {
	return setting ? parseInt(setting->num).value_or(0) : 0;
}

EntryCost EntryCost::of(int type, int entriesToday) {
	using Tables = GlobalConfigureTable;
	bool isCabin = type == ghostCabin;
	auto setting = [&](std::string_view cabin, std::string_view light) {
		return isCabin ? numberOf(Tables::GhostCabinList.find<&ValGhostCabin::key>(cabin))
		               : numberOf(Tables::OverlookList.find<&ValOverLook::key>(light));
	};
	constexpr int most = 1000;  // entries in a day
	int times = std::clamp(entriesToday, 0, most), free = setting("mianFei", "mianFei");
	if (times < free) return {free, free - times, 0};
	return {free, 0, setting("ruChang", "mengPiao1") + setting("ruChang2", "mengPiao2") * (times - free)};
}
