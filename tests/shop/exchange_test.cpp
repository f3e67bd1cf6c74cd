/*
 * Plays the exchange page and the quick sale panel against the development server. Tests set what
 * the player owns, tap through the interface, wait for the answer and then compare the texts on
 * screen, the client's user data and the server's own count. Exchanges and quick sales share one
 * panel, so the tests also check that neither sets off the other's request. Scripted answers bring
 * in delays, errors and lost connections.
 */
#include "shop/store_ui_exchange.h"
#include "shop/store_ui_item.h"
#include "tests/shop/shop_fixture.h"
#include "widgets/store_fast_panel.h"

namespace {

class Exchange : public ShopTest {
protected:
	// Counts the requests before showing the page, so that the wait ends with a new request and
	// not with one from an earlier visit.
	void openExchange(int tab) {
		int asked = server().count("/storeExchange");
		UIPage::ShowPage("StoreUIExchange", tab);
		ASSERT_TRUE(wait([&] { return server().count("/storeExchange") > asked; }));
		settle();
	}
	Object& page() { return shown("StoreUIExchange"); }
	// Finds a row by its sid among those now on the page, so the right tab has to be open. Rows
	// without the item component are skipped.
	Object& goods(int sid) {
		for (auto* row : page().at("Scroll View/ban_heikuang/Content").children())
			if (auto* item = row->get<StoreUIExchangeItem>(); item && item->valExchange.sid == sid) return *row;
		throw std::runtime_error("not on this tab");
	}
	Object& panel() { return canvas.at("PopupRoot/StoreUIFast(Clone)/ban"); }
	// Buttons count from one but openExchange counts from zero: openExchange(4) opens the tab of
	// button 5.
	static std::string tabButton(int tab) { return fmt::format("btn_main/btn_0{}/btn_off", tab); }
	std::string chosen() { return textAt(panel(), "chance_num/text_03"); }
};

TEST_F(Exchange, EveryTabTellsWhatIsLeftAndWhatIsHeld) {
	open();
	for (int tab = 0; tab < 5; ++tab) {
		openExchange(tab);
		save(fmt::format("exchange_{}", tab + 1));
	}
	own({{100044, 20}});
	openExchange(3);
	EXPECT_EQ(textAt(page(), "zong/texts/shengbei"), "20");
	EXPECT_EQ(textAt(goods(13), "ban/Progress_bar/num"), "0/80");
	tap(goods(14), "ban");  // a ticket for thirty
	EXPECT_FALSE(canvas.find("PopupRoot/StoreUIFast(Clone)")) << "too dear";
	EXPECT_TRUE(goods(13).at("ban/Progress_bar").isActive());
	EXPECT_FALSE(goods(14).at("ban/Progress_bar").isActive());
	openExchange(0);
	EXPECT_EQ(textAt(goods(1), "ban/Progress_bar/num"), "0") << "Pip is here already";
}

TEST_F(Exchange, AnExchangeIsPaidOnceAndCounted) {
	// First a quick sale, whose buttons the exchange then takes over.
	own({{100043, 1800}});  // enough for three
	int bought = 0, exchanges = server().count("/exchange"), sales = server().count("/quickshop");
	StoreFastPanel::Offer(
	    3, [&] { ++bought; }, 5);
	EXPECT_EQ(chosen(), "5");
	save("quick_too_dear");
	tap(panel(), "btn_goumai");
	EXPECT_EQ(server().count("/quickshop"), sales);
	EXPECT_EQ(bought, 0);
	own({{100043, 6000}});
	StoreFastPanel::Offer(
	    3, [&] { ++bought; }, 5);
	save("quick");
	tap(panel(), "btn_goumai");
	// The second tap and the plus come before the answer. They may neither sell again nor change
	// the amount: one callback, five pieces, one request.
	tap(panel(), "btn_goumai");
	tap(panel(), "btn_huakuai/btn_jia");
	ASSERT_TRUE(wait([&] { return bought == 1; }));
	EXPECT_EQ(owned(1, 100175), 5);
	EXPECT_EQ(server().count("/quickshop"), sales + 1);

	openExchange(4);
	tap(goods(15), "ban");  // five a day
	EXPECT_EQ(chosen(), "1");
	// From 1, nine taps on plus stop at the daily five; two on minus then leave 3.
	for (int i = 0; i < 9; ++i) tap(panel(), "btn_huakuai/btn_jia");
	EXPECT_EQ(chosen(), "5");
	tap(panel(), "btn_huakuai/btn_jian");
	tap(panel(), "btn_huakuai/btn_jian");
	save("exchange_how_many");
	int herbs = owned(2, 501);
	server().script("/exchange", {.delay = .1, .times = 1});
	tap(panel(), "btn_goumai");
	tap(page(), tabButton(1));  // before the answer comes
	ASSERT_TRUE(closeRewards());
	settle();
	// The unlit button of tab 5 shows and that of tab 1 doesn't, so the late answer hasn't pulled
	// the player back to the tab where he paid.
	EXPECT_TRUE(shows(page(), tabButton(5)) && !shows(page(), tabButton(1))) << "there he stays";
	tap(page(), tabButton(5));
	ASSERT_TRUE(wait([&] { return textAt(goods(15), "ban/limit") == "Today 3/5"; }));
	EXPECT_EQ(server().count("/exchange"), exchanges + 1);
	// The panel last served a quick sale; its button must not send that request again along with
	// the exchange.
	EXPECT_EQ(server().count("/quickshop"), sales + 1);
	EXPECT_EQ(owned(2, 501), herbs + 3);
	// Three pieces leave 31 and the next two leave 25, which makes 3 for each piece.
	EXPECT_EQ(user().candy, 31);
	EXPECT_EQ(textAt(page(), "zong/texts/shengbei"), "31");
	EXPECT_EQ(textAt(goods(15), "ban/Progress_bar/num"), std::to_string(herbs + 3)) << "nothing is made of them";

	tap(goods(15), "ban");
	tap(panel(), "btn_huakuai/btn_jia");
	server().script("/exchange", {.delay = .1, .times = 1});
	server().script("/storeExchange", {.delay = .2});
	tap(panel(), "btn_goumai");
	for (int tab : {1, 5}) tap(page(), tabButton(tab));  // away and back before it
	ASSERT_TRUE(wait([&] { return textAt(goods(15), "ban/limit") == "Today 5/5"; }));
	EXPECT_EQ(textAt(page(), "zong/texts/shengbei"), "25");
	closeRewards();
	save("exchange_sold_out");
	ServerClock::setAhead(24 * 3600 * 1000);
	openExchange(4);
	EXPECT_EQ(textAt(goods(15), "ban/limit"), "Today 0/5");
}

// Not what he has, and no pieces of it: where they come unasked, there are coins in their place, and he is told.
TEST_F(Exchange, NobodyGetsWhatHeCannotUse) {
	constexpr int soot = 21, festivalHazel = 104, sootsFootprint = 4;
	{
		std::lock_guard hold(servers().players.lock);
		for (int item : {soot, festivalHazel}) {
			// The server's player and the client's saved data both have to know of the item, as
			// the server decides what is given and the page what is shown. The lock is let go
			// before the page waits for the server.
			player().give(Goods::Collection, item, 1);
			SavedData::s_instance->fragments.push_back({.surface = Goods::Collection, .gsid = item, .num = 1});
		}
		// Soot is owned, so five pieces of item 321 turn into 150 coins, and the outfit 4:104
		// turns into 2000. The other three entries pass unchanged and the order is kept.
		EXPECT_EQ(goodsText(receive(player(), goodsOf("2:321:5;2:326:5;2:201:3;4:104:1;4:103:1"))),
		          "1:100043:150;2:326:5;2:201:3;1:100043:2000;4:103:1");
		EXPECT_EQ(player().owned(2, 321), 0);
	}
	openExchange(1);
	EXPECT_EQ(textAt(goods(sootsFootprint), "ban/num"), "Yours");
	tap(goods(sootsFootprint), "ban");
	EXPECT_FALSE(canvas.find("PopupRoot/StoreUIFast(Clone)"));
	// Asks the server directly, since the page no longer offers the purchase: the refusal must not
	// depend on the interface.
	EXPECT_EQ(codeOf("/exchange", {{"goodsID", sootsFootprint}, {"num", 1}}), 1025);
	save("exchange_owned");

	UIPage::ShowPage("StoreUIPage", 3);
	settle();
	save("outfits_owned");
	for (auto* item : shown("StoreUIMain").at("ScrollPanel/SlidePanel").children()) {
		auto& row = item->get<StoreUIItem>()->valStore;
		EXPECT_EQ(textAt(*item, "price"), row.reward == "4:104:1" ? "Yours" : row.price);
	}
}

TEST_F(Exchange, AQuickSaleThatFailsSaysSo) {
	int ended = 0;
	StoreFastPanel::Offer(1, [&] { ++ended; });
	server().script("/quickshop", {.answer = {{"code", 1021}}, .times = 1});
	tap(panel(), "btn_goumai");
	// For sale 1 the callback comes even after a refusal, because the duel is waiting for it. Sale
	// 2 below fails without calling back.
	ASSERT_TRUE(wait([&] { return ended == 1; })) << "the duel goes on without protection";
	EXPECT_EQ(toast(), codeText(1021));
	server().script("/quickshop", {.status = 404, .times = 1});
	StoreFastPanel::Offer(2, [&] { ++ended; });
	tap(panel(), "btn_goumai");
	ASSERT_TRUE(wait([&] { return !panel().isActiveInTree(); }));
	EXPECT_EQ(ended, 1);
	EXPECT_EQ(user().TarotCard, 12);

	// With the connection dropped the purchase stays waiting. Cancelling hides the panel at once,
	// but the purchase still goes through when the server answers again, from 12 to 13, and the
	// cancelled offer's callback isn't called.
	server().script("/quickshop", {.drop = true});
	StoreFastPanel::Offer(2, [&] { ++ended; });
	tap(panel(), "btn_goumai");
	ASSERT_TRUE(wait([] { return Changes::all().isWaiting(); }));
	tap(panel(), "btn_cancel");
	EXPECT_FALSE(panel().isActiveInTree()) << "nobody has to wait";
	server().clearScripts();
	ASSERT_TRUE(wait([&] { return user().TarotCard == 13; }));
	EXPECT_EQ(ended, 1);
}

}  // namespace
