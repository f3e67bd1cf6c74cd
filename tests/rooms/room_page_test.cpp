/*
 * Plays the room page against the game servers, with mates who act over lines of their own. A room
 * comes up through RoomUIPrepare or an accepted invitation; after that, pushed news changes the
 * seats, the buttons and SavedData's room, and the tests compare these. A mate's call returns the
 * servers' code, but the player's page hears of it later, so most checks of seats wait. Where a
 * request has to be proved, its count is read before the step that should cause it.
 */
#include <gmock/gmock.h>

#include "net/push_listener.h"
#include "rooms/friend_tab_control.h"
#include "rooms/public_ui_invite_page.h"
#include "rooms/room_ui_prepare_panel.h"
#include "tests/rooms/room_fixture.h"

namespace {

TEST_F(RoomTest, ARoomShowsItsSizeAndOnlyTheLeagueProtectsRanks) {
	// The seats are those of one team, six for 6V6, but type 32 shows both teams of its 5V5, so
	// ten. An empty size means that neither text_tips nor btn_duihuan is shown.
	struct {
		int type;
		std::string_view panel, size, seats;
		bool protects;
	} cases[] = {{30, "panel6v6", "6V6", "Wisp Marlow* - - - - -", false},
	             {31, "panel9v9", "9V9", "Wisp Marlow* - - - - - - - -", false},
	             {32, "panelCuston", "5V5", "Wisp Marlow* - - - - - - - - -", false},
	             {29, "panelCommon", "3V3", "Wisp Marlow* - -", false},
	             {1, "panelCommon", "", "Wisp Marlow* - -", true}};
	for (auto& kind : cases) {
		SCOPED_TRACE(kind.type);
		openRoom(kind.type);
		// The types share one page, so the panel of the type before has to be switched off too.
		for (std::string_view panel : {"panelCommon", "panelCuston", "panel9v9", "panel6v6"})
			EXPECT_EQ(roomPage().at("HeroKuang").at(panel).isActive(), panel == kind.panel) << panel;
		EXPECT_EQ(seats(), kind.seats);
		EXPECT_EQ(shown("text_tips"), !kind.size.empty());
		EXPECT_EQ(shown("btn_duihuan"), !kind.size.empty());
		EXPECT_EQ(shown("duanweibaohu"), kind.protects);
		EXPECT_TRUE(shown("awaken_dh_jinjiea") && !shown("awaken_dh_zunbei"));
		save("room_" + std::to_string(kind.type));
	}
	EXPECT_THAT(errors, testing::IsEmpty());
}

TEST_F(RoomTest, HostAndGuestSeeWhatTheGhostCabinCostsThem) {
	// Sets how often the player has entered type 4 today, on the servers' side. The lock ends with
	// the lambda, so it isn't held while the test waits for the servers.
	auto visits = [&](int before) {
		std::lock_guard hold(servers().players.lock);
		servers().players.byUid(SavedData::s_instance->m_user.m_uid)->today("entries")["4"] = before;
	};
	auto tells = [&](const std::string& text) {
		return wait([&] { return shown("visits") && roomPage().at<Text>("visits/text").text() == text; });
	};
	openRoom(4);
	EXPECT_TRUE(tells("Left today: 2/2"));
	save("room_4");
	auto mo = mate("Mo");
	// Set before he enters: with none used the page told 2 of 2 left, with three used it tells a
	// price.
	visits(3);
	follow(*mo, mo->open(4));
	EXPECT_TRUE(tells("Price: 120"));
	save("room_4_paid");
	// The same page now serves a type without such a limit, so the line has to go again.
	openRoom(1);
	EXPECT_FALSE(shown("visits"));
}

TEST_F(RoomTest, FriendsComeGetReadyAndTheHostStarts) {
	openRoom(1);
	auto mo = mate("<color=#ff0000>Mo</color>");
	auto* page = UIPage::registered<RoomUIPrepare>();
	auto& list = roomPage().at<FriendTabControl>("bg_yaoqing");
	list.SelectTab(1);      // whoever is free
	// The list is asked for anew in each round, as Mo may not be in it yet. The click happens
	// inside the condition and returns true at once, so he is asked a single time.
	ASSERT_TRUE(wait([&] {  // he turns up in the list, and is asked
		page->RefreshFriends();
		app->run(0.6);
		for (auto* row : roomPage().at("bg_yaoqing/list/content").children())
			if (row->at<Text>("name").text() == "<color=#ff0000>Mo</color>" && row->isActive())
				return row->at<Button>("btn").click(), true;
		return false;
	}));
	// The mark is his, wherever he stands in the list by now.
	auto buttonOf = [&](std::string_view name) -> std::string {
		for (auto* row : roomPage().at("bg_yaoqing/list/content").children())
			if (row->at<Text>("name").text() == name) return row->at<Text>("btn/text").text();
		return "";
	};
	// Builds the rows anew with Ida in front, and Mo under a shorter name. The mark has to follow
	// his uid; kept by row or by name it would be lost or land on Ida.
	list.CreateFriendItems(
	    {{.uid = "1", .nickname = "Ida", .status = 1}, {.uid = mo->uid, .nickname = "Mo", .status = 1}});
	EXPECT_EQ(buttonOf("Ida"), textOf("room_invite"));
	EXPECT_EQ(buttonOf("Mo"), textOf("room_asked"));
	for (auto* row : roomPage().at("bg_yaoqing/list/content").children())
		EXPECT_LE(row->at("head").childCount(), 1u) << "one portrait a friend, also in copies";
	// The push that Mo got is sent back as it is, which is how he accepts.
	ASSERT_EQ(mo->code("invited", mo->next("invite")), 200);
	ASSERT_TRUE(wait([&] { return seats() == "Wisp Marlow* <color=#ff0000>Mo</color> -"; }));

	// One guest who isn't ready holds up the start, and the host gets a toast.
	roomPage().at<Button>("awaken_dh_jinjiea").click();
	EXPECT_TRUE(roomPage().find("toast(Clone)")) << "Mo isn't ready";
	EXPECT_EQ(mo->code("prepare", {{"roomNum", room().roomNum}, {"type", 1}}), 200);
	ASSERT_TRUE(wait([&] { return seats() == "Wisp Marlow* <color=#ff0000>Mo</color>+ -"; }));
	save("room_1_two");

	auto* panel = roomPage().get<RoomUIPreparePanel>();
	// A known uid replaces its entry, and this one says nothing of being ready. So the + is gone
	// until he prepares again.
	panel->AddUser({.uid = mo->uid, .nickname = "Mo again"});  // takes no second seat
	EXPECT_EQ(seats(), "Wisp Marlow* Mo again -");
	EXPECT_EQ(mo->code("prepare", {{"roomNum", room().roomNum}, {"type", 1}}), 200);
	ASSERT_TRUE(wait([&] { return seats() == "Wisp Marlow* Mo again+ -"; }));
	// One of three seats is free: 7 gets it, while 8 and 9 find none and are dropped.
	for (auto uid : {"7", "8", "9"}) panel->AddUser({.uid = uid, .nickname = uid});  // more than there is room for
	EXPECT_EQ(seats(), "Wisp Marlow* Mo again+ 7");
	// The new host takes the * from the old one, who then counts as ready, so he doesn't hold up
	// the start.
	panel->AddUser({.uid = "7", .nickname = "7", .isMaster = 1});
	EXPECT_EQ(seats(), "Wisp Marlow+ Mo again+ 7*") << "one host at a time";
	// 7 exists on this page only. The player has to be host again and 7 gone before the start is
	// pressed.
	panel->UpdateTeamHome(SavedData::s_instance->m_user.m_uid);
	panel->RemoveUser("7");

	roomPage().at<Button>("awaken_dh_jinjiea").click();
	// The servers tell Mo of the match, so the start has gone through for the whole room.
	EXPECT_FALSE(mo->next("match").empty());
}

TEST_F(RoomTest, TheGameEndsWhileAFriendIsBeingInvited) {
	openRoom(1);
	auto& list = roomPage().at<FriendTabControl>("bg_yaoqing");
	list.CreateFriendItems({{.uid = "1", .nickname = "Ida", .status = 1}});
	list.Invite("1");
	// There is no wait after Invite, so its answer is still open when the framework goes. Ida must
	// not count as asked without one.
	resetFramework();
	EXPECT_FALSE(list.isAsked("1"));
}

TEST_F(RoomTest, WhoeverPlaysRightAfterAcceptingGoesWhereHeIsAwaited) {
	auto mo = mate("Mo");
	std::string number = mo->open(1);
	// Accepts and then at once asks for a room of type 29, before the answer to the invitation can
	// be there. The invitation page is made by hand, as no push has opened it.
	auto acceptAndPlay = [&](const std::string& roomNum) {
		auto invitations = std::make_shared<PublicUIInvitePage>();
		UIPage::ShowPage("PublicUIInvitePage", invitations, {});
		UIPage::registered<PublicUIInvitePage>()->Accept({.roomNum = roomNum, .uid = mo->uid, .type = 1});
		UIPage::ShowPage<RoomUIPrepare>(29);
	};
	acceptAndPlay(number);
	// Mo's room wins over the one of type 29: he is host, and the player has the second seat.
	ASSERT_TRUE(wait([&] { return seats() == "Mo* Wisp Marlow -"; }));
	EXPECT_EQ(room().roomNum, number);
	EXPECT_EQ(mo->next("roomInfo")["info"]["nickname"], "Wisp Marlow");

	// A room that is gone doesn't keep him from his own.
	acceptAndPlay("77");
	// Nobody has a room 77, so the wish for type 29 is carried out after all. The number is waited
	// for too, since the page can show him as host before the servers have answered.
	ASSERT_TRUE(wait([&] { return seats() == "Wisp Marlow* - -" && !room().roomNum.empty(); }));
	EXPECT_EQ(room().type, 29);
}

TEST_F(RoomTest, AnInvitedPlayerBecomesHostAndCanStart) {
	auto tansy = mate("Tansy");
	auto number = tansy->open(1);
	// Read once Tansy's room stands, so only the player's coming could raise it. The answer to the
	// invitation already seats him; a request of his own to enter would be one too many.
	int rooms = servers().sockets.requests("area.gloryHandler.enterRoom");
	follow(*tansy, number);
	EXPECT_EQ(seats(), "Tansy* Wisp Marlow -");
	EXPECT_EQ(servers().sockets.requests("area.gloryHandler.enterRoom"), rooms);
	// A guest gets the button for being ready, a host the one for starting.
	EXPECT_TRUE(shown("awaken_dh_zunbei") && !shown("awaken_dh_jinjiea"));

	EXPECT_EQ(tansy->code("leaveRoom", {{"roomNum", number}}), 200);
	// Unlike the places of a match, seats don't close up: the first stays empty, and the player
	// becomes host where he sits. The buttons change with it.
	ASSERT_TRUE(wait([&] { return seats() == "- Wisp Marlow* -" && shown("awaken_dh_jinjiea"); }));
	int searches = servers().sockets.requests("area.gloryHandler.match");
	roomPage().at<Button>("awaken_dh_jinjiea").click();
	EXPECT_TRUE(wait([&] { return servers().sockets.requests("area.gloryHandler.match") > searches; }));
}

TEST_F(RoomTest, TheStageShowsTheRankOfWhoeverStandsThere) {
	auto tansy = mate("Tansy"), mo = mate("Mo");
	SavedData::s_instance->m_user.section = 100;
	change({{"userData", {{"section", 100}}}});
	// The two need different scores, or a mix-up of the ranks wouldn't show.
	for (auto [mage, score] : {std::pair {tansy.get(), 250}, {mo.get(), 400}}) {
		std::lock_guard hold(servers().players.lock);
		servers().players.byUid(mage->uid)->state["userData"]["section"] = score;
	}
	auto number = tansy->open(1);
	follow(*tansy, number);
	ASSERT_EQ(mo->code("invited", {{"roomNum", number}, {"uid", tansy->uid}}), 200);
	ASSERT_TRUE(wait([&] { return seats() == "Tansy* Wisp Marlow Mo"; }));
	settle();
	// A hidden badge gives "", so an old title under it can't pass for a rank.
	auto rank = [&] {
		return shown("ban_roles/xunzhang") ? roomPage().at<RankBadge>("ban_roles/xunzhang").title->text() : "";
	};
	auto tapSeat = [&](size_t seat) {
		tap(*roomPage().at("HeroKuang/panelCommon/team").child(seat), "main_ban_touxiangban_01/ChangeFrameIcon");
	};
	// Before any tap the stage shows the player himself, with his 100 points.
	EXPECT_EQ(rank(), "Candle II");
	// Holds back one answer, the one about Tansy. Mo is tapped in the meantime and his answer
	// overtakes hers; when hers comes at last, it mustn't replace the rank of the one who stands
	// there now.
	server().script("/friendinfo", {.delay = .1, .times = 1});
	tapSeat(0);
	EXPECT_EQ(rank(), "") << "until it is known";
	tapSeat(2);
	settle();
	EXPECT_EQ(rank(), "Lantern III") << "the answer about Tansy came last";
	// Catching up refreshes the pages but must not put another player on the stage.
	UIPage::CatchUpAll();
	settle();
	EXPECT_EQ(rank(), "Lantern III");
	// The one on the stage leaves the room, so it goes back to the player.
	EXPECT_EQ(mo->code("leaveRoom", {{"roomNum", number}}), 200);
	EXPECT_TRUE(wait([&] { return rank() == "Candle II"; }));
}

TEST_F(RoomTest, ShownOutOneIsFreeForTheNextInvitation) {
	auto tansy = mate("Tansy");
	auto number = tansy->open(32);
	std::string own = SavedData::s_instance->m_user.m_uid;
	follow(*tansy, number);
	roomPage().at<Button>("awaken_dh_zunbei").click();
	ASSERT_TRUE(wait([&] { return room().isReady == 1; }));
	// Takes him to the other team: counted from 0 he goes from seat 1 to seat 5, the first of the
	// second five. He stays ready on the way.
	roomPage().at<Button>("HeroKuang/panelCuston/Image_S/Image/Button").click();
	ASSERT_TRUE(wait([&] { return seats() == "Tansy* - - - - Wisp Marlow+ - - - -"; }));

	// With a uid besides the number, the host sends that player out instead of leaving himself.
	EXPECT_EQ(tansy->code("leaveRoom", {{"roomNum", number}, {"uid", own}}), 200);
	ASSERT_TRUE(wait([&] { return isShown("btn_main"); }));
	Object* toast = page().find("toast(Clone)");
	ASSERT_TRUE(toast);
	EXPECT_EQ(toast->at<Text>("bg_toast/tx_toast").text(), codeText(2072));
	// Being ready belonged to the old room; kept, it would go with him into the next one.
	EXPECT_EQ(room().isReady, 0);
	follow(*tansy, number);
	EXPECT_EQ(seats(), "Tansy* Wisp Marlow - - - - - - - -");
	// Seats count from 0, so "1" is where the player sits. The two change places, and Tansy stays
	// host on her new seat.
	roomPage().get<RoomUIPreparePanel>()->Move(tansy->uid, "1");
	EXPECT_EQ(seats(), "Wisp Marlow Tansy* - - - - - - - -");
	// The mark for the own seat has to come along to seat 0.
	EXPECT_TRUE(roomPage().at("HeroKuang/panelCuston/teamA/seat_0/main_ban_touxiangban_01/xuanzhong").isActive());
	EXPECT_EQ(room().isReady, 0);
}

TEST_F(RoomTest, WhoeverComesBackSeesTheRoomAsItIs) {
	auto& client = static_cast<TamberClient&>(*SavedContext::s_client);
	// The line comes first, as ComeBack asks the servers how the room stands now.
	auto comeBack = [&] {
		enter();
		PushListener::ComeBack();
	};
	auto setPatience = [](int ms) { servers().rooms.setPace({.newcomer = 60'000, .friendly = 5, .patience = ms}); };
	setPatience(60'000);  // on a busy machine 0.2 s are soon over
	auto tansy = mate("Tansy"), mo = mate("Mo");
	auto number = tansy->open(32);
	follow(*tansy, number);
	// While he is away Mo comes and Tansy leaves. He gets no news of either, so the seats below
	// can only come from what ComeBack fetches.
	client.disconnect();
	EXPECT_EQ(mo->code("invited", {{"roomNum", number}, {"uid", tansy->uid}}), 200);
	EXPECT_EQ(tansy->code("leaveRoom", {{"roomNum", number}}), 200);
	comeBack();
	EXPECT_TRUE(wait([&] { return seats() == "- Wisp Marlow* Mo - - - - - - -"; })) << seats();

	// Away for too long: his seat is gone, and in the end the room and the search.
	room().isReady = 1;
	// Forgets the earlier news, so the next roomInfo is the one about the player's lost seat.
	mo->told.clear();
	setPatience(50);
	client.disconnect();
	ASSERT_TRUE(wait([&] { return !mo->told["roomInfo"].empty(); }));
	comeBack();
	// Mo has become host meanwhile. The player gets the first free seat, not the second, which he
	// had before.
	EXPECT_TRUE(wait([&] { return seats() == "Wisp Marlow+ - Mo* - - - - - - -"; })) << seats();
	EXPECT_EQ(room().roomNum, number);
	client.disconnect();
	// Mo sends him out and then goes too, so nobody is left in the room. Coming back then gives
	// him a new one of the same type, with himself as host.
	mo->code("leaveRoom", {{"roomNum", number}, {"uid", SavedData::s_instance->m_user.m_uid}});
	mo->code("leaveRoom", {{"roomNum", number}});
	comeBack();
	EXPECT_TRUE(wait([&] { return seats() == "Wisp Marlow* - - - - - - - - -"; })) << seats();
	EXPECT_NE(room().roomNum, number);
	// The servers know of no such search, so coming back must end it and not leave him on a page
	// that waits forever.
	UIPage::ShowPage("RoomUIMatch", 1);
	PushListener::ComeBack();
	EXPECT_TRUE(isShown("btn_main"));
	EXPECT_EQ(room().roomNum, "");
}

TEST_F(RoomTest, WhoeverLeavesWhileTheLineIsDownHasLeft) {
	// Patience is long, so the servers don't free the seat by themselves during the test. Only a
	// leave from the player can do that.
	servers().rooms.setPace({.newcomer = 60'000, .patience = 60'000});
	auto tansy = mate("Tansy");
	follow(*tansy, tansy->open(1));
	static_cast<TamberClient&>(*SavedContext::s_client).disconnect();
	// The request can't go out now, yet the page closes at once. It has to be made up for after
	// the next entry, and Tansy then hears of it.
	roomPage().at<Button>("return_btn").click();
	EXPECT_TRUE(isShown("btn_main"));
	enter();
	EXPECT_TRUE(wait([&] { return tansy->told["roomInfo"].back()["type"] == 3; }))
	    << "or a stranger would take his place";
}

TEST_F(RoomTest, AnAnswerThatSaysNothingOfTheRoomLeavesItAlone) {
	auto tansy = mate("Tansy");
	auto number = tansy->open(1);
	follow(*tansy, number);
	// The first code means success, but the answer names no players; the other two are failures.
	// None of them may empty the seats or take the number away.
	for (int code : {200, 500, 2001}) {
		SCOPED_TRACE(code);
		servers().sockets.handle("area.gloryHandler.invited", [code](auto&) { return JsonObject {{"code", code}}; });
		PushListener::ComeBack();
		// He starts out not ready, so the three rounds expect 1, 0 and 1.
		int ready = !room().isReady;
		auto& button = roomPage().at<Button>("awaken_dh_zunbei");
		button.click();  // its answer comes behind the other one, and behind the news for all
		ASSERT_TRUE(wait([&] {
			return button.isInteractable() && room().isReady == ready &&
			       seats() == (ready ? "Tansy* Wisp Marlow+ -" : "Tansy* Wisp Marlow -");
		})) << seats();
		EXPECT_EQ(room().roomNum, number);
	}
}

TEST_F(RoomTest, ALateAnswerBringsNoRoomBack) {
	// Keeps the answer to enterRoom away for 100 ms, long enough to leave the page before it
	// comes.
	servers().sockets.fail("area.gloryHandler.enterRoom", {.delayMs = 100, .times = 1});
	UIPage::ShowPage<RoomUIPrepare>(30);
	roomPage().at<Button>("return_btn").click();
	EXPECT_TRUE(isShown("btn_main"));
	int left = servers().sockets.requests("area.gloryHandler.leaveRoom");
	// The servers have opened a room that he no longer wants, so a leave has to follow, and the
	// number must not get into room().
	ASSERT_TRUE(wait([&] { return servers().sockets.requests("area.gloryHandler.leaveRoom") > left; }));
	EXPECT_EQ(room().roomNum, "");

	// Shown again without data it goes on with the room there is.
	openRoom(30);
	auto number = room().roomNum;
	UIPage::ShowPage("PublicUINotice", "A word");
	UIPage::ShowPage<MainUIPage>();
	// No type is given here; the room of type 30 has to stay, with its number and six seats, and
	// no new one may be opened.
	UIPage::ShowPage<RoomUIPrepare>();
	app->run(0.1);
	EXPECT_EQ(room().roomNum, number);
	EXPECT_EQ(seats(), "Wisp Marlow* - - - - -");
}

TEST_F(RoomTest, ProtectionIsOnlyShownWhenTheServerAgrees) {
	auto& user = SavedData::s_instance->m_user;
	openRoom(1);
	const std::string on = "duanweibaohu/btn_kaiguan_on", off = "duanweibaohu/btn_kaiguan_off";
	EXPECT_TRUE(shown(off));
	server().script("/protect", {.answer = {{"code", 500}}, .times = 1});
	// The switch turns at once, before the answer, and goes back when the servers refuse.
	roomPage().at<Button>(off + "/btn").click();
	EXPECT_TRUE(shown(on));
	EXPECT_TRUE(wait([&] { return shown(off); })) << "refused";
	// The refusal was scripted for one time, so this request gets the real answer, and the switch
	// stays on.
	roomPage().at<Button>(off + "/btn").click();
	EXPECT_TRUE(wait([&] { return user.isProtection == 2; }));
	EXPECT_TRUE(shown(on));

	// Without a card the first start offers one, and goes on in any case.
	user.ProtectionCard = 0;
	user.isStartGame = false;
	int searches = servers().sockets.requests("area.gloryHandler.match");
	roomPage().at<Button>("awaken_dh_jinjiea").click();
	Object& sale = canvas.at("PopupRoot/StoreUIFast(Clone)");
	ASSERT_TRUE(sale.isActiveInTree());
	save("room_protection");
	// One step up makes two cards, which is the number that the wait below expects.
	sale.at<Button>("ban/btn_huakuai/btn_jia").click();
	sale.at<Button>("ban/btn_goumai").click();
	ASSERT_TRUE(wait([&] { return user.ProtectionCard == 2; }));
	EXPECT_FALSE(sale.isActive());
	// Buying goes on to the search by itself; the start button isn't pressed a second time.
	EXPECT_TRUE(wait([&] { return servers().sockets.requests("area.gloryHandler.match") > searches; }));
}

TEST_F(RoomTest, OutfitsCardsAndHelp) {
	openRoom(1);
	roomPage().at<Button>("btn_huanfu").click();
	Object& outfits = roomPage().at("HeroUIhuanfu(Clone)");
	ASSERT_TRUE(wait([&] { return outfits.isActiveInTree(); }));
	save("room_outfits");
	outfits.at<Button>("return_btn").click();

	auto* panel = roomPage().get<RoomUIPreparePanel>();
	// Takes the first free seat, child 1, beside the player as host.
	panel->AddUser({.uid = "9003", .nickname = "Ida Crumpet", .head = 8, .headframe = 4, .skin = 7, .pet = 26});
	TeamItem* seat = roomPage().at("HeroKuang/panelCommon/team").child(1)->get<TeamItem>();
	Object& buttons = seat->object().at("main_ban_touxiangban_01");
	buttons.at<Button>("ChangeFrameIcon").click();
	EXPECT_TRUE(buttons.at("ban_01").isActive() && buttons.at("ban_02").isActive());
	save("room_member");
	buttons.at<Button>("ban_01").click();
	const std::string card = "RoomUIInfo/";
	// The count reads "0" until the answer about this player is there, so another number shows
	// that the card has been filled.
	EXPECT_TRUE(wait([&] { return roomPage().at<Text>(card + "kill_group/kill_3/tx_count").text() != "0"; }));
	save("room_card");
	roomPage().at<Button>(card + "btn_goumai").click();
	// Closes the card, so the next click reaches the seat. That second click on the frame hides
	// the buttons which the first had shown.
	roomPage().at<Button>(card + "common_ban_heimu").click();
	buttons.at<Button>("ChangeFrameIcon").click();
	EXPECT_FALSE(buttons.at("ban_01").isActive());

	roomPage().at<Button>("btn_help").click();
	Object& help = roomPage().at("fight(Clone)");
	// Two of the children aren't pages. With five children there would be three pages and three
	// clicks, and help stays open until the last of them.
	for (size_t pages = help.childCount() - 2; pages > 0; --pages) {
		EXPECT_TRUE(help.isActive());
		save("room_help_" + std::to_string(pages));
		help.at<Button>("button").click();
	}
	EXPECT_FALSE(help.isActive());
	EXPECT_THAT(errors, testing::IsEmpty());
}

}  // namespace
