/*
 * Makes this menu known to the framework: four pages that can then be opened by name, as
 * InfoUIPage does with PublicUIHeadEdit, and the components that sit on the objects of those
 * pages.
 */
#include "profile/profile.h"

#include "engine/classes.h"
#include "profile/down_box.h"
#include "profile/home_ui_page.h"
#include "profile/info_ui_page.h"
#include "profile/main_ui_up_quest.h"
#include "profile/profile_rank_card.h"
#include "profile/profile_ranks.h"
#include "profile/profile_statistics.h"
#include "profile/public_ui_head_edit.h"

void registerProfile() {
	UIPage::registerPage<InfoUIPage>();
	UIPage::registerPage<PublicUIHeadEdit>();
	UIPage::registerPage<HomeUIPage>();
	UIPage::registerPage<MainUIUPQuest>();
	REGISTER_COMPONENT(DownBox);
	REGISTER_COMPONENT(UIHeadImgItem);
	REGISTER_COMPONENT(MainUIUPQuestItem);
	REGISTER_COMPONENT(ProfileRankCard);
	REGISTER_COMPONENT(RankCard);
	REGISTER_COMPONENT(ProfileRanks);
	REGISTER_COMPONENT(ProfileStatistics);
}
