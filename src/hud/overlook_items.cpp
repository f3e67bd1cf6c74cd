/*
 * Shows a row of item icons, each with a count that rolls up and an explanation on click. Awake
 * ties icon, counter and explanation together by one index and has to run before SetGoodsNum,
 * which uses the texts stored there.
 */
#include "hud/overlook_items.h"

#include "hud/battle.h"
#include "widgets/item_cell.h"
#include "widgets/notices.h"
#include "widgets/reward_text.h"

void OverlookItems::Awake() {
	// Icon i is explained by row 46 + i, so icon 2 opens row 48.
	constexpr int firstExplanation = 46;
	auto* row = GlobalConfigureTable::OverlookList.find<&ValOverLook::key>("zhanShi");
	auto items = readRewards(row ? row->num : "");
	for (int i = 0; i < int(counters.size()); ++i) {
		// A counter beyond the configured rewards still gets its number and click, only no
		// picture.
		Object& icon = object().at(fmt::format("item_01/icon{}", i));
		if (size_t(i) < items.size())
			showItemIcon(*icon.get<Image>(), GlobalConfigureTable::GetGlobalById(items[i].m_surface, items[i].id));
		counters[i].text = icon.at("num0").getOrAdd<RollingNumber>();
		counters[i].text->Jump(0);
		::onClick(icon, "", [this, i, at = icon.localPosition()] { ShowPiblicTip(firstExplanation + i, at); });
	}
}

void OverlookItems::SetGoodsNum(int counter, int added) {
	if (counter < 0 || counter >= int(counters.size())) return;
	// The total is kept here; callers pass just the increase.
	auto& [text, count] = counters[counter];
	text->Show(count += added);
}

void OverlookItems::ShowPiblicTip(int row, Vec2 at) {
	auto* explanation = GlobalConfigureTable::StrDic.find(row);
	Object* tip = ResourceMgr::Instance().CreateGameObject("NoHotFix/publicRes/prefabs/PublicUI/PublicUITips",
	                                                       object().at("item_01"));
	if (!explanation || !tip) return;
	tip->getOrAdd<ShowPublicUITips>().SetData(explanation->num);
	tip->setLocalPosition(at + Vec2 {0, -60});
}
