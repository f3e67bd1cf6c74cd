/*
 * Tests the merchant's cart, the lucky bags and the passes with month cards, all against the
 * development server. Fixtures write the starting state straight into the server's player under
 * its lock, then open pages and tap as a player would. Time is moved with ServerClock::setAhead,
 * so deliveries, the bags' week and running passes can be reached without waiting. Many checks
 * compare client and server, or tap twice to see that something is paid or given once.
 */
#include "devserver/tables.h"
#include "engine/platform/preferences.h"
#include "framework/utils/time_utils.h"
#include "shop/gift_panels.h"
#include "tests/shop/shop_fixture.h"

namespace {

// In milliseconds, the unit that ServerClock::setAhead is given here.
constexpr int64_t hour = 3600 * 1000, day = 24 * hour;

// --- Odo Crumb ---

class Merchant : public ShopTest {
protected:
	void openCart() {
		int asked = server().count("/profiteer");
		UIPage::ShowPage("ProfiteerUIPage");
		// A request alone isn't enough: the prices are filled in from its answer, so the last
		// bag's price must be there too.
		ASSERT_TRUE(wait([&] { return server().count("/profiteer") > asked && textAt(bag(3), "price") != ""; }));
		settle();
	}
	Object& page() { return shown("ProfiteerUIMain"); }
	Object& bag(int i) { return page().at(fmt::format("profiteer_UI/bag{}", i)); }
	std::vector<int> goods() {
		// The list is copied out under the lock, as the server may change the player's notes at
		// the same time.
		std::lock_guard hold(servers().players.lock);
		return player().notes("merchant")["goods"];
	}
};

TEST_F(Merchant, BringsNewGoodsTwiceADayAndForAFewStones) {
	openCart();
	{
		std::lock_guard hold(servers().players.lock);
		player().notes("merchant")["goods"] = {1, 2, 3};  // nothing that he is to find elsewhere later
	}
	openCart();
	tap(page(), "profiteer_tu_xiaojiejie");
	save("merchant");
	auto before = goods();
	// The price may be in stones or in coins, so the test compares the sum of both before and
	// after. Two taps must take it once.
	int stones = user().m_stone, coins = user().m_gold, price = std::stoi(textAt(bag(2), "price"));
	tap(page(), "profiteer_UI/bag2");
	tap(page(), "profiteer_UI/bag2");
	ASSERT_TRUE(wait([&] { return bag(2).at("Image").isActive(); }));
	EXPECT_EQ(stones + coins - user().m_stone - user().m_gold, price);
	EXPECT_TRUE(wait([&] { return owned(1, 100042) == user().m_stone && owned(1, 100043) == user().m_gold; }));
	closeRewards();
	save("merchant_sold");
	int asked = server().count("/goodsbuy");
	tap(page(), "profiteer_UI/bag2");
	settle();
	// A sold bag must not even send a request.
	EXPECT_EQ(server().count("/goodsbuy"), asked);

	stones = user().m_stone;
	// Three refreshes count down from 2/3 to 0/3, and each brings a bag that isn't marked as sold.
	// Together they cost 60 stones; the fourth is refused with 1027 and costs nothing.
	for (int left = 2; left >= 0; --left) {
		tap(page(), "profiteer_UI/profiteer_btn_shuaxin");
		if (left == 2) save("merchant_ask");
		tap(page(), "MoveFriendUIPage/content/btn_confirm");
		auto text = fmt::format("<color=#60eaff>{}</color>/3", left);
		ASSERT_TRUE(wait([&] { return textAt(page(), "profiteer_UI/profiteer_text_shuaxinnum") == text; }));
		EXPECT_FALSE(bag(2).at("Image").isActive());
	}
	tap(page(), "profiteer_UI/profiteer_btn_shuaxin");
	tap(page(), "MoveFriendUIPage/content/btn_confirm");
	EXPECT_TRUE(wait([&] { return toast() == codeText(1027); }));
	EXPECT_EQ(user().m_stone, stones - 60);
	EXPECT_EQ(owned(1, 100042), stones - 60);

	// Three deliveries on: three times the same goods would be a wonder.
	before = goods();
	bool isNew = false;
	for (int i = 1; i <= 3; ++i) {
		ServerClock::setAhead(i * 12 * hour);
		openCart();
		isNew = isNew || goods() != before;
	}
	EXPECT_TRUE(isNew);
	// What was on the cart an hour ago can't be bought any more.
	server().script("/profiteer", {.answer = {{"goods", "[1,2,3]"}}, .times = 1});
	{
		std::lock_guard hold(servers().players.lock);
		player().notes("merchant")["goods"] = {4, 5, 6};
	}
	// The scripted answer puts goods 1, 2 and 3 on show while the server's notes say 4, 5 and 6.
	// Buying from the first bag therefore asks for something that the server no longer sells.
	openCart();
	tap(page(), "profiteer_UI/bag1");
	EXPECT_TRUE(wait([&] { return toast() == codeText(1024); }));
	// Nor what he has by now.
	{
		std::lock_guard hold(servers().players.lock);
		// The row is looked up by what it contains, so the test needn't know its id. The player is
		// given that item as well, which makes the server refuse with 1025.
		for (auto& row : designTable("val_profiteer"))
			if (row["gsid"] == "4:63") player().notes("merchant")["goods"] = {row["id"], 5, 6};
		player().give(Goods::Collection, 63, 1);
	}
	openCart();
	tap(page(), "profiteer_UI/bag1");
	EXPECT_TRUE(wait([&] { return toast() == codeText(1025); }));
}

// By the servers' clock, whatever the device's own says.
TEST_F(Merchant, ComesBackToWhoeverWaitsForHim) {
	openCart();
	int asked = server().count("/profiteer");
	ServerClock::setAhead(3 * hour);  // past noon
	// Lets the client learn the new time. The page stays open, and exactly one new request has to
	// come from it without any tap.
	hearServersTime();
	app->run(5);
	settle();
	EXPECT_EQ(server().count("/profiteer"), asked + 1);
}

TEST_F(Merchant, TalksNowAndThen) {
	openCart();
	auto isTalking = [&] { return page().at("Dialogue").isActive(); };
	// Steps one second at a time until the dialogue changes. The limit of 60 keeps a dialogue that
	// never changes from hanging the test; the count then misses the expected value.
	auto secondsUntil = [&](bool talks) {
		int passed = 0;
		for (; isTalking() != talks && passed < 60; ++passed) app->run(1);
		return passed;
	};
	// Goes through one whole speech first, so that the measuring starts at the moment he falls
	// silent and not somewhere within a pause.
	secondsUntil(true);
	secondsUntil(false);
	EXPECT_NEAR(secondsUntil(true), 30, 1);
	EXPECT_NEAR(secondsUntil(false), 5, 1);
	// A tap makes him talk at once, and that speech lasts the full five seconds too.
	tap(page(), "profiteer_tu_xiaojiejie");
	EXPECT_TRUE(isTalking());
	EXPECT_NEAR(secondsUntil(false), 5, 1);
}

// --- lucky bags ---

class LuckyBagsTest : public ShopTest {
protected:
	LuckyBagsTest() {
		RealMoney::isFree = true;
		// Preferences are kept outside the fixture, so a bag muted by one test would be missing in
		// the next.
		for (int bag : {1, 2, 3}) Preferences::remove(fmt::format("Luck_{}", bag));
		std::lock_guard hold(servers().players.lock);
		player().notes("luckyBags") = {{"since", ServerClock::dayNumber() - 3}};  // the fourth day: all three
	}
	Object& pushed() { return canvas.at("PopupRoot/StoreUITequanlibao(Clone)"); }
	// Empty when nothing is pushed, so a test can compare names without first asking whether the
	// panel is there.
	std::string bag() { return pushed().isActiveInTree() ? textAt(pushed(), "text_itemname") : ""; }
	void tick() { tap(pushed(), "ban"); }
};

TEST_F(LuckyBagsTest, ComeOneAfterTheOtherUnlessMuted) {
	// Luck_ and the bag's number hold the day of the month on which it was muted. Any other day
	// doesn't count, so the second bag still has to come.
	Preferences::setInt("Luck_2", TimeUtils::dayOfMonth() + 1);  // of another day
	user().Stronger = 1;
	change({{"userData", {{"isStrong", 1}}}});
	open();
	ASSERT_TRUE(wait([&] { return bag() == "Hazel's Picnic"; }));
	save("pushed");
	tick();
	tap(pushed(), "Back");
	EXPECT_EQ(Preferences::getInt("Luck_1"), TimeUtils::dayOfMonth());
	ASSERT_EQ(bag(), "Sable's Spare Cloak");
	tick();  // the tick stays until it is taken away
	int had = owned(2, 209);
	tap(pushed(), "btn_goumai");
	// Buying starts a delayed close. Going back before it puts the third bag up, and the three
	// seconds below show that the old delay doesn't close that one.
	tap(pushed(), "Back");
	EXPECT_EQ(bag(), "Fenwick's Second Scarf");
	ASSERT_TRUE(wait([&] { return owned(2, 209) > had; }));
	app->run(3);
	EXPECT_EQ(bag(), "Fenwick's Second Scarf") << "the last one's delayed close is off";
	ASSERT_TRUE(closeRewards());
	tap(pushed(), "Back");
	EXPECT_EQ(bag(), "");

	open();
	EXPECT_TRUE(wait([&] { return bag() == "Fenwick's Second Scarf"; })) << "the first is muted, the second bought";
	tap(pushed(), "Back");
}

TEST_F(LuckyBagsTest, StayForAWhile) {
	UIPage::ShowPage("LuckGift");
	Object& list = shown("StoreUILucklibao").at("StoreUIPackage/Plane/Connect");
	ASSERT_TRUE(wait([&] { return list.childCount() == 3; }));
	save("bags");
	tap(*list.child(0), "btn_goumai");
	ASSERT_TRUE(wait([&] { return list.childCount() == 2; }));
	closeRewards();
	EXPECT_EQ(owned(1, 100042), 1000 + 60 + 60 + 60) << "with the first purchase's gift";

	// Of three entries one may remain: bag 77 is unknown and bag 3 comes twice. The first of the
	// two has to count, as its short time hides the entry soon, while the second would keep it on
	// show.
	server().script("/lucky", {.answer = {{"luckybag", R"([{"commodityID":3,"canBuy":1,"Remainingtime":"1000"},
		{"commodityID":3,"canBuy":1,"Remainingtime":"360000000"},{"commodityID":77,"canBuy":1,"Remainingtime":"9"}])"}},
	                           .times = 1});
	UIPage::ShowPage("LuckGift");
	ASSERT_TRUE(wait([&] { return list.childCount() == 1; }));
	Object& entry = *list.child(0);
	EXPECT_TRUE(wait([&] { return !entry.isActive(); }));

	// The player's week is over, and the bags with it.
	ServerClock::setAhead(4 * day);
	// The bags began three days ago and four more have passed, which makes seven. The page is left
	// and opened again to get the new list.
	tap(shown("StoreUILucklibao"), "return_btn");
	UIPage::ShowPage("LuckGift");
	ASSERT_TRUE(wait([&] { return list.childCount() == 0; }));
	save("bags_none");
}

TEST_F(LuckyBagsTest, AreOnlyForThoseWhoCanHaveThem) {
	open();
	EXPECT_TRUE(isShown("group_sidebar/btn_luckybox"));
	RealMoney::isFree = false;
	open();
	EXPECT_FALSE(isShown("group_sidebar/btn_luckybox"));
	EXPECT_TRUE(SavedData::s_instance->luckies.empty());
	// Hiding the button isn't enough: the server has to refuse the purchase as well when it is
	// asked directly.
	EXPECT_EQ(codeOf("/goodsbuy", {{"type", 6}, {"goodsID", 1}}), 1024);
}

// --- passes and month cards ---

class GiftPacks : public ShopTest {
protected:
	GiftPacks() {
		RealMoney::isFree = true;
		std::lock_guard hold(servers().players.lock);
		player().state["giftCard"][0]["num"] = 0;
	}
	Object& page() { return shown("StoreUIYueka"); }
	Object& list() { return page().at("ScrollPanel/SlidePanel"); }
	std::vector<std::string> names() {
		std::vector<std::string> all;
		for (auto* row : list().children()) all.push_back(textAt(*row, "store_text_name"));
		return all;
	}
	// The caller says how many rows to wait for, since the list is filled only after the page is
	// shown.
	void openPacks(size_t count) {
		UIPage::ShowPage("GiftUIPage");
		ASSERT_TRUE(wait([&] { return list().childCount() == count; }));
	}
	void buy(size_t row) {
		list().child(row)->get<Button>()->click();
		tap(page(), "StoreUIPackage/btn_goumai");
	}
	std::string box() { return textAt(page(), "YuekaRewords/text"); }
};

TEST_F(GiftPacks, PassesRunForSomeDays) {
	openPacks(4);
	save("passes");
	list().child(2)->get<Button>()->click();
	save("pass");
	EXPECT_EQ(textAt(page(), "StoreUIPackage/ban_zuidibu/text_title"), "Inn Key");
	tap(page(), "StoreUIPackage/btn_goumai");
	// What is held moves to the end of the list while the number of rows stays at four.
	ASSERT_TRUE(wait([&] { return names().size() == 4 && names().back() == "Inn Key"; }));
	closeRewards();
	EXPECT_EQ(textAt(*list().child(3), "store_text_value"), "Left: 7 days");
	EXPECT_EQ(user().m_stone, 900);
	EXPECT_EQ(owned(7, 3), 1);
	list().child(3)->get<Button>()->click();
	EXPECT_FALSE(page().at("StoreUIPackage/btn_goumai").isActive());
	tap(page(), "StoreUIPackage/common_ban_heimu");

	// The same index as before, but the Inn Key has moved to the end and the ribbons have taken
	// its place. Once they are bought they go behind the key, which is then back at index 2.
	buy(2);  // ribbons: counted, not timed
	ASSERT_TRUE(wait([&] { return names().back() == "Three Name Ribbons"; }));
	closeRewards();
	EXPECT_EQ(textAt(*list().child(3), "store_text_value"), "Left: 3");
	save("passes_held");

	ServerClock::setAhead(7 * day);  // it ends at midnight
	openPacks(4);
	// On the last day the rest is told in hours. A day later the name has the colour of a pass
	// that isn't held, and the server counts none.
	ASSERT_TRUE(wait([&] { return textAt(*list().child(2), "store_text_value").find(" hour") != std::string::npos; }));
	ServerClock::setAhead(8 * day);
	openPacks(4);
	ASSERT_TRUE(wait([&] { return names()[2] == "<color=#a9cdff>Inn Key</color>"; }));
	EXPECT_EQ(owned(7, 3), 0);
}

TEST_F(GiftPacks, DaysArePointsForTheTrolley) {
	openPacks(4);
	EXPECT_EQ(box(), "First flush");
	EXPECT_FALSE(page().at<Button>("YuekaRewords/btn_goumai").isInteractable());
	// The answer for the passes comes when the month cards are on show.
	server().script("/gift", {.delay = 0.1, .times = 1});
	UIPage::ShowPage("GiftUIPage");
	// Switches to the month cards while the answer for the passes is still on its way. Settling
	// lets it arrive, and the list must keep the two cards.
	tap(page(), "awaken_btn_kongzhibanQuan/awaken_btn_02");
	ASSERT_TRUE(wait([&] { return list().childCount() == 2; }));
	settle();
	EXPECT_EQ(list().childCount(), 2u);
	save("month_cards");

	buy(0);
	ASSERT_TRUE(wait([&] { return names().back() == "Tea for a Month"; }));
	closeRewards();
	EXPECT_EQ(textAt(*list().child(1), "store_ban_mooncard/text_quanli"), "Left: 30 days");
	// Thirty days give thirty points, and the first box needs ten.
	EXPECT_EQ(textAt(page(), "YuekaRewords/tiaozi_01/num"), "30/10");
	save("month_card_held");
	int coins = user().m_gold;
	tap(page(), "YuekaRewords/btn_goumai");
	// The second tap must not open the next box too: the coins grow by 1000 once and "Second cup"
	// is still to come.
	tap(page(), "YuekaRewords/btn_goumai");
	ASSERT_TRUE(wait([&] { return box() == "Second cup"; }));
	closeRewards();
	EXPECT_EQ(owned(1, 100043), coins + 1000);
	tap(page(), "YuekaRewords/btn_goumai");
	ASSERT_TRUE(wait([&] { return box() == "Elevenses"; }));
	// The points were enough for two boxes; the third is on show but can't be opened yet.
	EXPECT_FALSE(page().at<Button>("YuekaRewords/btn_goumai").isInteractable());
	closeRewards();
}

}  // namespace
