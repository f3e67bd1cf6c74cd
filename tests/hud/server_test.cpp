#include <gmock/gmock.h>

#include "tests/hud/hud_fixture.h"

// What the screen asks the game servers, and what becomes of it when they are silent.

namespace {

class HudServerTest : public HudTest {
protected:
	HudServerTest() {
		servers.onGame([this](const std::string&, std::string_view actions) {
			std::lock_guard hold(lock);
			sent += actions;
		});
	}
	std::string actions() {
		std::lock_guard hold(lock);
		return sent;
	}
	std::mutex lock;
	std::string sent;
};

TEST_F(HudServerTest, TheClockEndsTheMatch) {
	join(own, "Wisp", 1, 0);
	auto& room = SavedData::s_instance->room;
	room.endTime = TimeUtils::GetServerTime() + 60'500;
	open(RoomType::League);
	EXPECT_EQ(text("bg_time/tx_time"), "01:00");
	EXPECT_EQ(text("bg_time/JiShi"), textOf("TenConDown_27"));
	connect();
	servers.handle("area.gloryHandler.reward", [](auto&) {
		return JsonObject {{"code", "200"}, {"reward", R"({"userList": "[{\"uid\": \"me\", \"gRanking\": 1}]"})"}};
	});
	room.endTime = TimeUtils::GetServerTime();
	app.run(1.2);
	EXPECT_EQ(text("bg_time/tx_time"), "00:00");
	app.run(1.05);
	EXPECT_TRUE(waitFor([&] { return Match::isReceiveResult; }));
	EXPECT_FALSE(Match::isGame);
	EXPECT_EQ(Match::result->userList.at(0).gRanking, 1);
	app.step(.01);
	EXPECT_TRUE(isShown("result_group_rank"));
	EXPECT_EQ(servers.lastMessage("area.gloryHandler.reward")["roomNum"], "7");
}

TEST_F(HudServerTest, WithoutAResultThePlayerIsToldSo) {
	join(own, "Wisp", 1, 0);
	SavedData::s_instance->room.endTime = 1;
	open(RoomType::League);
	connect();
	servers.fail("area.gloryHandler.reward", {.silent = true});
	app.run(3.5);
	EXPECT_TRUE(game->uiPanel->find("DisconnectedUIPage(Clone)"));
	Match::isConntctIng = false;
}

TEST_F(HudServerTest, TheFallenLearnWhoItWas) {
	auto& me = join(own, "Wisp", 1, 0);
	open(RoomType::League);
	connect();
	servers.handle("area.playHandler.dead", [](auto&) {
		return JsonObject {{"code", 200}, {"info", {{{"type", 1}, {"nickname", "Nell"}, {"kill", 5}},
		                                            {{"type", 2}, {"nickname", "<color=#00FF00>Sable"}, {"kill", 2}}}}};
	});
	ui->Death();
	EXPECT_TRUE(isShown("bg_death"));
	ASSERT_TRUE(waitFor([&] { return isShown("bg_death/bg_killer"); }));
	EXPECT_EQ(text("bg_death/bg_bestplayer/tx_userdata/tx_name"), "Nell");
	EXPECT_EQ(text("bg_death/bg_killer/tx_userdata/tx_kill"), "2");
	EXPECT_THAT(text("bg_death/tx_message/Text"), testing::HasSubstr("<\rcolor=#00FF00>Sable"));
	int asked = servers.requests("area.playHandler.dead");
	ui->Death();
	EXPECT_TRUE(waitFor([&] { return screenUI->at<Button>("bg_death/btn_relive").click(), !actions().empty(); }));
	EXPECT_EQ(servers.requests("area.playHandler.dead"), asked);
	me.hp = 100;
	ui->Revive();
	EXPECT_FALSE(isShown("bg_death"));
}

TEST_F(HudServerTest, AKnackIsChosenByWhatWasOffered) {
	auto& me = join(own, "Wisp", 1, 0);
	me.level = 5;
	open(RoomType::League);
	connect();
	Match::passiveList.push({0, 0, 0, 0, 0});
	app.step(.01);
	EXPECT_FALSE(isShown("ban_upgrade/Upgrading_Passive_Skills"));
	Match::passiveList.push({0, 4, 0, 7, 0});
	app.step(.01);
	EXPECT_FALSE(screenUI->at<Button>("ban_upgrade/Upgrading_Passive_Skills/img_quan_02").isInteractable());
	screenUI->at<Button>("ban_upgrade/Upgrading_Passive_Skills/img_quan_03").click();
	EXPECT_FALSE(isShown("ban_upgrade/Upgrading_Passive_Skills"));
	ASSERT_TRUE(waitFor([&] { return !actions().empty(); }));
	EXPECT_EQ(actions().back(), 7);

	int reach = Match::realMagnetRang;
	for (int granted : {1, 4, 7, 1}) Match::passiveList.push({0, 0, 0, 0, granted});
	app.run(.2);
	EXPECT_TRUE(isShown("ban_upgrade/viewban/lvl8's_skills/skill"));
	int longArms = std::atoi(GlobalConfigureTable::PassiveDic.find(1)->num.c_str());
	EXPECT_EQ(Match::realMagnetRang, reach + 2 * longArms) << "a fourth has no place, but counts";
}

TEST_F(HudServerTest, QuickWords) {
	join(own, "Wisp", 1, 0);
	open(RoomType::League);
	connect();
	Button& chat = screenUI->at<Button>("btn_chat");
	chat.click();
	EXPECT_TRUE(isShown("ban_kuaijieliaotian"));
	screenUI->at<Button>("ban_kuaijieliaotian/btn_quanchang/ban").click();
	screenUI->at<Button>("ban_kuaijieliaotian/ban_two").click();
	EXPECT_FALSE(isShown("ban_kuaijieliaotian"));
	ASSERT_TRUE(waitFor([&] { return servers.requests("area.gloryHandler.send") == 1; }));
	auto line = servers.lastMessage("area.gloryHandler.send");
	EXPECT_EQ(line["content"], GlobalConfigureTable::ShortCutDic.find(2)->text3 + ";T");
	EXPECT_EQ(line["type"], 4);
	app.run(3);
	EXPECT_FALSE(chat.isInteractable());
	app.run(.4);
	EXPECT_TRUE(chat.isInteractable());

	Object& bubbles = screenUI->at("chat");
	for (auto content : {"Run;F", "Run;T"}) Match::chatMsgList.push({"2", "<color=#FF0000>Nell", content});
	app.run(.1);
	ASSERT_EQ(bubbles.childCount(), 3u);
	EXPECT_EQ(bubbles.child(2)->at<Text>("ban/text").text(), "<color=#FF0000>Nell: Run");
	EXPECT_NE(bubbles.child(2)->at<Text>("ban/text").color(), bubbles.child(1)->at<Text>("ban/text").color());
	app.run(4);
	EXPECT_EQ(bubbles.childCount(), 1u);
}

}  // namespace
