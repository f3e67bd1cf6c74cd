/*
 * Drags a finger over the joystick and over a bare drag target, and hides both in the middle of a
 * drag. The joystick's axes are read back after each movement and compared with the angle of the
 * finger, where a small angle off the vertical snaps to it and a short way counts as rest.
 */
#include "engine/engine.h"
#include "match/joy_control.h"
#include "tests/match/fight_fixture.h"

namespace {

TEST_F(FightTest, TheJoystickTurnsInSteps) {
	auto& stick = instantiate(*ABManager::LoadResSingle<Template>("gameui", "JoyControl")->root, canvas.get());
	auto& joy = *stick.get<JoyControl>();
	step();
	auto axes = [&] { return Vec2 {joy.horizontal, joy.vertical}; };
	auto dragTo = [&](float degrees, float far) {
		// Degrees run clockwise from the top, hence sine for x: 90 degrees at 100 is {100, 0}. The
		// divisor turns degrees into radians.
		screen->moveTo(Vec2 {std::sin(degrees / 57.29578f), std::cos(degrees / 57.29578f)} * far);
		return axes();
	};
	auto isAt = [](Vec2 way, float degrees) {
		return (way - Vec2 {std::sin(degrees / 57.29578f), std::cos(degrees / 57.29578f)}).length() < .001f;
	};
	screen->press({});
	EXPECT_EQ(dragTo(0, 11), Vec2()) << "a thumb may rest";
	EXPECT_TRUE(isAt(dragTo(0, 100), 0));
	EXPECT_TRUE(isAt(dragTo(15, 100), 0));
	EXPECT_TRUE(isAt(dragTo(25, 100), 25));
	EXPECT_TRUE(isAt(dragTo(90, 400), 90));
	EXPECT_NEAR(stick.at("Viewport/Joy").position().x, 120, .01) << "the knob stays on the rim";
	EXPECT_NEAR(stick.at("pointer").rotation(), -45, .01);
	EXPECT_TRUE(isAt(dragTo(175, 100), 175));
	EXPECT_TRUE(isAt(dragTo(-175, 100), -175));
	EXPECT_EQ(dragTo(0, 5), Vec2());
	dragTo(90, 100);
	screen->release({100, 0});
	EXPECT_EQ(axes(), Vec2());
	EXPECT_EQ(stick.at("Viewport/Joy").position(), Vec2());

	// Hidden in the middle of a drag.
	screen->press({});
	dragTo(90, 100);
	stick.setActive(false);
	EXPECT_EQ(axes(), Vec2());
	stick.setActive(true);
	EXPECT_EQ(dragTo(90, 50), Vec2()) << "until it is touched again";
}

TEST_F(FightTest, AHiddenObjectIsToldThatItsDragIsOver) {
	Object& object = canvas->addChild("sheet");
	object.add<Image>();
	auto& target = object.add<PointerTarget>();
	int begun = 0, ended = 0;
	target.onBeginDrag.add([&](auto&) { ++begun; });
	target.onEndDrag.add([&](auto&) { ++ended; });
	step();
	screen->press({});
	screen->moveTo({30, 0});
	object.setActive(false);
	step();
	// Hiding has ended the drag by itself, so the release further down must not report a second
	// end.
	EXPECT_EQ(ended, 1);
	object.setActive(true);
	screen->release({30, 0});
	EXPECT_TRUE(begun == 1 && ended == 1);
}

}  // namespace
