#include "tests/hud/hud_fixture.h"

namespace {

TEST_F(HudTest, Pictures) {
	for (int type : {1, 4, 25, 33, 2}) {
		Match::isGuide = type == 2;
		Match::InitGame();
		auto& me = join(own, "Wisp Marlow", 1, 340, 3);
		me.magicSkill = 2, me.magicLev = 2, me.magicCount = 2;
		me.skin = 5, me.magicBook = 0, me.footprint = 1, me.spirit = 20;
		me.x = 150000, me.y = 100000, me.task = "1_2_340_1";
		me.killed = 1, me.assists = 2, me.level = 5;
		const char* names[] {"Nell", "Corvin Inkwell", "Hazel", "Tobias the Unreasonably Long", "Mirabel", "Gideon", "Sable", "<color=#FF0000>Otto", "Wren", "Fenwick"};
		for (int i = 0; i < 10; ++i) {
			auto& other = join(1001 + i, names[i], 1 + i % 2, 900 - i * 80, i % 3);
			other.x = 150000 + (i - 5) * 40000, other.y = 100000 + (i % 4 - 1) * 40000;
		}
		open(type);
		app.run(2.1);
		Match::noticeList.push({"Wisp Marlow", "Corvin Inkwell", 1, 2, 0});
		Match::noticeList.push({"Tobias the Unreasonably Long", "Wisp Marlow", 2, 1, 3});
		Match::chatMsgList.push({"1001", "Nell", "Stay together;F"});
		Match::comboNum = 15;
		app.run(.5);
		save(fmt::format("hud_{}", type));
		if (type == 1) {
			Match::passiveList.push({0, 1, 2, 3, 0});
			screenUI->at("ban_kuaijieliaotian").setActive(true);
			app.run(1.2);
			save("hud_1_choice");
			Match::passiveList.push({0, 0, 0, 0, 4});
			screenUI->at("ban_kuaijieliaotian").setActive(false);
			ui->BossNotice();
			app.run(.6);
			save("hud_1_boss");
		}
		canvas.at("Game").destroyChildren();
		app.step(.01);
	}
}

}  // namespace
