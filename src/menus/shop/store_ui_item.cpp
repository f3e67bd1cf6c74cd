/*
 * Fills one entry of the shop's shelves. SetDate lays out everything that depends on the table row
 * alone and ends with a count of 0; SetGoodsbugTime can then be called again with the real count
 * and redoes only the price, the limit, the corner and the grey.
 */
#include "shop/store_ui_item.h"

#include "framework/framework.h"
#include "framework/utils/text.h"
#include "shop/goods.h"
#include "tables/global_configure_table.h"
#include "widgets/item_cell.h"
#include "widgets/own_player.h"
#include "widgets/reward_text.h"

static SpritePtr shopPicture(std::string_view name) {
	return ABManager::LoadResSingle<Sprite>("store", name);
}

void StoreUIItem::SetDate(const ValStore& row) {
	PATCHABLE(StoreUIItem::SetDate, this, row);
	valStore = row;
	object().at<Image>("store_tu_guang").setSprite(shopPicture("store_tu_guang"));
	object().at<Image>("bg__price").setSprite(shopPicture("store_ban_jiage"));
	if (auto* back = object().get<Image>())
		back->setSprite(shopPicture(row.isRec ? "store_ban_lan" : "store_ban_cheng"));
	object().at("Corner").setActive(row.corner != "0");
	object().at<Image>("icon").setSprite(ABManager::LoadResSingle<Sprite>("rewards", row.icon));
	object().at<Image>("pay").setSprite(payIcon(row.pay_type));
	if (auto reward = readReward(row.reward)) {
		setText(object(), "name", colouredName(row.name, reward->m_star));
		setText(object(), "count", fmt::format("+{}", reward->m_count));
		showItemIcon(object().at<Image>("item"), GlobalConfigureTable::GetGlobalById(reward->m_surface, reward->id));
	}
	SetGoodsbugTime(0);
}

void StoreUIItem::SetGoodsbugTime(int count) {
	PATCHABLE(StoreUIItem::SetGoodsbugTime, this, count);
	goodsbugTime = count;
	// A pur_time of 0 means no limit; with 3, the third purchase sells it out.
	bool isSoldOut = valStore.pur_time != 0 && count >= valStore.pur_time, isMine = isOwned(valStore.reward);
	setText(object(), "price", isMine ? textOf("store_owned") : valStore.price);
	object().at("pay").setActive(!isMine);
	Object& price = object().at("price");
	if (isMine) price.setLocalPosition({0, price.localPosition().y});  // without a coin it takes the middle
	// Goods without a corner of their own don't get the sold-out picture either, as their corner
	// stays hidden.
	if (valStore.corner != "0")
		object().at<Image>("Corner").setSprite(shopPicture(isSoldOut ? "store_zs_3" : valStore.corner));
	object().at("Introduce").setActive(valStore.pur_time != 0);
	setText(object(), "Introduce/Text", fmt::format("{}/{}", count, valStore.pur_time));
	setAllGrey(object(), isSoldOut || isMine);
	object().at("ShouC").setActive(false);
	// Stands last because on this shelf ShowText overrules the visibility of "ShouC" and
	// "Introduce" set above.
	if (valStore.classify == 0) ShowText();
}

void StoreUIItem::ShowText() {
	PATCHABLE(StoreUIItem::ShowText, this);
	bool isFirst = OwnPlayer::user().m_isRecharge != 1;
	// After a first recharge both parts vanish, so this shelf shows no limit either.
	for (auto part : {"ShouC", "Introduce"}) object().at(part).setActive(isFirst);
	auto reward = readReward(valStore.reward);
	if (!isFirst || !reward) return;
	object().at<Image>("ShouC").setSprite(shopPicture("store_zs_shouchong"));
	setText(object(), "Introduce/Text", fillIn(textOf("StoreItem_34"), {std::to_string(reward->m_count)}));
}
