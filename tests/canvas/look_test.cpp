/*
 * Paints the looks of all styles and sprites to see that none brings a complaint, and checks that
 * text wraps within its width and that markup takes no room.
 */
#include "engine/canvas/look.h"

#include <gtest/gtest.h>

#include "engine/canvas/sprite_table.h"
#include "engine/canvas/theme.h"
#include "stage.h"

TEST(Looks, EveryPictureAndStyleCanBePainted) {
	std::string complaints;
	// Painting reports trouble in the log, so anything above Info is collected and fails the test
	// with its own words.
	int listener = addLogListener([&](LogLevel level, std::string_view text) {
		if (level != LogLevel::Info) complaints += std::string(text) + "\n";
	});
	std::vector<std::string> looks;
	for (auto& name : Theme::styleNames())
		for (auto* look : {&Theme::style(name)->normal, &Theme::style(name)->pressed, &Theme::style(name)->disabled,
		                   &Theme::style(name)->on})
			looks.push_back(*look);
	for (auto& name : SpriteTable::names()) looks.push_back(SpriteTable::sprite(name)->look);
	std::erase_if(looks, [](auto& look) { return look.find('$') != look.npos; });  // parts, painted where they are used
	// Guards against empty lists, with which the test would pass without painting anything.
	EXPECT_GT(looks.size(), 200u);
	for (auto& look : looks) Look::of(look).paint({160, 90}, {160, 90}, 1);
	// The listener writes into a local string and has to go before that does.
	removeLogListener(listener);
	EXPECT_EQ(complaints, "");
}

TEST(Text, FitsItsRoom) {
	Stage stage;
	auto& text = stage.add("words", {}, {200, 100}).addChild("text").add<Text>();
	text.object().setSize({200, 100});
	text.setFontSize(30);
	text.setText("Lamp");
	Vec2 word = text.preferredSize();
	text.setText("<color=#FF0000>La</color>mp");
	// Coloured or not, the same four letters need the same room, although the tags split the word.
	EXPECT_EQ(text.preferredSize(), word);
	text.setText("The Lamp went on burning, because nobody had told it.");
	EXPECT_LE(text.preferredSize().x, 200);
	// Too long for 200 across, so it breaks into three lines or more, whatever the height of the
	// object.
	EXPECT_GE(text.preferredSize().y, word.y * 3);
	text.setText("灯塔依然亮着因为没有人告诉它大海已经离开了");  // breaks without blanks
	EXPECT_LE(text.preferredSize().x, 200);
}
