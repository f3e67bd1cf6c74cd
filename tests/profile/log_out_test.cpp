#include "framework/pages/ui_page.h"
#include "framework/state/saved_data.h"
#include "tests/road/road_fixture.h"

namespace {

struct LogOutTest : WholeRoadTest {};

TEST_F(LogOutTest, AnotherPlayerCanSignIn) {
	auto signUp = [&](std::initializer_list<const char*> buttons) {
		for (auto button : buttons) ASSERT_TRUE(tap(startPage + button));
		ASSERT_TRUE(arrivesInLobby());
	};
	PrefValSet::savefirst(1);
	GlobalVariables::platform = accountBuild;
	launch();
	ASSERT_TRUE(tap("Movie/openning_main_caozuo(Clone)/skip"));
	signUp({"startPanel/btn_start", "loginModelPanel/btn_uidlogin", "loginPanel/btn_reregister",
	        "registerPanel/btn_register", "createNamePanel/btn_random", "createNamePanel/btn_confim"});
	std::string first = SavedData::s_instance->m_user.m_uid;

	PrefValSet::saveInfo(1);  // no first help over the page
	UIPage::ShowPage("InfoUIPage");
	ASSERT_TRUE(tap("Home/InfoUIPage(Clone)/tabcontrol/Panels/panel0/btn_quit"));
	EXPECT_TRUE(SavedData::s_instance->m_user.m_uid.empty());
	ASSERT_TRUE(waitFor([&] { return isShown(startPage + "loginPanel") || isShown(startPage + "loginModelPanel"); }));
	EXPECT_FALSE(find("Home/InfoUIPage(Clone)"));
	client->app.run(3);
	EXPECT_FALSE(isShown("PopupRoot/DisconnectedUIPage(Clone)")) << "nothing reconnects";
	save("logged_out");

	if (isShown(startPage + "loginModelPanel")) {
		ASSERT_TRUE(tap(startPage + "loginModelPanel/btn_uidlogin"));
	}
	signUp({"loginPanel/btn_reregister", "registerPanel/btn_register", "createNamePanel/btn_random",
	        "createNamePanel/btn_confim"});
	EXPECT_NE(SavedData::s_instance->m_user.m_uid, first);
}

}  // namespace
