/*
 * Signs the player in, either with the identifier saved on the device or with a name and a
 * password. Both ways end in the page's SendLoginPost. What is typed or proposed is kept in the
 * page's m_uid and m_passwd, through which the panels share it.
 */
#include "startup/account/login_panels.h"

#include "framework/state/pref_val_set.h"
#include "framework/utils/hash_utils.h"
#include "framework/utils/text.h"
#include "match_state/map_data_content.h"
#include "net/http_client.h"
#include "tables/global_configure_table.h"

bool checkName(StartPage& page, const std::string& name) {
	if (!trimmed(name).empty()) return true;
	page.Prompt(textOf("LoginPanel_noName"));
	return false;
}

bool checkPassword(StartPage& page, const std::string& password) {
	size_t length = letterCount(password);
	if (length >= 6 && length <= 12) return true;
	page.Prompt(textOf("LoginPanel_77"));
	return false;
}

void LoginModelPanel::Awake() {
	PATCHABLE(LoginModelPanel::Awake, this);
	onClick("btn_uidlogin", StartPage::loginPanel);
}

void LoginModelPanel2::Awake() {
	PATCHABLE(LoginModelPanel2::Awake, this);
	// Only an empty slot is filled, so a saved identifier stays even if IEMI differs later. While
	// IEMI is empty too, the slot stays empty and the next waking tries again.
	if (PrefValSet::getmac().empty()) PrefValSet::saveMac(GlobalVariables::IEMI);
	onClick("btn_register", &LoginModelPanel2::Login);
}

void LoginModelPanel2::Login() {
	PATCHABLE(LoginModelPanel2::Login, this);
	page().SendLoginPost(object(), {.thirdId = PrefValSet::getmac(), .platform = GlobalVariables::platformOL});
}

void LoginPanel::Awake() {
	PATCHABLE(LoginPanel::Awake, this);
	onClick("btn_login", &LoginPanel::Confirm);
	::onClick(object(), "btn_reregister", [this] { start(Register()); });
	onClick("btn_close", StartPage::startPanel);
}

void LoginPanel::OnEnable() {
	PATCHABLE(LoginPanel::OnEnable, this);
	// Remembered values replace whatever was typed before the panel was enabled again.
	input("input_uid").setText(PrefValSet::getUid());
	input("input_passwd").setText(PrefValSet::getPasswd());
}

void LoginPanel::Confirm() {
	PATCHABLE(LoginPanel::Confirm, this);
	page().m_uid = input("input_uid").text();
	page().m_passwd = input("input_passwd").text();
	// The name comes first, so the player gets one prompt even if both are wrong. The page keeps
	// the refused input.
	if (!checkName(page(), page().m_uid) || !checkPassword(page(), page().m_passwd)) return;
	MapDataContent::isGuide = false;
	Login();
}

void LoginPanel::Login() {
	PATCHABLE(LoginPanel::Login, this);
	// The request carries the MD5 hash, while the page keeps the password as typed.
	page().SendLoginPost(object(), {.account = page().m_uid, .password = Md5Util::GetMd5FromStr(page().m_passwd)});
}

Routine LoginPanel::Register() {
	PATCHABLE_ROUTINE(LoginPanel::Register, this);
	ReqThirdRegister request {.type = 1};
	auto answer = co_await HttpClient::Call<RespThirdRegister>("/register", request);
	if (answer.code != 200) {
		page().Prompt(codeText(answer.code));
		co_return;
	}
	// Set before the turn, so that the proposal is in place when the registration panel opens.
	page().m_uid = answer.account;
	page().m_passwd = answer.password;
	turnTo(StartPage::registerPanel);
}
