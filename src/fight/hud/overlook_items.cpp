/*
 * Shows three counters for collected items. Awake reads from the "zhanShi" row which item each
 * counter stands for, then adds what the player brought; later gains arrive through SetGoodsNum,
 * so both go through the same sum.
 */
#include "hud/overlook_items.h"

#include "framework/utils/text.h"
#include "hud/battle.h"
#include "widgets/item_cell.h"
#include "widgets/notices.h"
#include "widgets/reward_text.h"

void OverlookItems::Awake() {
	constexpr int firstExplanation = 46;
	auto* row = GlobalConfigureTable::OverlookList.find<&ValOverLook::key>("zhanShi");
	auto items = readRewards(row ? row->num : "");
	for (int i = 0; i < int(counters.size()); ++i) {
		Object& icon = object().at(fmt::format("item_01/icon{}", i));
		// A shorter list leaves the remaining counters without an item or a new icon, but they
		// still get a number and a tap.
		if (size_t(i) < items.size()) {
			counters[i].item = items[i].id;
			showItemIcon(*icon.get<Image>(), GlobalConfigureTable::GetGlobalById(items[i].m_surface, items[i].id));
		}
		counters[i].text = icon.at("num0").getOrAdd<RollingNumber>();
		counters[i].text->Jump(0);
		::onClick(icon, "", [this, i, at = icon.localPosition()] { ShowPiblicTip(firstExplanation + i, at); });
	}
	// Comes last, because CountOwn needs the item ids and number labels set above.
	if (auto& player = gameOf(object()).mainData) CountOwn(player->items);
}

// What the player brings along: "5:1;1:2", items and how many.
void OverlookItems::CountOwn(const std::string& items) {
	for (auto entry : splitText(items, ';')) {
		auto parts = splitText(entry, ':');
		for (int i = 0; i < int(counters.size()); ++i)
			if (parts.size() == 2 && parseInt(parts[0]) == counters[i].item)
				SetGoodsNum(i, parseInt(parts[1]).value_or(0));
	}
}

// `added` is a difference, not a total: 3 on a count of 2 shows 5.
void OverlookItems::SetGoodsNum(int counter, int added) {
	if (counter < 0 || counter >= int(counters.size())) return;
	counters[counter].text->Show(counters[counter].count += added);
}

void OverlookItems::ShowPiblicTip(int row, Vec2 at) {
	ShowPublicUITips::Explain(row, object().at("item_01"), at + Vec2 {0, -60});
}
