/*
 * Small helpers that the shop's pages share for names, pay signs, ownership and greying; they keep
 * no state of their own.
 */
#include "shop/goods.h"

#include "framework/framework.h"
#include "widgets/own_player.h"
#include "widgets/reward_text.h"

std::string colouredName(const std::string& name, int stars) {
	constexpr std::string_view colours[] = {"#a9cdff", "#ec96fe", "#ffc189"};
	// Stars 3 to 5 pick colours 0 to 2, so 4 stars give #ec96fe. Other numbers leave the name
	// plain and keep the index in range.
	if (stars < 3 || stars > 5) return name;
	return fmt::format("<color={}>{}</color>", colours[stars - 3], name);
}

SpritePtr payIcon(int payType) {
	int currency = OwnPlayer::currencyOf(payType);
	return currency ? ABManager::LoadResSingle<Sprite>("rewards", fmt::format("icon_{}", currency))
	                : ABManager::LoadResSingle<Sprite>("store", "store_tu_renminbi");
}

void showPaySign(const Object& signs, int payType) {
	constexpr int kinds = 4;
	// A payType outside 0 to 3 matches no sign and hides them all; missing children are skipped.
	for (int kind = 0; kind < kinds; ++kind)
		if (Object* sign = signs.child(size_t(kind))) sign->setActive(kind == payType);
}

bool isOwned(std::string_view reward) {
	auto goods = readReward(reward);
	return goods && OwnPlayer::hasAlready(goods->m_surface, goods->id);
}

void setAllGrey(Object& object, bool on) {
	std::vector<Image*> images;
	object.collect(images);
	for (auto* image : images) image->setGrey(on);
}

bool isGrey(const Object& object) {
	auto* image = object.get<Image>();
	return image && image->material().name == "grey";
}
