// What a fight costs besides drawing, and what pages cost when they are copied.
#include <benchmark/benchmark.h>

#include <atomic>
#include <cstdlib>
#include <new>

#include "engine/canvas/widgets.h"
#include "engine/contacts/contacts.h"
#include "engine/core/app.h"
#include "engine/motion/animator.h"
#include "engine/motion/tween.h"

// Atomic because any thread may allocate. The number only grows, so a benchmark notes it before
// its loop and reports the difference.
static std::atomic<int64_t> allocations = 0;
// Replaces the global operator for the whole program, so what the engine and the standard library
// allocate through it is counted, too.
[[gnu::noinline]] void* operator new(size_t size) {
	++allocations;
	if (void* p = std::malloc(size)) return p;
	throw std::bad_alloc();
}
// Has to go together with the malloc above: memory from the replaced new must be given back with
// free.
[[gnu::noinline]] void operator delete(void* p) noexcept {
	std::free(p);
}
[[gnu::noinline]] void operator delete(void* p, size_t) noexcept {
	std::free(p);
}

namespace {

struct Counter : Component {
	int count = 0;
	void Update() override { ++count; }
};

struct Stepper : Component {
	int count = 0;
	void FixedUpdate() override { ++count; }
};

// Walks in circles and notices what it walks through.
struct Walker : Component, ContactListener {
	Vec2 home;
	float angle = 0;
	int met = 0;
	// The starting x serves as the first angle, so that walkers from different columns don't
	// circle in step.
	void Awake() override { home = object().position(), angle = home.x; }
	void FixedUpdate() override {
		// A full circle takes about 209 fixed steps, 2π / 0.03.
		angle += 0.03f;
		object().setPosition(home + Vec2 {std::cos(angle), std::sin(angle)} * 120);
	}
	void OnTriggerEnter(Collider&) override { ++met; }
};

AssetPtr<AnimationTable> walkTable() {
	auto table = std::make_shared<AnimationTable>();
	table->states = {
	    {"idle", .8f, true, {}, {{"walk", "move"}}, {{"body", "y", {{0, 0}, {.4f, 4}, {.8f, 0}}}}},
	    {"walk",
	     .5f,
	     true,
	     {{.25f, "step"}},
	     {{"idle", "move", 0}},
	     {{"body", "y", {{0, 0}, {.25f, 8}, {.5f, 0}}}, {"body", "rotation", {{0, -3}, {.25f, 3}, {.5f, -3}}}}}};
	return table;
}

// 2,500 objects: 40 animated roles, 60 moving triggers, 740 still colliders, 600 callbacks.
void buildFight(Object& map) {
	map.setScale(0.01f);
	auto table = walkTable();
	// Fills a grid row by row with 90 between neighbours: spot(31, 30) is column 1 of row 1, so
	// {90, 90}.
	auto spot = [](int i, int columns) { return Vec2 {float(i % columns) * 90, float(i / columns) * 90}; };
	for (int i = 0; i < 740; ++i) {
		Object& build = map.addChild("build");
		build.setPosition(spot(i, 30));
		build.addChild("picture");
		build.add<BoxCollider>().setSize({80, 60});
		// 500 callbacks come from here; the 60 Walkers and 40 Steppers below make them 600.
		if (i < 500) build.add<Counter>();
	}
	for (int i = 0; i < 60; ++i) {
		Object& role = map.addChild("role");
		// Every twelfth place of the same grid. The last one, 59 * 12 = 708, is still below 740,
		// so each role begins where a still collider stands and has something to walk through.
		role.setPosition(spot(i * 12, 30));
		role.addChild("body").addChild("picture");
		role.add<CircleCollider>().setTrigger(true);
		role.add<Walker>();
		if (i < 40) {
			role.add<Stepper>();
			auto& animator = role.add<Animator>();
			animator.setTable(table);
			// Odd roles get the bool set and even ones don't, 20 of each, so the conditions of
			// both states in the table are put to use.
			animator.setBool("move", i % 2);
		}
	}
	// Fills up the number of objects: 740 * 2 + 60 * 3 + 840 = 2,500, without the map itself.
	for (int i = 0; i < 840; ++i) map.addChild("mark");
}

void FrameOfAFight(benchmark::State& state) {
	App app;
	buildFight(app.root().addChild("map"));
	// Lets the fight run before the count is taken, so that what is set up in the first frames
	// isn't charged to the measured ones.
	app.run(1);
	int64_t before = allocations;
	for (auto _ : state) app.step(0.02);
	state.counters["allocations"] = double(allocations - before) / double(state.iterations());
}
BENCHMARK(FrameOfAFight)->Unit(benchmark::kMicrosecond);

void CopyOfThirtyObjects(benchmark::State& state) {
	App app;
	// Stands outside the app's tree, so stepping the app doesn't touch it. With its 29 children it
	// makes the thirty objects.
	Object item("item");
	auto table = walkTable();
	for (int i = 0; i < 29; ++i) {
		Object& o = item.addChild("part_" + std::to_string(i));
		if (i % 3 == 0)
			o.add<Text>().setText("A text of some length");
		else
			o.add<Image>().setStyle("panel");
		// Parts 1, 7, 13, 19 and 25. None of them is divisible by 3, so a button always joins an
		// Image and never a Text.
		if (i % 6 == 1) o.add<Button>();
		if (i % 10 == 0) o.add<Animator>().setTable(table);
		if (i % 5 == 0) o.add<BoxCollider>();
	}
	Object& page = app.root().addChild("page");
	for (auto _ : state) {
		Object& copy = instantiate(item, &page);
		state.PauseTiming();
		copy.destroy();
		app.step(0.001);
		state.ResumeTiming();
	}
}
BENCHMARK(CopyOfThirtyObjects)->Unit(benchmark::kMicrosecond);

Routine waitOnce() {
	co_await nextFrame();
}

void RoutineStartedAndResumed(benchmark::State& state) {
	App app;
	auto& host = app.root().addChild("host").add<Counter>();
	// One round goes ahead uncounted, so that storage which grows only once doesn't show up in the
	// allocations per routine.
	for (int i = 0; i < 1000; ++i) host.start(waitOnce());
	app.step(0.001);
	int64_t before = allocations;
	for (auto _ : state) {
		for (int i = 0; i < 1000; ++i) host.start(waitOnce());
		app.step(0.001);
	}
	state.SetItemsProcessed(state.iterations() * 1000);
	state.counters["allocations"] = double(allocations - before) / double(state.iterations()) / 1000;
}
BENCHMARK(RoutineStartedAndResumed)->Unit(benchmark::kMicrosecond);

void CastAmongColliders(benchmark::State& state) {
	App app;
	buildFight(app.root().addChild("map"));
	app.run(1);
	for (auto _ : state) benchmark::DoNotOptimize(Contacts::castCircle({10, 10}, 0.4f, {1, 0.5f}, 2));
}
BENCHMARK(CastAmongColliders)->Unit(benchmark::kMicrosecond);

void TweensOfAFrame(benchmark::State& state) {
	App app;
	for (int i = 0; i < 100; ++i) Tween::moveBy(app.root().addChild("o"), {100, 0}, 1).repeat(-1, true);
	for (auto _ : state) app.step(0.001);
}
BENCHMARK(TweensOfAFrame)->Unit(benchmark::kMicrosecond);

}  // namespace
