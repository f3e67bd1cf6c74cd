#include <gtest/gtest.h>

#include "engine/canvas/sprite_table.h"
#include "engine/engine.h"

TEST(Canvas, Sample) {
	App app;
	Screen screen({1280, 720});
	auto& canvas = app.root().addChild("canvas");
	canvas.add<Canvas>();
	auto& panel = canvas.addChild("panel");
	panel.setSize({700, 420});
	panel.add<Image>().setStyle("panel");
	auto& title = panel.addChild("title");
	title.setPosition({0, 150});
	title.setSize({600, 60});
	auto& text = title.add<Text>();
	text.setFont("title");
	text.setFontSize(44);
	text.setText("Wizard <color=#FFD65C>Arena</color> 魔法 🧙‍♀️ 12/50");
	text.setOutline(true);
	text.setShadow(true);
	int x = -200;
	for (auto name : {"primary", "secondary", "primary"}) {
		auto& b = panel.addChild(name);
		b.setPosition({float(x), -130});
		b.setSize({180, 70});
		b.add<Image>().setStyle(name);
		b.add<Button>().setInteractable(x < 100);
		auto& l = b.addChild("text");
		l.stretch();
		auto& t = l.add<Text>();
		t.setFontSize(30);
		t.setText("Start match");
		t.setOutline(true);
		x += 200;
	}
	x = -200;
	for (auto name : {"coin", "mage", "unknown_thing", "mage"}) {
		auto& b = panel.addChild(name);
		b.setPosition({float(x), 20});
		if (x == 160) b.setRotation(20);
		auto& i = b.add<Image>();
		i.setSprite(SpriteTable::sprite(name));
		if (x == 160) i.setGrey(true);
		x += 120;
	}
	app.step(.02);
	int n = 0;
	panel.at<Button>("primary").onClick([&] { ++n; });
	EXPECT_TRUE(screen.tap("panel/primary"));
	EXPECT_EQ(n, 1);
	screen.savePng("sample.png");
	screen.takeCounts();
	screen.draw();
	auto c = screen.takeCounts();
	EXPECT_EQ(c.textLayouts + c.atlasDraws, 0);
}
