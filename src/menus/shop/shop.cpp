/*
 * Registers the shop's pages and components by type in one place, so that a new page or component
 * of the shop needs its line here as well.
 */
#include "shop/shop.h"

#include "engine/classes.h"
#include "shop/consumer_ui_page.h"
#include "shop/gift_panels.h"
#include "shop/gift_ui_page.h"
#include "shop/luck_gift.h"
#include "shop/profiteer_ui_page.h"
#include "shop/store_ui_exchange.h"
#include "shop/store_ui_page.h"
#include "shop/store_ui_skin.h"

void registerShop() {
	UIPage::registerPage<StoreUIPage>();
	UIPage::registerPage<StoreUIExchange>();
	// Some pages are also opened by a name in quotes, as in ShowPage("ProfiteerUIPage"), so look
	// for those strings when renaming a class.
	UIPage::registerPage<ProfiteerUIPage>();
	UIPage::registerPage<ConsumerUIPage>();
	UIPage::registerPage<QuanXianUIPage>();
	UIPage::registerPage<LuckGift>();
	UIPage::registerPage<PushGift>();
	UIPage::registerPage<GiftUIPage>();
	REGISTER_COMPONENT(StoreUIItem);
	REGISTER_COMPONENT(StoreUISkin);
	REGISTER_COMPONENT(StoreUIExchangeItem);
	REGISTER_COMPONENT(LadyTouch);
	REGISTER_COMPONENT(LuckGiftItem);
	REGISTER_COMPONENT(GiftItemContent);
	REGISTER_COMPONENT(GiftUIItem);
	REGISTER_COMPONENT(JurisdictionGift);
	REGISTER_COMPONENT(MonthCardGift);
}
