/*
 * Makes the page and component classes of these menus known to the framework, pages through UIPage
 * and components through the macro.
 */
#include "growth/growth.h"

#include "engine/classes.h"
#include "growth/astrology_item_content.h"
#include "growth/astrology_ui_page.h"
#include "growth/astrology_ui_page2.h"
#include "growth/awaken_home_ui_page.h"
#include "growth/awaken_ui_page.h"
#include "growth/dower_ui_page.h"
#include "growth/scroll_bar5_up.h"

void registerGrowth() {
	UIPage::registerPage<DowerUIPage>();
	UIPage::registerPage<AwakenHomeUIPage>();
	UIPage::registerPage<AwakenUIPage>();
	UIPage::registerPage<AstrologyUIPage2>();
	UIPage::registerPage<AstrologyUIPage>();
	UIPage::registerPage<ViewUIPage>();
	REGISTER_COMPONENT(DowerUIPlane);
	REGISTER_COMPONENT(TFJinDuMove);
	REGISTER_COMPONENT(NumMove);
	REGISTER_COMPONENT(MoveGarden);
	REGISTER_COMPONENT(GardenMage);
	REGISTER_COMPONENT(Role1Atk);
	REGISTER_COMPONENT(FateSlots);
	REGISTER_COMPONENT(BonusChoice);
	REGISTER_COMPONENT(MeditationChoice);
	REGISTER_COMPONENT(LoadPanel);
	REGISTER_COMPONENT(assist1);
	REGISTER_COMPONENT(assist2);
	REGISTER_COMPONENT(assist3);
	// ScrollBar5UpItem has no entry here: ScrollBar5Up::Refresh adds it to each child in code, and
	// it has no fields to load.
	REGISTER_COMPONENT(ScrollBar5Up);
}
