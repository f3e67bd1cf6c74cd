/*
 * Turns the two inputs into a new account and signs it in. Press checks them and starts Register,
 * which posts the password as an MD5 hash, stores the account through registered(), takes the
 * picture and calls Login. The name and password travel between these steps in the page's m_uid
 * and m_passwd, so registered() has to run before Login.
 */
#include "startup/account/register_panel.h"

#include <ctime>

#include "framework/state/pref_val_set.h"
#include "framework/utils/hash_utils.h"
#include "net/http_client.h"
#include "phone/photo_album.h"
#include "startup/account/login_panels.h"
#include "tables/global_configure_table.h"

void RegisterPanel::Awake() {
	PATCHABLE(RegisterPanel::Awake, this);
	onClick("btn_register", &RegisterPanel::Press);
	onClick("btn_close", StartPage::startPanel);
	onClick("btn_back", StartPage::loginPanel);
}

void RegisterPanel::OnEnable() {
	PATCHABLE(RegisterPanel::OnEnable, this);
	// Register lowers this flag and raises it again only after a wait, so a routine cut short in
	// between would leave the button dead without this reset.
	get = true;
	input("input_uid").setText(page().m_uid);
	input("input_passwd").setText(page().m_passwd);
}

void RegisterPanel::Press() {
	PATCHABLE(RegisterPanel::Press, this);
	std::string account = input("input_uid").text(), password = input("input_passwd").text();
	if (get && checkName(page(), account) && checkPassword(page(), password)) start(Register(account, password));
}

// No patch sees a typed password: what takes one has no slot.
Routine RegisterPanel::Register(std::string account, std::string password) {
	get = false;
	ReqThirdRegister request {.type = 2, .account = account, .password = Md5Util::GetMd5FromStr(password)};
	// The same name and password as in the request with an unknown outcome means a repeat: the
	// kept request goes out again, marked as such. A changed name or password makes it a new
	// request.
	bool isAgain = unsure.account == request.account && unsure.password == request.password;
	if (isAgain) request = unsure;
	auto answer = co_await HttpClient::Call<RespThirdRegister>("/register", request, isAgain);
	if (HttpClient::isUnsure(answer.code)) unsure = request;
	if (answer.code == 200) registered(account, password);  // at once: the player may close the panel now
	co_await seconds(0.5);
	get = true;
	if (answer.code != 200) {
		page().Prompt(codeText(answer.code));
		// Only code 1001 brings a name and password to put into the inputs; after other failures
		// the player's own text stays.
		if (answer.code != hasAccount) co_return;
		input("input_uid").setText(answer.account);
		input("input_passwd").setText(answer.password);
		co_return;
	}
	co_await seconds(0.2);
	guarded("picture of the account", [&] { ScreenShot(); });
	co_await seconds(0.6);
	Login();
}

// A new player sees every page's help again, and begins with the first avatar.
void RegisterPanel::registered(const std::string& account, const std::string& password) {
	page().m_uid = account;
	page().m_passwd = password;
	PrefValSet::saveUid(account);
	PrefValSet::savePasswd(password);
	for (auto forget : {PrefValSet::saveHero, PrefValSet::saveAwaken, PrefValSet::saveGenius, PrefValSet::saveHoroscope,
	                    PrefValSet::saveFriends, PrefValSet::saveStore, PrefValSet::saveQuest, PrefValSet::saveInfo})
		forget(0);
	PrefValSet::saveHeadSaveIndex(0);
	for (int avatar : {0, 0, 4}) PrefValSet::saveHeadID(avatar);
}

void RegisterPanel::ScreenShot() {
	PATCHABLE(RegisterPanel::ScreenShot, this);
	if (!Screen::current()) return;
	std::time_t now = std::time_t(TimeUtils::GetUtcTime() / 1000);
	char name[32];
	// UTC time gives 14 digits, and with ".png" and the closing zero that is 19 of the 32 bytes.
	std::strftime(name, sizeof(name), "%Y%m%d%H%M%S.png", std::gmtime(&now));
	std::string file = PhotoAlbum::service->folder() + "/" + name;
	Object& password = input("input_passwd").object();
	password.setActive(false);
	bool saved = Screen::current()->savePng(file);
	// Shown again before the result is looked at, so that a failed save does not leave the input
	// hidden.
	password.setActive(true);
	if (!saved) throw std::runtime_error("can't write it");
	if (PhotoAlbum::service->add(file)) page().Prompt(textOf("RegisterPanel_miMaJieTu"));
}

void RegisterPanel::Login() {
	PATCHABLE(RegisterPanel::Login, this);
	page().SendLoginPost(object(), {.account = page().m_uid, .password = Md5Util::GetMd5FromStr(page().m_passwd)});
}
