/*
 * Tests the pop-ups for rewards and items, the short notices, and the texts from which rewards are
 * read, with a signed-in player and a test server behind them. Most tests open a page with
 * UIPage::ShowPage, let the app run for a measured time and tap or read what is there. Balances
 * and counts come from the server, so they are waited for. The timings matter, as a reward page
 * ignores taps until its entries have appeared.
 */
#include "widgets/widgets.h"

#include "engine/canvas/screen.h"
#include "engine/platform/paths.h"
#include "framework/pages/ui_root.h"
#include "tables/global_configure_table.h"
#include "tests/net/http_fixture.h"
#include "tests/picture.h"

namespace {

// The lobby's canvas with nothing on it but what these tests open.
class WidgetsTest : public HttpTest {
protected:
	// Types and tables must be there before the canvas gets its root. Signing in comes last and
	// may already send requests, so tests that count them begin with the number so far.
	WidgetsTest() {
		registerFramework();
		registerWidgets();
		ABManager::LocalAddress = Paths::shippedBundles() + "/";
		ABManager::LoadAB("data");
		if (GlobalConfigureTable::globals.empty()) GlobalConfigureTable::InitTable();
		canvas.setTag("MainCanvas");
		for (auto name : {"Camera", "Home"}) canvas.addChild(name);
		canvas.add<UIRoot>().InitRoot();
		signIn();
	}
	// This is global, and one test switches it on. Left on, it would let reward pages close early
	// in the tests after it.
	~WidgetsTest() override { GlobalVariables::isEmail = false; }

	// Null both for what doesn't exist and for what is hidden, itself or through a parent.
	Object* shown(std::string_view path) {
		Object* found = canvas.find(path);
		return found && found->isActiveInTree() ? found : nullptr;
	}
	// The entries of the reward pop-up, without the one they are copied from.
	std::vector<Object*> entries(std::string_view layout) {
		std::vector<Object*> found;
		for (Object* child : canvas.at(std::string(rewardPage) + "/content/" + std::string(layout)).children())
			if (child->isActive()) found.push_back(child);
		return found;
	}
	// 0 as long as an entry hasn't begun to appear, which is how the tests tell how far the page
	// has got.
	static float alphaOf(const Object& entry) { return entry.at<Image>("group_type/img_item").alpha(); }

	static constexpr std::string_view rewardPage = "PopupRoot/PublicUIRewardPage(Clone)";
	static constexpr std::string_view itemPage = "PopupRoot/MainUIItemPublicView(Clone)";
	// Beside the content, where a tap is meant for the page and not for an entry.
	static constexpr Vec2 corner {-600, -330};
	Object& canvas = app->root().addChild("Canvas");
	Screen screen {{}};
};

TEST_F(WidgetsTest, RewardsAppearOneByOneAndTheBalancesFollow) {
	auto& user = SavedData::s_instance->m_user;
	int asked = server().count("/getdata");
	int closed = 0;
	// The event is static and the function refers to a local variable. It is kept by name so that
	// it can be removed before the test ends.
	Delegate<> count = [&] { ++closed; };
	PublicUIRewardPage::closing.add(count);

	UIPage::ShowPage<PublicUIRewardPage>("1:100043:500;3:2:1");
	auto icons = entries("items1");
	ASSERT_EQ(icons.size(), 2u);
	// Two entries 120 apart are centred, so they stand at -60 and 60.
	EXPECT_EQ(icons[0]->localPosition(), (Vec2 {-60, 100}));
	EXPECT_EQ(icons[1]->localPosition(), (Vec2 {60, 100}));
	EXPECT_EQ(icons[0]->at<Text>("tx_count").text(), "500");
	app->run(1);
	savePage(screen, "reward_early");
	// Too early: after about 1.3 s the second entry is still invisible, so the tap must not close
	// the page. After about 1.7 s it is visible and the same tap closes it.
	screen.tap(corner);
	app->run(.3);
	ASSERT_TRUE(shown(rewardPage)) << "still opening";
	EXPECT_GT(alphaOf(*icons[0]), 0);
	EXPECT_EQ(alphaOf(*icons[1]), 0);
	app->run(.2);
	savePage(screen, "reward_second");
	app->run(.2);
	EXPECT_GT(alphaOf(*icons[1]), 0);
	savePage(screen, "reward_two");
	screen.tap(corner);
	app->step(.01);
	EXPECT_FALSE(shown(rewardPage));
	EXPECT_EQ(closed, 1);

	// The new balances are asked for once and may arrive after the page has gone. They are the
	// server's numbers, not the old ones plus the reward.
	ASSERT_TRUE(wait([&] { return user.m_gold != 0; })) << "also after it closed";
	EXPECT_EQ(user.m_gold, 12450);
	EXPECT_EQ(user.m_stone, 380);
	EXPECT_EQ(server().count("/getdata"), asked + 1);
	PublicUIRewardPage::closing.remove(count);
}

TEST_F(WidgetsTest, RewardsAreShownAfreshWhenASceneSwitchTookTheLastOnesAway) {
	UIPage::ShowPage<PublicUIRewardPage>("1:100043:500");
	// The object vanishes without the page being closed. The next call must notice that, build a
	// new one and count its time from the beginning.
	canvas.at(rewardPage).destroy();
	app->step(.01);
	UIPage::ShowPage<PublicUIRewardPage>("1:100042:20;3:2:1");
	EXPECT_EQ(entries("items1").size(), 2u);
	app->run(1.5);  // the first ones could be closed by now
	screen.tap(corner);
	app->step(.01);
	EXPECT_TRUE(shown(rewardPage));
}

TEST_F(WidgetsTest, ATapOnARewardTellsAboutIt) {
	UIPage::ShowPage<PublicUIRewardPage>("1:100042:20");
	// Long enough for the entry to have appeared, so that it can be tapped.
	app->run(2.5);
	savePage(screen, "reward_one");
	ASSERT_TRUE(screen.tap(std::string(rewardPage) + "/content/items1/item(Clone)/group_type"));
	ASSERT_TRUE(shown(itemPage));
	auto& number = canvas.at<Text>(std::string(itemPage) + "/item/text_num");
	// The number owned isn't part of the reward's text. It comes with the server's answer, to
	// which the whole text "1:100042:20" was sent.
	ASSERT_TRUE(wait([&] { return number.text() == "380"; }));
	EXPECT_EQ(server().lastRequest("/publictip")["formtype"], "1:100042:20");
	EXPECT_EQ(canvas.at<Text>(std::string(itemPage) + "/item/tx_name").text(), "Magic Stone");
	savePage(screen, "item");
	EXPECT_TRUE(screen.tap(std::string(itemPage) + "/btn_queding"));
	EXPECT_FALSE(shown(itemPage));
	// Closing the item must leave the page below it open.
	EXPECT_TRUE(shown(rewardPage));
}

TEST_F(WidgetsTest, ManyRewardsMakeAList) {
	// Nine entries are too many for the plain row "items1" and go into the list "items2", while
	// two or three stay in the row.
	std::string text = "1:100043:500;1:100042:20;1:100044:5;2:501:3;3:9:1;4:21:1;4:63:1;1:100861:15;1:100175:1";
	UIPage::ShowPage<PublicUIRewardPage>(text);
	EXPECT_EQ(entries("items2/Content").size(), 9u);
	app->run(4);
	savePage(screen, "reward_list");

	// A second set joins the first and doesn't shut what may be closed already.
	UIPage::ShowPage<PublicUIRewardPage>("1:100043:50");
	EXPECT_EQ(entries("items2/Content").size(), 10u);
	// The ninth entry keeps its full alpha. If the page were filled anew, it would begin to appear
	// again from 0.
	EXPECT_EQ(alphaOf(*entries("items2/Content")[8]), 1) << "what was there stays";
	screen.tap(corner);
	app->step(.01);
	EXPECT_FALSE(canvas.find(rewardPage));
}

TEST_F(WidgetsTest, ExtrasAndStarsOfAPageArePassedOn) {
	std::vector<ValReward> rewards(3);
	// The id is computed before i++ runs, so the entries are 501 with 3 stars, 502 with 4 and 503
	// with 5.
	for (int i = 0; auto& reward : rewards)
		reward.m_surface = 2, reward.id = 501 + i, reward.m_star = 3 + i++, reward.m_count = 5;
	// Type 2 marks an extra, and just this entry may show the label for it.
	rewards[1].m_type = 2;
	UIPage::ShowPage<PublicUIRewardPage>(rewardText(rewards));
	auto icons = entries("items1");
	ASSERT_EQ(icons.size(), 3u);
	app->run(3);
	savePage(screen, "reward_extra");
	EXPECT_FALSE(icons[0]->at("tx_ewaijiangli").isActive());
	EXPECT_TRUE(icons[1]->at("tx_ewaijiangli").isActive());
	// Five stars choose both the background and the flowing material. The entry with four stars
	// has no material of its own.
	EXPECT_EQ(icons[2]->at<Image>("group_type/img_bg").spriteName(), "common_ban_5_2");
	EXPECT_EQ(icons[2]->at<Image>("group_type/img_item").material().name, "flow");
	EXPECT_EQ(icons[1]->at<Image>("group_type/img_item").material().name, "");
}

TEST_F(WidgetsTest, WhatCantBeReadNeverLocksTheScreen) {
	// None of the parts can be read, so no page may stay open: it would have no entry to wait for.
	UIPage::ShowPage<PublicUIRewardPage>("1:x:3;;[");
	app->step(.01);
	EXPECT_FALSE(canvas.find(rewardPage)) << "nothing to show";

	// The part "what" is dropped, but "9:7:3" has the right form and stays although no such item
	// is known. So two entries remain of three.
	UIPage::ShowPage<PublicUIRewardPage>("9:7:3;what;2:501:4");
	EXPECT_EQ(entries("items1").size(), 2u) << "an unknown item is shown as a parcel";
	// With this set, a tap closes the page at once, without waiting for the entries to appear.
	GlobalVariables::isEmail = true;
	screen.tap(corner);
	app->step(.01);
	EXPECT_FALSE(canvas.find(rewardPage)) << "the mail page waits for nothing";

	UIPage::ShowPage<ItemMsgPage>("9:7");
	app->step(.01);
	savePage(screen, "item_unknown");
	EXPECT_TRUE(screen.tap(std::string(itemPage) + "/btn_queding"));
	EXPECT_FALSE(shown(itemPage));
}

TEST_F(WidgetsTest, ItemsTellWhatTheyAre) {
	auto page = [&](std::string_view path) -> Object& {
		return canvas.at(std::string(itemPage) + "/" + std::string(path));
	};
	UIPage::ShowPage<ItemMsgPage>("2:363:5");
	app->step(.01);
	savePage(screen, "item_spray");
	EXPECT_FALSE(page("main/Viewport/slide/Text").isActive());
	// The page is open already and gets another item. One child means that the new preview stands
	// alone.
	UIPage::ShowPage<ItemMsgPage>("2:364:5");
	EXPECT_EQ(page("penQi").childCount(), 1u);
	EXPECT_TRUE(page("penQi/spray_dragon(Clone)").isActive());
	UIPage::ShowPage<ItemMsgPage>("3:10");
	app->step(.01);
	EXPECT_FALSE(page("penQi").isActive());
	savePage(screen, "item_hero");

	// The same panel without its page, driven by GameItemMsg and opened by an icon elsewhere.
	auto& panel =
	    *ResourceMgr::Instance().CreateGameObject("NoHotFix/privateRes/prefabs/MainUI/MainUIItemPublicView", canvas);
	panel.setActive(false);
	auto& msg = panel.add<GameItemMsg>();
	auto& icon = canvas.addChild("icon");
	icon.add<Image>();
	auto& tap = icon.add<ShowItemMsg>();
	tap.SetData("1:100042:9");
	tap.SetTransForm(&msg);
	// The test gave the icon just an Image and ShowItemMsg, so the button must come from the
	// latter.
	icon.get<Button>()->click();
	EXPECT_TRUE(panel.isActive());
	EXPECT_EQ(msg.dateVal.name, "Magic Stone");
	// Hidden as long as the number owned is unknown. Guide() fetches it, and run() waits until
	// that is done.
	EXPECT_FALSE(panel.at("item/text_yongyou").isActive());
	ASSERT_TRUE(run(msg.Guide(false)));
	EXPECT_EQ(msg.count->text(), "380");
}

TEST_F(WidgetsTest, CellsShowItemsOfAPage) {
	std::string cells =
	    "<page><list dir='horizontal' size='1000,200' align='0'>"
	    "<use template='common/item_cell' repeat='5' name='item_{n}'/></list></page>";
	Object& row = instantiate(*Assets::parseTemplate(cells)->root, &canvas);
	// Four rewards for five cells.
	auto rewards = readRewards("1:100043:12000;2:501:4;4:21:1;3:9:1");
	for (int i = 1; auto& reward : rewards) row.at<ItemCell>(fmt::format("list/item_{}", i++)).Show(reward);
	// The fifth gets a text that can't be read. Show() says so with false and hides the cell, so
	// no empty frame is left in the row.
	EXPECT_FALSE(row.at<ItemCell>("list/item_5").Show("nonsense"));
	app->run(.05);
	savePicture(screen, "cells");
	EXPECT_EQ(row.at<Text>("list/item_2/item/tx_name").text(), "Moonwort");
	EXPECT_FALSE(row.at("list/item_5").isActive());
	row.at<Button>("list/item_3").click();
	EXPECT_TRUE(shown(itemPage));
}

TEST_F(WidgetsTest, RewardTextsInEveryOrderOfTheirFields) {
	struct Case {
		std::string_view text;
		RewardForm form;
		std::string seen;
	};
	// "4:21" has no count and gets 1, while a fourth field is ignored in the form Item. In the
	// long line the entry with "x", the lone "5", the empty one and the number too big for an int
	// are dropped, and three remain. NeedItem puts the need in front: "30:1:100043:500" is seen as
	// "30>1:100043:500". ItemRange takes the fourth field as the highest count, and an entry
	// without it is dropped. Broken JSON gives nothing.
	const Case cases[] = {
	    {"1:100043:500;3:9:1", RewardForm::Item, "1:100043:500 3* 3:9:1 5* "},
	    {"2:501:3:9", RewardForm::Item, "2:501:3 3* "},
	    {"4:21", RewardForm::Item, "4:21:1 3* "},
	    {" 1:1:1 ;1:2:x;5;;1:99999999999:1;1:100042:2,2:501:1", RewardForm::Item, "1:1:1 0* 1:100042:2 5* 2:501:1 3* "},
	    {"30:1:100043:500,60:2:501:2", RewardForm::NeedItem, "30>1:100043:500 3* 60>2:501:2 3* "},
	    {"2:501:1:6;2:501:1", RewardForm::ItemRange, "2:501:1-6 3* "},
	    {R"([{"surface":3,"gsid":9,"num":1,"type":2},{"gsid":"x"}])", RewardForm::Item, "3:9:1 5* !"},
	    {"[]", RewardForm::Item, ""},
	    {"[{]", RewardForm::Item, ""},
	    {"", RewardForm::Item, ""},
	};
	for (auto& c : cases) {
		std::string seen;
		for (auto& r : readRewards(c.text, c.form)) {
			if (r.need) seen += fmt::format("{}>", r.need);
			seen += rewardReference(r);
			// The range is written only where there is one: 1 to 6 becomes "1-6".
			if (r.most > r.m_count) seen += fmt::format("-{}", r.most);
			seen += fmt::format(" {}* {}", r.m_star, r.type == 2 ? "!" : "");
		}
		EXPECT_EQ(seen, c.seen) << c.text;
	}
	auto rows = readRewardRows("1:1:1;1:2:1,,2:501:4");
	ASSERT_EQ(rows.size(), 3u);
	// The sizes 2, 0 and 1 as one number, 201. The empty row between the two commas must be kept,
	// or later rows would move up.
	EXPECT_EQ(rows[0].size() * 100 + rows[1].size() * 10 + rows[2].size(), 201u);
}

TEST_F(WidgetsTest, ShortMessages) {
	UIPage::ShowPage<PublicUINotice>("The tea is over. The queue for the tea is not.");
	app->step(.01);
	savePage(screen, "notice");
	constexpr auto notice = "Home/Notice(Clone)";
	// Remembered to see that a closed notice is hidden and used again for the next text, not built
	// anew.
	Object* object = canvas.find(notice);
	ASSERT_TRUE(screen.tap(std::string(notice) + "/content/btn_confim"));
	EXPECT_FALSE(shown(notice));
	UIPage::ShowPage<PublicUINotice>("Second");
	EXPECT_EQ(shown(notice), object);
	EXPECT_EQ(object->at<Text>("content/Text").text(), "Second");
	object->setActive(false);

	Object& place = canvas.addChild("place");
	NoticeUtils::PromptTip(place, "Your hat is on fire");
	EXPECT_TRUE(shown("PopupRoot/toast(Clone)"));
	auto tips = ResourceMgr::Instance().CreateGameObject("NoHotFix/publicRes/prefabs/PublicUI/PublicUITips", place);
	tips->get<ShowPublicUITips>()->SetData("Not enough spirit 🧙");
	// The background goes with its text: the text's own width and 40 more, whatever characters it
	// holds.
	EXPECT_NEAR(tips->at("ban").size().x, tips->at<Text>("text").preferredSize().x + 40, 1);
	app->run(.7);
	savePage(screen, "tips");
	// 0.7 and 1 s make 1.7: the toast is gone by then, but the tip in "place" is still there. It
	// goes before 2.1 s.
	app->run(1);
	EXPECT_FALSE(canvas.find("PopupRoot/toast(Clone)"));
	EXPECT_EQ(place.childCount(), 1u);
	app->run(.4);
	EXPECT_EQ(place.childCount(), 0u);
	// Without the root for pop-ups a toast has to fall back to the object it was given.
	canvas.at("PopupRoot").destroy();
	NoticeUtils::PromptTip(place, "Still burning");
	EXPECT_EQ(place.childCount(), 1u);
}

TEST_F(WidgetsTest, ShakesEndWhereTheyBegan) {
	auto& shake = canvas.add<UIPageShake>();
	Camera& camera = *Camera::main();
	shake.cam = camera;
	app->step(.02);
	// On the same component the first shake lasts 2 s and the second 1 s. At 0.1 s before the end
	// it must still shake, and 0.1 s after it must have stopped.
	for (double length : {2., 1.}) {
		shake.isshakeCamera = true;
		app->run(length - .1, .02);
		EXPECT_TRUE(shake.isshakeCamera);
		EXPECT_NE(camera.viewport.min, Vec2());
		// The view may move by at most half a percent of the screen's width.
		EXPECT_LE(std::abs(camera.viewport.min.x), .005f);
		app->run(.2, .02);
		EXPECT_FALSE(shake.isshakeCamera);
		// Compared exactly: a small rest would add up from shake to shake.
		EXPECT_EQ(camera.viewport, (Rect {{0, 0}, {1, 1}}));
	}
}

TEST_F(WidgetsTest, AHoleLetsTapsThrough) {
	auto add = [&](Object& parent, const char* name, Vec2 size) -> Object& {
		Object& made = parent.addChild(name);
		made.setSize(size);
		return made;
	};
	add(canvas, "below", {900, 600}).add<Image>();
	Object& hole = add(canvas, "hole", {200, 100});
	// The cover is a child of the hole and much larger. The mask has to let taps through inside
	// the parent's 200 by 100: (0, 0) lies within it, while (150, 0) is beyond its edge at 100 and
	// meets the cover.
	add(hole, "cover", {900, 600}).add<Image>();
	hole.add<HoleMask>();
	app->step(.01);
	EXPECT_EQ(screen.hit({0, 0})->name(), "below");
	EXPECT_EQ(screen.hit({150, 0})->name(), "cover");
	// Switched off, the mask must close the hole, so the middle meets the cover too.
	hole.get<HoleMask>()->setEnabled(false);
	EXPECT_EQ(screen.hit({0, 0})->name(), "cover");
}

}  // namespace
