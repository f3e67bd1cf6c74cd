/*
 * Reads the tables and spawn points of each arena and checks them on a grid of cells, without
 * starting a fight. The buildings that block the way are gathered first. A search from one spawn
 * point then finds where a role fits, and the free cells and all listed points are held against
 * its result. The buildings must also look the same from both sides.
 */
#include <gtest/gtest.h>

#include <nlohmann/json.hpp>
#include <set>

#include "engine/engine.h"
#include "engine/platform/paths.h"
#include "framework/resources/ab_manager.h"
#include "map_tools/map_files.h"
#include "tables/rows/map_rows.h"

// The arenas of duels, as bots and players meet them. Lessons have grounds of their own.
namespace {

using Cell = std::pair<int, int>;
// In cells, and a cell in units: the arena measures 3600 by 2160.
constexpr int columns = 40, rows = 24, cell = 90;

struct Arena {
	std::set<Cell> solid;
	bool isFree(Cell c) const {
		// Cells outside count as not free, which also keeps the search below from running off the
		// grid.
		return c.first >= 0 && c.second >= 0 && c.first < columns && c.second < rows && !solid.contains(c);
	}
	// Room for a role and some more: two cells by two, from its lower left one.
	bool hasRoom(Cell c) const {
		auto [x, y] = c;
		return isFree(c) && isFree({x + 1, y}) && isFree({x, y + 1}) && isFree({x + 1, y + 1});
	}
	// Walks from square to square and returns their lower left cells. A square without room, or
	// one seen before, ends that branch, so the search stops by itself. If the start has no room
	// the result is empty.
	std::set<Cell> reachedFrom(Cell start) const {
		std::set<Cell> seen;
		std::vector<Cell> next {start};
		while (!next.empty()) {
			Cell c = next.back();
			next.pop_back();
			if (!hasRoom(c) || !seen.insert(c).second) continue;
			auto [x, y] = c;
			next.insert(next.end(), {{x + 1, y}, {x - 1, y}, {x, y + 1}, {x, y - 1}});
		}
		return seen;
	}
};

class Arenas : public testing::TestWithParam<const char*> {};

TEST_P(Arenas, AreFairAndNobodyGetsStuck) {
	ABManager::LocalAddress = Paths::shippedBundles() + "/";
	std::string map = GetParam();
	EXPECT_TRUE(ABManager::LoadResSingle<Template>("perfabmaps", map)) << "has no floor";
	// A folder that isn't there, so that no designer's tables take the place of the shipped ones.
	MapFiles files("/nowhere");
	std::map<int, BuildEntity> types;
	for (auto& type : files.read<BuildEntity>("val_builddate")) types[type.id] = type;

	Arena arena;
	std::set<int> ids;
	std::set<std::tuple<int, int, int>> places;
	for (auto& p : files.read<BuildMapEntity>(map)) {
		EXPECT_TRUE(p.id > 1000 && p.id < 65536 && ids.insert(p.id).second) << p.id << " is taken, maybe by a role";
		ASSERT_TRUE(types.contains(p.buildId)) << p.buildId;
		places.insert({p.buildId, p.x, p.y});
		static constexpr int open[] {6, 7, 8};  // stages, traps and grass
		if (std::ranges::find(open, types[p.buildId].typeid_) != std::end(open)) continue;
		// Sizes are in units: a width of 180 blocks two cells. A cell outside the arena or one
		// taken by an earlier building fails.
		for (int x = 0; x < types[p.buildId].w / cell; ++x)
			for (int y = 0; y < types[p.buildId].h / cell; ++y)
				EXPECT_TRUE(arena.isFree({p.x + x, p.y + y}) && arena.solid.insert({p.x + x, p.y + y}).second) << p.id;
	}
	for (auto [kind, x, y] : places) {
		// Where the building lands when the arena is turned by half around its centre. One of 2 by
		// 1 cells at 3, 5 needs its like at 40 - 3 - 2 = 35 and 24 - 5 - 1 = 18.
		std::tuple other {kind, columns - x - types[kind].w / cell, rows - y - types[kind].h / cell};
		EXPECT_TRUE(places.contains(other))
		    << "the other side has no " << types[kind].name_ch << " for " << x << ":" << y;
	}

	auto spawns = nlohmann::json::parse(ABManager::LoadResSingle<TextAsset>("data", map + "_spawns")->text);
	auto cellOf = [](const nlohmann::json& at) {  // of a role's middle
		// A spawn at 230, 1030 has its middle at 270, 1080 and so lies in cell 3, 12.
		return Cell {(at[0].get<int>() + 40) / cell, (at[1].get<int>() + 50) / cell};
	};
	auto reached = arena.reachedFrom(cellOf(spawns["groups"][0][0]));
	// The search knows squares by their lower left cell, so a cell is reached if any of the four
	// squares that cover it was.
	auto isReached = [&](Cell c) {
		auto [x, y] = c;
		return reached.contains(c) || reached.contains({x - 1, y}) || reached.contains({x, y - 1}) ||
		       reached.contains({x - 1, y - 1});
	};
	// This also rules out gaps one cell wide: they are free, but no square of two by two covers
	// them.
	for (int x = 0; x < columns; ++x)
		for (int y = 0; y < rows; ++y)
			EXPECT_TRUE(!arena.isFree({x, y}) || isReached({x, y})) << "no way to " << x << ":" << y;
	ASSERT_EQ(spawns["groups"].size(), 2u);
	// A copy that collects the free points, both groups, the boss and the mines for one check.
	auto everywhere = spawns["free"];
	for (auto& group : spawns["groups"]) {
		EXPECT_EQ(group.size(), 9u);
		everywhere.insert(everywhere.end(), group.begin(), group.end());
	}
	everywhere.push_back(spawns["boss"]);
	everywhere.insert(everywhere.end(), spawns["mines"].begin(), spawns["mines"].end());
	for (auto& at : everywhere) EXPECT_TRUE(isReached(cellOf(at))) << "nobody can stand at " << at;
}

INSTANTIATE_TEST_SUITE_P(Shipped, Arenas, testing::Values("me001", "me004", "me005", "me006", "me007"));

}  // namespace
