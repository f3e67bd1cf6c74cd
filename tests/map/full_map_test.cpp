/*
 * Fills a fight with eight players and their pets, sprays, 160 crystals, a boss, a mine and a
 * falling box, and saves a picture of it for each arena. Positions and kinds are computed from the
 * index, not drawn at random, so a picture can be compared with an earlier one.
 */
#include "map/exp_controller.h"
#include "tests/match/fight_fixture.h"

namespace {

class FullMap : public FightTest, public testing::WithParamInterface<const char*> {};

// Everything that a map can hold at once, in a picture to look at.
TEST_P(FullMap, ShowsEverything) {
	std::vector<JsonObject> players;
	const Vec2 middle {1700, 950};
	// Two rows of four around the middle, teams alternating: player 5 stands at 1570, 1040 in team
	// 2 with pet 26.
	for (int i = 0; i < 8; ++i)
		players.push_back(mage(1001 + i, i ? "p" + std::to_string(i) : "me", 1 + i % 2,
		                       middle + Vec2 {float(i % 4) * 170 - 300, float(i / 4) * 210 - 120},
		                       {{"skin", 1 + i}, {"pet", 21 + i}, {"footprint", 61 + i % 4}}));
	auto crystals = JsonObject::object();
	static constexpr int worth[] {1, 1, 10, 1, 30, 1, 10, 100, 1, 10};
	for (int i = 0; i < 160; ++i)
		crystals[std::to_string(3000 + i)] = {
		    {"x", 1000 + i * 397 % 1500}, {"y", 500 + i * 211 % 1000}, {"score", worth[i % 10]}};
	// The boss travels as a string that holds JSON, not as a nested object.
	fight(players, GetParam(), {{"crystal", crystals}, {"boss", R"({"rId":500,"x":110000,"y":74000,"hp":4200})"}});
	step(60);
	game->GetExpController().CrystalMine({1980, 760});
	// The next line reads the first box, which an empty list doesn't have.
	ASSERT_FALSE(game->boxList.empty());
	MapDataContent::newBoxDownList.push({{game->boxList.begin()->first}, 5, 1, 31, 2, 1});
	step(125);
	save(std::string("map_") + GetParam());
	EXPECT_GT(game->expPanel->childCount(), 150u);
	EXPECT_EQ(game->pets.size(), 8u);
	// Errors are reported only after the picture is saved, so that it is there to look at when
	// they occur.
	for (auto& error : errors) ADD_FAILURE() << error;
}

INSTANTIATE_TEST_SUITE_P(Arenas, FullMap, testing::Values("me001", "me004", "me005"));

}  // namespace
