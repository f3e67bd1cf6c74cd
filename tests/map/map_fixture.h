#pragma once

#include "map/baoxiang_controller.h"
#include "map/boss_controller.h"
#include "map/exp_controller.h"
#include "match/build_data_controller.h"
#include "tests/match/fight_fixture.h"

// A fight on a map of the test's own: nothing stands on it but what the start message brings.
class MapTest : public FightTest {
protected:
	// The players, then what else the start message has.
	void enter(const std::vector<JsonObject>& players, JsonObject more = {}, int roomType = 1) {
		fight(players, "me001", std::move(more), roomType);
		step();
	}
	Object& ground() { return *game->expPanel; }
	Object* crystal(int id) { return ground().find(std::to_string(id)); }
	static void tellCrystals(const JsonObject& message) { MapDataContent::crystalList.push(message.dump()); }
	static JsonObject fallen(int type, int rid, int value, int numStart, JsonObject more = JsonObject::object()) {
		JsonObject drop = {{"type", type}, {"rid", rid},  {"surIntegral", 0},     {"maxHold", 0},  {"maxPhy", 0},
		                   {"speed", 300}, {"rSeed", 60}, {"numStart", numStart}, {"sNum", value}, {"putDown", 0}};
		drop.update(more);
		return drop;
	}
	static std::pair<int, int> rounded(Vec2 at) { return {int(std::lround(at.x)), int(std::lround(at.y))}; }
};
