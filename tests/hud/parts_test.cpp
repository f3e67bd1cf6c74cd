/*
 * Checks the parts of the battle screen one by one: ranking, kill banners, small map, combo
 * counter, spell button, joystick, keys, task and the screen of the watch mode. Most tests change
 * the shared match data or a player's fields, let the game run for a moment and read the screen,
 * since many parts catch up with the data over time. Input goes through screen as fingers or keys,
 * and what it causes is read from the messages the client would send.
 */
#include <gmock/gmock.h>

#include "hud/kill_notice_controller.h"
#include "hud/target_controller.h"
#include "match/joy_control.h"
#include "tests/hud/hud_fixture.h"

namespace {

TEST_F(HudTest, TheBoardShowsNineAndWhereThePlayerStands) {
	// Eleven players from 1000 points down to 500 in steps of 50. With Twin ahead of them, the
	// ninth row holds number 7, and Wisp with 10 points is the last of thirteen.
	for (int i = 0; i < 11; ++i) join(2000 + i, fmt::format("<color=#FF0000>{}", i), 2, 1000 - i * 50);
	join(own, "Wisp", 1, 10);
	join(2020, "Twin", 1, 1000, {{"kill", 4}});  // as many points as the first, but more kills
	open(RoomType::League);
	run(1.5);
	EXPECT_EQ(text("bg_rank/item_0/tx_name"), "Twin");
	EXPECT_EQ(text("bg_rank/item_8/tx_name"), "<color=#FF0000>7");
	EXPECT_EQ(text("bg_rank/item_self/tx_rank"), "13");
	EXPECT_EQ(text("bg_rank/item_self/tx_score"), "10");
	EXPECT_EQ(Match::strongUid, "2020");

	me().score = 5000;
	run(1.5);
	// With three players left, the rows from item_3 on must be hidden and not keep their old
	// names.
	Match::players.resize(3);
	run(1);
	EXPECT_EQ(Match::strongUid, "me");
	EXPECT_EQ(text("bg_rank/item_self/tx_score"), "5000") << "it has run there by now";
	EXPECT_FALSE(isShown("bg_rank/item_3"));

	for (auto& player : Match::players) player->score = 0;
	run(1);
	EXPECT_EQ(Match::strongUid, "");
}

TEST_F(HudTest, KillBannersComeOneAfterTheOther) {
	join(own, "Wisp", 1, 0);
	open(RoomType::League);
	Object& feed = screenUI->at("broadcast");
	// The feed holds its templates as children too, so they are counted first and subtracted from
	// each later count.
	size_t templates = feed.childCount();
	auto banners = [&] { return feed.childCount() - templates; };
	Match::gameInitOver = false;
	for (int title : {0, 3, 0}) Match::noticeList.push({"Nell", "Wisp", 2, 1, float(title)});
	run(.1);
	EXPECT_EQ(banners(), 0u) << "the map isn't there yet";
	Match::gameInitOver = true;
	run(.2);
	EXPECT_EQ(banners(), 1u);
	EXPECT_EQ(feed.child(templates)->name(), "fight(Clone)");
	ui->BossNotice();
	EXPECT_EQ(banners(), 2u);
	run(1.1);
	EXPECT_EQ(feed.child(feed.childCount() - 1)->name(), "item2(Clone)");

	// On a machine so slow that a banner is gone before its time, the next one comes all the same.
	for (int frame = 0; frame < 200; ++frame) app->step(.3);
	EXPECT_TRUE(Match::noticeList.empty());
	EXPECT_EQ(banners(), 0u);
	EXPECT_TRUE(Match::nextNotice);
}

TEST_F(HudTest, TheMapFollowsItsPeople) {
	join(own, "Wisp", 1, 0, {{"x", 100'000}, {"y", 0}});
	join(2, "Nell", 1, 900, {{"x", 505'000}, {"y", 0}});  // 4050 map units to the right
	join(3, "Sable", 2, 50);
	join(4, "Hazel", 1, 40, {{"x", 100'000}, {"y", 81'000}});
	open(RoomType::League);
	run(1.5);
	auto markers = [&] {
		std::map<std::string, Vec2> places;
		for (Object* marker : screenUI->at("mini_map").children())
			if (marker->isActive()) places[marker->name()] = marker->position();
		return places;
	};
	// The place is captured by value because the matcher is used after this lambda has returned.
	auto near = [](Vec2 place) {
		return testing::ResultOf([=](Vec2 at) { return (at - place).length() < .5f; }, true);
	};
	// One unit on the small map is 40.5 units on the large one: Nell, 4050 to the right, appears
	// at 100, and Hazel, 810 up, at 20. As the leader, Nell has a marker of her own; Sable's isn't
	// shown.
	EXPECT_THAT(markers()["mowang"], near({100, 0}));
	EXPECT_THAT(markers()["team(Clone)"], near({0, 20}));
	EXPECT_FALSE(markers().contains("enemy"));

	// Put away and taken out again it is up to date.
	click("btn_setmap");
	run(.3);
	// Wisp stands at x = 1000, so Hazel is now 405 above her, which makes 10 on the small map.
	game->playersDic[4]->setLocalPosition({1000, 405});
	click("btn_setmap");
	run(.3);
	EXPECT_THAT(markers()["team(Clone)"], near({0, 10}));
}

TEST_F(HudTest, HitsInARow) {
	join(own, "Wisp", 1, 0);
	open(RoomType::League);
	Match::comboNum = Match::combotime = Match::comboNumMax = 0;
	// Resetting combotime with each hit keeps the row alive; the run gives the counter time to
	// redraw.
	auto hit = [&](int times) {
		Match::comboNum += times;
		Match::combotime = 0;
		run(.25);
	};
	// Puts the number together from the places that are shown, taking the digit from the last
	// character of each sprite's name.
	auto digits = [&] {
		std::string out;
		for (auto name : {"qianwei", "baiwei", "shiwei", "gewei"})
			if (isShown(fmt::format("bg_combo/bg_combo/text_combo/{}", name)))
				out += screenUI->at<Image>(fmt::format("bg_combo/bg_combo/text_combo/{}", name)).spriteName().back();
		return out;
	};
	hit(2);
	EXPECT_EQ(digits(), "");
	hit(1);
	EXPECT_EQ(digits(), "3");
	EXPECT_FALSE(isShown("bg_combo/bg_combo/dh_combolight"));
	hit(7);
	EXPECT_EQ(digits(), "10");
	EXPECT_TRUE(isShown("bg_combo/bg_combo/dh_combolight"));
	// comboTime is in milliseconds while run takes seconds; the extra .2 carries it past the
	// limit.
	run(Match::comboTime / 1000. + .2);
	EXPECT_EQ(digits(), "");
	EXPECT_EQ(Match::comboNumMax, 10);

	// Twelve would beat the record of 10 if the row were counted at its end, but the player dies
	// first.
	hit(12);
	me().hp = 0;
	run(.2);
	EXPECT_EQ(digits(), "");
	EXPECT_EQ(Match::comboNumMax, 10) << "who dies in the middle of it has nothing to show";
}

TEST_F(HudTest, TheSpellButtonTellsWhatIsLeft) {
	join(own, "Wisp", 1, 0);
	open(RoomType::League);
	run(.1);
	EXPECT_TRUE(isShown("btn_skill_01/img_noskill"));
	me().magicSkill = 2, me().magicLev = 2, me().magicCount = 2;  // of three
	run(.1);
	EXPECT_FALSE(isShown("btn_skill_01/img_noskill"));
	EXPECT_TRUE(isShown("btn_skill_01/img_power_02"));
	EXPECT_NEAR(screenUI->at<Image>("btn_skill_01/img_power_02").fillAmount(), 2 / 3.f, .01);
	me().magicLev = 7;  // no such ring
	run(.1);
	EXPECT_TRUE(isShown("btn_skill_01/img_skill"));

	// Tapped, it casts.
	me().magicLev = 2;
	// Taking the messages empties the list, so whatever is found after the tap was caused by it.
	client().take(KeyNum::Skill);
	EXPECT_TRUE(screen->tap("Game/map_fight(Clone)/UIPanel/GameUI(Clone)/btn_skill_01"));
	EXPECT_FALSE(client().take(KeyNum::Skill).empty());
	EXPECT_EQ(me().magicCount, 1);

	// Held, it explains the spell; whatever takes the spell away meanwhile, the explanation goes.
	me().magicLev = 1;
	// The finger stays down for .8 seconds, long enough to count as held; each caller has to
	// release it.
	auto press = [&] {
		Object& button = screenUI->at("btn_skill_01");
		screen->press(screen->worldToCanvas(button.worldPosition()));
		run(.8);
	};
	press();
	EXPECT_TRUE(isShown("skill_tip"));
	EXPECT_EQ(text("skill_tip/tx_skillname"), "Fire Whistle");
	ui->NoSkill();
	EXPECT_FALSE(isShown("skill_tip"));
	EXPECT_TRUE(isShown("btn_flash/img_slience"));
	// Let go away from the button, so the release doesn't count as a tap on it.
	screen->release({});
	press();
	EXPECT_FALSE(isShown("skill_tip")) << "silenced";
	screen->release({});
	screen->key("E");
	run(.1);
	EXPECT_TRUE(client().take(KeyNum::Skill).empty()) << "silenced";
	ui->OKSkill();
	press();
	me().magicCount = 0;
	screen->release({});
	run(.1);
	EXPECT_FALSE(isShown("skill_tip"));
}

TEST_F(HudTest, OneThumbWalksWhileTheOtherFights) {
	join(own, "Wisp", 1, 0, {{"magicSkill", 1}, {"magicLev", 1}, {"magicCount", 2}});
	open(RoomType::FirstDuel);
	run(.1);
	enum Finger { Left, Right, Third };
	auto middle = [&](std::string_view path) { return screen->worldToCanvas(screenUI->at(path).worldPosition()); };
	auto tap = [&](Vec2 at, Finger finger) { screen->press(at, finger), screen->release(at, finger); };
	auto way = [&] {
		auto& joy = screenUI->at<JoyControl>("JoyControl");
		return Vec2 {joy.horizontal, joy.vertical};
	};
	const Vec2 stick = middle("JoyControl"), attack = middle("btn_pugong"), skill = middle("btn_skill_01");
	const Vec2 right {1, 0};

	screen->press(stick, Left);
	// Eighty to the side is a full deflection, read as exactly {1, 0}, which is what the later
	// checks compare with.
	screen->moveTo(stick + Vec2 {80, 0}, Left);
	client().take(KeyNum::Attack);
	tap(attack, Right);
	EXPECT_FALSE(client().take(KeyNum::Attack).empty());
	EXPECT_EQ(way(), right);

	// Another finger on the joystick changes nothing, nor does one that is lifted there.
	screen->press(stick, Right);
	screen->moveTo(stick + Vec2 {0, 80}, Right);
	screen->release(stick + Vec2 {0, 80}, Right);
	screen->press(attack, Right);
	screen->release(stick, Right);
	EXPECT_EQ(way(), right);

	// A long press goes on while others tap, on the same button too.
	screen->press(skill, Right);
	// Neither half is judged alone: the two make up the .8 seconds, and the third finger's tap
	// between them must not start the count again.
	run(.4);
	tap(skill, Third);
	screen->moveTo(skill, Third);
	screen->moveTo({}, Third);
	run(.4);
	EXPECT_TRUE(isShown("skill_tip"));
	screen->release(skill, Right);
	EXPECT_FALSE(isShown("skill_tip"));
	EXPECT_EQ(way(), right);

	screen->letGo();
	EXPECT_EQ(way(), Vec2());
	screen->moveTo(stick + Vec2 {0, 80}, Left);
	EXPECT_EQ(way(), Vec2()) << "until it is put down again";

	// The next fight begins at rest, whatever was held at the end of the last.
	screen->press(stick, Left);
	screen->moveTo(stick + Vec2 {80, 0}, Left);
	EXPECT_EQ(way(), right);
	leaveFight();
	run(.1);
	open(RoomType::FirstDuel);
	run(.1);
	screen->moveTo(stick + Vec2 {0, 80}, Left);
	EXPECT_EQ(way(), Vec2());
	// The finger from the last fight still counts as down, so it is lifted first; the press after
	// that is a new one and moves the player again.
	tap(stick, Left);
	screen->press(stick, Left);
	screen->moveTo(stick + Vec2 {80, 0}, Left);
	EXPECT_EQ(way(), right);
}

TEST_F(HudTest, KeysPressWhatTheMouseIsAwayFrom) {
	join(own, "Wisp", 1, 0, {{"magicSkill", 1}, {"magicLev", 1}, {"magicCount", 2}});
	open(RoomType::FirstDuel);
	run(.1);
	screen->press(screen->worldToCanvas(screenUI->at("JoyControl").worldPosition()));
	for (auto [key, action] : {std::pair("Space", KeyNum::Attack), {"E", KeyNum::Skill}}) {
		client().take(action);
		screen->key(key);
		app->step(1 / 60.);
		EXPECT_FALSE(client().take(action).empty()) << key << " while it is held";
		// One press gives one order. Nothing more may arrive during the following second, though
		// the mouse is still held on the joystick.
		run(1);
		EXPECT_TRUE(client().take(action).empty()) << key;
	}
	screen->letGo();
}

TEST_F(HudTest, ATaskInThreeSteps) {
	join(own, "Wisp", 1, 0, {{"task", "5_1_0_5"}});  // counts anew after each step: 1, 1, 2
	open(RoomType::FirstDuel);
	run(.1);
	EXPECT_EQ(text("Quest_target/reward/TextNum"), "+90");
	// The first number is the step and the second the count in it. One hit completes step 1, so
	// the task stands at 2. Step 3 needs two, and the last field turns to 1 when they are reached.
	ui->ShowTask(1, 1);
	EXPECT_EQ(ui->GetTargetController()->GetDate(), "2:5:0");
	run(2);
	EXPECT_NEAR(screenUI->at<Image>("Quest_target/speed/jindu").fillAmount(), .5, .01);
	EXPECT_EQ(text("Quest_target/reward/TextNum"), "+180");
	ui->ShowTask(2, 3);
	EXPECT_EQ(ui->GetTargetController()->GetDate(), "2:5:0") << "past the goal is no hit";
	ui->ShowTask(2, 1);
	ui->ShowTask(3, 2);
	run(2);
	EXPECT_EQ(ui->GetTargetController()->GetDate(), "3:5:1");
}

TEST_F(HudTest, LastLightHasAScreenOfItsOwn) {
	join(1, "The lamplighter", 9, 700);
	join(2, "Nell", 2, 500);
	join(own, "Wisp", 1, 300, {{"items", "5:2;99:4"}});  // spare lanterns, and something else
	open(RoomType::Watch);
	run(1.6);
	EXPECT_FALSE(isShown("bg_rank"));
	EXPECT_FALSE(isShown("bg_time"));
	EXPECT_EQ(text("bg_time_02/ban2/tx_time"), "2");
	// The lamplighter has 700 points but no row, so Nell leads with 500. Wisp's own rank still
	// counts him: 700, 500, 300 make her third.
	EXPECT_EQ(text("bg_rank_02/item_0/tx_name"), "Nell");
	EXPECT_EQ(text("bg_rank_02/item_self/tx_rank"), "3");
	EXPECT_EQ(Match::strongUid, "");

	for (int change : {1, 1, 2, 3}) ui->SetPlayerLiveNum(change);
	ui->SetGoodsNum(1, 2);
	ui->SetGoodsNum(1, 2);
	ui->SetGoodsNum(7, 2);
	ui->HeiYiRenBoss();
	EXPECT_TRUE(isShown("bg_time_02/JiShi"));
	run(1.1);
	EXPECT_FALSE(isShown("bg_time_02/JiShi"));
	EXPECT_EQ(text("bg_time_02/ban2/tx_time"), "3");
	EXPECT_EQ(text("OverlookNum/item_01/icon0/num0"), "2");
	EXPECT_EQ(text("OverlookNum/item_01/icon1/num0"), "4");

	// Boxes come into reach and go, and a broken one makes room for the next.
	auto shownBoxes = [&] {
		return std::ranges::count_if(screenUI->at("mini_map").children(),
		                             [](Object* o) { return o->isActive() && o->name() == "box(Clone)"; });
	};
	for (auto& [id, box] : game->boxList) box->destroy();
	// Box 11 lies 100 units away and within reach, box 12 lies 5000 away and gets no marker yet.
	for (int id : {11, 12}) {
		Object& box = game->buildPanel->addChild("box");
		box.setLocalPosition(game->mainPlayer->localPosition() + Vec2 {float(id == 11 ? 100 : 5000), 0});
		game->boxList[id] = box;
	}
	run(.2);
	EXPECT_EQ(shownBoxes(), 1);
	game->boxList[11]->destroy();
	ui->HitBox(11);
	game->boxList[12]->setLocalPosition(game->mainPlayer->localPosition());
	// Counted before the map is redrawn: an unchanged number shows that box 12 took over the
	// marker of the broken box and none was added.
	size_t before = screenUI->at("mini_map").childCount();
	run(.2);
	EXPECT_EQ(shownBoxes(), 1);
	EXPECT_EQ(screenUI->at("mini_map").childCount(), before);
}

}  // namespace
