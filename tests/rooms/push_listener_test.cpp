/*
 * Sends notices, invitations and match news to the lobby's listener and checks what the player
 * gets of them: waiting entries, the count on the invitation badge, toasts and opened pages. News
 * comes in two ways, either over the socket with servers.push or put straight into a list of
 * ListenDataContent, after which app.run gives the listener time to take it. The fixture builds
 * the canvas, puts a recording page in the place of three pages and connects before a test begins.
 * The lists, the saved data and the record of opened pages are static, so one test could disturb
 * the next without the clearing around it.
 */
#include <gmock/gmock.h>

#include "engine/platform/paths.h"
#include "framework/looper/notification_deleg_center.h"
#include "framework/scene_switch.h"
#include "pushes/listen_data_content.h"
#include "rooms/listen_looper_plane.h"
#include "rooms/public_ui_invite_page.h"
#include "rooms/rooms.h"
#include "tables/global_configure_table.h"
#include "tests/net/socket_fixture.h"
#include "widgets/widgets.h"

namespace {

using Json = JsonObject;

// Stands for pages that other tests are about.
struct SomePage : UIPage {
	SomePage() : UIPage(UIType::Normal, UIMode::HideOther, UICollider::None) {
		uiPath = "NoHotFix/privateRes/prefabs/LoadUI/DisconnectedUIPage";  // something to show
	}
	// Keeps the name and the data of a showing in one line, so a test sees both at once:
	// "RoomUIMatch 1" is the match page opened with 1.
	void Refresh() override { opened.push_back(name + " " + data().text()); }
	static inline std::vector<std::string> opened;
};

// A player in the lobby, connected to the game servers.
class PushListenerTest : public SocketTest {
protected:
	PushListenerTest() {
		registerFramework();
		registerWidgets();
		registerRooms();
		ABManager::LocalAddress = Paths::shippedBundles() + "/";
		ABManager::LoadAB("data");
		// The table outlasts a test, so only the first one in the process has to fill it.
		if (GlobalConfigureTable::globals.empty()) GlobalConfigureTable::InitTable();
		SavedData::s_instance = std::make_unique<SavedData>();
		canvas.setTag("MainCanvas");
		for (auto name : {"Camera", "Login", "Home", "Game"}) canvas.addChild(name);
		canvas.add<UIRoot>().InitRoot();
		for (auto page : {"MainUIPage", "RoomUIPrepare", "RoomUIMatch"}) UIPage::registerPage<SomePage>(page);
		listener = &canvas.at("Login").add<ListenLooperPlane>();
		UIPage::forgetAll();  // the real ones of other tests
		UIPage::ShowPage("MainUIPage");
		connect();
		// What the setup itself showed doesn't count; a test finds only the pages that it caused.
		SomePage::opened.clear();
	}
	// The lists are static: what is left in them would reach the listener of the next test.
	~PushListenerTest() override { ListenDataContent::clear(); }

	// Goes step by step: the client is set up, its callback connects, and only with the line up
	// does the listener register. A failed ASSERT leaves just this function, so the constructor
	// would still go on.
	void connect() {
		bool linked = false;
		client.initClient("127.0.0.1", servers.connectorPort(),
		                  [&] { client.connect(Json::object(), [&](auto&) { linked = true; }); });
		ASSERT_TRUE(waitFor([&] { return linked; }));
		listener->AddListener();
		listener->AddListener();  // twice is once
	}
	Room& room() { return SavedData::s_instance->room; }
	// The type travels as text, "1", while the room keeps a number; the test that accepts an
	// invitation expects 1 there.
	static Json invitation(std::string uid, std::string roomNum) {
		return {{"uid", uid}, {"roomNum", roomNum}, {"nickname", "Nell"}, {"head", 4}, {"type", "1"}};
	}
	// A page that isn't registered or isn't active gives "", so "" means that the player sees no
	// invitations.
	std::string invitations() {
		auto* page = UIPage::registered<PublicUIInvitePage>();
		return page && page->isActive() ? page->gameObject->at<Text>("list/badge/count").text() : "";
	}

	Object& canvas = app.root().addChild("Canvas");
	ListenLooperPlane* listener;
};

// Type 2 isn't for the ticker, so of the first three notices two are listed. The info is JSON
// written as text inside the JSON of the notice.
TEST_F(PushListenerTest, OnlyTheNewestNoticesForTheTickerAreKept) {
	for (auto [type, text] : {std::pair {"2", "not this"}, {"3", "one"}, {"3", "two"}})
		servers.push("notice", {{"type", type}, {"info", Json {{"text", text}}.dump()}});
	ASSERT_TRUE(waitFor([] { return ListenDataContent::noticeList.size() == 2; }));
	EXPECT_EQ(ListenDataContent::noticeList.front(), "one");

	for (int i = 1; i <= 20; ++i)
		servers.push("notice", {{"type", "3"}, {"info", Json {{"text", fmt::format("later {}", i)}}.dump()}});
	// With both a text and a code, the text is listed. It also ends the wait: once "last" is at
	// the back, the twenty before it have been handled. The five newest stay, later 17 to later 20
	// and "last".
	servers.push("notice", {{"type", "3"}, {"info", Json {{"text", "last"}, {"code", 1009}}.dump()}});
	auto& waiting = ListenDataContent::noticeList;
	ASSERT_TRUE(waitFor([&] { return waiting[waiting.size() - 1] == "last"; }));
	EXPECT_EQ(waiting.size(), 5u);
	EXPECT_EQ(waiting.front(), "later 17");
}

TEST_F(PushListenerTest, AWarningReachesThePlayerWhereverHeIsAndNeverPilesUp) {
	auto warn = [&] { servers.push("notice", {{"type", "3"}, {"info", Json {{"code", 1009}}.dump()}}); };
	auto& waiting = ListenDataContent::noticeList;
	// Five things come in: the old news, three warnings and the news. Two are left, the warning's
	// text in front and the news behind it.
	waiting.push("old news");
	for (int i = 0; i < 3; ++i) warn();
	servers.push("notice", {{"type", "3"}, {"info", Json {{"text", "news"}}.dump()}});
	ASSERT_TRUE(waitFor([&] { return waiting[waiting.size() - 1] == "news"; }));
	EXPECT_EQ(waiting.size(), 2u);
	EXPECT_EQ(waiting.take(), codeText(1009));

	// On the match page the warning comes as a toast. The take above has left one entry, so a size
	// of 1 shows that nothing was listed besides.
	UIPage::ShowPage("RoomUIMatch");
	warn();
	EXPECT_TRUE(waitFor([&] { return canvas.find("PopupRoot/toast(Clone)"); }));
	EXPECT_EQ(waiting.size(), 1u);
}

// A new invitation replaces those to the same room and those from the same friend: 8 takes the
// place of 7 for room 100, 9 goes from 200 to 300, and 7 then replaces 8. Rooms 300 and 100 are
// left.
TEST_F(PushListenerTest, InvitationsAreListedOncePerRoomAndFriend) {
	servers.push("invite", invitation("7", "100"));
	servers.push("invite", invitation("8", "100"));
	servers.push("invite", invitation("9", "200"));
	servers.push("invite", invitation("9", "300"));
	servers.push("invite", invitation("7", "100"));
	EXPECT_TRUE(waitFor([&] { return invitations() == "2"; }));
	// The badge can read 2 before the last push is in, so the count has to hold a while longer.
	app.run(0.2);
	EXPECT_EQ(invitations(), "2");

	// Whoever asks again stands first. Accepting goes to the room that a friend asked into last.
	servers.handle("area.gloryHandler.invited", [](auto&) { return Json {{"code", 200}, {"user", Json::array()}}; });
	ListenDataContent::roomInfoList.push({.type = RoomNews::Left});  // of a room left long ago
	for (std::string number : {"100", "300"}) {
		SomePage::opened.clear();
		// Row 1 is the newest invitation, from 7 into room 100. Once that is accepted, the one
		// into 300 stands there.
		canvas.at("FixedRoot/invite_panel(Clone)/list/rows/content").children()[1]->at<Button>("btn_accept").click();
		ASSERT_TRUE(waitFor([&] { return !SomePage::opened.empty(); }));
		EXPECT_EQ(SomePage::opened.back(), "RoomUIPrepare []");
		EXPECT_EQ(room().roomNum, number);
	}
	EXPECT_EQ(room().type, 1);
	EXPECT_TRUE(ListenDataContent::roomInfoList.empty());
}

TEST_F(PushListenerTest, AnInvitationIntoTheOwnRoomWaitsAndAMatchDropsThem) {
	room().roomNum = "100";
	servers.push("invite", invitation("7", "100"));
	ASSERT_TRUE(waitFor([] { return !ListenDataContent::inviteList.empty(); }));
	app.run(0.1);
	EXPECT_EQ(invitations(), "");
	servers.push("invite", invitation("9", "300"));
	ASSERT_TRUE(waitFor([&] { return invitations() == "1"; })) << "later ones pass it";
	// With no room of his own any more, the invitation that waited is listed as well, and 1
	// becomes 2.
	room() = {};
	app.run(0.1);
	EXPECT_EQ(invitations(), "2");

	// During a fight a new invitation is taken out of the list but not shown, so the count stays
	// at 2.
	canvas.at("Game").addChild("fight");
	ListenDataContent::inviteList.push({.roomNum = "200", .uid = "8"});
	app.run(0.1);
	EXPECT_TRUE(ListenDataContent::inviteList.empty());
	EXPECT_EQ(invitations(), "2");

	SceneSwitch::left.fire(SceneSwitch::Home);
	app.run(0.1);
	EXPECT_FALSE(canvas.find("FixedRoot/invite_panel(Clone)")) << "not over the match";
}

TEST_F(PushListenerTest, AFoundMatchOpensItsPageAndBrokenNewsAreSkipped) {
	room().type = 1;
	// The first news has no group and is skipped. The second opens the page a single time, with
	// the room's type as data, and fills in number and group.
	ListenDataContent::matchList.push({.roomNum = "5"});
	ListenDataContent::matchList.push({.roomNum = "5", .group = 2});
	app.run(0.1);
	EXPECT_THAT(SomePage::opened, testing::ElementsAre("RoomUIMatch 1"));
	EXPECT_EQ(room().roomNum, "5");
	EXPECT_EQ(room().group, 2);
}

TEST_F(PushListenerTest, NoPageOpensWhereTheLobbyIsNot) {
	room().type = 1;
	canvas.at("Home").destroyChildren();  // on the way into a match
	app.run(0.1);
	ListenDataContent::matchList.push({.roomNum = "5", .group = 2});
	ListenDataContent::inviteList.push({.roomNum = "200", .uid = "8"});
	app.run(0.1);
	EXPECT_THAT(SomePage::opened, testing::IsEmpty());
	EXPECT_EQ(invitations(), "");

	// The lobby page is back, but a fight is on: the news about room 6 mustn't overwrite the
	// number 77.
	UIPage::ShowPage("MainUIPage");
	room().roomNum = "77";
	canvas.at("Game").addChild("fight");
	ListenDataContent::matchList.push({.roomNum = "6", .group = 2});
	app.run(0.1);
	EXPECT_EQ(room().roomNum, "77") << "the fight's own";
}

TEST_F(PushListenerTest, ARefusedInvitationTellsWhy) {
	// Goes past the servers and hands the listener the raw text of an answer that holds nothing
	// but a code.
	NotificationDelegCenter::getInstance().DispatchEvent("InvitePanel", {"inviteData", R"({"code": 2072})"});
	app.run(0.1);
	Object* toast = canvas.find("PopupRoot/toast(Clone)");
	ASSERT_TRUE(toast);
	EXPECT_EQ(toast->at<Text>("bg_toast/tx_toast").text(), codeText(2072));
}

TEST_F(PushListenerTest, AnIllegibleStartIsDroppedAndSaid) {
	SceneSwitch::Load = [](int, int) { FAIL(); };
	UIPage::ShowPage("RoomUIMatch");
	ListenDataContent::startList.push(std::make_shared<JsonObject>(JsonObject {{"map", "me001"}}));
	app.run(0.1);
	EXPECT_TRUE(ListenDataContent::startList.empty());
	EXPECT_TRUE(canvas.find("PopupRoot/toast(Clone)"));
	EXPECT_EQ(UIPage::currentPageNodes().back()->name, "MainUIPage");
	SceneSwitch::Load = nullptr;
}

}  // namespace
