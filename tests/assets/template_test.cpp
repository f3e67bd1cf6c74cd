/*
 * Checks how template XML becomes trees of objects with components. Some cases pass their XML
 * through make, which parses it and puts a copy below the app's root, and then look at that copy.
 * Those about used templates and mistakes call readTemplate directly, because they bring a lookup
 * function or want the message of the exception. Shelf is the component that the attributes fill
 * and that a click calls.
 */
#include <gtest/gtest.h>

#include "engine/assets/assets.h"
#include "engine/assets/template_reader.h"
#include "engine/canvas/theme.h"
#include "engine/canvas/widgets.h"
#include "engine/core/app.h"
#include "engine/core/patch.h"

namespace {

struct Shelf : Component {
	enum class Kind { Small, Large };
	int count = 0;
	Kind kind = Kind::Small;
	Color paint;
	Vec2 gap;
	std::string title;
	std::vector<int> prices;
	SpritePtr icon;
	Ref<Object> door;
	Ref<Shelf> other;
	std::vector<Ref<Object>> rows;
	std::string opened;
	// What a template may set by attribute. The member opened is left out: it only records for a
	// case what Open was called with.
	FIELDS(Shelf, Component, count, kind, paint, gap, title, prices, icon, door, other, rows)

	void Open(std::string what) {
		PATCHABLE(Shelf::Open, this, what);
		opened += what;
	}
};

class TemplateTest : public testing::Test {
protected:
	// Runs before each case, since gtest builds a new fixture every time. The name has to be known
	// before XML with class="Shelf" is read.
	TemplateTest() { ComponentClass::registerAs<Shelf>("Shelf"); }
	Object& make(std::string_view xml) {
		return instantiate(*Assets::parseTemplate(xml, "ui/shop")->root, &app.root());
	}
	App app;
};

TEST_F(TemplateTest, ElementsBecomeObjectsWithPlacesAndFields) {
	Object& shop = make(R"(<page class="Shelf" count="3" kind="large" paint="#FF0000" gap="4" prices="10, 20"
			title="A &amp; B" icon="images/coin" door="left/door" other="left" rows="left,left/door">
		<object name="left" at="-20,30.5" size="64,32" scale="2" rotation="90" hidden="true" tag="Side" layer="front">
			<component class="Shelf" other=".." door="../bar"/>
			<object name="door"/>
		</object>
		<object name="bar" anchor="top wide" size="0,40" pivot="0.5,1"/>
		<object name="fill" anchor="stretch" margin="10,20,30,40"/>
	</page>)");
	// The size comes after the copy was made, so the anchored children below have to follow their
	// parent to 400 by 300.
	shop.setSize({400, 300});
	// The page has no name attribute, so it takes the last part of "ui/shop".
	EXPECT_EQ(shop.name(), "shop(Clone)");
	auto& shelf = *shop.get<Shelf>();
	EXPECT_EQ(shelf.count, 3);
	EXPECT_EQ(shelf.kind, Shelf::Kind::Large);
	EXPECT_EQ(shelf.paint, (Color {1, 0, 0, 1}));
	// A single number fills both halves of a Vec2.
	EXPECT_EQ(shelf.gap, (Vec2 {4, 4}));
	EXPECT_EQ(shelf.prices, (std::vector {10, 20}));
	EXPECT_EQ(shelf.title, "A & B");
	EXPECT_EQ(shelf.icon->name, "coin");

	Object& left = shop.at("left");
	EXPECT_EQ(left.position(), (Vec2 {-20, 30.5}));
	EXPECT_EQ(left.size(), (Vec2 {64, 32}));
	EXPECT_EQ(left.scale(), (Vec2 {2, 2}));
	EXPECT_EQ(left.rotation(), 90);
	EXPECT_FALSE(left.isActive());
	EXPECT_EQ(left.tag() + left.layer(), "Sidefront");
	EXPECT_EQ(shop.at("bar").size(), (Vec2 {400, 40}));
	// The margins are left, top, right and bottom: 400 - 10 - 30 = 360 and 300 - 20 - 40 = 240.
	// The middle moves by half the difference of opposite margins, (10 - 30) / 2 = -10 across and
	// (40 - 20) / 2 = 10 up.
	EXPECT_EQ(shop.at("fill").size(), (Vec2 {360, 240}));
	EXPECT_EQ(shop.at("fill").localPosition(), (Vec2 {-10, 10}));

	// References lead to the copy, not into the template.
	EXPECT_EQ(shelf.door, left.child(0));
	// The attribute names an object, but the field wants a Shelf, so the component on that object
	// is taken.
	EXPECT_EQ(shelf.other, left.get<Shelf>());
	// Paths start at the object that carries the component: from left, ".." is the page.
	EXPECT_EQ(left.get<Shelf>()->other, &shelf);
	ASSERT_EQ(shelf.rows.size(), 2u);
	EXPECT_EQ(shelf.rows[1], left.child(0));
}

TEST_F(TemplateTest, WidgetsShowTheirWordsAndPicturesAsWritten) {
	Object& page = make(R"(<page>
		<button name="buy" style="primary" text="Buy" fontSize="30" label="text_buy" color="gold"/>
		<input name="who" placeholder="Your name" digits="true" align="left"/>
		<input name="other" label="words"><text name="words">typed</text></input>
		<image name="icon" sprite="images/coin" hit="false"/>
		<slider name="volume" min="1" max="5" value="3" bar="bar"><image name="bar"/></slider>
		<scroll name="goods" content="rows"><list name="rows" dir="horizontal" spacing="4,0"/></scroll>
	</page>)");
	// The label attribute gives the name of the child that holds the words; without it, as in
	// "who" below, the child is called text.
	EXPECT_EQ(page.at<Text>("buy/text_buy").text(), "Buy");
	EXPECT_EQ(page.at<Image>("buy").color(), Theme::color("gold"));
	// The words lie on top of the button, so they must let the pointer through to it.
	EXPECT_FALSE(page.at<Text>("buy/text_buy").catchesPointer());
	EXPECT_EQ(page.at<Text>("who/text").text(), "Your name");
	// This field brings its own child for the words, so no second one is made.
	EXPECT_EQ(page.at("other").childCount(), 1u);
	EXPECT_EQ(page.at<Image>("icon").spriteName(), "coin");
	// Without a size attribute an image is as large as its sprite.
	EXPECT_EQ(page.at("icon").size(), page.at<Image>("icon").sprite()->size);
	EXPECT_EQ(page.at<Slider>("volume").value(), 3);
	// The value 3 lies halfway between 1 and 5: (3 - 1) / (5 - 1) = .5.
	EXPECT_EQ(page.at<Image>("volume/bar").fillAmount(), .5f);
	EXPECT_EQ(page.at<ScrollView>("goods").contentObject(), page.find("goods/rows"));
	EXPECT_EQ(page.at<Image>("goods").alpha(), 0);
}

TEST_F(TemplateTest, RepeatsCountOrGoThroughValues) {
	Object& shop = make(R"(<object>
		<object name="row_{n}" repeat="3" from="0" at="5,0" step="10,-2"><component class="Shelf" count="{n}"/></object>
		<object name="tab_{v}_{n}" repeat="all, new"/>
	</object>)");
	std::vector<std::string> names;
	for (Object* o : shop.children()) names.push_back(o->name());
	// A number repeats that often, counting here from 0; a list repeats once for each value, with
	// {v} as the value and {n} counting from 1. The blank after the comma doesn't get into the
	// name.
	EXPECT_EQ(names, (std::vector<std::string> {"row_0", "row_1", "row_2", "tab_all_1", "tab_new_2"}));
	// Two steps from the start: 5 + 2 * 10 = 25 and 0 + 2 * -2 = -4.
	EXPECT_EQ(shop.at("row_2").position(), (Vec2 {25, -4}));
	EXPECT_EQ(shop.at("row_2").get<Shelf>()->count, 2);
}

TEST_F(TemplateTest, UsedTemplatesTakeChangesAndAdditions) {
	// Stands in for the template files. It knows a cell with an icon and a loop that uses itself,
	// and returns nothing for other paths.
	auto find = [](std::string_view path) -> std::optional<TemplateText> {
		if (path == "loop") return TemplateText {R"(<object><use template="loop"/></object>)", "loop.xml"};
		if (path != "common/cell") return {};
		return TemplateText {R"(<object class="Shelf" size="10" count="1"><object name="icon"><component class="Shelf"/>
			</object></object>)",
		                     "cell.xml"};
	};
	TemplateUse use;
	auto bag = std::dynamic_pointer_cast<Template>(readTemplate(R"(<object>
		<use template="common/cell" repeat="2" name="cell_{n}" count="{n}0">
			<with path="icon" title="gem"><object name="glow"/></with>
			<object name="price"/>
		</use>
		<use template="common/cell"/>
	</object>)",
	                                                            "bag", "bag.xml", find, use));
	const Object& second = bag->root->at("cell_2");
	// {n} is replaced inside the text, so "{n}0" gives 20 for the second copy. An attribute of the
	// use wins over the count of 1 in the cell itself.
	EXPECT_EQ(second.get<Shelf>()->count, 20);
	EXPECT_EQ(second.size(), (Vec2 {10, 10}));
	EXPECT_EQ(second.at("icon").get<Shelf>()->title, "gem");
	EXPECT_TRUE(second.find("icon/glow") && second.find("price"));
	// The second use has no name and takes "cell" from the path. Its count is still 1, so the
	// changes of the first use stayed with that use.
	EXPECT_EQ(bag->root->at("cell").get<Shelf>()->count, 1);
	// Names the template once, although three copies of it were made.
	EXPECT_EQ(use.fragments, std::set<std::string> {"common/cell"});
	// A template that leads back to itself has to end in an exception instead of endless reading.
	EXPECT_THROW(readTemplate(R"(<use template="loop"/>)", "bag", "bag.xml", find, use), std::runtime_error);
}

TEST_F(TemplateTest, MistakesNameFileLineAndReason) {
	struct Case {
		std::string_view xml, message;
	};
	const Case cases[] {
	    {"<object>\n<objct/>\n</object>", "shop.xml:2: <objct> isn't known"},
	    {"<object>\n\n<object at='4;5'/></object>", "shop.xml:3: at=\"4;5\" isn't understood"},
	    {"<object>\n<object></object>", "shop.xml:2: Start-end tags mismatch"},
	    {"<object>\n<component class='Shelf' cost='1'/></object>", "shop.xml:2: Shelf has no field \"cost\""},
	    {"<object>\n<component class='Shelf' kind='huge'/></object>", "shop.xml:2: kind=\"huge\" isn't understood"},
	    {"<object>\n<object name='a' colour='1'/></object>", "shop.xml:2: a has no attribute \"colour\""},
	    {"<object name='o'>\n<component class='Shelf' door='x/y'/></object>", "shop.xml:2: o has nothing at \"x/y\""},
	    {"<object name='o'>\n<object name='p'/><component class='Shelf' other='p'/></object>",
	     "shop.xml:2: \"p\" isn't what other wants"},
	    {"<object>\n<use template='gone'/></object>", "shop.xml:2: there is no template \"gone\""},
	};
	for (auto& c : cases) {
		TemplateUse use;
		std::string said;
		try {
			// Without a lookup function no used template can be found, which the case with "gone"
			// relies on.
			readTemplate(c.xml, "shop", "shop.xml", nullptr, use);
		} catch (const std::exception& e) {
			said = e.what();
		}
		// Only the beginning is compared, so a message may go on behind it. If nothing was thrown,
		// said is empty and the check fails.
		EXPECT_EQ(said.substr(0, c.message.size()), c.message);
	}
}

TEST_F(TemplateTest, AClassThatDoesNotExistYetLeavesTheRestStanding) {
	// Neither the unknown classes nor their attributes, which nobody can check, may stop the child
	// from being made.
	Object& shop =
	    make(R"(<object class="NotBuiltYet" speed="4"><component class="NorThis" a="b"/><object name="x"/></object>)");
	EXPECT_TRUE(shop.find("x"));
}

TEST_F(TemplateTest, ClicksCallTheNearestMethodOfThatClass) {
	// The delimiter x is needed because the XML contains a bracket followed by a quote, which
	// would end a plain raw string.
	Object& shop = make(R"x(<object class="Shelf"><object name="buy" click="Shelf.Open(sword)"/></object>)x");
	// The click attribute alone gave the object its Button. It has no Shelf, so the call has to
	// climb to the parent's; firing the event directly needs no screen.
	shop.at("buy").get<Button>()->clicked.fire();
	EXPECT_EQ(shop.get<Shelf>()->opened, "sword");
}

}  // namespace
