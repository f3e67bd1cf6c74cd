/*
 * Drives a new player through sign-up and lessons with nothing but taps and keys. arrive() or
 * beginAsGuest() brings him to his first page, startLesson() into a match, play() through one
 * chapter and takeReward() back to the lobby. play() is the loop: it reads the guide's current
 * row, lets obey() do one act for it, and steps the app a few frames. Keys stay down between two
 * acts, so walkTo() only sets a direction and has to be called again and again.
 */
#pragma once

#include "engine/canvas/keys.h"
#include "engine/contacts/collider.h"
#include "framework/framework.h"
#include "lessons/guide_ui_controller.h"
#include "match/game_controller.h"
#include "match/role_bar_controller.h"
#include "match/window_controller.h"
#include "net/http_client.h"
#include "tables/global_configure_table.h"
#include "tests/road/road_fixture.h"

// A new player, who does what the lessons say, with the controls that he has.
class TutorialTest : public WholeRoadTest {
protected:
	// Before an account is made, as the tests sign up only later.
	TutorialTest() { server.players.beginWithTutorial(); }
	// Held keys belong to the program and not to the client; one left down would walk on in the
	// next test.
	~TutorialTest() override { Keys::releaseAll(); }

	// A new account, from the launch to the first page after it. It may have got somewhere before.
	void arrive(int guide = 0) {
		server.players.loginTemplate["guide"] = guide;
		// Stage 0 begins with the choice between lessons and lobby, a later one in the lobby.
		std::string page = guide ? lobby : choice;
		signUp();
		ASSERT_TRUE(waitFor([&] { return isShown(page) && !isShown("Loading/LoadingUIPage(Clone)"); }));
	}
	// The same by hand, from the opening film on.
	void beginAsGuest() {
		// Platform and preferences are read by the launch, so they come first.
		GlobalVariables::platform = guestBuild;
		PrefValSet::savefirst(1);
		launch();
		ASSERT_TRUE(tap("Movie/openning_main_caozuo(Clone)/skip"));
		for (auto button : {"PolicyPanel/btn_uidlogin", "Tourist_landingPanel/btn_register",
		                    "createNamePanel/btn_random", "createNamePanel/btn_confim", "startPanel/btn_start"})
			ASSERT_TRUE(tap(startPage + button));
		ASSERT_TRUE(waitFor([&] { return isShown(choice); }));
	}
	// The program was ended, and is started again.
	void beginAgain() {
		Keys::releaseAll();
		launch();
		ASSERT_TRUE(tap("Movie/openning_main_caozuo(Clone)/skip"));
		// Two buttons where a new guest has five: rules and name were settled the first time.
		for (auto button : {"Tourist_landingPanel/btn_register", "startPanel/btn_start"})
			ASSERT_TRUE(tap(startPage + button));
	}
	// The next report is cut off, the second try of it, too.
	void loseReport() { server.http.script("/guide", {.drop = true, .times = 2}); }
	void startLesson(const std::string& page, const std::string& button) {
		UIPage::ShowPage(page);
		ASSERT_TRUE(tap("Home/" + page + "(Clone)/" + button));
		ASSERT_TRUE(waitFor([&] { return isFighting(); }));
	}
	// From the result back to the lobby.
	void takeReward(bool isLost = false) {
		// Has to be prepared before the tap on the reward, which sends the report.
		if (isLost) loseReport();
		client->app.run(3);
		ASSERT_TRUE(tap(screen + "result_group_rank/btn_reward"));
		client->app.run(3);
		client->screen.tap(Vec2 {-500, -320});
		if (isLost) ASSERT_TRUE(tap(screen + "PublicUIRewardPage(Clone)/lesson_report(Clone)/panel/btn_again"));
		ASSERT_TRUE(arrivesInLobby());
	}
	// Null outside a lesson. game(), layer() and control() rely on it, so ask map() or
	// isFighting() first.
	Object* map() { return find("GuideGame/map_fight(Clone)"); }
	GameController& game() { return *map()->get<GameController>(); }
	Object& layer() { return map()->at("UIPanel/GuideUI(Clone)"); }
	bool isFighting() { return map() && game().mainController && !isShown("Loading/LoadingUIPage(Clone)"); }
	// Around whatever stands in the way. False when there is none.
	bool walkTo(Vec2 to) {
		using Cell = std::pair<int, int>;
		// The map as a grid of 40 by 32 cells, each 90 wide and high.
		constexpr int cell = 90, columns = 40, rows = 32;
		const Vec2 feet {25, 20};
		// Counts from the feet: someone at 160,100 has them at 185,120 and stands in cell 2,1.
		auto cellOf = [&](Vec2 at) { return Cell {int(at.x + feet.x) / cell, int(at.y + feet.y) / cell}; };
		std::set<Cell> solid;
		for (auto& placement : MapDataContent::mapBuilds) {
			auto* type = GlobalConfigureTable::builds.find(placement.buildId);
			// Types 6 to 8 can be walked through.
			if (type->typeid_ >= 6 && type->typeid_ <= 8) continue;
			auto box = game().boxList.find(placement.id);
			// A box that has been broken no longer blocks its cells.
			if (type->typeid_ == 1 && (box == game().boxList.end() || !box->second)) continue;
			for (int x = 0; x < type->w / cell; ++x)
				for (int y = 0; y < type->h / cell; ++y) solid.insert({placement.x + x, placement.y + y});
		}
		Vec2 here = game().mainPlayer->localPosition();
		Cell start = cellOf(here), goal = cellOf(to);
		// For a cell that has been reached, the neighbour one step closer to the goal. As the
		// search starts at the goal, the entry for the start is the next step itself and no path
		// has to be turned round. The goal points to itself, so that it counts as seen.
		std::map<Cell, Cell> nextTo {{goal, goal}};  // seen from the goal
		std::vector<Cell> queue {goal};
		for (size_t i = 0; i < queue.size() && !nextTo.contains(start); ++i)
			for (auto [dx, dy] : {Cell {1, 0}, {-1, 0}, {0, 1}, {0, -1}}) {
				Cell c {queue[i].first + dx, queue[i].second + dy};
				if (c.first < 0 || c.second < 0 || c.first >= columns || c.second >= rows) continue;
				// The start may lie in a solid cell when he leans against something. The goal
				// isn't checked at all, so a box can be walked up to.
				if ((c != start && solid.contains(c)) || !nextTo.try_emplace(c, queue[i]).second) continue;
				queue.push_back(c);
			}
		// Also when there is no way: he then stands still and doesn't run on in the old direction.
		Keys::releaseAll();
		if (!nextTo.contains(start)) return false;
		Cell next = nextTo[start];
		if (start != goal && next != goal) {
			// The middle of the next cell, less the feet: for cell 1,0 that is 135,45 - 25,20 =
			// 110,25. Within reach of the goal he makes straight for it instead.
			to = Vec2 {(float(next.first) + .5f) * cell, (float(next.second) + .5f) * cell} - feet;
			constexpr float aside = 28;  // he is wider than his feet
			for (int side : {-1, 1}) {
				// Something solid on the right moves him 28 to the left, and the other way round.
				// Between two walls both cancel out and he keeps to the middle.
				if (solid.contains({next.first + side, next.second})) to.x -= aside * float(side);
				if (solid.contains({next.first, next.second + side})) to.y -= aside * float(side);
			}
		}
		Vec2 way = to - here;
		// Closer than 12 counts as there, or he would tremble around the point.
		if (std::abs(way.x) > 12) Keys::set(way.x > 0 ? Keys::Right : Keys::Left, true);
		if (std::abs(way.y) > 12) Keys::set(way.y > 0 ? Keys::Up : Keys::Down, true);
		return true;
	}
	void tapIn(Object& thing) {
		client->screen.tap(client->screen.worldToCanvas(thing.toWorld(thing.localRect().center())));
	}
	Object& control(std::string_view path) { return game().GetWindowController().GetGameUI()->at(path); }
	// From further than 170 he only walks closer. Otherwise a single frame with the key down turns
	// him towards the target before he strikes.
	void attack(Vec2 at) {
		Vec2 way = at - game().mainPlayer->localPosition();
		if (way.length() > 170) {
			walkTo(at);
			return;
		}
		if (std::abs(way.x) > 20) Keys::set(way.x > 0 ? Keys::Right : Keys::Left, true);
		if (std::abs(way.y) > 20) Keys::set(way.y > 0 ? Keys::Up : Keys::Down, true);
		client->app.step(1 / 60.0);
		Keys::releaseAll();
		tapIn(control("btn_pugong"));
	}
	// One act of a sensible player.
	void obey(const ValGuide& row) {
		Keys::releaseAll();
		auto places = [&](const std::string& text) {
			Vec2 at;
			sscanf(text.c_str(), "%f,%f", &at.x, &at.y);
			return at;
		};
		auto nearest = [&](auto& objects) {
			// Stays null when there are none; the callers check that.
			Object* best = nullptr;
			Vec2 here = game().mainPlayer->localPosition();
			for (Object* one : objects)
				if (!best || (one->localPosition() - here).length() < (best->localPosition() - here).length())
					best = one;
			return best;
		};
		auto fight = [&](int id) {
			// Whoever is missing or already beaten isn't attacked, but the skill is used as long
			// as there is magic for it.
			if (auto* role = game().GetRole(id); role && role->GetData().hp > 0) attack(role->object().localPosition());
			if (game().mainData->magicCount > 0) tapIn(control("btn_skill_01"));
		};
		std::vector<Object*> boxes, crystals;
		for (auto& [id, box] : game().boxList)
			if (box && box->get<BoxCollider>()) boxes.push_back(box.get());
		for (Object* one : game().expPanel->children())
			if (one->get<Collectable>()) crystals.push_back(one);
		switch (row.type) {
			case 1:
				return tapIn(layer().at("dialog_panel/talk"));
			case 9:
				return tapIn(layer().at("GuideUIView/btn_queding"));
			case 3: {
				// The row's value is the index: "3" is btn_pugong. 1 is walking up, done with a
				// key before the table is read.
				constexpr const char* controls[] = {"", "", "btn_change", "btn_pugong", "btn_flash", "btn_skill_01"};
				int which = std::atoi(row.value.c_str());
				if (which == 1) return Keys::set(Keys::Up, true);
				return tapIn(control(controls[which]));
			}
			case 5:
				walkTo(places(row.value));
				return;
			case 6:
				if (Object* box = nearest(boxes)) attack(box->localPosition());
				return;
			case 4:
				// Crystals come first; with none lying about he breaks the nearest box.
				if (Object* crystal = nearest(crystals)) {
					walkTo(crystal->localPosition());
					return;
				}
				if (Object* box = nearest(boxes)) attack(box->localPosition());
				return;
			case 10:
				return fight(1001);
			case 12:
			case 16:
				return fight(1002);
			case 13: {
				std::vector<Object*> bottles;
				// Only the beginning of the name counts, as more may follow it.
				for (Object* one : game().magicPanel->children())
					if (one->name().starts_with("icon_100056")) bottles.push_back(one);
				if (Object* bottle = nearest(bottles)) walkTo(bottle->localPosition());
			}
		}
	}
	// Plays until the chapter has ended, or the battle. False when he gets stuck.
	testing::AssertionResult play(int chapter, double limit = 90) {
		const ValGuide* last = nullptr;
		// Game time since the row last changed. A turn is 6 frames of 1/60 and adds .1, so the
		// limit of 90 is about 900 turns.
		double stuck = 0;
		while (map() && GlobalVariables::currentguide == chapter && MapDataContent::isGame) {
			auto* guide = layer().get<GuideUIController>();
			auto* row = guide ? guide->current() : nullptr;
			if (row != last) {
				if (row) printf("%d.%d after %.1f s\n", row->guide, row->step, stuck), picture(*row);
				last = row, stuck = 0;
			}
			if (row) obey(*row);
			// What he just did may have ended the match, and layer() needs the map.
			if (!map()) break;
			// The report wasn't heard and the lesson asks: he tries again, and retries counts it
			// for the test.
			if (Object* again = layer().find("lesson_report(Clone)/panel/btn_again");
			    again && again->isActiveInTree()) {
				save("lesson_unheard");
				++retries;
				tapIn(*again);
			}
			for (int i = 0; i < 6 && map(); ++i) client->app.step(1 / 60.0);
			// While no row is due, the answer may still be on its way. Without a pause game time
			// would run far ahead of it.
			if (!row) std::this_thread::sleep_for(std::chrono::milliseconds(1));
			if ((stuck += .1) > limit) {
				Vec2 here = game().mainPlayer->localPosition();
				save(fmt::format("lesson_stuck_{}", chapter));
				return testing::AssertionFailure()
				       << "stuck in " << chapter << "." << (row ? row->step : 0) << " at " << here.x << "," << here.y;
			}
		}
		Keys::releaseAll();
		return testing::AssertionSuccess();
	}
	void picture(const ValGuide& row) {
		if (!pictures) return;
		// Two thirds of a second, for the dialog to settle before the picture. They aren't counted
		// as stuck.
		for (int i = 0; i < 40; ++i) client->app.step(1 / 60.0);
		savePicture(client->screen, fmt::format("lesson_{}_{}", row.guide, row.step));
	}
	bool pictures = true;
	int retries = 0;
	const std::string screen = "GuideGame/map_fight(Clone)/UIPanel/GameUI(Clone)/";
	const std::string choice = "Home/GuideUiChangeSwitch(Clone)", story = "Home/guideUI(Clone)",
	                  first = "Home/RoomUIFirstStart(Clone)", yard = "Home/RoomUITraining(Clone)",
	                  second = "Home/RoomUISecondStart(Clone)";
};
