/*
 * Opens the pages from which a match is started and checks what they show, which kind of match
 * begins and what happens when someone turns back or an answer comes late. A test writes level,
 * gold or entries used straight into the saved data or the server's players, shows a page and
 * clicks its buttons. What needs the server's answer is awaited with wait, while a check made
 * right after a click sees the state before that answer.
 */
#include <gmock/gmock.h>

#include "rooms/public_ui_invite_page.h"
#include "rooms/vs_cpu.h"
#include "tests/rooms/room_fixture.h"

namespace {

class LobbiesTest : public RoomTest {
protected:
	// A page's registered name and the name of its object differ, so both are given; the object is
	// the clone under Home.
	Object& open(std::string_view page, std::string_view look, PageData data = {}) {
		UIPage::ShowPage(page, std::move(data));
		app->run(0.1);
		return canvas.at("Home").at(std::string(look) + "(Clone)");
	}
	bool isMatching() {
		return canvas.find("Home/RoomUIMatch(Clone)") && canvas.at("Home/RoomUIMatch(Clone)").isActiveInTree();
	}
	void leaveMatch() {
		canvas.at<Button>("Home/RoomUIMatch(Clone)/Image").click();
		ASSERT_TRUE(wait([&] { return isShown("btn_main"); }));
	}
	std::string top() { return UIPage::currentPageNodes().back()->name; }
};

TEST_F(LobbiesTest, EntriesAreFreeAtFirstThenCostMoreEachTime) {
	struct {
		std::string_view page, look;
		int type;
		std::vector<std::string> costs;
	} modes[] = {{"MagicGhostCabin", "RoomUIYishidechuancang", 4, {"2/2", "1/2", "Price: 40", "Price: 120"}},
	             {"MagicWatchmaMode", "RoomUIMofashouwangzhe", 33, {"3/3", "2/3", "1/3", "Price: 50"}}};
	// With 40 gold the third entry of the first mode is just affordable, while the last prices,
	// 120 and 50, are too much.
	change({{"userData", {{"gold", 40}}}});
	for (auto& mode : modes) {
		SCOPED_TRACE(mode.page);
		for (int entries = 0; auto& cost : mode.costs) {
			{
				// Sets the entries used before the page opens: 0, 1, 2 and 3 match the columns of
				// costs, so in the first mode 2 gives Price: 40.
				std::lock_guard hold(servers().players.lock);
				servers()
				    .players.byUid(SavedData::s_instance->m_user.m_uid)
				    ->today("entries")[std::to_string(mode.type)] = entries++;
			}
			Object& lobby = open(mode.page, mode.look, mode.type);
			bool isFree = cost.find('/') != cost.npos;
			std::string_view shown = isFree ? "text_tips/text_xiankuang" : "text_tips_jinbi";
			ASSERT_TRUE(wait([&] { return lobby.at(shown).isActiveInTree() && lobby.at<Text>(shown).text() == cost; }))
			    << cost;
			EXPECT_EQ(room().type, 0) << "a look changes nothing";
			if (cost == mode.costs[0] || cost == mode.costs[3]) save(std::string(mode.page) + (isFree ? "" : "_paid"));
			auto& start = lobby.at<Button>("awaken_dh_jinjiea/btn_kaishi");
			start.click();
			if (cost == mode.costs[3]) {  // more than he has
				// Waits until start can be clicked again, so that the missing match page is taken
				// as a refusal and not as an answer still on its way.
				ASSERT_TRUE(wait([&] { return start.isInteractable(); }));
				EXPECT_FALSE(isMatching());
				continue;
			}
			ASSERT_TRUE(wait([&] { return isMatching(); }));
			EXPECT_EQ(room().type, mode.type);
			leaveMatch();
		}
	}
	EXPECT_THAT(errors, testing::IsEmpty());
}

TEST_F(LobbiesTest, WhoTurnsBackAtOnceStaysInTheLobby) {
	Object& cabin = open("MagicGhostCabin", "RoomUIYishidechuancang", 4);
	// Counted before the taps, so that a rise shows the match being left although he turned back
	// without waiting for it.
	int left = servers().sockets.requests("area.gloryHandler.leaveMatchRoom");
	tap(cabin, "awaken_dh_jinjiea/btn_kaishi");
	tap(cabin, "return_btn");
	EXPECT_TRUE(wait([&] { return servers().sockets.requests("area.gloryHandler.leaveMatchRoom") > left; }));
	EXPECT_EQ(top(), "MainUIPage");
}

TEST_F(LobbiesTest, AnotherLineupAndOutfitAreShownOnceTheServerAgrees) {
	Object& lobby = open("MagicWatchmaMode", "RoomUIMofashouwangzhe");
	SavedData::s_instance->lineupDatas = {{.id = 1, .sid = 1, .flag = 1}, {.id = 2, .sid = 2}};
	lobby.at<Button>("kuaijiezhenrong/btn_two/off").click();
	// No frame has run since the click, so the new lineup isn't marked yet; the mark comes with
	// the server's answer.
	EXPECT_FALSE(lobby.at("kuaijiezhenrong/btn_two/on").isActive());
	EXPECT_TRUE(wait([&] { return lobby.at("kuaijiezhenrong/btn_two/on").isActive(); }));
	SavedData::s_instance->m_user.m_level = 4;
	// The level was written straight into the saved data, so the bar is refreshed by hand before
	// its lock is clicked.
	lobby.at<LineupBar>("kuaijiezhenrong").Refresh();
	lobby.at<Button>("kuaijiezhenrong/btn_two/suo").click();
	EXPECT_EQ(lobby.at<Text>("toast(Clone)/bg_toast/tx_toast").text(), opensAtLevel(5));
	lobby.at<Button>("btn_huanfu").click();
	EXPECT_TRUE(wait([&] { return lobby.at("HeroUIhuanfu(Clone)").isActiveInTree(); }));
	lobby.at<Button>("HeroUIhuanfu(Clone)/return_btn").click();
	lobby.at<Button>("return_btn").click();
	EXPECT_EQ(top(), "MainUIPage");
}

TEST_F(LobbiesTest, TheMarkedModeIsTheOneThatStarts) {
	SavedData::s_instance->m_user.m_level = 4;
	Object& page = open("BeginGameBtn", "HeroUIChange");
	save("modes");
	EXPECT_FALSE(page.at<Button>("btn_xunlianchang").isInteractable());
	SavedData::s_instance->m_user.m_level = 5;
	// An empty button means that nothing is chosen. That row follows one that chose kind 5 and
	// still expects 1, so opening the page again must have put the mark back.
	struct {
		std::string_view button, opens;
		int type;
	} cases[] = {{"btn_kuanghuanshenyan", "RoomUIPrepare", 5},
	             {"", "RoomUIPrepare", 1},
	             {"btn_xunlianchang", "MagicWatchmaMode", 33}};
	for (auto& mode : cases) {
		SCOPED_TRACE(mode.type);
		open("BeginGameBtn", "HeroUIChange");
		EXPECT_TRUE(page.at("btn_mofaliansai/xuanzhong").isActive());
		if (!mode.button.empty()) page.at<Button>(mode.button).click();
		page.at<Button>("btn_kaishi").click();
		EXPECT_EQ(top(), mode.opens);
		EXPECT_EQ(UIPage::currentPageNodes().back()->data().number(), mode.type);
	}
}

TEST_F(LobbiesTest, FriendsChooseTheSizeAndLonersTheDifficulty) {
	Object& sizes = page().at("RoomUIDaodanguiA");
	sizes.setActive(true);
	UIPage::ShowPage<MainUIPage>();
	EXPECT_FALSE(sizes.isActive()) << "a friend's room was between";
	sizes.setActive(true);
	save("sizes");
	sizes.at<Button>("btn_mofaxunlian").click();
	EXPECT_EQ(room().type, 31);
	EXPECT_FALSE(sizes.isActive());

	auto* chooser = ResourceMgr::Instance().CreateGameObject(
	    "NoHotFix/privateRes/Prefabs/RoomUI/RoomUITrainingDifficultyChoice", roomPage());
	ASSERT_TRUE(chooser && chooser->get<VSCPU>());
	save("difficulty");
	chooser->at<Button>("btn_hard").click();
	EXPECT_EQ(room().type, 2);
	EXPECT_TRUE(wait([&] { return isMatching(); }));
}

TEST_F(LobbiesTest, LateAnswersFindNobodyButWhoeverFollowsAFriend) {
	auto leaveLobby = [&] {
		for (auto pages : {"Home", "FixedRoot"}) canvas.at(pages).destroyChildren();
	};
	struct {
		std::string_view page;
		std::string route;
	} asked[] = {{"MagicGhostCabin", "area.gloryHandler.ghost"}, {"RoomUIPrepare", "area.gloryHandler.enterRoom"}};
	for (auto& [page, route] : asked) {
		// Fails twice: for the page's own request and for the one sent after it below. Both are
		// delayed by 20 ms, so once the second is answered, the page's answer has come too, with
		// its objects already destroyed.
		servers().sockets.fail(route, {.delayMs = 20, .times = 2});
		UIPage::ShowPage(page, 4);
		leaveLobby();
		bool isLast = false;
		auto& client = static_cast<TamberClient&>(*SavedContext::s_client);
		client.request(route, [&](auto&) { isLast = true; });
		ASSERT_TRUE(wait([&] { return isLast; })) << page;
	}

	auto mo = mate("Mo");
	std::string number = mo->open(1);
	UIPage::ShowPage<PublicUIInvitePage>();
	UIPage::registered<PublicUIInvitePage>()->Accept({.roomNum = number, .uid = mo->uid, .type = 1});
	leaveLobby();
	// The page is gone, but the server has seated him, so the room number is still taken over.
	EXPECT_TRUE(wait([&] { return room().roomNum == number; })) << "he sits there already";
	EXPECT_THAT(errors, testing::IsEmpty());
}

TEST_F(LobbiesTest, AnInvitationCoversATitleAtMost) {
	open("MagicGhostCabin", "RoomUIYishidechuancang", 4);
	ListenDataContent::inviteList.push({.roomNum = "9", .uid = "8", .nickname = "Nell"});
	app->run(.1);
	save("invitation_over_title");
	Object& list = canvas.at("FixedRoot/invite_panel(Clone)/list");
	// A negative x beside the lobby and a positive one on the main page: the same list moves as
	// the page beneath it changes.
	EXPECT_LT(list.localPosition().x, -300);
	UIPage::ShowPage("MainUIPage");
	app->run(.1);
	EXPECT_GT(list.localPosition().x, 0);
}

}  // namespace
