/*
 * Tests how scripts replace C++ methods. The methods of Shop, Page and ShopPage open with a macro
 * that names them, and a script run through the fixture's chunk puts a function under such a name
 * with patch(). The tests then call the C++ method as the game would and look at its result, the
 * fields and the log. When a patch fails, the C++ body runs instead, so many expected numbers are
 * simply what the body gives. Patches aren't held by the chunk alone, so the fixture clears them
 * after each test.
 */
#include "engine/script/script.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/canvas/graphic.h"
#include "engine/core/app.h"
#include "engine/core/patch.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

struct Item {
	int id = 0;
	std::string name;
	std::vector<int> counts;
	FIELDS(Item, NoBase, id, name, counts)
};

// Stands for every kind of class that a patch may reach.
struct Shop : Component {
	int gold = 10;
	Vec2 place {1, 2};
	std::vector<Item> items;
	Ref<Object> icon;
	Ref<Shop> next;
	// Counts the calls of OnFieldsSet. It is left out of FIELDS, so it isn't among the fields
	// declared to scripts.
	int told = 0;
	FIELDS(Shop, Component, gold, place, items, icon, next)
	void OnFieldsSet() override { ++told; }

	Shop() {
		PATCHABLE_CONSTRUCTOR(Shop);
		// A constructor patch stands in for this body, but the member initializers have run by
		// then: unpatched, gold goes from 10 to 20; with a patch that sets 5 it ends at 5.
		gold = 20;
	}
	int Price(int id) {
		// The cast picks one of the two overloads, and patches name it with its parameters, as in
		// "Shop::Price(int)". Methods without overloads go by the bare name.
		PATCHABLE_OVERLOAD(int(Shop::*)(int), Shop::Price, this, id);
		return id * 2;
	}
	int Price(int id, float discount) {
		PATCHABLE_OVERLOAD(int(Shop::*)(int, float), Shop::Price, this, id, discount);
		return int(float(id) * discount);
	}
	std::vector<Item> Offers(const std::vector<Item>& all, const std::function<int()>& keep) {
		PATCHABLE(Shop::Offers, this, all, keep);
		// Only this body calls keep, so a patch that never goes to the original can be tested with
		// an empty function.
		return {all[size_t(keep())]};
	}
	void Add(Item& item, Object* source) {
		PATCHABLE(Shop::Add, this, item, source);
		item.id += source ? 100 : 1;
	}
	Object& Icon() {
		// A reference can't be empty, so a patch that returns nothing has no usable answer here
		// and the body must run.
		PATCHABLE(Shop::Icon, this);
		return object();
	}
	Routine Tick() {
		PATCHABLE_ROUTINE(Shop::Tick, this);
		// Never ends by itself: it adds one gold, then waits for the next frame, until the
		// routines are stopped.
		for (;;) {
			++gold;
			co_await nextFrame();
		}
	}
	static std::string Title(const std::string& name) {
		PATCHABLE(Shop::Title, name);
		return "shop " + name;
	}

	std::string asked;
	void Ask() {
		PATCHABLE(Shop::Ask, this);
		// Goes through Title, so a patch on Title shows in asked even when Ask itself was called
		// from a script.
		asked = Title("gold");
	}

private:
	bool Fails() {
		PATCHABLE(Shop::Fails, this);
		throw std::runtime_error("no such gold");
	}
};

struct Page : Trackable {
	int shown = 0;
	Ref<Object> gameObject;
	FIELDS(Page, NoBase, shown, gameObject)
	virtual void Show() {
		PATCHABLE(Page::Show, this);
		++shown;
	}
};
struct ShopPage : Page {
	void Show() override {
		PATCHABLE(ShopPage::Show, this);
		shown += 10;
		Page::Show();
	}
};

class ScriptTest : public testing::Test {
protected:
	ScriptTest() {
		// The listener writes into this fixture's log, so the destructor has to remove it before
		// the log is gone.
		listener = addLogListener([this](LogLevel, std::string_view line) { log += std::string(line) + "\n"; });
		chunk->setGlobal("self", shop);
	}
	~ScriptTest() override {
		Script::clearPatches();
		removeLogListener(listener);
	}
	// "patch" is the name that messages carry, as in "patch:3:" for the third line of the text.
	// The result is false if the text doesn't compile or raises an error.
	bool run(std::string_view text) { return Script::run(*chunk, text, "patch"); }
	// Runs checks written in the script's own language.
	void holds(std::string_view text) { EXPECT_TRUE(run(text)) << text << "\n" << log; }

	// Must stay above shop, which is made from app.root() in its own initializer. Members are
	// destroyed in reverse, so the chunk goes before the app.
	App app;
	std::string log;
	int listener = 0;
	Shop& shop = app.root().addChild("shop").add<Shop>();
	std::unique_ptr<ScriptChunk> chunk = Script::chunk();
};

TEST_F(ScriptTest, PatchesReplaceMethodsAndReachTheOriginals) {
	holds(R"lua(
		patch("Shop::Price(int)", function(self, id) return original("Shop::Price(int)", self, id) + self.gold end)
		patch("Shop::Price(int, float)", function(self, id, discount) return discount end)
		patch("Shop::Title", function(name) return name .. "!" end)
		patch("Shop::Shop", function(self) self.gold = 5 end)
	)lua");
	// The original gives 3 * 2 = 6 and the patch adds self.gold, which is 20 because this shop was
	// built before the constructor was patched.
	EXPECT_EQ(shop.Price(3), 26);
	EXPECT_EQ(shop.Price(3, 7.9f), 7);
	EXPECT_EQ(Shop::Title("a"), "a!");
	EXPECT_EQ(app.root().add<Shop>().gold, 5);
	holds("unpatch('Shop::Price(int)') unpatch('Shop::Title')");
	EXPECT_EQ(shop.Price(3), 6);
	EXPECT_EQ(Shop::Title("a"), "shop a");
	EXPECT_FALSE(run("patch('Shop::Prise', print)"));
	EXPECT_THAT(log, HasSubstr("patch:1: no method \"Shop::Prise\""));
}

TEST_F(ScriptTest, AnOriginalIsTheBodyOfItsOwnClass) {
	ShopPage page;
	// original must run Page's own body without virtual dispatch. Dispatch would lead to
	// ShopPage::Show, which calls Page::Show and so this patch again. As it is, 10 from ShopPage,
	// 1 from Page and 100 from the patch make 111.
	holds("patch('Page::Show', function(page) original('Page::Show', page) page.shown = page.shown + 100 end)");
	page.Show();
	EXPECT_EQ(page.shown, 111);
}

TEST_F(ScriptTest, WhatThePatchDoesntUnderstandPassesThrough) {
	// The script can't use keep but hands it on, and the original calls it: it returns 1, which
	// picks all[1], named "b". Script lists count from one, so that offer is kept[1].
	holds(
	    "patch('Shop::Offers', function(self, all, keep) kept = original('Shop::Offers', self, all, keep) return kept "
	    "end)");
	std::vector<Item> all {{1, "a", {}}, {2, "b", {}}};
	auto offers = shop.Offers(all, [] { return 1; });
	ASSERT_EQ(offers.size(), 1u);
	EXPECT_EQ(offers[0].name, "b");
	holds("assert(kept[1].name == 'b')");  // the script's own copy

	// The answer mixes an element of the game's list with a plain table, and both must become
	// Items. seen holds on to an argument beyond the call.
	holds("patch('Shop::Offers', function(self, all) seen = all; return { all[2], {id = 9, counts = {4, 5}} } end)");
	offers = shop.Offers(all, {});
	ASSERT_EQ(offers.size(), 2u);
	EXPECT_EQ(offers[0].name, "b");
	EXPECT_THAT(offers[1].counts, ElementsAre(4, 5));
	holds("assert(seen[1] == nil and #seen == 0)");  // the game's, gone with the call

	holds(
	    "patch('Shop::Add', function(self, item, source) item.name = 'new'; original('Shop::Add', self, item, source) "
	    "end)");
	Item item;
	shop.Add(item, &shop.object());
	EXPECT_EQ(item.id, 100);
	EXPECT_EQ(item.name, "new");
}

TEST_F(ScriptTest, FieldsAreReadAndWritten) {
	Object& icon = shop.object().addChild("icon");
	auto& text = icon.add<Text>();
	shop.items = {{1, "a", {1}}, {2, "b", {}}};
	// get() needs the class name as className() spells it, so the script is given that rather than
	// a literal.
	holds("className = '" + std::string(shop.className()) + "'");
	holds(R"lua(
		assert(self.gold == 20 and self.place.y == 2 and self.icon == nil and self.nonsense == nil)
		self.gold = 7.9
		self.place.x = 5
		self.items[1].name = 'first'
		self.items[3] = { id = 3, counts = { 1, 2 } }
		local kept = {}
		for _, item in ipairs(self.items) do if item.id ~= 2 then kept[#kept + 1] = item end end
		self.items = kept
		assert(#self.items == 2 and self.items[2].counts[2] == 2 and self.items[9] == nil)
		self.next = self
		assert(self.next == self and self.next.next.gold == 7)
		self.icon = self:find('icon')
		self.icon.active = false
		self.icon.position = { x = 3 }
		self.icon.text = 'Sale ' .. 50
		assert(self.icon.text == 'Sale 50')
		assert(self.icon.parent == self.object and self.icon.name == 'icon' and find('shop/icon') == self.icon)
		assert(self.icon:get('Shop') == nil and self.object:get(className) == self and self.object:child(1) == self.icon)
	)lua");
	EXPECT_EQ(shop.gold, 7);
	EXPECT_EQ(shop.place, (Vec2 {5, 2}));
	// Writing to items[3] of a list of two appends. The loop then drops id 2, which leaves ids 1
	// and 3.
	ASSERT_EQ(shop.items.size(), 2u);
	EXPECT_EQ(shop.items[0].name, "first");
	EXPECT_EQ(shop.icon, &icon);
	EXPECT_FALSE(icon.isActive());
	EXPECT_EQ(icon.position(), (Vec2 {3, 0}));
	EXPECT_EQ(text.text(), "Sale 50");
	// A global hook that outlives the test, so it is reset below. With it set, a key alone would
	// bring the template's text; the text assigned afterwards has to win.
	languageText = [](std::string_view) { return std::string("the template's"); };
	holds("self.icon:get('Text').key = 'title' self.icon.text = 'Sale'");
	EXPECT_EQ(text.text(), "Sale");
	languageText = nullptr;
	EXPECT_GE(shop.told, 6) << "the component hears of changes";

	// Each line must fail as a whole. A list whose element has a wrong type may not replace the
	// old one, and items[7] isn't an append when the list has two elements.
	for (auto bad : {"self.gold = 'much'", "self.gold = {}", "self.items = 3", "self.items = {{id = 'x'}}",
	                 "self.items[1].nonsense = 1", "self.items[7] = {}", "self.icon = self", "self.nonsense = 1",
	                 "self.items[1] = self.items", "original('Shop::Price(int)', 3)", "original('Shop::Shop', self)"})
		EXPECT_FALSE(run(bad)) << bad;
	EXPECT_EQ(shop.items.size(), 2u) << "nothing half written";
}

TEST_F(ScriptTest, TheDeadReadAsNil) {
	shop.items = {{1, "a", {}}};
	holds("object = find('shop'); items = self.items; item = items[1]; shop = self");
	// The script still holds item, whose element is now gone: reading it gives nil and writing to
	// it does nothing, without an error.
	shop.items.clear();
	holds("assert(item.name == nil and #items == 0); item.name = 'x'");
	shop.object().destroy();
	app.step(0.01);
	holds(R"(
		assert(not alive(object) and not alive(shop) and not alive(nil))
		assert(object.name == nil and object:find('icon') == nil and shop.gold == nil and items[1] == nil)
		object.active = true
		object:destroy()
		shop.gold = 3
	)");
	// Reading from a dead object gives nil, but calling a method on it is an error, since there is
	// nothing to run it on.
	EXPECT_FALSE(run("original('Shop::Price(int)', shop, 1)"));
}

TEST_F(ScriptTest, AFailingPatchIsToldOnceWithItsLineAndTheMethodRuns) {
	holds("patch('Shop::Price(int)', function()\n local x = nil\n return x.y end)");
	EXPECT_EQ(shop.Price(3), 6);
	EXPECT_EQ(shop.Price(3), 6);
	EXPECT_THAT(log, HasSubstr("patch:3: attempt to index a nil value"));
	// First and last find are the same place, so two failing calls left one message.
	EXPECT_EQ(log.find("patch:3"), log.rfind("patch:3"));

	holds("patch('Shop::Icon', function() end)");
	EXPECT_EQ(&shop.Icon(), &shop.object()) << "no answer for a method that must have one";
	holds("local ok, e = pcall(original, 'Shop::Fails', self) assert(not ok and e:find('no such gold'))");
	EXPECT_FALSE(run("x = = 1"));
	// The escape byte and "Lua" begin a precompiled chunk; only source text is accepted.
	EXPECT_FALSE(run("\x1bLua"));
}

// The second and third loops try to swallow the stop with pcall or to hide in fresh coroutines.
// The stop has to end the whole call all the same, after which the body gives 6.
TEST_F(ScriptTest, ARunawayScriptIsStopped) {
	for (auto endless : {"while true do end", "while true do pcall(function() while true do end end) end",
	                     "while true do coroutine.wrap(function() while true do end end)() end"}) {
		holds("patch('Shop::Price(int)', function() " + std::string(endless) + " end)");
		EXPECT_EQ(shop.Price(3), 6) << endless;
	}
	holds(
	    "patch('Shop::Price(int)', function(self, id) return self.object and original('Shop::Price(int)', self, id) + "
	    "1 end)");
	EXPECT_EQ(shop.Price(3), 7) << "the next call starts afresh";
	EXPECT_THAT(log, HasSubstr("patch:1: stopped"));

	holds("patch('Page::Show', function(page) original('ShopPage::Show', page) end)");  // comes back here
	ShopPage page;
	page.Show();
	EXPECT_THAT(log, HasSubstr("stack overflow"));
}

TEST_F(ScriptTest, NothingGetsPastTheLimits) {
	struct {
		const char *script, *told;
	} cases[] = {
	    {"setmetatable({}, {__gc = function() while true do end end})", "finalizers"},
	    {"string.find(('a'):rep(50000), '.-.-.-.-b')", "too long"},
	    {"table.move({}, 1, 1 << 60, 2)", "too long"},
	    {"table.insert(setmetatable({}, {__len = function() return 1 << 60 end}), 1, 1)", "length of its own"},
	    {"table.sort(setmetatable({}, {__len = function() return 1 << 30 end, __index = type}))", "length of its own"},
	    {"table.concat(setmetatable({}, {__len = function() return 1 << 60 end, __index = type}))",
	     "length of its own"},
	    {"table.concat(setmetatable({}, {__index = type}), '', 1, 1 << 60)", "too long"},
	    {"(''):rep(1 << 60)", "too long"},
	    {"local t = ('x'):rep(2^20) while true do t = t .. t end", "not enough memory"},
	    {"kept = {} for i = 1, 1e9 do kept[i] = {i} end", "not enough memory"},
	};
	for (auto& c : cases) {
		EXPECT_FALSE(run(c.script)) << c.script;
		EXPECT_THAT(log, HasSubstr(c.told)) << c.script;
		// Several cases expect the same words, so an earlier message must not satisfy a later
		// case.
		log.clear();
		Script::clearPatches();  // and with that what was told
	}
	// Drops the big table that the last case left in a global, then checks that ordinary
	// metatables and patterns still work.
	holds(
	    "kept = nil assert(setmetatable({}, {__index = {a = 1}}).a == 1 and (' a b '):match('^%s*(.-)%s*$') == 'a b')");
}

TEST_F(ScriptTest, AnElementOutlivesTheGrowthOfItsList) {
	const std::string name = "a name that is too long to lie inside the record";
	shop.items = {{7, name, {}}};
	holds(
	    "patch('Shop::Add', function(self, item) for i = 1, 50 do self.items[#self.items + 1] = {id = i} end "
	    "self.items = {} self.gold = item.id told = item.name end)");
	// The argument refers to an element of the very list that the patch grows by fifty and then
	// empties. Its id and name must still be readable afterwards.
	shop.Add(shop.items[0], nullptr);
	EXPECT_EQ(shop.gold, 7);
	holds("assert(told == '" + name + "')");
}

TEST_F(ScriptTest, CoroutinesCallTheGameWhichCallsPatches) {
	holds(R"lua(
		patch('Shop::Title', function(name) return name .. '?' end)
		patch('Shop::Price(int)', function(self, id)
			local title = coroutine.wrap(function(a) local b = coroutine.yield(a) original('Shop::Ask', self) return b end)
			return title(id) + title(1)
		end)
	)lua");
	// title(3) runs up to the yield and gives 3. title(1) resumes with b = 1, calls Ask and
	// returns 1, so the sum is 4. Ask calls the patched Title from inside the coroutine, hence
	// "gold?".
	EXPECT_EQ(shop.Price(3), 4);
	EXPECT_EQ(shop.asked, "gold?");
}

TEST_F(ScriptTest, RoutinesStopOrGoOn) {
	holds("patch('Shop::Tick', function(self) if self.gold < 50 then original('Shop::Tick', self) end end)");
	shop.start(shop.Tick());
	app.step(0.01);
	// One start and one step make two rounds of the loop, from 20 to 22. At 50 the patch returns
	// without the original, and nothing is added.
	EXPECT_EQ(shop.gold, 22);
	shop.stopRoutines();
	shop.gold = 50;
	shop.start(shop.Tick());
	app.step(0.01);
	EXPECT_EQ(shop.gold, 50);
}

TEST_F(ScriptTest, AChunkHasGlobalsOfItsOwnAndNoWayOut) {
	auto other = Script::chunk();
	holds("function start() calls = (calls or 0) + 1 end function bad() error('x') end");
	EXPECT_TRUE(chunk->has("start"));
	EXPECT_TRUE(chunk->call("start"));
	EXPECT_FALSE(chunk->call("bad"));
	EXPECT_FALSE(chunk->has("print")) << "a shared global isn't its function";
	EXPECT_FALSE(other->has("start"));
	// calls is 1 in the first chunk by now, yet nil here, while library functions such as math.max
	// are shared.
	EXPECT_TRUE(Script::run(*other, "assert(calls == nil and math.max(1, 2) == 2)", "other"));
	holds(R"(
		for _, name in ipairs { 'io', 'os', 'require', 'package', 'debug', 'load', 'loadfile', 'dofile' } do
			assert(_G[name] == nil, name)
		end
		assert(getmetatable(self) == false)
		print('hello', 1, nil)
	)");
	EXPECT_THAT(log, HasSubstr("script: hello\t1\tnil"));
}

}  // namespace
