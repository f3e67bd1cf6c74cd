/*
 * Plays the whole road from the lobby back to the sign-in panels, against a server whose players
 * the test can reach directly. One test logs out by the button and signs up as somebody new, the
 * other has the session ended from the server's side. Either sign-in panel may appear afterwards,
 * so both are accepted.
 */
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
	// Three seconds in which a reconnecting client would have time to show its page.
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

TEST_F(LogOutTest, SomebodyElseHasSignedInWithTheAccount) {
	enterLobby();
	{
		// The player gets a new token, as by signing in elsewhere. The block frees the lock before
		// the wait, during which the server needs its players.
		std::lock_guard hold(server.players.lock);
		server.players.newToken(*server.players.byUid(SavedData::s_instance->m_user.m_uid));
	}
	UIPage::ShowPage("EmailUIPage");  // a pop-up, which the news has to lie over
	const std::string news = "PopupRoot/Notice(Clone)/";
	ASSERT_TRUE(waitFor([&] { return isShown(news); }));
	save("signed_out");
	ASSERT_TRUE(tap(news + "content/btn_confim"));
	EXPECT_TRUE(waitFor([&] { return isShown(startPage + "loginPanel") || isShown(startPage + "loginModelPanel"); }));
}

}  // namespace
