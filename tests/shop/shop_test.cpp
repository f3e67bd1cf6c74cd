/*
 * Plays the shop as a player would, by tapping goods and tabs, and compares what the page shows
 * with what the dev server has booked. Purchases are answered later, so a test taps first and then
 * waits for a count, a toast or a balance before it goes on. Goods are found by name at each use,
 * because the shelf's order changes while a test runs. Prices and limits come from the shop's
 * tables, and the starting balances from the fixture, so the expected numbers depend on both.
 */
#include <filesystem>

#include "shop/store_ui_item.h"
#include "shop/store_ui_page.h"
#include "tests/shop/shop_fixture.h"
#include "widgets/public_ui_reward_page.h"

namespace {

class Shelves : public ShopTest {
protected:
	void openShop(int tab) {
		// Counted before the page is shown, so that an earlier request can't end the wait. A
		// failed ASSERT leaves only this helper; the test itself goes on.
		int asked = server().count("/store");
		UIPage::ShowPage("StoreUIPage", tab);
		ASSERT_TRUE(wait([&] { return server().count("/store") > asked && !goods().empty(); }));
	}
	Object& page() { return shown("StoreUIMain"); }
	std::vector<StoreUIItem*> goods() {  // as they stand on the shelf
		std::vector<StoreUIItem*> all;
		// Children that carry no StoreUIItem are passed over, so back() and front() are real
		// goods.
		for (auto* row : page().at("ScrollPanel/SlidePanel").children())
			if (auto* item = row->get<StoreUIItem>()) all.push_back(item);
		return all;
	}
	StoreUIItem& named(std::string_view name) {
		// The first match wins. A missing name throws, which the test framework reports as a
		// failure, so no caller has to check for null.
		for (auto* item : goods())
			if (item->valStore.name == name) return *item;
		throw std::runtime_error(fmt::format("no {} on the shelf", name));
	}
	void buy(std::string_view name) { named(name).object().get<Button>()->click(); }
	std::string label(std::string_view name) { return textAt(named(name).object(), "Introduce/Text"); }
	static bool isGrey(const StoreUIItem& item) { return item.object().get<Image>()->material().name == "grey"; }
	// Looks the item up again at each poll, so it is still found when the row has moved meanwhile.
	// The count is the client's own, which changes only after the tap has had its effect.
	bool isShelved(std::string_view name, int count) {
		return wait([&] { return named(name).goodsbugTime == count; });
	}
};

TEST_F(Shelves, WhatIsLimitedCountsUpTurnsGreyAndGoesLast) {
	openShop(2);
	save("recommended");
	const std::string name = "Talent Points";
	EXPECT_EQ(label(name), "0/2");
	buy(name);
	ASSERT_TRUE(isShelved(name, 1));
	save("reward");
	EXPECT_EQ(label(name), "1/2");
	EXPECT_FALSE(isGrey(named(name)));
	// 20000 coins less 1500 for one purchase.
	EXPECT_TRUE(wait([&] { return user().m_gold == 18500; }));
	EXPECT_EQ(owned(1, 100182), user().m_talent);
	ASSERT_TRUE(closeRewards());
	buy(name);
	ASSERT_TRUE(isShelved(name, 2));
	EXPECT_TRUE(isGrey(named(name)));
	EXPECT_EQ(goods().back()->valStore.name, name);
	closeRewards();
	save("sold_out");

	// The server knows better than a grey button.
	buy(name);
	EXPECT_TRUE(wait([&] { return toast() == codeText(1023); }));
	// Two purchases at 1500 leave 17000 of 20000, so the third, refused one took nothing.
	EXPECT_EQ(owned(1, 100043), 17000);

	// The servers and the game start again.
	auto file = std::filesystem::temp_directory_path() / "shop_players.json";
	// The players go through a file into a second server, so the 2/2 below can only come from what
	// was saved.
	servers().players.save(file);
	DevServer restarted;
	restarted.players.load(file);
	std::filesystem::remove(file);
	// The uid survives the file, so the loaded player is found by it and gets a token from the
	// server that will be asked from now on.
	user().m_token = restarted.players.newToken(*restarted.players.byUid(user().m_uid));
	Settings::set("api.base", restarted.http.apiBase());
	UIPage::ShowPage("StoreUIPage", 1);
	UIPage::ShowPage("StoreUIPage", 2);
	// The new server has its own request count, which starts at nothing: the two pages just shown
	// make two.
	ASSERT_TRUE(wait([&] { return restarted.http.count("/store") == 2 && goods().back()->valStore.name == name; }));
	EXPECT_EQ(label(name), "2/2");
	settle();
}

TEST_F(Shelves, NothingIsSoldWhileTheServersCantSave) {
	openShop(2);
	// No file can be created there, so the save fails. The fixture's destructor insists on an
	// empty error list, hence the clearing that follows.
	servers().players.save("/proc/players.json");  // as on a full disk
	errors.clear();
	buy("Tarot Card");
	EXPECT_TRUE(wait([&] { return toast() == codeText(1009); }));
	save("cant_save");
	EXPECT_EQ(owned(1, 100860), 12);

	// A save that succeeds opens the counter again: the same tap now counts as one purchase.
	std::string file = testing::TempDir() + "players.json";
	servers().players.save(file);
	std::filesystem::remove(file);
	buy("Tarot Card");
	EXPECT_TRUE(isShelved("Tarot Card", 1));
	settle();
}

TEST_F(Shelves, SlowAnswersReachWhatWasTapped) {
	openShop(2);
	int asked = server().count("/goodsbuy");
	// The delay keeps the first purchase unanswered while the second tap arrives. Three taps must
	// therefore make two requests.
	server().script("/goodsbuy", {.delay = 0.15});
	buy("Pine Star Box");
	buy("Pine Star Box");  // an impatient finger
	buy("Tarot Card");
	tap(page(), "btn_list/Button1");  // and off to another shelf
	ASSERT_TRUE(wait([&] { return owned(1, 100175) == 1 && owned(1, 100860) == 13; }));
	settle();
	EXPECT_EQ(server().count("/goodsbuy"), asked + 2);
	tap(page(), "btn_list/Button2");
	ASSERT_TRUE(isShelved("Pine Star Box", 1));
	EXPECT_TRUE(isShelved("Tarot Card", 1));
	EXPECT_EQ(named("Silver Star Box").goodsbugTime, 0);

	// Counts from before a purchase that come after it are old.
	server().script("/goodsbuy", {});
	// This answer lists nothing and comes late. The count of 2 has to outlast it.
	server().script("/store", {.answer = {{"store", "[]"}}, .delay = 0.3, .times = 1});
	int looks = server().count("/store");
	UIPage::ShowPage("StoreUIPage", 2);
	buy("Tarot Card");
	ASSERT_TRUE(isShelved("Tarot Card", 2));
	settle();
	EXPECT_EQ(server().count("/store"), looks + 2);
	EXPECT_EQ(named("Tarot Card").goodsbugTime, 2);

	// Turned away by a gateway, it can be tapped again.
	server().script("/goodsbuy", {.status = 404, .times = 1});
	buy("Pine Star Box");
	// Two requests from the first round, one for the second Tarot Card and this one make four.
	ASSERT_TRUE(wait([&] { return server().count("/goodsbuy") == asked + 4; }));
	settle();
	buy("Pine Star Box");
	// It goes from 1 to 2, so the attempt that got a 404 wasn't counted.
	EXPECT_TRUE(isShelved("Pine Star Box", 2));
}

TEST_F(Shelves, WhoeverIsTooPoorLosesNothing) {
	own({{100042, 19}, {100043, 100}});
	openShop(2);
	for (auto [name, code] : {std::pair("Second Wind", 1021), {"Pine Star Box", 1020}}) {
		buy(name);
		EXPECT_TRUE(wait([&, code = code] { return toast() == codeText(code); })) << name;
		// Two more seconds pass before the count is read, so that a late change would show as
		// well.
		app->run(2);
		EXPECT_EQ(named(name).goodsbugTime, 0);
	}
	EXPECT_EQ(owned(1, 100042), 19);
	EXPECT_EQ(owned(1, 100043), 100);

	// Called off: not a word.
	server().script("/goodsbuy", {.answer = {{"code", 1033}}, .times = 1});
	int asked = server().count("/goodsbuy");
	buy("Pine Star Box");
	ASSERT_TRUE(wait([&] { return server().count("/goodsbuy") > asked; }));
	settle();
	EXPECT_EQ(toast(), "");
}

TEST_F(Shelves, MoneyBuysOnlyWhereTheServersSaySo) {
	const std::string name = "A handful of stones";
	open();
	openShop(0);
	save("stones");
	EXPECT_FALSE(named(name).object().at("ShouC").isActive());
	buy(name);
	EXPECT_TRUE(wait([&] { return toast() == codeText(1026); }));
	save("no_money");
	EXPECT_EQ(owned(1, 100042), 1000);

	// This switch outlives the test, so the fixture's destructor turns it off again.
	RealMoney::isFree = true;
	open();
	openShop(0);
	EXPECT_TRUE(wait([&] { return label(name) == "First time: 60 more"; }));
	buy(name);
	ASSERT_TRUE(wait([&] { return user().m_isRecharge == 1; }));
	// 1000 + 60 bought + 60 for the first time + 60 as the gift = 1180. The next purchase adds
	// just its own 60, which makes 1240.
	EXPECT_EQ(user().m_stone, 1180) << "what he bought, the same again, and the gift";
	// The reward's own look at the balances may be back before the shop's.
	EXPECT_TRUE(wait([&] { return !named(name).object().at("ShouC").isActive(); }));
	closeRewards();
	buy(name);
	EXPECT_TRUE(wait([&] { return user().m_stone == 1240; }));
	closeRewards();
	tap(page(), "btn_list/Button1");
	save("coins");
}

TEST_F(Shelves, OutfitsAreTriedOnFirst) {
	openShop(3);
	save("outfits");
	buy("Pirate Nell");
	// Tapping an outfit opens this dialog and buys nothing yet; the purchase is made by its
	// btn_goumai.
	Object& dialog = page().at("storeUISkin(Clone)");
	ASSERT_TRUE(dialog.isActiveInTree());
	EXPECT_EQ(textAt(dialog, "text_title"), "Nell Saltmarsh");
	save("try_on");
	tap(dialog, "ban_menu/ban_01/ban_ditu");
	EXPECT_TRUE(dialog.at("ban_menu/ban_01/ban_xuanzhong").isActive());
	EXPECT_FALSE(dialog.at("ban_menu/ban_02/ban_xuanzhong").isActive());
	for (int i = 0; i < 12; ++i) {
		dialog.at("zhanshi").child(0)->get<Button>()->click();
		app->run(1.2);
	}
	tap(dialog, "btn_goumai");
	ASSERT_TRUE(isShelved("Pirate Nell", 1));
	EXPECT_EQ(owned(4, 103), 1);
	EXPECT_TRUE(wait([&] { return user().m_skinTicket == 6; }));
	// Buying removes the dialog from the page altogether, and a tap on the sold-out outfit must
	// not bring it back.
	EXPECT_FALSE(page().find("storeUISkin(Clone)"));
	closeRewards();
	buy("Pirate Nell");  // sold out
	EXPECT_FALSE(page().find("storeUISkin(Clone)"));
}

TEST_F(Shelves, HelpAndTheWayToOtherCounters) {
	// Takes back the 1 that the fixture stored, since with it the help would not come up. Opening
	// the shop stores the 1 again.
	PrefValSet::saveStore(0);
	GlobalVariables::guide = 17;
	openShop(2);
	GlobalVariables::guide = 0;
	Object& help = page().at("store(Clone)");
	EXPECT_EQ(PrefValSet::getStore(), 1);
	// Two of the children aren't counted as pages: with five children, three taps close the help,
	// and it must stay open until the last.
	for (int pages = int(help.childCount()) - 2; pages > 0; --pages) {
		ASSERT_TRUE(help.isActive());
		save(fmt::format("help_{}", pages));
		tap(help, "button");
	}
	EXPECT_FALSE(help.isActive());
	tap(page(), "horoscope_btn_help/icon");
	save("rules");
	tap(page(), "horoscope_btn_help/help_tips/exit");
	tap(page(), "store_ban_zong/common_ban_huobi3/Button");  // the second currency: more coins
	EXPECT_EQ(goods().front()->valStore.classify, 1);

	UIPage::ShowPage("ConsumerUIPage");
	Object& gift = canvas.at("PopupRoot/ConsumerUIPage(Clone)");
	save("first_purchase");
	tap(gift, "consumer_btn_lijichongzhi");
	EXPECT_FALSE(gift.isActive());
	ASSERT_TRUE(wait([&] { return goods().front()->valStore.classify == 0; }));
	UIPage::ShowPage("QuanXianUIPage");
	save("pass_wanted");
	tap(canvas.at("PopupRoot/InfoUIPageChangeName(Clone)"), "btn_goumai");
	EXPECT_TRUE(shown("StoreUIYueka").isActiveInTree());
}

}  // namespace
