/*
 * Decides what the start button leads to. The guest build has signed in before this panel shows,
 * so Begin connects at once; the account build goes through GoLogin, which signs in with the
 * remembered account or opens a panel to ask for one. The page's m_uid and m_passwd carry that
 * account to Login.
 */
#include "startup/account/start_panel.h"

#include "framework/state/pref_val_set.h"
#include "framework/utils/hash_utils.h"
#include "match_state/map_data_content.h"
#include "phone/vendor_login.h"
#include "widgets/links.h"

void StartPanel::Awake() {
	PATCHABLE(StartPanel::Awake, this);
	setText(object(), "btn_start/login_text_kaishiyouxi", textOf("StartUIPage_kaiShi"));
	onClick("btn_start", &StartPanel::Begin);
	onClick("btn_zhuanyi", "migrationMain");
	onClick("btn_help", &StartPanel::Help);
	for (auto button : {"btn_zhuanyi", "btn_help"}) object().at(button).setActive(isGuestBuild());
}

void StartPanel::Begin() {
	PATCHABLE(StartPanel::Begin, this);
	MapDataContent::isGuide = false;
	if (isGuestBuild())
		page().Connect();
	else
		GoLogin();
}

void StartPanel::GoLogin() {
	PATCHABLE(StartPanel::GoLogin, this);
	Object* canvas = App::instance().findByTag("MainCanvas");
	auto* vendor = canvas ? canvas->get<VendorLogin>() : nullptr;
	// A vendor login that is already there ends the press without a further sign-in.
	if (vendor && !vendor->loginOK.empty()) return;
	// With nothing remembered, or with quite set, the player chooses anew, even if a password is
	// still stored.
	if (!PrefValSet::isLogin() || GlobalVariables::quite != 0) return turnTo("loginModelPanel");
	page().m_uid = PrefValSet::getUid();
	page().m_passwd = PrefValSet::getPasswd();
	if (page().m_passwd.empty())
		turnTo(StartPage::loginPanel);  // a device that can't keep secrets
	else
		Login();
}

void StartPanel::Login() {
	PATCHABLE(StartPanel::Login, this);
	page().SendLoginPost(object(), {.account = page().m_uid, .password = Md5Util::GetMd5FromStr(page().m_passwd)});
}

// For builds of a phone vendor, whose own accounts sign in.
void StartPanel::LoginVendor(const std::string& vendorId) {
	PATCHABLE(StartPanel::LoginVendor, this, vendorId);
	page().SendLoginPost(object(), {.thirdId = vendorId, .platform = 1});
}

void StartPanel::Help() {
	PATCHABLE(StartPanel::Help, this);
	openLink("qiTaBangZhu");
}
