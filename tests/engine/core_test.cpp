/*
 * Checks the core of the engine without content or a window: the object tree and its callbacks,
 * routines and delayed calls, records read from JSON, patchable methods and methods called by
 * name. The tree tests drive an App of their own by hand with step and run, so frame times are
 * exact. Tracer components write each callback to one shared list, and the tests compare that list
 * with the expected order. A few tests change global state, such as the clock or runPatch, and put
 * it back at their end.
 */
#include <gtest/gtest.h>

#include "engine/core/app.h"
#include "engine/core/json.h"
#include "engine/core/patch.h"

namespace {

// Shared by all Tracers, whatever object they sit on. It outlives a test, so CoreTest::SetUp has
// to empty it.
std::vector<std::string> calls;

struct Tracer : Component {
	std::string note;
	Ref<Object> friendly;
	FIELDS(Tracer, Component, note, friendly)

	void say(const char* what) { calls.push_back(object().name() + " " + what); }
	void Awake() override { say("awake"); }
	void OnEnable() override { say("enable"); }
	void Start() override { say("start"); }
	void FixedUpdate() override { say("fixed"); }
	void Update() override { say("update"); }
	void LateUpdate() override { say("late"); }
	void OnDisable() override { say("disable"); }
	void OnDestroy() override { say("destroy"); }
};

struct Plain : Component {};

class CoreTest : public testing::Test {
protected:
	void SetUp() override { calls.clear(); }
	App app;
};

TEST_F(CoreTest, CallbacksComeInTheOrderOfTheFrame) {
	Object& a = app.root().addChild("a");
	a.add<Tracer>();
	app.step(0.02);
	a.destroy();
	calls.push_back("destroyed");
	app.step(0.001);
	// A step of 0.02 is long enough for a fixed update, one of 0.001 isn't. After destroy() the
	// object still gets the update and late update of the next step, and only then disable and
	// destroy.
	EXPECT_EQ(calls, (std::vector<std::string> {"a awake", "a enable", "a start", "a fixed", "a update", "a late",
	                                            "destroyed", "a update", "a late", "a disable", "a destroy"}));
}

// The parent forgets the page at once, but page and button stay valid until the next step has
// ended. Then each Ref turns false by itself, so a Ref may be kept where a plain reference would
// dangle.
TEST_F(CoreTest, ADestroyedObjectLeavesItsParentAtOnceAndLivesToTheEndOfTheFrame) {
	Object& page = app.root().addChild("page");
	Ref<Object> button = page.addChild("button");
	auto& part = button->add<Tracer>();
	Ref<Tracer> ref = part;
	page.destroy();
	EXPECT_EQ(app.root().find("page"), nullptr);
	EXPECT_EQ(app.root().childCount(), 0u);
	EXPECT_TRUE(button);
	EXPECT_EQ(ref->object().name(), "button");
	app.step(0.01);
	EXPECT_FALSE(button);
	EXPECT_FALSE(ref);
}

TEST_F(CoreTest, CopiesKeepFieldsAndPointIntoThemselves) {
	Object source("card");
	Object& icon = source.addChild("icon");
	auto& t = source.add<Tracer>();
	t.note = "hello";
	t.friendly = icon;
	EXPECT_TRUE(calls.empty()) << "a template runs nothing";
	Object& copy = instantiate(source, nullptr);
	EXPECT_EQ(copy.name(), "card(Clone)");
	EXPECT_EQ(copy.get<Tracer>()->note, "hello");
	// The field pointed at the icon of the source. In the copy it must point at the copy's own
	// icon, or changing one card would reach into another.
	EXPECT_EQ(copy.get<Tracer>()->friendly.get(), copy.find("icon"));
	EXPECT_EQ(calls.front(), "card(Clone) awake");
}

struct Host : Component {
	std::vector<int> steps;
	Routine Inner() {
		steps.push_back(10);
		co_await seconds(0.5);
		steps.push_back(11);
	}
	// Covers the kinds of wait in turn: the next frame, another routine, and a condition with a
	// time limit. The condition is never met, so until gives false after 0.3 seconds and 4 is
	// noted, not 99.
	Routine Run() {
		steps.push_back(1);
		co_await nextFrame();
		steps.push_back(2);
		co_await Inner();
		steps.push_back(3);
		bool met = co_await until([] { return false; }, 0.3);
		steps.push_back(met ? 99 : 4);
	}
	Routine Fails() {
		co_await nextFrame();
		throw std::runtime_error("as it should");
	}
};

// start() runs a routine up to its first wait before it returns, hence the 1 without a step. The
// first step brings 2 and enters Inner, which notes 10; half a second later come 11 and 3, and the
// time limit then brings 4. The routine that throws must not disturb its neighbour.
TEST_F(CoreTest, RoutinesWaitNestAndEndWithTheirHost) {
	Clock::useManual(0);
	Object& o = app.root().addChild("host");
	auto& host = o.add<Host>();
	host.start(host.Run());
	host.start(host.Fails());
	EXPECT_EQ(host.steps, std::vector {1});
	app.step(0.1);
	EXPECT_EQ(host.steps, (std::vector {1, 2, 10}));
	app.run(0.5, 0.1);
	EXPECT_EQ(host.steps, (std::vector {1, 2, 10, 11, 3}));
	app.run(0.4, 0.1);
	EXPECT_EQ(host.steps.back(), 4);

	auto id = host.start(host.Run());
	EXPECT_TRUE(app.isRoutineRunning(id));
	bool rang = false;
	o.delay(0.2, [&] { rang = true; });
	o.setActive(false);
	EXPECT_FALSE(app.isRoutineRunning(id));
	app.run(0.3, 0.1);
	EXPECT_TRUE(rang) << "delayed calls survive hiding";
	EXPECT_EQ(host.steps.back(), 1);
	Clock::useSystem();
}

TEST_F(CoreTest, RoutinesGoOnWhileTheirHostIsSwitchedOff) {
	Object& o = app.root().addChild("host");
	auto& host = o.add<Host>();
	host.setEnabled(false);
	auto id = host.start(host.Run());
	app.step(0.1);
	// Switching off the component doesn't hold its routine: 1, 2 and 10 are noted as usual. Only
	// making the object inactive ends it.
	EXPECT_EQ(host.steps.size(), 3u);
	o.setActive(false);
	EXPECT_FALSE(app.isRoutineRunning(id));
}

TEST_F(CoreTest, ADelayedCallMayCancelAnotherOfTheSameFrame) {
	Object& o = app.root().addChild("host");
	bool rang = false;
	uint64_t second = 0;
	// The lambda takes second by reference, because the id is given only by the next line. Both
	// calls fall due together, so the first has to cancel one that may already be picked for this
	// frame.
	o.delay(0.1, [&] { o.cancelDelay(second); });
	second = o.delay(0.1, [&] { rang = true; });
	app.run(0.3);
	EXPECT_FALSE(rang);
}

// Does something to its object from one of its callbacks.
struct Meddler : Component {
	std::function<void()> onAwake, onEnable, onUpdate, onDisable;
	void Awake() override {
		if (onAwake) onAwake();
	}
	void OnEnable() override {
		if (onEnable) onEnable();
	}
	void Update() override {
		if (onUpdate) onUpdate();
	}
	void OnDisable() override {
		if (onDisable) onDisable();
	}
};

TEST_F(CoreTest, CallbacksMayChangeTheirOwnObject) {
	Object& o = app.root().addChild("o");
	// On an inactive object the added components get no callbacks yet, so awake and enable run for
	// all three in one pass when it becomes active. Two of them remove themselves during that
	// pass.
	o.setActive(false);
	auto& removed = o.add<Meddler>();
	removed.onAwake = [&] { o.remove(removed); };
	auto& leaves = o.add<Meddler>();
	leaves.onEnable = [&] { o.remove(leaves); };
	o.add<Tracer>();
	o.setActive(true);
	EXPECT_EQ(calls, (std::vector<std::string> {"o awake", "o enable"})) << "the next one isn't passed over";
	app.step(0.001);
	app.step(0.001);

	auto& comesBack = o.add<Meddler>();
	// Making the object active again in the middle of its destruction must not save it: destroy
	// still has to be the last callback.
	comesBack.onDisable = [&] { o.setActive(true); };
	o.destroy();
	app.step(0.001);
	app.step(0.001);
	EXPECT_EQ(calls.back(), "o destroy");

	calls.clear();
	auto& maker = app.root().addChild("maker").add<Meddler>();
	maker.onUpdate = [&] {
		maker.onUpdate = nullptr;
		app.root().addChild("new").add<Tracer>();
	};
	app.step(0.001);
	// An object made during the update pass is awake and enabled at once and gets start and late
	// update in the same frame, but its first update only in the next.
	EXPECT_EQ(calls, (std::vector<std::string> {"new awake", "new enable", "new start", "new late"}));
}

TEST_F(CoreTest, ReparentingKeepsTheLocalOrTheWorldPlace) {
	Object& a = app.root().addChild("a");
	a.setPosition({100, 0});
	a.setRotation(90);
	a.setScale(2);
	Object& b = app.root().addChild("b");
	b.setPosition({30, 40});
	b.setParent(&a, Object::Keep::World);
	EXPECT_NEAR(b.worldPosition().x, 30, 1e-3);
	EXPECT_NEAR(b.worldPosition().y, 40, 1e-3);
	EXPECT_NEAR(b.rotation(), -90, 1e-3);
	b.setParent(&app.root());
	// Under a parent of scale 2, b needed a local scale of 1 / 2 = 0.5 to keep its size. Without
	// Keep::World the local values stay, so b still has 0.5 under the root.
	EXPECT_NEAR(b.scale().x, 0.5, 1e-5);
}

// at() gives something to write to even when the component (first case) or the whole object
// (second case) is missing. What is written there is lost, and nothing is added to the tree.
TEST_F(CoreTest, AMissingWidgetIsAStandIn) {
	Object& page = app.root().addChild("page");
	page.addChild("there");
	page.at<Tracer>("there").note = "nobody sees it";
	page.at<Tracer>("not/here").note = "nor this";
	EXPECT_EQ(page.childCount(), 1u);
	EXPECT_EQ(page.find("there")->get<Tracer>(), nullptr);
}

struct Row {
	int id = 0;
	std::string text;
	std::vector<int> counts;
	FIELDS(Row, NoBase, id, text, counts)
};
struct Wide : Row {
	float part = 1;
	std::vector<Row> rows;
	FIELDS(Wide, Row, part, rows)
};

// Unknown keys are skipped and a value of the wrong kind leaves the field as it was: "x" for id
// keeps 0. Numbers are held within a thousand million either way, so -2147483648 becomes
// -1'000'000'000. Text cut short makes readJson return false.
TEST(Records, ReadLenientlyAndWriteBack) {
	Wide w;
	ASSERT_TRUE(
	    readJson(R"({"unknown":{"a":[1]},"text":"caf\u00e9","id":"x","part":2,"rows":[{"id":7,"counts":[1,2]}]})", w));
	EXPECT_EQ(w.id, 0);
	EXPECT_EQ(w.text, "café");
	EXPECT_EQ(w.part, 2);
	ASSERT_EQ(w.rows.size(), 1u);
	EXPECT_EQ(writeJson(w.rows[0]), R"({"id":7,"text":"","counts":[1,2]})");
	EXPECT_FALSE(readJson("{\"id\":", w));
	ASSERT_TRUE(readJson(R"({"id":-2147483648,"part":2147483647})", w));
	EXPECT_EQ(w.id, -1'000'000'000) << "can be reckoned with";
	EXPECT_EQ(w.part, 1e9f);
}

// One use of each form of the macros: a method with an argument, a static one without an object,
// an overload that needs its type spelled out, and a constructor.
struct Bag : Trackable {
	int count = 3;
	int Count(int more) {
		PATCHABLE(Bag::Count, this, more);
		return count + more;
	}
	static void Clear() { PATCHABLE(Bag::Clear); }
	int Sum(int a) {
		PATCHABLE_OVERLOAD(int(Bag::*)(int), Bag::Sum, this, a);
		return a;
	}
	int Sum(int a, int b) { return a + b; }
	Bag() { PATCHABLE_CONSTRUCTOR(Bag); }
};

TEST(Patches, ReplaceAMethodAndReachTheOriginal) {
	Bag bag;
	Bag::Clear();
	EXPECT_EQ(bag.Count(1) + bag.Sum(1), 5);
	auto* slot = PatchSlot::find("Bag::Count");
	ASSERT_TRUE(slot);
	auto before = runPatch;
	runPatch = [](PatchSlot& slot, std::vector<ScriptValue>& args, ScriptValue& result) {
		// args[0] is the object, so args[1] is the method's first argument. Returning false lets
		// the original body run: Count(-1) gives 3 - 1 = 2.
		if (args[1].integer < 0) return false;  // as if the script had failed
		result = slot.callOriginal(args);
		// The original must be reached although the patch is still installed, or this would call
		// itself without end. It gives 3 + 1 = 4, which becomes 400.
		result.integer *= 100;
		return true;
	};
	slot->installed = true;
	EXPECT_EQ(bag.Count(1), 400);
	EXPECT_EQ(bag.Count(-1), 2);
	slot->installed = false;
	runPatch = before;
}

struct Story : Component {
	int lines = 0;
	std::string said;
	void Line() {
		PATCHABLE(Story::Line, this);
		++lines;
	}
	void Say(std::string what, int times) {
		PATCHABLE(Story::Say, this, what, times);
		said = what;
	}
	void Skip(int count) {
		PATCHABLE(Story::Skip, this, count);
		lines += count;
	}
};
struct LongStory : Story {};

// The component is looked for on the object and then above it, and a LongStory answers to the name
// of its base. Line runs twice and Skip adds 40, which makes 42. Anything that can't be found
// returns false.
TEST_F(CoreTest, ContentCallsMethodsByName) {
	Object& page = app.root().addChild("page");
	Object& button = page.addChild("button");
	auto& story = page.add<LongStory>();
	EXPECT_TRUE(callMethod(button, "Story.Line"));
	EXPECT_TRUE(callMethod(page, "Story.Line"));
	EXPECT_TRUE(callMethod(page, "Story.Skip(40)"));
	EXPECT_TRUE(callMethod(page, "Story.Say(once upon a time)"));
	EXPECT_EQ(story.lines, 42);
	EXPECT_EQ(story.said, "once upon a time");
	for (auto wrong : {"Story.None", "Line", "Bag.Count", ""}) EXPECT_FALSE(callMethod(button, wrong)) << wrong;
}

}  // namespace
