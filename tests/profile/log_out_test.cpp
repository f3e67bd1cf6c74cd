#include "framework/pages/ui_page.h"
#include "framework/state/saved_data.h"
#include "tests/road/road_fixture.h"

namespace {

struct LogOutTest : WholeRoadTest {};

TEST_F(LogOutTest, AnotherPlayerCanSignIn) {
	enterLobby();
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
	signUpAs("Thimble Agatha");
	ASSERT_TRUE(arrivesInLobby());
	EXPECT_NE(SavedData::s_instance->m_user.m_uid, first);
}

}  // namespace
