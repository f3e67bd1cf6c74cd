/*
 * Plays the game servers' side by hand: the screen's requests collect in client().asked, and a
 * test answers them, answers late or drops them, then reads the texts and panels. Pushed news goes
 * the other way, through the queues of Match, and is taken up in the next frames. As most checks
 * look at the newest request, they have to follow directly on what caused it.
 */
#include <gmock/gmock.h>

#include "framework/scene_switch.h"
#include "tests/hud/hud_fixture.h"

// What the screen asks the game servers, and what becomes of it when they are silent.

namespace {

struct HudServerTest : HudTest {
	// The countdowns are checked to the second, so time has to follow the frames that a test runs
	// and not the speed of the machine. The destructor gives the system's clock back for the tests
	// that follow.
	HudServerTest() { Clock::useManual(1'800'000'000'000); }
	~HudServerTest() override { Clock::useSystem(); }
};

TEST_F(HudServerTest, TheClockEndsTheMatch) {
	join(own, "Wisp", 1, 0);
	// After the .4 seconds below 60.1 are left and the clock says 01:00, so it rounds down.
	open(RoomType::League, {{"endTime", TimeUtils::GetServerTime() + 60'500}});
	run(.4);
	EXPECT_EQ(text("bg_time/tx_time"), "01:00");
	EXPECT_EQ(text("bg_time/JiShi"), textOf("TenConDown_27"));
	// The 720 readings are a sixtieth of a second apart. The first still sees the old text, and
	// the last comes after 719 frames, about 11.983 seconds, just before the end at 11.99; so "0"
	// is the last text collected.
	SavedData::s_instance->room.endTime = TimeUtils::GetServerTime() + 11'990;
	std::vector<std::string> said;
	for (int frame = 0; frame < 12 * 60; ++frame, run(1 / 60.))
		if (auto now = text("bg_time/JiShi"); said.empty() || said.back() != now) said.push_back(now);
	EXPECT_THAT(said, testing::ElementsAre(textOf("TenConDown_27"), textOf("TenConDown_32"), "10", "9", "8", "7", "6",
	                                       "5", "4", "3", "2", "1", "0"));
	run(2.1);
	EXPECT_EQ(text("bg_time/tx_time"), "00:00");
	auto& request = client().asked.back();
	ASSERT_EQ(request.route, "area.gloryHandler.reward");
	EXPECT_EQ(request.message["roomNum"], "123456");
	// Here the code is a string, the reward is JSON within a string, and its userList is once more
	// a string of JSON. The tests below send a number and a plain object instead; both forms have
	// to be understood.
	request.answer({{"code", "200"}, {"reward", R"({"userList": "[{\"uid\": \"me\", \"gRanking\": 1}]"})"}});
	run(.3);
	EXPECT_FALSE(Match::isGame);
	ASSERT_TRUE(Match::result);
	EXPECT_EQ(Match::result->userList.at(0).gRanking, 1);
	EXPECT_TRUE(isShown("result_group_rank"));
}

TEST_F(HudServerTest, WithoutAResultThePlayerIsToldSo) {
	join(own, "Wisp", 1, 0);
	// One millisecond after the epoch is long past, so the match is over as soon as it opens.
	open(RoomType::League, {{"endTime", 1}});
	run(3.5);
	Object* page = game->uiPanel->find("DisconnectedUIPage(Clone)");
	ASSERT_TRUE(page);
	std::pair<int, int> way;
	SceneSwitch::Load = [&](int from, int to) { way = {from, to}; };
	page->at<Button>("content/btn_cancel").click();
	SceneSwitch::Load = nullptr;
	EXPECT_EQ(way, std::pair(int(SceneSwitch::Game), int(SceneSwitch::Login))) << "and can leave";
}

TEST_F(HudServerTest, ALateResultTakesTheBadNewsAway) {
	join(own, "Wisp", 1, 0);
	open(RoomType::League, {{"endTime", 1}});
	run(3.5);
	ASSERT_TRUE(game->uiPanel->find("DisconnectedUIPage(Clone)"));
	// Even an empty list of users counts as a result: the page goes and the reward can be taken.
	client().asked.back().answer({{"code", 200}, {"reward", {{"userList", "[]"}}}});
	run(.2);
	EXPECT_FALSE(game->uiPanel->find("DisconnectedUIPage(Clone)"));
	EXPECT_FALSE(Match::isConntctIng);
	EXPECT_TRUE(isShown("result_group_rank/btn_reward"));
}

TEST_F(HudServerTest, TheResultWaitsForTheNextConnection) {
	join(own, "Wisp", 1, 0);
	// While this flag is set the request for the result is held back, here for four seconds; once
	// it is cleared, the request goes out within a tenth of a second.
	Match::isConntctIng = true;
	open(RoomType::League, {{"endTime", 1}});
	run(4);
	auto hasAsked = [&] {
		return !client().asked.empty() && client().asked.back().route == "area.gloryHandler.reward";
	};
	EXPECT_FALSE(hasAsked());
	Match::isConntctIng = false;
	run(.1);
	ASSERT_TRUE(hasAsked());
	client().asked.clear();  // that one drops, too
	// Without an answer the screen asks again within 2.2 seconds, sooner than the 3.5 after which
	// the tests above find the page about the lost connection.
	run(2.2);
	ASSERT_TRUE(hasAsked());
	client().asked.back().answer({{"code", 200}, {"reward", {{"userList", "[]"}}}});
	run(.3);
	EXPECT_TRUE(Match::isResult || Match::isReceiveResult);
	EXPECT_FALSE(game->uiPanel->find("DisconnectedUIPage(Clone)"));
}

TEST_F(HudServerTest, TheFallenLearnWhoItWas) {
	join(own, "Wisp", 1, 0);
	open(RoomType::League);
	ui->Death();
	EXPECT_TRUE(isShown("bg_death"));
	ASSERT_EQ(client().asked.back().route, "area.playHandler.dead");
	// After the tenth of a second below 2.4 seconds are left and the button says 3: unlike the
	// match clock, this one rounds up.
	client().asked.back().answer({{"code", 200},
	                              {"reviveTime", TimeUtils::GetServerTime() + 2500},
	                              {"info",
	                               {{{"type", 1}, {"nickname", "Nell"}, {"kill", 5}},
	                                {{"type", 2}, {"nickname", "<color=#00FF00>Sable"}, {"kill", 2}}}}});
	run(.1);
	EXPECT_EQ(text("bg_death/bg_bestplayer/tx_userdata/tx_name"), "Nell");
	EXPECT_EQ(text("bg_death/btn_relive/tx_info"), "Up in 3");
	EXPECT_EQ(text("bg_death/bg_killer/tx_userdata/tx_kill"), "2");
	// The carriage return behind the "<" splits the tag, so a player's name can't colour the
	// message.
	EXPECT_THAT(text("bg_death/tx_message/Text"), testing::HasSubstr("<\rcolor=#00FF00>Sable"));
	size_t asked = client().asked.size();
	ui->Death();
	EXPECT_EQ(client().asked.size(), asked) << "it is open";
	click("bg_death/btn_relive");
	EXPECT_FALSE(client().take(KeyNum::Revive).empty());
	ui->Revive();
	EXPECT_FALSE(isShown("bg_death"));
	// Until the new answer is there, the killer of the last death must not be shown.
	ui->Death();
	EXPECT_FALSE(isShown("bg_death/bg_killer") || isShown("bg_death/tx_message")) << "it may be somebody else's turn";
}

TEST_F(HudServerTest, AKnackIsChosenByWhatWasOffered) {
	join(own, "Wisp", 1, 0, {{"level", 5}});
	open(RoomType::League);
	auto tell = [&](PassiveSkillID news) {
		Match::passiveList.push(news);
		step();
	};
	// Zero stands for no offer: three zeros open nothing, and a single one leaves its button dead.
	auto offers = [](int first, int second, int third) { return PassiveSkillID {{}, first, second, third}; };
	tell(offers(0, 0, 0));
	EXPECT_FALSE(isShown("ban_upgrade/Upgrading_Passive_Skills"));
	tell(offers(4, 0, 7));
	EXPECT_FALSE(screenUI->at<Button>("ban_upgrade/Upgrading_Passive_Skills/img_quan_02").isInteractable());
	click("ban_upgrade/Upgrading_Passive_Skills/img_quan_03");
	EXPECT_FALSE(isShown("ban_upgrade/Upgrading_Passive_Skills"));
	// What is sent is the number that was offered, 7, and not the place of the button, 3.
	EXPECT_EQ(client().take(KeyNum::Passive).back(), 7);

	int reach = Match::realMagnetRang;
	// Number 1 is granted twice and adds its reach each time, while 4 and 7 leave the reach as it
	// is.
	for (int granted : {1, 4, 7, 1}) tell({{}, 0, 0, 0, granted});
	EXPECT_TRUE(isShown("ban_upgrade/viewban/lvl8's_skills/skill"));
	int longArms = std::atoi(GlobalConfigureTable::PassiveDic.find(1)->num.c_str());
	EXPECT_EQ(Match::realMagnetRang, reach + 2 * longArms) << "a fourth has no place, but counts";
}

TEST_F(HudServerTest, QuickWords) {
	join(own, "Wisp", 1, 0);
	join(2, "Nell", 1, 0);
	open(RoomType::League);
	click("btn_chat");
	EXPECT_TRUE(isShown("ban_kuaijieliaotian"));
	click("ban_kuaijieliaotian/btn_quanchang/ban");
	click("ban_kuaijieliaotian/ban_two");
	EXPECT_FALSE(isShown("ban_kuaijieliaotian"));
	auto& line = client().asked.back();
	ASSERT_EQ(line.route, "area.gloryHandler.send");
	// The ending tells who is meant: the button tapped first makes it T. On arrival the ending is
	// cut off and decides the colour of the bubble.
	EXPECT_EQ(line.message["content"], GlobalConfigureTable::ShortCutDic.find(2)->text3 + ";T");
	EXPECT_EQ(line.message["type"], 4);
	auto& chat = screenUI->at<Button>("btn_chat");
	// The chat button stays blocked for more than three seconds after a message, and is free again
	// by 3.4.
	run(3);
	EXPECT_FALSE(chat.isInteractable());
	run(.4);
	EXPECT_TRUE(chat.isInteractable());

	Object& bubbles = screenUI->at("chat");
	for (auto content : {"Run;F", "Run;T"}) Match::chatMsgList.push({"2", "<color=#FF0000>Nell", content});
	step(3);
	// One child is there from the start and outlasts the bubbles, so two messages make three.
	ASSERT_EQ(bubbles.childCount(), 3u);
	EXPECT_EQ(bubbles.child(2)->at<Text>("ban/text").text(), "<color=#FF0000>Nell: Run");
	EXPECT_NE(bubbles.child(2)->at<Text>("ban/text").color(), bubbles.child(1)->at<Text>("ban/text").color());
	run(4);
	EXPECT_EQ(bubbles.childCount(), 1u);
}

}  // namespace
