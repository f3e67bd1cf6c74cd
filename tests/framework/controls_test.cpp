/*
 * Tests small interface components, each on a Stage of its own: tabs, long press, flowing
 * material, countdown, rainbow text and a scrolling row. Objects are built in code or from a
 * template, then time is moved by hand with stage.frames(), so durations can be checked exactly.
 * Some changes show up at once and others need a frame, which is why frames are run before certain
 * checks.
 */
#include <gtest/gtest.h>

#include "framework/controls/effects.h"
#include "framework/controls/scroll_flow.h"
#include "stage.h"

namespace {

TEST(TabControl, ShowsThePanelOfTheOneTabThatDoesntReact) {
	Stage stage;
	// The attributes name children: CreateTab() copies the two prefabs into the two containers,
	// and a copy is called tab4 after its id.
	auto source = Assets::parseTemplate(R"(
		<object class="TabControl" tabPrefab="tab" panelPrefab="panel" tabContainer="tabs" panelContainer="panels">
			<button name="tab"><text name="Text" class="CheckFontColor"/></button>
			<object name="panel"/> <object name="tabs"/> <object name="panels"/>
		</object>)");
	auto& control = *instantiate(*source->root, &stage.canvas).get<TabControl>();
	for (int id : {4, 5, 6}) control.CreateTab({id, "Tab " + std::to_string(id), ""});
	// Two signs for a tab: X if its button is locked, as it is for the selected one, and + if its
	// panel shows. "X+o-o-" is the first of three.
	auto state = [&] {
		std::string text;
		for (auto& entry : control.entries) {
			text += entry.tab->get<Button>()->isInteractable() ? 'o' : 'X';
			text += entry.panel->isActive() ? '+' : '-';
		}
		return text;
	};
	EXPECT_EQ(state(), "X+o-o-");
	stage.frames(2);
	EXPECT_FALSE(control.object().at("tab").isActive());
	EXPECT_EQ(control.object().at<Text>("tabs/tab4/Text").text(), "<color=#733B2EFF>Tab 4</color> ");

	control.object().at<Button>("tabs/tab6").click();
	EXPECT_EQ(state(), "o-o-X+");
	stage.frames(1);
	EXPECT_EQ(control.object().at<Text>("tabs/tab4/Text").text(), "<color=#DCC3A5FF>Tab 4</color> ");
	// No tab has the id 9, so the old one is left and none takes its place.
	control.SelectTab(9);
	EXPECT_EQ(state(), "o-o-o-");
}

TEST(LongPress, IsEitherAClickOrALongPress) {
	Stage stage;
	Screen screen({1280, 720});
	auto& icon = stage.canvas.at("Home").addChild("icon");
	icon.add<Image>();
	auto& trigger = icon.add<LongPressOrClickEventTrigger>();
	std::string events;
	trigger.onClick.add([&] { events += 'c'; });
	trigger.onLongPress.add([&] { events += 'l'; });
	trigger.onPickUp.add([&] { events += 'u'; });
	// Frames last 0.1 s: five make 0.5 s, still a click, and eight make 0.8 s, a long press. The
	// record is emptied on return, so the next hold starts afresh.
	auto hold = [&](int frames, Vec2 end) {
		screen.press({});
		stage.frames(frames, 0.1);
		screen.moveTo(end);
		screen.release(end);
		stage.frames(1);
		return std::exchange(events, {});
	};
	stage.frames(1);
	EXPECT_EQ(hold(5, {}), "c");
	EXPECT_EQ(hold(8, {}), "lu");
	EXPECT_EQ(hold(8, {400, 0}), "lu") << "leaving it counts as letting go";
	EXPECT_EQ(hold(2, {400, 0}), "");
	trigger.setEnabled(false);
	EXPECT_EQ(hold(2, {}) + hold(8, {}), "");
}

TEST(SetFlowTexMaterial, LeavesTheImageAsItWasWhenSwitchedOff) {
	Stage stage;
	auto& image = stage.canvas.addChild("icon").add<Image>();
	image.setGrey(true);
	auto& flow = image.object().add<SetFlowTexMaterial>();
	flow.SetPower(.1f, {}, 10);
	// The second call comes while the flow material is already on; it must not be remembered as
	// the one to restore, which is grey.
	flow.SetPower(.2f, {}, 10);
	EXPECT_EQ(image.material().name, "flow");
	flow.setEnabled(false);
	EXPECT_EQ(image.material().name, "grey");
	flow.setEnabled(true);
	EXPECT_EQ(image.material().name, "flow");
}

TEST(CountDown, CountsToZeroThenHides) {
	Stage stage;
	auto& label = stage.canvas.addChild("time");
	auto& text = label.add<Text>();
	auto& countDown = label.add<CountDown>();
	int ended = 0;
	countDown.ended.add([&] { ++ended; });
	// In milliseconds: 3600 + 60 + 1 seconds.
	countDown.Begin(3'661'000);
	EXPECT_EQ(text.text(), "01:01:01");
	label.setActive(false);
	stage.frames(1, 3600);
	label.setActive(true);
	// 3661 - 3600 - 0.5 leaves 60.5 seconds, shown rounded up as 61.
	stage.frames(1, 0.5);
	EXPECT_EQ(text.text(), "00:01:01") << "time goes on while it is hidden";
	stage.frames(1, 61);
	EXPECT_FALSE(label.isActive());
	EXPECT_EQ(ended, 1);
}

TEST(Rainbow, ColoursTheWordsOfTheMoment) {
	Stage stage;
	auto& label = stage.canvas.addChild("name");
	auto& text = label.add<Text>();
	text.setText("aé");
	label.add<Rainbow>();
	stage.frames(1);
	std::string first = text.text();
	// The é has two bytes but gets one pair of tags. Sizes are compared because the colours change
	// with time.
	EXPECT_EQ(first.size(), std::string("<color=#012345>a</color><color=#012345>é</color>").size());
	stage.frames(1, 0.6);
	EXPECT_NE(text.text(), first);
	// The same size shows that the tags of the last round weren't coloured in their turn.
	EXPECT_EQ(text.text().size(), first.size());
	text.setText("b");
	stage.frames(1);
	EXPECT_NE(text.text().find(">b<"), std::string::npos);
}

TEST(ScrollFlow, TurnsEndlesslyAndSettlesWithOneInFront) {
	Stage stage;
	auto& row = stage.canvas.addChild("row");
	for (int i = 0; i < 5; ++i) row.addChild(std::to_string(i)).add<UI_Control_ScrollFlow_Item>();
	auto& list = row.add<UI_Control_ScrollFlow>();
	stage.frames(1);
	EXPECT_EQ(list.Current->object().name(), "2");
	// Five items stand 0.15 apart from 0.2 to 0.8, which puts item 2 at 0.5, in front.
	EXPECT_NEAR(list.VMax, 0.8, 1e-5);

	auto& pointer = *row.get<PointerTarget>();
	PointerEvent drag;
	pointer.onBeginDrag.fire(drag);
	// This moves the row by 0.1: item 0 falls from 0.2 to 0.1 and is put behind item 4, at 0.7 +
	// 0.15 = 0.85.
	drag.delta = drag.screen = {-81, 0};
	pointer.onDrag.fire(drag);
	EXPECT_EQ(list.Items.back()->object().name(), "0");
	EXPECT_NEAR(list.Items.back()->v, 0.85, 1e-5);
	pointer.onEndDrag.fire(drag);
	stage.frames(60);
	for (auto* item : list.Items) {
		float steps = (item->v - 0.2f) / 0.15f;
		EXPECT_NEAR(steps, std::round(steps), 1e-3);
	}
	// Item 3 was left at 0.55 and item 2 at 0.4, so 3 is nearer to the front at 0.5.
	EXPECT_EQ(list.Current->object().name(), "3");

	list.Current->object().destroy();
	stage.frames(2);
	EXPECT_EQ(list.Items.size(), 4u);
}

}  // namespace
