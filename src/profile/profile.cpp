/*
 * Makes the profile's two pages known to UIPage by their types, and its component classes through
 * REGISTER_COMPONENT, all in one call.
 */
#include "profile/profile.h"

#include "engine/classes.h"
#include "profile/home_ui_page.h"
#include "profile/main_ui_up_quest.h"
#include "profile/profile_rank_card.h"
#include "profile/profile_ranks.h"
#include "profile/profile_statistics.h"

void registerProfile() {
	UIPage::registerPage<HomeUIPage>();
	UIPage::registerPage<MainUIUPQuest>();
	REGISTER_COMPONENT(MainUIUPQuestItem);
	REGISTER_COMPONENT(ProfileRankCard);
	REGISTER_COMPONENT(RankCard);
	REGISTER_COMPONENT(ProfileRanks);
	REGISTER_COMPONENT(ProfileStatistics);
}
