/*
 * Draws an item's icon, frame, count and name into those widgets that the template has. The free
 * functions serve other widgets too, and the Show that takes a text parses it and passes the
 * reward on to the other.
 */
#include "widgets/item_cell.h"

#include "engine/core/object.h"
#include "engine/core/patch.h"
#include "framework/resources/ab_manager.h"
#include "framework/resources/resource_mgr.h"
#include "tables/global_configure_table.h"
#include "widgets/reward_text.h"
#include "widgets/show_item_msg.h"

void showItemIcon(Image& icon, const DateVal* item) {
	if (!item || item->icon.empty()) return;
	if (auto sprite = ABManager::LoadResSingle<Sprite>("rewards", item->icon)) icon.setSprite(std::move(sprite));
}

void showRarity(Image* back, Image* frame, int stars) {
	// Above five they stay as they are, too. 4 stars load common_ban_4_1 for the back and
	// common_ban_4_2 for the frame.
	if (stars < 3 || stars > 5) return;
	auto set = [&](Image* image, int layer) {
		auto path = fmt::format("NoHotFix/publicRes/images/share_ui/common_ban_{}_{}", stars, layer);
		if (image) image->setSprite(ResourceMgr::Instance().Load<Sprite>(path));
	};
	set(back, 1);
	set(frame, 2);
}

void ItemCell::Show(const ValReward& reward) {
	PATCHABLE_OVERLOAD(void(ItemCell::*)(const ValReward&), ItemCell::Show, this, reward);
	// May be null: then the icon stays, the label is emptied, and count and stars still come from
	// the reward.
	auto* item = GlobalConfigureTable::GetGlobalById(reward.m_surface, reward.id);
	object().setActive(true);
	if (icon) showItemIcon(*icon, item);
	showRarity(back.get(), frame.get(), reward.m_star);
	if (count) count->setText(std::to_string(reward.m_count));
	if (label) label->setText(item ? item->name : "");
	if (tells) object().getOrAdd<ShowItemMsg>().SetData(rewardReference(reward));
}

bool ItemCell::Show(std::string_view entry) {
	PATCHABLE_OVERLOAD(bool(ItemCell::*)(std::string_view), ItemCell::Show, this, entry);
	auto reward = readReward(entry);
	object().setActive(reward.has_value());
	if (reward) Show(*reward);
	return reward.has_value();
}
