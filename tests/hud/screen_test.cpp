/*
 * Puts eleven players into a match and saves pictures of the screen, without expecting anything
 * itself. News goes into the queues and fields of Match, run() gives the screen time to take it
 * up, and save() keeps what it shows then. Each round has its own width or kind of match, and a
 * league match goes on through the choice, boss, death and settings panels.
 */
#include "framework/audio/audio2d.h"
#include "tests/hud/hud_fixture.h"

namespace {

// Every kind of match on screens of three shapes, to look at.
class HudPictures : public HudTest, public testing::WithParamInterface<std::pair<int, int>> {};

TEST_P(HudPictures, AFight) {
	auto [width, type] = GetParam();
	SavedContext::s_audio2D = Audio2D::create(SavedContext::s_audioCache = std::make_shared<AudioCache>());
	// The old screen has to be gone before the new one is built; assigning directly would build
	// the new one first.
	screen = nullptr;
	screen = std::make_unique<Screen>(Screen::Options {width, 720});
	Match::isGuide = type == 2;
	join(own, "Wisp Marlow", 1, 340,
	     {{"magicSkill", 2},
	      {"magicLev", 2},
	      {"magicCount", 2},
	      {"skin", 5},
	      {"footprint", 1},
	      {"spirit", 20},
	      {"level", 5},
	      {"kill", 3},
	      {"killed", 1},
	      {"assists", 2},
	      {"task", "1_2_340_1"}});
	constexpr const char* names[] {"Nell",    "Corvin Inkwell", "Hazel", "Tobias the Unreasonably Long",
	                               "Mirabel", "Gideon",         "Sable", "<color=#FF0000>Otto",
	                               "Wren",    "Fenwick"};
	// The third argument alternates between 1 and 2. The fourth falls from 900 to 180, and at i =
	// 7 it is 340, a tie with the player's own.
	for (int i = 0; i < 10; ++i)
		join(1001 + i, names[i], 1 + i % 2, 900 - i * 80,
		     {{"x", 150000 + (i - 5) * 40000}, {"y", 100000 + (i % 4 - 1) * 40000}});
	open(type);
	run(2.1);
	auto show = [&, type = type, width = width](std::string_view part) {
		save(fmt::format("hud_{}_{}{}", type, width, part));
	};
	Match::noticeList.push({"Wisp Marlow", "Corvin Inkwell", 1, 2, 0});
	Match::noticeList.push({"Tobias the Unreasonably Long", "Wisp Marlow", 2, 1, 3});
	Match::chatMsgList.push({"1001", "Nell", "Stay together;F"});
	Match::comboNum = 15;
	Match::combotime = 0;
	run(.45);
	show("");
	if (type != RoomType::League) return;

	Match::passiveList.push({{}, 1, 2, 3});
	screenUI->at("ban_kuaijieliaotian").setActive(true);
	run(1.1);
	show("_choice");
	Match::passiveList.push({{}, 0, 0, 0, 4});
	screenUI->at("ban_kuaijieliaotian").setActive(false);
	screenUI->at("ban_upgrade/Upgrading_Passive_Skills").setActive(false);
	ui->BossNotice();
	// With nine seconds left, the final countdown gets into the picture as well.
	SavedData::s_instance->room.endTime = TimeUtils::GetServerTime() + 9000;
	run(.5);
	show("_boss");
	ui->Death();
	// The newest request is the one that Death sent; type 1 is for the best player's part, type 2
	// for the killer's.
	client().asked.back().answer(
	    {{"code", 200},
	     {"info",
	      {{{"type", 1}, {"nickname", "Nell"}, {"kill", 5}, {"head", 3}},
	       {{"type", 2}, {"nickname", "Tobias the Unreasonably Long"}, {"kill", 12}, {"head", 2}}}}});
	run(1);
	show("_death");
	ui->Revive();
	game->GetWindowController().Setting();
	run(.1);
	show("_settings");
}

INSTANTIATE_TEST_SUITE_P(All, HudPictures,
                         testing::Values(std::pair {1280, 1}, std::pair {1280, 4}, std::pair {1280, 25},
                                         std::pair {1280, 33}, std::pair {1280, 2}, std::pair {1680, 1},
                                         std::pair {960, 1}));

}  // namespace
