/*
 * Steps an Animator by hand through a small table of states on a hero with one child, the arm, and
 * checks its states, key points, curves and listeners. The fixture's listeners write down which
 * states were left and which events came, and the tests compare those lists. A state entered by a
 * parameter starts its clock at zero, so the tests step once to enter it and again to let time
 * pass.
 */
#include "engine/motion/animator.h"

#include <gtest/gtest.h>

#include "engine/core/app.h"
#include "engine/core/patch.h"

namespace {

using Names = std::vector<std::string>;

struct Story : Component {
	int pauses = 0;
	void Stop() {
		PATCHABLE(Story::Stop, this);
		++pauses;
		object().get<Animator>()->setSpeed(0);
	}
};

// A hero: idle until told to attack, once through, and back; hit and death from anywhere.
AssetPtr<AnimationTable> heroTable() {
	auto table = std::make_shared<AnimationTable>();
	// Each row holds a name, a length in seconds, whether it goes round, key points, ways out and
	// curves. A way out without a parameter, like the one from attack, is taken when the length is
	// over.
	table->states = {
	    {"idle", 1, true, {{0.5f, "blink"}}, {{"attack", "attack"}}, {}},
	    {"attack",
	     0.6f,
	     false,
	     {{0.2f, "swing"}, {0.6f, "AttackOver"}},
	     {{"idle"}},
	     {{"arm", "x", {{0, 0}, {0.6f, 60}}}}},
	    {"hit", 0.2f, false, {}, {{"idle"}}, {{"arm", "active", {{0, 1}, {0.1f, 0}}}}},
	    {"dead", 1, false, {}, {{"idle", "death", 0}}, {}},
	    {"any", 0, false, {}, {{"dead", "death"}, {"hit", "hit"}}, {}},
	};
	return table;
}

class AnimatorTest : public testing::Test {
protected:
	App app;
	Object& hero = app.root().addChild("hero");
	Object& arm = hero.addChild("arm");
	Animator& animator = hero.add<Animator>();
	Names left, events;

	void SetUp() override {
		animator.setTable(heroTable());
		// Idle leaves for attack while the flag is up, so it must be lowered on the way out, or
		// the hero would attack again.
		animator.onStateExit.add([this](std::string_view s) {
			left.emplace_back(s);
			if (s == "attack") animator.setBool("attack", false);
		});
		animator.onEvent.add([this](std::string_view e) { events.emplace_back(e); });
	}
};

TEST_F(AnimatorTest, PlaysStatesByParameterAndLengthAndCallsOnTheWay) {
	arm.setPosition({5, 7});
	animator.setBool("attack", true);
	app.step(0.1);
	EXPECT_TRUE(animator.isIn("attack"));
	app.step(0.3);
	EXPECT_NEAR(animator.normalizedTime(), 0.5, 1e-4);
	EXPECT_NEAR(arm.position().x, 30, 1e-3);
	EXPECT_EQ(events, Names {"swing"});
	// 0.3 + 0.4 is 0.1 more than attack's 0.6, and that rest is carried into idle, whose length is
	// 1.
	app.step(0.4);
	EXPECT_TRUE(animator.isIn("idle")) << "its exit cleared the flag before idle could look at it";
	EXPECT_NEAR(animator.normalizedTime(), 0.1, 1e-4);
	EXPECT_EQ(arm.position(), (Vec2 {5, 7})) << "idle doesn't move the arm";
	EXPECT_EQ(left, (Names {"idle", "attack"}));
	EXPECT_EQ(events, (Names {"swing", "AttackOver"}));
	app.step(3);
	EXPECT_EQ(events.size(), 5u) << "a blink in each of three rounds";
}

TEST_F(AnimatorTest, TriggersAreUsedUpAndAPlayedOutStateStays) {
	animator.setTrigger("hit");
	app.step(0.1);
	// 0.15 of 0.2 has gone by, past the key at 0.1 that switches the arm off.
	app.step(0.15);
	EXPECT_TRUE(animator.isIn("hit"));
	EXPECT_FALSE(arm.isActive());
	app.step(0.1);
	EXPECT_TRUE(animator.isIn("idle"));
	EXPECT_TRUE(arm.isActive());
	animator.setBool("death", true);
	app.run(3);
	EXPECT_TRUE(animator.isIn("dead"));
	EXPECT_GE(animator.normalizedTime(), 1);
	animator.setBool("death", false);
	app.step(0.1);
	EXPECT_TRUE(animator.isIn("idle"));
}

TEST_F(AnimatorTest, StandsStillSwitchedOffAndRewindsWhenHidden) {
	animator.setBool("attack", true);
	app.step(0.1);
	app.step(0.3);
	animator.setEnabled(false);
	app.step(1);
	EXPECT_NEAR(animator.normalizedTime(), 0.5, 1e-4);
	EXPECT_TRUE(animator.getBool("attack"));

	hero.setActive(false);  // while it is switched off
	hero.setActive(true);
	// Hiding rewinds to the first state and clears the parameters, but attack's exit is not
	// called: left holds only idle at the end.
	EXPECT_TRUE(animator.isIn("idle"));
	EXPECT_FALSE(animator.getBool("attack"));
	animator.setEnabled(true);
	EXPECT_EQ(arm.position().x, 0);
	app.step(0.1);
	app.step(0.1);
	EXPECT_TRUE(animator.isIn("idle"));
	EXPECT_EQ(left, Names {"idle"});
}

TEST_F(AnimatorTest, AKeyPointMayCallAMethodAndStopTheAnimation) {
	auto table = std::make_shared<AnimationTable>();
	table->states = {{"story", 10, false, {{2, "Story.Stop"}, {2.001f, "Story.Stop"}, {3, "end"}}, {}, {}}};
	auto& story = hero.add<Story>();
	animator.setTable(table);
	app.run(3);
	// A stop at 2 holds the clock at once, so the point at 2.001 has not been called yet.
	EXPECT_EQ(story.pauses, 1);
	EXPECT_NEAR(animator.normalizedTime(), 0.2, 1e-5);
	// The first round only gets from 2 to 2.001 and is stopped again. The second runs a second at
	// double speed, to about 4.001, past the end at 3.
	for (int i = 0; i < 2; ++i) {
		animator.setSpeed(2);
		app.run(1);
	}
	EXPECT_EQ(story.pauses, 2);
	EXPECT_EQ(events.back(), "end");
	EXPECT_NEAR(animator.normalizedTime(), 0.4, 1e-2);
}

TEST_F(AnimatorTest, ListenersMayEndItsObjectOrSwapItsTable) {
	animator.onStateExit.add([&](std::string_view) {
		animator.setBool("attack", false);
		animator.setTable(heroTable());
	});
	animator.setBool("attack", true);
	app.step(0.1);
	EXPECT_TRUE(animator.isIn("idle"));
	// The first blink, at 0.5, destroys the hero, so afterwards only the root is looked at.
	animator.onEvent.add([&](std::string_view) { hero.destroy(); });
	app.run(1);
	EXPECT_EQ(app.root().childCount(), 0u);
}

}  // namespace
