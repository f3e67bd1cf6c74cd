/*
 * Enters the hero pages and their component classes in the framework's registries; a new page of
 * this kind gets its line in this function.
 */
#include "heroes/heroes.h"

#include "heroes/collect_ui_page.h"
#include "heroes/memoir_ui_page.h"
#include "heroes/package_ui_page.h"
#include "heroes/strengthen_ui_page.h"

void registerHeroes() {
	UIPage::registerPage<PackageUIPage>();
	UIPage::registerPage<CollectUIPage>();
	UIPage::registerPage<MemoirUIPage>();
	UIPage::registerPage<StrengthenUIPage>();
	UIPage::registerPage<UISkillPage>();
	REGISTER_COMPONENT(HeroUIItem);
	REGISTER_COMPONENT(CollectPlaneItem);
	REGISTER_COMPONENT(CollectUIItem);
	REGISTER_COMPONENT(HecHengOk1);
	REGISTER_COMPONENT(RewardFlashing);
}
