#include "tests/tutorial/tutorial_fixture.h"
#include "widgets/home_guide.h"

namespace {

using G = GlobalVariables;

// A player who does what he is told: reads, taps what is lit, closes what he has won.
struct HomeGuideTest : TutorialTest {
	std::string lit() {
		auto* light = Spotlight::current();
		Object* dark = light ? light->object().find("dark") : nullptr;
		if (!dark || !dark->isActive() || !light->target()) return "";
		std::string path;
		for (Object* o = light->target(); o && o->parent(); o = o->parent()) path = "/" + o->name() + path;
		return path;
	}
	bool isSpokenTo() { return isShown("PopupRoot/homeGuide(Clone)/dialog_panel"); }
	// Until the stage has been reported, and the lobby has gone on. False when he gets stuck.
	testing::AssertionResult follow(int stage, const std::string& name = "") {
		std::string last;
		for (int steps = 0; steps < 400; ++steps) {
			if (G::guide != stage) return testing::AssertionSuccess();
			std::this_thread::sleep_for(std::chrono::milliseconds(20));
			client->app.run(.3);
			std::string now = isSpokenTo() ? "talk" + std::to_string(HomeGuide::Step) : lit();
			if (now != last) {
				printf("%d.%d: %s\n", stage, HomeGuide::Step, now.c_str());
				if (!name.empty() && !now.empty()) save(fmt::format("guide_{}_{}_{:02}", name, stage, shots++));
				last = now;
			}
			if (isSpokenTo())
				client->screen.tap(Vec2 {});
			else if (!now.empty())
				tapIn(*Spotlight::current()->target());
			else
				client->screen.tap(Vec2 {0, -300});
		}
		save(fmt::format("guide_stuck_{}", stage));
		return testing::AssertionFailure() << "stuck in " << stage << " at " << last;
	}
	int shots = 0;
};

TEST_F(HomeGuideTest, Walk) {
	for (auto& row : server.players.stateTemplate["fragment"])
		if (row["gsid"] == 343) row["num"] = 20;
	arrive(11);
	EXPECT_TRUE(follow(11, "a"));
	EXPECT_TRUE(follow(12, "a"));
	for (auto& c : complaints) puts(c.c_str());
}

}  // namespace
