/*
 * Makes the four pages and the UISignInAdd component known to the framework, which has to happen
 * before one of them is used.
 */
#include "events/events.h"

#include "events/activity_borad_page.h"
#include "events/public_ui_activity_page.h"
#include "events/public_ui_sign_in_page.h"
#include "events/seven_days_ui_page.h"

void registerEvents() {
	UIPage::registerPage<ActivityBoradPage>();
	UIPage::registerPage<PublicUIActivityPage>();
	UIPage::registerPage<PublicUISignInPage>();
	UIPage::registerPage<SevenDaysUIPage>();
	REGISTER_COMPONENT(UISignInAdd);
}
