/*
 * Fills in one reward and lets it appear after a delay. Refresh sets icon, rarity and count, gives
 * the reward to ShowItemMsg for taps, and starts FadeIn, which fades the parts and has PopUp
 * called when the delay is over. Update watches the icon's alpha and adds the shine to a reward of
 * the best rarity once it is opaque.
 */
#include "widgets/ui_reward_item.h"

#include "engine/core/object.h"
#include "engine/core/patch.h"
#include "engine/motion/tween.h"
#include "framework/controls/effects.h"
#include "framework/pages/binding.h"
#include "tables/global_configure_table.h"
#include "widgets/item_cell.h"
#include "widgets/item_msg_page.h"
#include "widgets/reward_text.h"
#include "widgets/show_item_msg.h"

void UIRewardItem::Refresh(const ValReward& val, int count, GameItemMsg* gameItemMsg, float after) {
	PATCHABLE(UIRewardItem::Refresh, this, val, count, gameItemMsg, after);
	auto& tap = object().getOrAdd<ShowItemMsg>();
	tap.SetTransForm(gameItemMsg);
	tap.SetData(rewardReference(val));

	data = val;
	icon = object().at<Image>("group_type/img_item");
	showItemIcon(*icon, GlobalConfigureTable::GetGlobalById(val.m_surface, val.id));
	icon->setNativeSize();
	showRarity(&object().at<Image>("group_type/img_type"), &object().at<Image>("group_type/img_bg"), val.m_star);
	setText(object(), "tx_count", std::to_string(val.m_count));
	if (constexpr int extra = 2; val.m_type == extra) {
		object().at("tx_ewaijiangli").setActive(true);
		setText(object(), "tx_ewaijiangli", textOf("RewardEWai"));
	}
	// Without a delay of its own the item waits by its count, so that a row appears one by one: 0
	// after 1.2 s, 1 after 1.4 s.
	FadeIn(after > 0 ? after : float(count + 1) * 0.2f + 1);
}

void UIRewardItem::FadeIn(float delay) {
	for (auto path : {"group_type/img_item", "group_type/img_bg", "group_type/img_type", "tx_count", "tx_ewaijiangli",
	                  "Mvp", "Task"}) {
		Object* part = object().find(path);
		// Inactive parts are passed over, so Refresh must switch on the extra text before it calls
		// this.
		auto* graphic = part && part->isActive() ? part->get<Graphic>() : nullptr;
		if (graphic) Tween::fade(*graphic, 1, 1).after(delay);
	}
	object().delay(delay, [this] { PopUp(); });
}

void UIRewardItem::PopUp() {
	Object& group = object().at("group_type");
	// The scale found here is the one to end at: a group at 1 drops to 0.3 and grows back to 1.
	Vec2 size = group.scale();
	group.setScale(size * 0.3f);
	group.at<Image>("img_type").setCatchesPointer(true);  // until now a tap there was one on the page
	Tween::scaleTo(group, size, 0.45f).ease(Ease::OutBack);
	if (Object* sparks = object().find("sparks")) sparks->setActive(true);
}

void UIRewardItem::Update() {
	constexpr int best = 5;
	if (shines || data.m_star != best || !icon || icon->alpha() < 1) return;
	shines = true;
	icon->object().getOrAdd<SetFlowTexMaterial>().SetPower(0.1f, {1, 1, 1, 1}, 10);
}

void UIRewardItem::BigSix() {
	PATCHABLE(UIRewardItem::BigSix, this);
}

void UIRewardItem::MiniSix() {
	PATCHABLE(UIRewardItem::MiniSix, this);
}
