/*
 * Plays the start page through as a user would, as a guest and with an account, against the local
 * server. The tests drive widgets by their paths, wait until an answer has changed the page, and
 * then compare the page, the saved state and the last request that the server got. Failures are
 * provoked with script(), which gives a chosen answer or drops it. Two of the tests also search
 * what was logged for secrets, and one of them the written files too.
 */
#include "engine/platform/secret_store.h"
#include "framework/utils/hash_utils.h"
#include "startup/account/start_page.h"
#include "tests/account/account_fixture.h"

namespace {

// Everything that is logged while it lives.
struct LogCatcher {
	std::string all;
	// The listener holds `this`, so a catcher must not be copied or moved. `all` is declared first
	// and therefore exists when the first line arrives.
	int id = addLogListener([this](LogLevel, std::string_view line) { (all += line) += '\n'; });
	~LogCatcher() { removeLogListener(id); }
};

// Joins all regular files below the folder, so that one search covers whatever the client wrote,
// in whichever file.
std::string filesIn(const std::string& folder) {
	std::string all;
	for (auto& entry : std::filesystem::recursive_directory_iterator(folder))
		if (entry.is_regular_file()) all += Paths::readWhole(entry.path());
	return all;
}

TEST_F(AccountTest, AGuestAgreesSignsInTakesANameAndStarts) {
	LogCatcher log;
	// Set before the page opens, because the sign-in sends it as thirdId.
	GlobalVariables::IEMI = "the-device-of-a-guest";
	open(guestBuild);
	EXPECT_TRUE(shows("PolicyPanel"));
	picture("policy");
	ASSERT_TRUE(press("PolicyPanel/btn_uidlogin"));
	EXPECT_TRUE(shows("Tourist_landingPanel") && !shows("PolicyPanel"));
	picture("guest");

	ASSERT_TRUE(press("Tourist_landingPanel/btn_register"));
	ASSERT_TRUE(wait([&] { return shows("createNamePanel"); }));
	EXPECT_FALSE(shows("Tourist_landingPanel"));
	EXPECT_EQ(server().lastRequest("/login")["thirdId"], "the-device-of-a-guest");
	EXPECT_FALSE(page->at<Button>("createNamePanel/btn_confim").isInteractable()) << "no name yet";
	EXPECT_TRUE(page->at<InputField>("createNamePanel/input_name").isFocused());
	ASSERT_TRUE(press("createNamePanel/girl") && press("createNamePanel/btn_random"));
	std::string name = page->at<InputField>("createNamePanel/input_name").text();
	EXPECT_FALSE(name.empty());
	picture("name");
	ASSERT_TRUE(press("createNamePanel/btn_confim"));
	ASSERT_TRUE(wait([&] { return shows("startPanel"); }));
	// The tap on girl shows up twice: as gender 1 in the request and as head 2 in the saved user.
	EXPECT_EQ(server().lastRequest("/createname")["gender"], 1);
	// This reference is read again after the second sign-in, so SavedData has to keep its instance
	// between the two.
	auto& user = SavedData::s_instance->m_user;
	EXPECT_EQ(user.m_nickname, name);
	EXPECT_EQ(user.m_head, 2) << "the face he chose";
	EXPECT_EQ(user.m_thirdId, "the-device-of-a-guest");
	EXPECT_FALSE(SavedData::s_instance->heroesList.empty());
	EXPECT_EQ(GlobalVariables::timeLt, 300);
	picture("start");

	ASSERT_TRUE(press("startPanel/btn_start"));
	EXPECT_EQ(switched, std::pair(int(SceneSwitch::Login), int(SceneSwitch::Connecting)));
	EXPECT_EQ(GlobalVariables::loadFromSceneId, 3);

	// The next start asks for nothing any more.
	open(guestBuild);
	// No PolicyPanel comes before this and no createNamePanel after it: the agreement is stored,
	// and the server knows the player's name.
	ASSERT_TRUE(press("Tourist_landingPanel/btn_register"));
	ASSERT_TRUE(wait([&] { return shows("startPanel"); }));
	// The catcher has heard both sign-ins. An empty secret would be found at position 0 and fail
	// here, so this also shows that both are filled.
	for (auto& secret : {user.m_token, user.m_thirdId}) EXPECT_EQ(log.all.find(secret), std::string::npos);
}

TEST_F(AccountTest, AGuestWhoIsSignedOutWhileHeChoosesANameComesInAgain) {
	// Stands for a policy that was agreed to earlier, so the page opens with Tourist_landingPanel.
	PrefValSet::savePolicy(1);
	open(guestBuild);
	ASSERT_TRUE(press("Tourist_landingPanel/btn_register"));
	ASSERT_TRUE(wait([&] { return shows("createNamePanel"); }));
	{
		std::lock_guard hold(servers().players.lock);
		// Without its token on the server, the one that the client holds is worth nothing, and the
		// request for the name is refused. The lock is needed because the running server uses the
		// same players.
		servers().players.each([&](Player& player) { player.token.clear(); });
	}
	fill("createNamePanel/input_name", "Latecomer");
	ASSERT_TRUE(press("createNamePanel/btn_confim"));
	ASSERT_TRUE(wait([&] { return shows("Tourist_landingPanel"); }));
	EXPECT_FALSE(shows("createNamePanel"));
	ASSERT_TRUE(press("Tourist_landingPanel/btn_register"));
	ASSERT_TRUE(wait([&] { return shows("createNamePanel"); }));
	// Nothing is typed this time: the name entered before the refusal is still in the field.
	ASSERT_TRUE(press("createNamePanel/btn_confim"));
	EXPECT_TRUE(wait([&] { return shows("startPanel"); }));
}

TEST_F(AccountTest, AFrozenGuestIsToldWhyAndOtherRefusalsLeaveThePanel) {
	PrefValSet::savePolicy(1);
	open(guestBuild);
	// Answers a single request. A plain refusal like this one ends in a toast and leaves the panel
	// open for another try.
	server().script("/login", {.answer = {{"code", 1008}}, .times = 1});
	ASSERT_TRUE(press("Tourist_landingPanel/btn_register"));
	ASSERT_TRUE(wait([&] { return !toast().empty(); }));
	EXPECT_EQ(toast(), codeText(1008));
	EXPECT_TRUE(shows("Tourist_landingPanel"));

	// Code 2091 opens FrozenPanel instead of a toast. Its time, 12, becomes the hours in the tips,
	// and its reason, 1012, is itself a code whose text is shown.
	server().script("/login", {.answer = {{"code", 2091}, {"time", 12}, {"reason", 1012}}});
	ASSERT_TRUE(press("Tourist_landingPanel/btn_register"));
	ASSERT_TRUE(wait([&] { return shows("FrozenPanel"); }));
	EXPECT_EQ(page->at<Text>("FrozenPanel/tips").text(), "This account is frozen. Hours left: 12");
	EXPECT_EQ(page->at<Text>("FrozenPanel/bg/text").text(), codeText(1012));
	picture("frozen");
	ASSERT_TRUE(press("FrozenPanel/btn_nologin"));
	EXPECT_TRUE(app->isQuitting());
}

TEST_F(AccountTest, AnAccountIsRegisteredAndSignsInAgain) {
	LogCatcher log;
	open(accountBuild);
	EXPECT_TRUE(shows("startPanel"));
	// The button that starts a transfer is shown to guests; AGuestMovesToAnotherDevice uses it.
	EXPECT_FALSE(shows("startPanel/btn_zhuanyi"));
	ASSERT_TRUE(press("startPanel/btn_start"));
	EXPECT_TRUE(shows("loginModelPanel"));
	picture("method");
	ASSERT_TRUE(press("loginModelPanel/btn_uidlogin"));
	picture("login");

	// The server proposes an account; the player changes the password.
	ASSERT_TRUE(press("loginPanel/btn_reregister"));
	ASSERT_TRUE(wait([&] { return shows("registerPanel"); }));
	std::string account = page->at<InputField>("registerPanel/input_uid").text(), password = "Lantern-9";
	EXPECT_FALSE(account.empty());
	picture("register");
	// Counted after the server's proposal, so that only the presses below can add to it: none for
	// the short password, which the page refuses by itself, and one for the double press.
	int asked = server().count("/register");
	fill("registerPanel/input_passwd", "short");
	ASSERT_TRUE(press("registerPanel/btn_register"));
	EXPECT_EQ(toast(), textOf("LoginPanel_77"));
	fill("registerPanel/input_passwd", password);
	ASSERT_TRUE(press("registerPanel/btn_register"));
	// A second tap while the first request may still be under way. Its result isn't checked, as it
	// doesn't matter whether it hits: what counts is that only one request goes out.
	press("registerPanel/btn_register");
	ASSERT_TRUE(wait([&] { return shows("createNamePanel"); }));
	EXPECT_EQ(server().count("/register"), asked + 1);
	// The server gets the MD5 of the password and not the password itself, here and at each
	// sign-in.
	EXPECT_EQ(server().lastRequest("/register")["password"], Md5Util::GetMd5FromStr(password));
	fill("createNamePanel/input_name", "Newcomer of " + account);
	ASSERT_TRUE(press("createNamePanel/btn_confim"));
	// With an account the game goes on by itself after the name is chosen, whereas a guest comes
	// to startPanel first and has to tap again.
	ASSERT_TRUE(wait([&] { return switched.second == SceneSwitch::Connecting; }));

	// The next start signs in at once.
	open(accountBuild);
	ASSERT_TRUE(press("startPanel/btn_start"));
	ASSERT_TRUE(wait([&] { return switched.second == SceneSwitch::Connecting; }));
	EXPECT_EQ(server().lastRequest("/login")["password"], Md5Util::GetMd5FromStr(password));

	// After logging out the player is asked, with the password filled in.
	GlobalVariables::quite = 1;
	open(accountBuild);
	EXPECT_TRUE(shows("loginPanel") && !shows("startPanel"));
	auto& field = page->at<InputField>("loginPanel/input_passwd");
	EXPECT_EQ(field.text(), password);
	EXPECT_TRUE(field.isPassword());
	ASSERT_TRUE(press("loginPanel/input_passwd/eye"));
	EXPECT_FALSE(field.isPassword());
	ASSERT_TRUE(press("loginPanel/btn_login"));
	ASSERT_TRUE(wait([&] { return switched.second == SceneSwitch::Connecting; }));

	// A device that can't keep secrets asks again.
	GlobalVariables::quite = 0;
	// Only the password is taken away. The account's name is stored apart from it, which is why
	// its field is still filled in below.
	SecretStore::remove("pref_val_passwd");
	open(accountBuild);
	ASSERT_TRUE(press("startPanel/btn_start"));
	EXPECT_TRUE(shows("loginPanel"));
	EXPECT_EQ(page->at<InputField>("loginPanel/input_uid").text(), account);

	// Read at the end, after the registration and the sign-ins have written what they write. The
	// MD5 counts as a secret too, since it is what a sign-in sends.
	std::string written = filesIn(Paths::persistentData());
	for (auto& secret : {password, Md5Util::GetMd5FromStr(password), SavedData::s_instance->m_user.m_token}) {
		EXPECT_EQ(log.all.find(secret), std::string::npos);
		EXPECT_EQ(written.find(secret), std::string::npos);
	}
}

TEST_F(AccountTest, AnAccountWhoseAnswersGotLostIsStillItsOwners) {
	open(accountBuild);
	// ASSERT_TRUE leaves only this lambda, so the test goes on with its next line after a failure
	// in here.
	auto registerAs = [&](const char* account, const char* password) {
		// A toast left from the last try would end the wait below before the server has answered.
		if (Object* old = page->find("toast(Clone)")) old->destroy();
		fill("registerPanel/input_uid", account);
		fill("registerPanel/input_passwd", password);
		ASSERT_TRUE(press("registerPanel/btn_register"));
		ASSERT_TRUE(wait([&] { return !toast().empty() || shows("createNamePanel"); }));
	};
	// Goes straight to the panel, without asking the server for a proposed account first.
	page->get<StartPage>()->Show(StartPage::registerPanel, {StartPage::startPanel});
	// The server carries the request out and loses only the answer. One press uses up both drops,
	// because the client sends a request without an answer once more; the next press therefore
	// gets a real answer.
	server().script("/register", {.drop = true, .times = 2});
	registerAs("heron", "reeds-7");
	EXPECT_EQ(toast(), codeText(500));
	registerAs("heron", "guessed");
	EXPECT_EQ(toast(), codeText(1004)) << "that isn't what the owner chose";
	EXPECT_FALSE(shows("createNamePanel"));
	// The same name and password as in the lost try, so the server takes it for the same owner
	// instead of refusing a name that is in use.
	registerAs("heron", "reeds-7");
	EXPECT_TRUE(shows("createNamePanel"));
}

TEST_F(AccountTest, AGuestMovesToAnotherDevice) {
	PrefValSet::savePolicy(1);
	// The saved device id decides which guest signs in. An unknown one has to choose a name and
	// gets the device's, so the end of the test can tell whose mage is where; a known one comes to
	// startPanel at once.
	auto signIn = [&](const char* device) {
		PrefValSet::saveMac(device);
		open(guestBuild);
		EXPECT_TRUE(press("Tourist_landingPanel/btn_register"));
		EXPECT_TRUE(wait([&] { return shows("startPanel") || shows("createNamePanel"); }));
		if (shows("startPanel")) return;
		fill("createNamePanel/input_name", device);
		EXPECT_TRUE(press("createNamePanel/btn_confim"));
		EXPECT_TRUE(wait([&] { return shows("startPanel"); }));
	};
	signIn("old phone");
	ASSERT_TRUE(press("startPanel/btn_zhuanyi"));
	picture("transfer");
	ASSERT_TRUE(press("migrationMain/btn_close") && press("startPanel/btn_zhuanyi"));
	ASSERT_TRUE(press("migrationMain/btn_zhuanyi"));
	// Five characters are refused by the page itself, with a toast right after the tap; the eight
	// of "mothwing" below are enough.
	fill("migrationPanel/input_uid", "moths");
	fill("migrationPanel/input_passwd", "candle");
	ASSERT_TRUE(press("migrationPanel/btn_uidlogin"));
	EXPECT_EQ(toast(), textOf("LoginPanel_yiXing")) << "the code is too short";
	fill("migrationPanel/input_uid", "mothwing");
	picture("transfer_out");
	ASSERT_TRUE(press("migrationPanel/btn_uidlogin"));
	ASSERT_TRUE(wait([&] { return toast() == codeText(200); }));
	EXPECT_TRUE(shows("migrationPanel"));
	ASSERT_TRUE(press("migrationPanel/btn_nologin"));
	EXPECT_TRUE(shows("startPanel"));
	// Leaving the panel empties its fields, so the code doesn't stay there. The field can be read
	// although the panel is hidden.
	EXPECT_EQ(page->at<InputField>("migrationPanel/input_uid").text(), "");

	signIn("new phone");
	ASSERT_TRUE(press("startPanel/btn_zhuanyi") && press("migrationMain/btn_zhuanru"));
	picture("transfer_in");
	// Only while nobody knows the outcome is a try the same one.
	fill("data_transferPanel/input_uid", "nobody's");
	fill("data_transferPanel/input_passwd", "candle");
	std::vector<std::string> tries;
	// 500 leaves open whether the transfer took place, so the next try repeats its checkID. 1006
	// is a definite answer, so the try after it gets a new one. The ids are thus A, A, B.
	for (int code : {500, 1006, 1006}) {
		server().script("/transfer", {.answer = {{"code", code}}});
		// The second and third try end with the same text, so the old toast has to go or the wait
		// would be over at once.
		if (Object* old = page->find("toast(Clone)")) old->destroy();
		ASSERT_TRUE(press("data_transferPanel/btn_uidlogin"));
		ASSERT_TRUE(wait([&] { return toast() == codeText(code); }));
		tries.push_back(server().lastRequest("/transfer")["checkID"]);
	}
	EXPECT_EQ(tries[0], tries[1]);
	EXPECT_NE(tries[1], tries[2]);
	fill("data_transferPanel/input_uid", "mothwing");
	fill("data_transferPanel/input_passwd", "candle");
	// The transfer takes place but both answers are lost, which uses up the code while the page
	// only knows 500. The next press repeats the checkID and so learns the outcome instead of
	// being refused.
	server().script("/transfer", {.drop = true, .times = 2});
	ASSERT_TRUE(press("data_transferPanel/btn_uidlogin"));
	ASSERT_TRUE(wait([&] { return toast() == codeText(500); }));
	// The code is used up now, but whoever can't come in at once still gets his mage.
	server().script("/login", {.answer = {{"code", 1008}}, .times = 1});
	ASSERT_TRUE(press("data_transferPanel/btn_uidlogin"));
	ASSERT_TRUE(wait([&] { return toast() == codeText(1008); }));
	EXPECT_FALSE(shows("data_transferPanel"));
	ASSERT_TRUE(press("Tourist_landingPanel/btn_register"));
	ASSERT_TRUE(wait([&] { return shows("startPanel"); }));
	EXPECT_EQ(SavedData::s_instance->m_user.m_nickname, "old phone");
	// This device now finds a mage that has a name, so signIn() returns before it types one, and
	// the name checked below can only come from the other guest.
	signIn("old phone");
	EXPECT_EQ(SavedData::s_instance->m_user.m_nickname, "new phone") << "the devices have exchanged their mages";
}

TEST_F(AccountTest, TheBoardShowsRunningNotices) {
	PrefValSet::savePolicy(1);
	open(guestBuild);
	ASSERT_TRUE(press("ban_notice"));
	// The board lies beside the start page under Login, not inside it, so it is looked up from the
	// canvas.
	Object* board = canvas->find("Login/ActivityUIPage(Clone)");
	ASSERT_TRUE(board);
	picture("notices");
	auto title = [&] { return board->at<Text>("panel/activity_notice(Clone)/text_01").text(); };
	auto& notices = GlobalConfigureTable::AdsDic;
	EXPECT_EQ(title(), notices.find(1)->name);
	Object& list = board->at("activitylist/slidepanel");
	ASSERT_EQ(list.childCount(), 3) << "the festival is over";
	// Rows count from 0 and these notices from 1, so row 2 belongs to notice 3.
	list.child(2)->get<Button>()->click();
	EXPECT_EQ(title(), notices.find(3)->name);
	// The second child of a row marks it as chosen. After the click it is off, off and on for rows
	// 0, 1 and 2.
	for (size_t i = 0; i < 3; ++i) EXPECT_EQ(list.child(i)->child(1)->isActive(), i == 2);
	picture("notice_chosen");
	board->at<Button>("Back").click();
	EXPECT_TRUE(board->isDestroyed());
}

TEST_F(AccountTest, AGuestBindsAnAccount) {
	signIn();
	// ShowPage needs the root that UIRoot sets up, so the node and the root come before it.
	canvas->addChild("Home").stretch();
	canvas->add<UIRoot>().InitRoot();
	UIPage::ShowPage("BindUserUIPage");
	Object& go = *UIPage::registered("BindUserUIPage")->gameObject;
	auto bind = [&](const char* first, const char* second) {
		go.at<InputField>("input_user").setText("pip");
		go.at<InputField>("input_passwd1").setText(first);
		go.at<InputField>("input_passwd2").setText(second);
		go.at<Button>("btn_bind").click();
	};
	int asked = server().count("/register");
	// Neither of these two reaches the server: the first passwords differ, and the second ones are
	// alike but too short.
	bind("candles", "lantern");
	bind("short", "short");
	EXPECT_EQ(server().count("/register"), asked);
	picture("bind");
	bind("candles", "candles");
	ASSERT_TRUE(wait([] { return SavedData::s_instance->m_bind == 1; }));
	EXPECT_EQ(server().lastRequest("/register")["password"], Md5Util::GetMd5FromStr("candles"));
	// The device keeps the password as it was typed, to fill it in or hash it later, while the
	// server has its MD5.
	EXPECT_EQ(PrefValSet::getPasswd(), "candles");
}

}  // namespace
