/*
 * Plays the guided beginning of the game against a test server, once for each of four kinds of
 * trouble. A loop in followTo() names what is on the screen with sight(), answers it with act() or
 * plays the lesson through, then lets the app run on a little. Whenever GlobalVariables::guide has
 * moved, the trouble of this run strikes again: a lost report, a refused one or a restart. The
 * test ends when the guide reaches its goal, and then looks at what the server has stored.
 */
#include "tests/tutorial/home_guide_fixture.h"

namespace {

using G = GlobalVariables;

// A new account, from the first start through lessons, boxes, pages and real duels to the end of all that the guide
// has to say. The player only does what is lit, said or asked.
struct WholeWay : GuidedTest, testing::WithParamInterface<const char*> {
	WholeWay() {
		server.players.stateTemplate["userData"]["isStrong"] = 0;
		server.rooms.setPace({.newcomer = 20, .start = 40});
		server.matches.seconds = 4;
		pictures = false;
	}
	bool isTrouble(std::string_view kind) { return kind == GetParam(); }

	// The next report fails once.
	void spoilReport() {
		// With "Luck" and "Restarted" neither line applies, so reports go through. The refusal is
		// scripted for one answer, so a repeated report can succeed.
		if (isTrouble("Cut")) loseReport();
		if (isTrouble("Refused")) server.http.script("/guide", {.answer = {{"code", 500}}, .times = 1});
	}

	// False when the control is missing or hidden, which lets act() try several paths in turn and
	// stop at the first that takes the tap.
	bool press(const std::string& path) {
		Object* button = find(path);
		if (!button || !button->isActiveInTree()) return false;
		tapIn(*button);
		return true;
	}
	// What he sees, in a word or two.
	std::string sight() {
		// The order matters: a result lies inside the fight's own map, so it must be looked for
		// before "duel" and "lesson".
		if (isShown("Loading/LoadingUIPage(Clone)")) return "loading";
		for (std::string scene : {"GuideGame", "Game"}) {
			std::string hud = scene + "/map_fight(Clone)/UIPanel/GameUI(Clone)/";
			if (isShown(hud + "result_group_rank")) return "result";
			if (isShown(scene + "/map_fight(Clone)")) return scene == "Game" ? "duel" : "lesson";
		}
		// The step is part of the word, so the next sentence of a talk counts as something new and
		// renews the patience in followTo().
		if (isSpokenTo()) return fmt::format("talk {}", HomeGuide::Step);
		if (std::string light = lit(); !light.empty()) return light;
		for (auto& page : {choice, story, lobby})
			if (isShown(page)) return page;
		return "something else";
	}
	// Does at most one thing for a sight; followTo() looks again before the next. A fight without
	// any of these buttons or pages is left to run on.
	void act(const std::string& sight) {
		if (sight == "loading") return;
		if (sight == "result" || sight == "duel" || sight == "lesson") {
			for (std::string scene : {"GuideGame", "Game"}) {
				std::string hud = scene + "/map_fight(Clone)/UIPanel/GameUI(Clone)/";
				if (press(hud + "PublicUIRewardPage(Clone)/lesson_report(Clone)/panel/btn_again")) return;
				if (press(hud + "RankingUI/ranking_ban_heimu")) return;
				if (isShown(hud + "PublicUIRewardPage(Clone)")) return client->screen.tap(Vec2 {-500, -320});
				if (press(hud + "result_group_rank/btn_reward")) return;
			}
			return;
		}
		// Pop-ups go first, as they may lie over what is lit. A registered page can be without its
		// object, hence the check before asking whether it is active.
		for (auto news : {"ItemMsgPage", "PublicUIRewardPage"})
			if (auto* page = UIPage::registered(news); page && page->gameObject && page->gameObject->isActiveInTree())
				return client->screen.key("Escape");
		if (sight == choice) return void(press(choice + "/button_jiaoxueon/ban"));
		if (sight.starts_with("talk") || sight == story) return client->screen.tap(Vec2 {});
		if (sight.starts_with('/') && Spotlight::current() && Spotlight::current()->target())
			return tapIn(*Spotlight::current()->target());
		client->screen.tap(Vec2 {-60, 345});  // nothing is there
	}
	// False, with all that he has seen, when nothing new happens for a while.
	testing::AssertionResult followTo(int goal) {
		// Real time, not the app's. A round sleeps at least 10 ms and moves the app by 18/60 = 0.3
		// s, so 20 s are at most 2000 rounds or 600 s of play.
		constexpr double patience = 20;  // seconds
		using Time = std::chrono::steady_clock;
		auto since = Time::now();
		std::string last, log;
		int reached = G::guide;
		while (G::guide != goal) {
			std::string now = sight();
			if (now == "lesson" && isFighting() && MapDataContent::isGame) {
				if (auto played = play(G::currentguide, 60); !played) return played;
				// With its number, a second lesson right after the first is still seen as news.
				now = fmt::format("lesson {}", G::currentguide);
			} else
				act(now);
			for (int i = 0; i < 18; ++i) client->app.step(1 / 60.0);
			std::this_thread::sleep_for(std::chrono::milliseconds(10));
			if (now != last) {
				log += fmt::format("{}: {}\n", G::guide, now);
				last = now;
				since = Time::now();
			}
			double idle = std::chrono::duration<double>(Time::now() - since).count();
			// After 20 / 4 = 5 s without news.
			if (idle > patience / 4 && now == "something else") UIPage::ClosePage();  // nothing more to do here
			if (idle > patience) {
				save(fmt::format("whole_way_stuck_{}", GetParam()));
				return testing::AssertionFailure() << "stuck; what came before:\n" << log;
			}
			// Remembers the present step and goes on if it is the one already known. Trouble is
			// therefore prepared once per change of step, not in each round.
			if (std::exchange(reached, G::guide) == G::guide) continue;
			spoilReport();
			if (isTrouble("Restarted") && G::guide != goal) {
				beginAgain();
				// A failed ASSERT in a helper leaves only that helper, so the failure has to be
				// asked for here.
				if (HasFatalFailure()) return testing::AssertionFailure() << "no way back in after\n" << log;
			}
		}
		return testing::AssertionSuccess();
	}
};

constexpr int last = 17;

TEST_P(WholeWay, LeadsFromTheFirstStartToTheLastGuide) {
	beginAsGuest();
	// Before the first step, or the first report would be spared.
	spoilReport();
	ASSERT_TRUE(followTo(last));
	// Checked on the server's side: a report that failed and was never repeated would leave an
	// older number here, even if the client went on.
	std::lock_guard hold(server.players.lock);
	server.players.each([](Player& player) {
		EXPECT_EQ(player.login["guide"], last);
		EXPECT_EQ(player.state["boxData"], "1,2");
	});
}

INSTANTIATE_TEST_SUITE_P(With, WholeWay, testing::Values("Luck", "Cut", "Refused", "Restarted"),
                         [](auto& info) { return std::string(info.param); });

}  // namespace
