/*
 * Checks tweens on one object by stepping the app with chosen frame lengths: where they begin, how
 * they repeat and when their end is called.
 */
#include "engine/motion/tween.h"

#include <gtest/gtest.h>

#include "engine/core/app.h"

namespace {

struct Picture : Graphic {
	void draw(Painter&) override {}
};

class TweenTest : public testing::Test {
protected:
	App app;
	Object& toast = app.root().addChild("toast");
};

TEST_F(TweenTest, MovesFromWhereItsTargetIsWhenItBegins) {
	int ended = 0;
	Tween::moveBy(toast, {0, 300}, 1).ease(Ease::Linear).after(0.5f).then([&] { ++ended; });
	app.step(0.25);
	EXPECT_EQ(toast.position(), Vec2());
	toast.setPosition({10, -100});
	// One second in all, half of it spent waiting, so the move is half done: -100 + 150 = 50.
	app.step(0.75);
	EXPECT_NEAR(toast.position().y, 50, 1e-3);
	EXPECT_EQ(ended, 0);
	app.step(5);
	EXPECT_EQ(toast.position(), (Vec2 {10, 200})) << "a long frame ends exactly at the goal";
	app.step(1);
	EXPECT_EQ(ended, 1);
}

TEST_F(TweenTest, RepeatsBackAndForth) {
	float seen = -1;
	Tween::value(toast, 0, 10, 1, [&](float v) { seen = v; }).ease(Ease::Linear).repeat(2, true);
	app.step(0.75);
	EXPECT_NEAR(seen, 7.5, 1e-4);
	// At 1.25 the second round is a quarter of the way back, 10 - 2.5, the same value as before.
	app.step(0.5);
	EXPECT_NEAR(seen, 7.5, 1e-4);
	app.step(5);
	EXPECT_NEAR(seen, 0, 1e-4);

	Tween::value(toast, 0, 10, 1, [&](float v) { seen = v; }).ease(Ease::Linear).repeat(-1);
	// With -1 it repeats without end; after 100 whole rounds a quarter is left, hence 2.5.
	app.step(100.25);
	EXPECT_NEAR(seen, 2.5, 1e-3);
}

TEST_F(TweenTest, EndsSilentlyWhenStoppedOrWhenItsTargetIsGone) {
	int ended = 0;
	auto& picture = toast.add<Picture>();
	Object& other = app.root().addChild("other");
	Tween::fade(picture, 0, 1).then([&] { ++ended; });
	Tween::scaleTo(other, {2, 2}, 1).ease(Ease::Linear).then([&] { ++ended; });
	app.step(0.5);
	EXPECT_LT(picture.alpha(), 0.5f);
	toast.destroy();
	Tween::stop(other);
	// Well past both durations, so an end that was still waiting would be counted.
	app.run(2);
	EXPECT_EQ(ended, 0);
	EXPECT_EQ(other.scale(), (Vec2 {1.5f, 1.5f}));
}

TEST_F(TweenTest, AnEndMayStartAndStopOthers) {
	std::vector<int> order;
	Tween::moveTo(toast, {1, 0}, 0.1f).then([&] {
		order.push_back(1);
		// This also stops the second move, which is due at the same time, so 3 is never added: 1 +
		// 50 makes 51. The exception thrown below must not keep the fifty new tweens from running.
		Tween::stop(toast);
		for (int i = 0; i < 50; ++i) Tween::rotateTo(toast, 90, 0.1f).then([&] { order.push_back(2); });
		throw std::runtime_error("as it should");
	});
	Tween::moveTo(toast, {2, 0}, 0.1f).then([&] { order.push_back(3); });
	app.run(0.5);
	EXPECT_EQ(order.size(), 51u);
	EXPECT_EQ(order[1], 2);
	EXPECT_EQ(toast.rotation(), 90);
}

}  // namespace
