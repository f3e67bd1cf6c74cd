/*
 * Puts the battle screen on top of a simulated fight, for tests that look at what the player sees.
 * Players are gathered with join, and open starts the fight with them and fills screenUI and ui,
 * so the helpers for reading and clicking work from then on.
 */
#pragma once

#include "hud/battle.h"
#include "hud/game_ui_controller.h"
#include "tests/match/fight_fixture.h"

// A fight seen through the screen over it.
class HudTest : public FightTest {
protected:
	using Match = MapDataContent;
	static constexpr int own = 1000;  // the local player's role

	// The extra fields are merged last and so override the defaults, including uid, score or
	// position.
	void join(int id, const std::string& nickname, int group, int score, JsonObject more = {}) {
		auto player = mage(id, id == own ? "me" : std::to_string(id), group, {1500, 1000},
		                   {{"nickname", nickname}, {"score", score}, {"skillScore", score}});
		if (more.is_object()) player.update(more);
		players.push_back(player);
	}
	// With everybody who has joined.
	void open(int roomType, JsonObject more = {}) {
		fight(players, "me001", std::move(more), roomType);
		screenUI = game->GetWindowController().GetGameUI();
		ui = screenUI->get<GameUIController>();
	}
	PlayerData& me() { return *game->mainData; }
	void run(double time) { app->run(time); }
	bool isShown(std::string_view path) { return screenUI->at(path).isActiveInTree(); }
	std::string text(std::string_view path) { return screenUI->at<Text>(path).text(); }
	void click(std::string_view path) { screenUI->at<Button>(path).click(); }

	std::vector<JsonObject> players;
	Ref<Object> screenUI;
	Ref<GameUIController> ui;
};
