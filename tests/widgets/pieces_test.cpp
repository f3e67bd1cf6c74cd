/*
 * Tests the shared pieces of the interface one by one on small pages written as XML in the tests.
 * page() turns such a text into objects below "Home", and the tests then tap through Screen, step
 * the app by hand and read the objects back. The player's data is set directly in SavedData.
 * Lists, balances, buttons, tabs, the dialogue and the spotlight each have their own tests.
 */
#include "engine/canvas/screen.h"
#include "engine/platform/paths.h"
#include "framework/framework.h"
#include "net/records/heroes.h"
#include "net/records/player.h"
#include "tables/global_configure_table.h"
#include "tests/picture.h"
#include "tests/work_time.h"
#include "widgets/widgets.h"

namespace {

// The pieces on pages of their own; no server is asked.
class PiecesTest : public testing::Test {
protected:
	// The types must be registered before a template is parsed, and the data bundle loaded before
	// the table is read. The table is static and outlives a test, so just the first one fills it.
	PiecesTest() {
		resetFramework();
		SavedData::s_instance = std::make_unique<SavedData>();
		registerFramework();
		registerWidgets();
		ABManager::LocalAddress = Paths::shippedBundles() + "/";
		ABManager::LoadAB("data");
		if (GlobalConfigureTable::globals.empty()) GlobalConfigureTable::InitTable();
		canvas.setTag("MainCanvas");
		for (auto name : {"Camera", "Home"}) canvas.addChild(name);
		canvas.add<UIRoot>().InitRoot();
	}
	// The player's data goes before the app, whose member is destroyed after this body.
	~PiecesTest() override { SavedData::s_instance.reset(); }
	Object& page(std::string_view xml) {
		// The root is called "page", so its copy is found as "Home/page(Clone)" by the paths that
		// the tests tap.
		Object& made = instantiate(*Assets::parseTemplate("<page name='page'>" + std::string(xml) + "</page>")->root,
		                           &canvas.at("Home"));
		// One step, so that layout has run before places are compared.
		app->step(.01);
		return made;
	}
	static std::vector<Object*> shownRows(Object& list) {
		auto rows = list.children();
		// Rows out of use stay in the list as hidden children, as does the row they are copied
		// from, so they mustn't be counted.
		std::erase_if(rows, [](auto* row) { return !row->isActive(); });
		return rows;
	}

	// The order of these members matters: canvas is taken from app's root while the fixture is
	// built.
	std::unique_ptr<App> app = std::make_unique<App>();
	Object& canvas = app->root().addChild("Canvas");
	Screen screen {{}};
};

constexpr std::string_view row =
    "<image name='item' style='well' size='200,60'><text name='text' anchor='stretch'/></image>";

// --- lists ---

struct ListCase {
	std::string_view name, xml;
	// All are middles of rows. A row 60 high below the top edge has its middle at -30, and with a
	// gap of 10 the next is 70 further down.
	Vec2 firstAt, stepRight, stepDown;  // as places of rows 0 and 1, 0 and the first of the second line
	// A perLine of 1000 stands for a list that never begins a second line, so the check of the
	// step down is left out for it.
	size_t perLine, most;
};

TEST_F(PiecesTest, ALongListFillsWithinAFrameAndMakesOnlyWhatIsInSight) {
	// The grid's view is 600 wide: three cells of 190 with two gaps of 10 take 590, so a fourth
	// doesn't fit. The middles stand at -200, 0 and 200. The upright list shows about 400 / 70,
	// six or seven rows, and "most" leaves room for some beyond the edges.
	const ListCase cases[] = {
	    {"vertical",
	     "<list name='Content' anchor='top wide' pivot='0.5,1' spacing='0,10'>",
	     {0, -30},
	     {},
	     {0, -70},
	     1,
	     9},
	    {"horizontal",
	     "<list name='Content' dir='horizontal' anchor='left' pivot='0,0.5' spacing='10,0'>",
	     {100, 0},
	     {210, 0},
	     {},
	     1000,
	     6},
	    {"grid",
	     "<grid name='Content' anchor='top wide' pivot='0.5,1' cell='190,90' spacing='10,10'>",
	     {-200, -45},
	     {200, 0},
	     {0, -100},
	     3,
	     21},
	};
	for (auto& one : cases) {
		SCOPED_TRACE(one.name);
		bool isWide = one.name == "horizontal";
		Object& made = page(fmt::format(
		    "<scroll name='view' size='600,400' content='Content' horizontal='{}' vertical='{}'>{}{}</{}></scroll>",
		    isWide, !isWide, one.xml, row, one.name == "grid" ? "grid" : "list"));
		Object& list = made.at("view/Content");
		Rows<Object, int> rows;
		rows.bind(list.at("item"));
		std::vector<int> numbers(1000);
		for (int i = 0; auto& number : numbers) number = i++;
		// Showing a thousand entries has to fit into one frame, 16 ms at 60 frames a second. That
		// can't be done by making a thousand rows.
		double from = workedMs();
		rows.show(numbers, [](Object& row, int& number) { setText(row, "text", std::to_string(number)); });
		EXPECT_LT(workedMs() - from, 16);
		EXPECT_LE(shownRows(list).size(), one.most);
		ASSERT_TRUE(rows.rowOf(0));
		EXPECT_EQ(rows.rowOf(0)->localPosition(), one.firstAt);
		if (one.perLine > 1) EXPECT_EQ(rows.rowOf(1)->localPosition(), one.firstAt + one.stepRight);
		if (one.perLine < 1000) EXPECT_EQ(rows.rowOf(one.perLine)->localPosition(), one.firstAt + one.stepDown);
		savePicture(screen, fmt::format("rows_{}", one.name));

		auto& view = made.at<ScrollView>("view");
		// The end of the list: 1 is the right end across, but 0 is the bottom upright.
		view.setPosition(isWide ? Vec2 {1, 1} : Vec2 {0, 0});
		app->step(.01);
		ASSERT_TRUE(rows.rowOf(999));
		EXPECT_EQ(rows.rowOf(999)->at<Text>("text").text(), "999");
		// A number out of sight has no row, so rowOf() gives null for it. Callers must check.
		EXPECT_FALSE(rows.rowOf(0));
		EXPECT_LE(list.childCount(), 2 * one.most) << "rows are used again";

		// The entry is changed while it has no row. The row it gets by scrolling must be filled
		// from the list as it is now, not from an earlier copy.
		rows.list()[500] = -5;
		rows.scrollTo(500);
		ASSERT_TRUE(rows.rowOf(500));
		EXPECT_EQ(rows.rowOf(500)->at<Text>("text").text(), "-5");

		// A shorter list is never left out of sight.
		rows.show(
		    {7, 8}, [](Object& row, int& number) { setText(row, "text", std::to_string(number)); }, true);
		app->step(.01);
		EXPECT_EQ(shownRows(list).size(), 2u);
		// The view stood at row 500 and the list now has two entries. Row 0 is measured in the
		// view's own coordinates to see that the view has moved back.
		Vec2 seen = made.at("view").toLocal(rows.rowOf(0)->worldPosition());
		EXPECT_TRUE(made.at("view").localRect().contains(seen));
		// The next case builds a page with the same name, so this one has to be gone, which takes
		// a step.
		made.destroy();
		app->step(.01);
	}
}

// The row's XML doesn't mention this component, so Rows has to put it on the rows it makes.
// rowOf() then gives the component instead of the object.
struct NumberRow : Component {
	Ref<Text> text;
	void Awake() override { text = object().at<Text>("text"); }
};

TEST_F(PiecesTest, AHiddenListIsFilledWhenItIsShown) {
	Object& made = page(fmt::format("<list name='list' hidden='true'>{}</list>", row));
	Rows<NumberRow, std::string> rows;
	rows.bind(made.at("list/item"));
	auto fill = [](NumberRow& row, std::string& word) { row.text->setText(word); };
	rows.show({"one", "two", "three"}, fill);
	// Nothing is made while the list is hidden. The entries are kept until it is shown and a step
	// has passed.
	EXPECT_FALSE(rows.rowOf(0));
	made.at("list").setActive(true);
	app->step(.01);
	ASSERT_TRUE(rows.rowOf(2));
	EXPECT_EQ(rows.rowOf(2)->text->text(), "three");
	EXPECT_GT(rows.rowOf(0)->object().worldPosition().y, rows.rowOf(2)->object().worldPosition().y);
	// Changing the list alone doesn't touch the rows that are shown; refresh() fills them again.
	rows.list()[1] = "zwei";
	rows.refresh();
	EXPECT_EQ(rows.rowOf(1)->text->text(), "zwei");
	rows.clear();
	EXPECT_TRUE(shownRows(made.at("list")).empty());
}

// --- the player ---

TEST_F(PiecesTest, AnswersChangeOnlyTheBalancesTheyName) {
	auto& user = OwnPlayer::user();
	user.m_gold = 70, user.m_stone = 30, user.m_grail = 4;
	RespThirdSynthetize answer;
	// The answer names gold with the value 0 and doesn't name the stones. So "absent" and "zero"
	// must be told apart: gold becomes 0 and the stones stay at 30.
	ASSERT_TRUE(readJson(R"({"code": 200, "gold": 0, "exp": 900})", answer));
	OwnPlayer::setBalances(answer);
	EXPECT_EQ(user.m_gold, 0);
	EXPECT_EQ(user.m_stone, 30);
	// The same balance is reached by two numbers, here by its item number and below by its
	// currency number 3.
	EXPECT_EQ(OwnPlayer::balance(100044), 4);
	OwnPlayer::change(OwnPlayer::currencyOf(3), -1);
	EXPECT_EQ(user.m_grail, 3);
	// 3 + 3 * 1'000'000'000 is more than an int of 32 bits can hold, 2'147'483'647. The balance
	// has to stop near the top instead of turning negative.
	for (int i = 0; i < 3; ++i) OwnPlayer::change(OwnPlayer::currencyOf(3), 1'000'000'000);
	EXPECT_GT(user.m_grail, 2'000'000'000);

	user.m_level = 1;
	auto& levels = GlobalConfigureTable::vallevs;
	// The argument is the whole experience, not what is added. The result is the number of levels
	// gained since the last call, so the same total again gives 0, and a smaller one takes nothing
	// away.
	EXPECT_EQ(OwnPlayer::gainExp(levels[2].exp), levels[2].id - 1);
	EXPECT_EQ(OwnPlayer::gainExp(levels[2].exp), 0) << "told once";
	EXPECT_EQ(OwnPlayer::gainExp(0), 0);
	EXPECT_EQ(user.m_exp, levels[2].exp);
}

TEST_F(PiecesTest, ThePlayerAsARoomMemberWearsWhatHisHeroWears) {
	auto& player = *SavedData::s_instance;
	player.m_user.m_uid = "u1";
	// The second line-up is in use, as its flag is set. It brings the pet 2 and the hero 161.
	player.lineupDatas = {{.id = 1, .sid = 5, .pet = 1}, {.id = 2, .sid = 161, .magicBook = 3, .pet = 2, .flag = 1}};
	// 161 isn't in this list itself. It leads to hero 1, whose entry says skin 101 and whose
	// number is also the key of awakenLv.
	player.heroesList = {{5, 1, 104}, {1, 1, 101}};  // 161 is another outfit of the first hero
	player.awakenLv[1] = 4;
	TeamUser member = ownMember(true);
	EXPECT_EQ(member.uid, "u1");
	EXPECT_EQ(member.skin, 101);
	EXPECT_EQ(member.pet, 2);
	EXPECT_EQ(member.awakeSkills, 4);
	// Both flags at once: 1 + 1 is 2 only if he is master and ready.
	EXPECT_EQ(member.isMaster + member.isReady, 2);
	// Without a chosen skin the number from the line-up is used instead, 161.
	player.heroesList[1].skin = 0;
	EXPECT_EQ(ownMember(false).skin, 161) << "the hero as he came";
}

// --- buttons ---

TEST_F(PiecesTest, PiecesLookAsTheyStand) {
	// The three claim buttons are named claim_1 to claim_3 and stand at x -300, -80 and 140.
	Object& made = page(R"(
		<image anchor="stretch" color="#1a0f48" hit="false"/>
		<use template="common/claim_button" name="claim_{n}" repeat="3" at="-300,120" step="220,0"/>
		<use template="common/rarity_filter" name="filter" at="-200,0"/>
		<button name="one" at="-300,-100" size="160,56" style="tab" text="One"/>
		<button name="two" at="-120,-100" size="160,56" style="tab" text="Two"/>
		<object name="panel_1"/><object name="panel_2"/>)");
	for (auto state : {ClaimButton::NotYet, ClaimButton::Ready, ClaimButton::Claimed}) {
		// The number in the name is the state's value plus one, so the states must keep their
		// values from 0 to 2.
		auto& button = made.at<ClaimButton>(fmt::format("claim_{}", int(state) + 1));
		button.Show(state);
		EXPECT_EQ(button.object().get<Button>()->isInteractable(), state == ClaimButton::Ready);
		EXPECT_EQ(button.state(), state);
	}
	EXPECT_EQ(made.at<Text>("claim_2/text").text(), "Claim");

	auto& filter = made.at<RarityFilter>("filter");
	int changes = 0;
	filter.changed.add([&] { ++changes; });
	// All rarities are shown at first, and a tap on one takes just that one out. The mark on "all"
	// goes off with it.
	ASSERT_TRUE(screen.tap("Home/page(Clone)/filter/four"));
	EXPECT_TRUE(filter.hides(4) && !filter.hides(3) && !filter.hides(1));
	EXPECT_FALSE(made.at("filter/all/on").isActive());
	savePicture(screen, "pieces");
	ASSERT_TRUE(screen.tap("Home/page(Clone)/filter/all"));
	EXPECT_FALSE(filter.hides(4));
	EXPECT_TRUE(made.at("filter/all/on").isActive());
	// One call per tap, also when "all" brings several things back at once.
	EXPECT_EQ(changes, 2);

	TabRow tabs;
	std::vector<size_t> told;
	tabs.chosen.add([&](size_t tab) { told.push_back(tab); });
	tabs.add(made.at<Button>("one"), &made.at("panel_1"));
	tabs.add(made.at<Button>("two"), &made.at("panel_2"));
	// Choosing a tab from code isn't told: the list below holds just the tap on tab 1.
	tabs.show(0);
	ASSERT_TRUE(screen.tap("Home/page(Clone)/two"));
	EXPECT_EQ(told, std::vector<size_t> {1});
	EXPECT_TRUE(made.at("panel_2").isActive() && !made.at("panel_1").isActive());
	screen.tap("Home/page(Clone)/two");
	EXPECT_EQ(told.size(), 1u) << "the chosen one doesn't react";
}

TEST_F(PiecesTest, WordsAppearLetterByLetter) {
	Object& made = page("<use template='common/dialogue' name='talk'/>");
	auto& talk = made.at<DialogueView>("talk");
	int wentOn = 0;
	talk.wentOn.add([&] { ++wentOn; });
	talk.Say("hero_wren", "Wren",
	         "Mind the <color=#FFCF4D>third</color> step. It isn't there on Tuesdays, and nobody has found out where "
	         "it goes.");
	app->run(.3);
	EXPECT_TRUE(talk.isTalking());
	savePicture(screen, "dialogue_early");
	// The first tap, while the words still come, shows the rest at once. Only a tap on the
	// finished text counts as going on.
	screen.tap(Vec2 {});
	EXPECT_FALSE(talk.isTalking());
	EXPECT_EQ(wentOn, 0);
	app->run(.3);
	savePicture(screen, "dialogue");
	screen.tap(Vec2 {});
	EXPECT_EQ(wentOn, 1);
	// The first letter takes two bytes in UTF-8. Revealing the text byte by byte would cut it in
	// half.
	talk.Say("hero_wren", "Wren", "Évidemment.");
	app->run(1);
	EXPECT_FALSE(talk.isTalking());
	EXPECT_EQ(talk.words->text(), "Évidemment.");
}

// --- the light ---

TEST_F(PiecesTest, OnlyWhatLiesInTheLightCanBeTapped) {
	Object& made = page(
	    "<image anchor='stretch' color='#3a2a78'/>"
	    "<button name='aim' at='200,80' size='200,80' style='primary' text='Here'/>"
	    "<button name='other' at='-300,-100' size='200,80' style='secondary' text='Not here'/>");
	int aimed = 0, others = 0;
	made.at<Button>("aim").onClick([&] { ++aimed; });
	made.at<Button>("other").onClick([&] { ++others; });
	// Reads the place of "aim" anew for each call, as the test moves it. The other button stays
	// where it is.
	auto tapBoth = [&] { screen.tap(made.at("aim").localPosition()), screen.tap({-300, -100}); };

	Spotlight::pointAt(made.at("aim"));
	app->run(.2);
	savePicture(screen, "spotlight");
	tapBoth();
	EXPECT_EQ(aimed, 1);
	EXPECT_EQ(others, 0);

	// A step is needed after the move, so that the opening in the cover can follow.
	made.at("aim").setPosition({-100, -150});
	app->step(.01);
	tapBoth();
	EXPECT_EQ(aimed, 2) << "the light goes with its target";

	// A notice that opens below the cover can be read and closed.
	UIPage::ShowPage<PublicUINotice>("The tide is in.");
	// Puts the notice last among the children of "Home", so that it is drawn over the test's page.
	canvas.at("Home/Notice(Clone)").setAsLastSibling();
	app->run(1);
	EXPECT_TRUE(screen.tap("Home/Notice(Clone)/content/btn_confim"));
	app->run(.1);
	tapBoth();
	EXPECT_EQ(others, 0) << "then it is dark again";

	// A target that is hidden must take the light with it. If the cover stayed, nothing on the
	// screen could be tapped any more.
	made.at("aim").setActive(false);
	app->run(.05);
	EXPECT_FALSE(Spotlight::current());
	tapBoth();
	EXPECT_EQ(others, 1);
}

}  // namespace
