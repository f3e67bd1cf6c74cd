/*
 * Makes the social pages known to UIPage and clears the mailbox flag whenever a scene is left.
 */
#include "social/social.h"

#include "engine/classes.h"
#include "framework/scene_switch.h"
#include "framework/state/global_variables.h"
#include "social/email_ui_page.h"
#include "social/email_ui_reward_page.h"
#include "social/feedback_ui_page.h"
#include "social/friend_ui_page.h"
#include "social/help_ui_page.h"
#include "social/rank_ui_page.h"
#include "social/seting_ui_page.h"

// Lines of the manual and rows of the friends page find their page through UIPage::registered when
// clicked, so both pages must be registered by then.
void registerSocial() {
	UIPage::registerPage<FriendUIPage>();
	UIPage::registerPage<MoveFriendUIPage>();
	UIPage::registerPage<EmailUIPage>();
	UIPage::registerPage<EmailUIRewardPage>();
	UIPage::registerPage<HelpUIPage>();
	UIPage::registerPage<RankUIPage>();
	UIPage::registerPage<SetingUIPage>();
	UIPage::registerPage<FeedbackUIPage>();
	// A mailbox that lay open when a match began was never closed.
	SceneSwitch::left.add([](int) { GlobalVariables::isEmail = false; });
}
