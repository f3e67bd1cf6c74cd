// The largest fight there is: 9 against 9, a boss, 300 crystals, 40 projectiles in the air.
#include <benchmark/benchmark.h>

#include <atomic>
#include <cstdlib>
#include <new>

#include "match/format_util.h"
#include "net/match_decoder.h"
#include "tests/match/fight_stage.h"

static std::atomic<int64_t> allocations = 0;
[[gnu::noinline]] void* operator new(size_t size) {
	++allocations;
	if (void* p = std::malloc(size)) return p;
	throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* p) noexcept {
	std::free(p);
}
[[gnu::noinline]] void operator delete(void* p, size_t) noexcept {
	std::free(p);
}

namespace {

using Match = MapDataContent;

class LargestFight : public FightStage {
public:
	explicit LargestFight(Screen::Options options = {}) : FightStage(std::move(options)) {
		std::vector<JsonObject> players;
		for (int id = 1; id <= 18; ++id) {
			Vec2 at {900.f + float(id % 6) * 260, 600.f + float(id / 6) * 330};
			players.push_back(mage(id, id == 1 ? "me" : "p" + std::to_string(id), 1 + id % 2, at,
			                       {{"attackSkin", 41 + id % 6}, {"hp", 30000}, {"maxHp", 30000}}));
		}
		auto crystals = JsonObject::object();
		for (int i = 0; i < 300; ++i)
			crystals[std::to_string(1000 + i)] = {
			    {"x", 150 + i % 25 * 130}, {"y", 150 + i / 25 * 150}, {"score", 1 + i % 3}};
		fight(players, "me001",
		      {{"crystal", crystals.dump()}, {"boss", R"({"rId":500,"x":180000,"y":100000,"hp":5000})"}});
	}

	// What a busy server sends in a frame: everybody turns now and then, shoots twice a second, somebody is hit.
	void news() {
		++frame;
		std::string records;
		for (int id = 2; id <= 18; ++id) {
			auto& role = *game->GetRole(id);
			float angle = float(frame / 40 + id);
			Vec2 way {std::cos(angle), std::sin(angle)};
			if ((frame + id * 3) % 12 == 0)
				append(records, FormatUtil::FormatMove(id, role.object().localPosition(), way, 1));
			if ((frame + id * 7) % 6 == 0) append(records, FormatUtil::FormatAttack(id, way));
		}
		if (frame % 3 == 0) {
			int victim = frame / 3 % 18 + 1;
			records += {0, 2, 7, 0, char(victim), 0x75, 0x30, 0, 1};
		}
		decodeMatch({PackageType::PKG_GAME, records}, 0);
	}

	static int shown(const Object& panel) {
		auto all = panel.children();
		return int(std::ranges::count_if(all, [](Object* o) { return o->isActive(); }));
	}

	int frame = 0;

private:
	// Moves and attacks come back as they were sent, but for the package's head and the room's number.
	static void append(std::string& records, std::string action) { records += std::string_view(action).substr(7); }
};

void BM_LargestFight(benchmark::State& state) {
	LargestFight fight;
	int64_t allocated = 0, frames = 0;
	auto step = [&] {
		fight.news();
		fight.client().actions.clear();
		int64_t before = allocations;
		fight.app->step(1 / 60.0);
		allocated += allocations - before;
	};
	for (int i = 0; i < 600; ++i) step();  // until the pools are filled
	allocated = 0;
	for (auto _ : state) {
		step();
		++frames;
	}
	state.counters["allocations"] = double(allocated) / double(frames);
	state.counters["crystals"] = fight.shown(*fight.game->expPanel);
	state.counters["flying"] = fight.shown(*fight.game->skillPanel);
}
BENCHMARK(BM_LargestFight)->Unit(benchmark::kMicrosecond);

// The same in a window that has no graphics card behind it. The CPU column counts: the window waits for its turn.
void BM_LargestFightInAWindow(benchmark::State& state) {
	setenv("SDL_VIDEODRIVER", "dummy", 0);
	LargestFight fight({.window = true});
	auto step = [&] {
		fight.news();
		fight.client().actions.clear();
		fight.app->step(1 / 60.0);
	};
	for (int i = 0; i < 120; ++i) step();
	for (auto _ : state) step();
}
BENCHMARK(BM_LargestFightInAWindow)->Unit(benchmark::kMillisecond);

// From the start message to the first frame, everything of the map made.
void BM_EnterTheFight(benchmark::State& state) {
	for (auto _ : state) {
		LargestFight fight;
		fight.step(2);
	}
}
BENCHMARK(BM_EnterTheFight)->Unit(benchmark::kMillisecond);

}  // namespace
