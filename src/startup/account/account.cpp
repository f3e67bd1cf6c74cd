/*
 * Registers what signing in is made of: the panels and their helpers, the components that deal
 * with the phone and its maker, and three pages. The classes come from many headers, which are
 * gathered here so that a caller needs only registerAccount.
 */
#include "startup/account/account.h"

#include "phone/analytics.h"
#include "phone/android_api.h"
#include "phone/notifications.h"
#include "phone/vendor_login.h"
#include "startup/account/bind_user_ui_page.h"
#include "startup/account/create_name_panel.h"
#include "startup/account/login_panels.h"
#include "startup/account/password_eye.h"
#include "startup/account/policy_panel.h"
#include "startup/account/register_panel.h"
#include "startup/account/start_panel.h"
#include "startup/account/transfer_panels.h"
#include "startup/expansion.h"
#include "startup/splash_ui_page.h"

void registerAccount() {
	REGISTER_COMPONENT(StartUIPanel);
	REGISTER_COMPONENT(StartUIPanel2);
	REGISTER_COMPONENT(StartPanel);
	REGISTER_COMPONENT(LoginModelPanel);
	REGISTER_COMPONENT(LoginModelPanel2);
	REGISTER_COMPONENT(LoginPanel);
	REGISTER_COMPONENT(PasswordEye);
	REGISTER_COMPONENT(RegisterPanel);
	REGISTER_COMPONENT(CreateNamePanel);
	REGISTER_COMPONENT(MigrationMainPanel);
	REGISTER_COMPONENT(MigrationPanel);
	REGISTER_COMPONENT(DataTransferPanel);
	REGISTER_COMPONENT(PolicyPanel);
	REGISTER_COMPONENT(PlatformManager);
	// JARTest has no line of its own here; LoadPushMsg adds it to its object in code when it
	// wakes.
	REGISTER_COMPONENT(LoadPushMsg);
	REGISTER_COMPONENT(VendorLogin);
	REGISTER_COMPONENT(AndroidAPI);
	REGISTER_COMPONENT(DeviceID);
	REGISTER_COMPONENT(DownObbForPro);
	// Pages derive from UIPage, not from Component, so they are registered by type there.
	UIPage::registerPage<BindUserUIPage>();
	UIPage::registerPage<SplashUIPage>();
	UIPage::registerPage<LoadNoticeUIPage>();
}
