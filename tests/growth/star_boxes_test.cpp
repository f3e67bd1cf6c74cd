/*
 * Plays both pages with star boxes through taps and raw requests, and compares what they show with
 * what the server has noted for the player. A test first gives the player boxes and coins, then
 * starts an opening (stage 1), collects it (stage 2) and lets a chest pay for the points (stage
 * 3), all through /unbox. Openings and the week's points live in the server's "starBoxes" notes;
 * the page gets them from /astrology. Waiting times are skipped by moving the servers' clock,
 * which outlives a test and so has to be set back afterwards.
 */
#include <gmock/gmock.h>

#include "devserver/ledger.h"
#include "devserver/tables.h"
#include "growth/astrology_ui_page.h"
#include "growth/astrology_ui_page2.h"
#include "growth/scroll_bar5_up.h"
#include "shop/shop.h"
#include "social/social.h"
#include "tests/growth/growth_fixture.h"
#include "widgets/own_player.h"

namespace {

// An hour in milliseconds, the unit that setAhead and timeDeffer are given here.
constexpr int pine = 100175, hour = 60 * 60 * 1000;

class StarBoxTest : public GrowthTest {
protected:
	StarBoxTest() { registerShop(), registerSocial(); }
	// Both settings are static and would leak into the next test: a free purchase, or a clock that
	// is hours ahead.
	~StarBoxTest() override {
		RealMoney::isFree = false;
		forward(0);
	}

	// Takes the whole distance from the real time, not a further step, so forward(0) undoes it.
	// Parts of an hour work too: 5.01 becomes 18,036,000 ms, 36 seconds past the fifth hour.
	static void forward(double hours) {
		ServerClock::setAhead(int64_t(hours * hour));
		hearServersTime();
	}
	// The golden row is there even with a count of 0, so the player then has an entry for that
	// kind but no box.
	static json boxes(int pines, int golden = 0) {
		return {{{"surface", 1}, {"gsid", pine}, {"num", pines}}, {{"surface", 1}, {"gsid", 100177}, {"num", golden}}};
	}
	// show() returns once /astrology has been asked again; the text on the first card tells that
	// the answer has reached the page as well.
	Object& openPage() {
		Object& page = show("AstrologyUIPage2", "AstrologyUIMain", "/astrology");
		wait([&] { return !text(page, first + "text").empty(); });
		return page;
	}
	// Reads the server's count, which can be ahead of the total on the page. "week" has to be an
	// object by then, since value() throws on null.
	int points() {
		return onServer([](Player& player) { return player.notes("starBoxes")["week"].value("points", 0); });
	}
	const std::string first = "BoxChangeSwitch/box_01/", second = "BoxChangeSwitch/box_02/";
	static constexpr const char* total = "horoscopeUIReword/value/total/num";
	static constexpr const char* one = "btn_jiesuokaixiang";
	static constexpr const char* ready = "btn_lijikaixiang";
};

TEST_F(StarBoxTest, ABoxIsOpenedUpToItsChest) {
	// Five of the six go into one opening, which leaves the "+1" below.
	has({{"fragment", boxes(6)}});
	// The week is emptied and asked for anew before points are written into it, so that the 55
	// stand in a week the server has just set up. A box brings 10 points, so five of them lead to
	// 55 + 50 = 105.
	onServer([](Player& player) { return player.notes("starBoxes")["week"] = nullptr, 0; });
	codeOf("/astrology", json::object());
	onServer([](Player& player) { return player.notes("starBoxes")["week"]["points"] = 55, 0; });
	Object& page = openPage();
	save("star_boxes");
	ASSERT_TRUE(screen.tap("Home/AstrologyUIMain(Clone)/TodayStar"));
	EXPECT_TRUE(shows(page, "TodayStar/help_tips"));
	save("star_boxes_lucky");
	tap(page, "TodayStar/help_tips/exit");
	tap(page, first + "ban");
	save("star_boxes_chosen");
	tap(page, first + "btn_jiesuokaixiang5");
	ASSERT_TRUE(wait([&] { return shows(page, first + "btn_goumai5"); }));
	EXPECT_EQ(text(page, first + "boxnum"), "+1");
	EXPECT_EQ(text(page, first + "jindutiao/time"), "Left: 5 h");
	save("star_boxes_opening");
	tap(page, first + "btn_goumai5");
	Object& details = canvas.at("PopupRoot/ViewUIPackage(Clone)");
	EXPECT_EQ(text(*details.at("Plane/conect").child(0), "ban_daoju/text_num"), "100~2000") << "five times 400";
	tap(details, "exit");

	// Clocks of clients mean nothing.
	MatchFlags::timeDeffer = MatchFlags::timeDeffer - 6 * hour;
	// The client's clock is now six hours off, more than the five that are left, so the page
	// offers the box as ready. The server still answers 1060, whether the box is to be started
	// again or collected.
	app->run(1.1);
	ASSERT_TRUE(shows(page, first + ready));
	EXPECT_EQ(codeOf("/unbox", {{"sid", pine}, {"start", 3}, {"stage", 1}}), 1060);
	EXPECT_EQ(codeOf("/unbox", {{"sid", pine}, {"start", 3}, {"stage", 2}}), 1060);

	// It opens by the servers' clock, through a restart too.
	std::string file = testing::TempDir() + "star_boxes.json";
	// Only the saved file is checked, in a second set of players; the running server goes on with
	// its own. Openings are keyed by the box's number as a string, as JSON objects need it.
	servers().players.save(file);
	Players restarted;
	restarted.load(file);
	EXPECT_TRUE(
	    restarted.byUid(OwnPlayer::user().m_uid)->notes("starBoxes")["openings"].contains(std::to_string(pine)));
	forward(5.01);
	// The page is shown again but not looked up again: the reference from above has to stay good,
	// as the same object is used for each visit.
	UIPage::ShowPage("AstrologyUIPage2");
	app->run(.5);
	ASSERT_TRUE(shows(page, first + ready));
	save("star_boxes_ready");
	tap(page, first + ready);
	ASSERT_TRUE(wait([&] { return shows(page, "OpenBoxShow"); }));

	// The page reloads meanwhile, and the player taps the sky.
	auto* card = page.at(first).get<BoxItem>();
	// Tapping the sky takes entries out of vec2, so the size before the taps is what the later one
	// is measured against.
	size_t hidden = card->vec2.size();
	ASSERT_GE(hidden, 5u);
	app->run(2);
	// One entry is put in a known place, so that the tap close to it hits whatever the others do.
	// The 20 taps along the lower edge, from -400 to 360, come on top.
	card->vec2.back() = {200, 100};
	screen.tap({240, 110});
	for (int x = -400; x < 400; x += 40) screen.tap({float(x), -300}), app->step(.02);
	EXPECT_LT(card->vec2.size(), hidden);
	app->run(.2);
	// savePage is called directly here because save() would first run the app for a second, and
	// this scene would be over.
	savePage(screen, "star_boxes_sky");
	auto* game = page.at("OpenBoxShow").get<StartShow>();
	EXPECT_GE(game->num, 100);
	app->run(5);
	savePage(screen, "star_boxes_sky_late");
	Object* reveal = nullptr;
	ASSERT_TRUE(wait([&] { return (reveal = canvas.find("PopupRoot/PublicUIRewardPage2(Clone)")); }));
	EXPECT_FALSE(shows(page, "OpenBoxShow"));
	EXPECT_TRUE(card->Items.empty());
	app->run(3);
	savePage(screen, "star_boxes_reveal");
	// The server has counted the five boxes already, while the page holds on to the old total
	// until the reward is tapped away.
	EXPECT_EQ(points(), 105);
	EXPECT_EQ(text(page, total), "55");

	// The points fly into the bar.
	tap(*reveal, "collider");
	app->run(1);
	savePage(screen, "star_boxes_points");
	const std::string chest = "horoscopeUIReword/rewords/01/";
	// The chest's mark lies above 95, as the test with a single box shows, and 105 passes it. It
	// must stay dark until the points have arrived in the bar.
	EXPECT_FALSE(shows(page, chest + "dh_firstpay2"));
	ASSERT_TRUE(wait([&] { return text(page, total) == "105"; }));
	app->run(2);
	EXPECT_FALSE(shows(page, "horoscopeUIReword/value/num"));

	// They light the first chest, which pays at once.
	EXPECT_TRUE(shows(page, chest + "dh_firstpay2"));
	int gold = onServer([](Player& player) { return player.owned(1, 100043); });
	tap(page, chest + "box");
	ASSERT_TRUE(wait([&] { return !shows(page, chest + "dh_firstpay2"); }));
	EXPECT_EQ(onServer([](Player& player) { return player.owned(1, 100043); }), gold + 500);
	EXPECT_THAT(errors, testing::IsEmpty());
}

// What a box holds is drawn anew each time, so both ways of opening are tried 30 times against the
// limits in the design table.
TEST_F(StarBoxTest, NoBoxHoldsMoreOfAThingThanItShows) {
	change({{"fragment", json::array()}});  // whoever has a pet already gets coins for its pieces
	const std::string kind = std::to_string(pine);
	std::string contents;
	// The contents are a list like "category:id:least:most;...", taken apart again below.
	for (auto& row : designTable("val_str"))
		if (row["key"] == kind) contents = row["num"];
	for (int mode : {1, 2})
		for (int times = 0; times < 30; ++times) {
			// The opening is written straight into the notes, with a start so long ago that it can
			// be collected at once; no box is needed for it. Returning the player makes a copy,
			// which keeps the earlier amounts for the comparison.
			auto before = onServer([&](Player& player) {
				player.notes("starBoxes")["openings"][kind] = {{"mode", mode}, {"since", 0}};
				return player;
			});
			// A fraction of 300 stands for three full bars, each worth one more kind: 3 + 3 = 6.
			ASSERT_EQ(codeOf("/unbox", {{"sid", pine}, {"start", 3}, {"stage", 2}, {"fraction", 300}}), 200);
			int kinds = 0;
			std::istringstream list(contents);
			for (std::string entry; std::getline(list, entry, ';');) {
				int category = 0, id = 0, least = 0, most = 0;
				ASSERT_EQ(std::sscanf(entry.c_str(), "%d:%d:%d:%d", &category, &id, &least, &most), 4);
				int found =
				    onServer([&](Player& player) { return player.owned(category, id); }) - before.owned(category, id);
				kinds += found > 0;
				// Five boxes at once may bring five times the most of one: where one holds up to
				// 400, mode 2 may give 2000.
				EXPECT_LE(found, most * (mode == 1 ? 1 : 5)) << entry;
			}
			EXPECT_EQ(kinds, 6) << "three, and one for each full bar";
		}
}

TEST_F(StarBoxTest, ChestsLightWhenPointsPassTheirMarkAndPayOnce) {
	has({{"fragment", boxes(1)}, {"userData", {{"gold", 5000}}}});
	onServer([](Player& player) { return player.notes("starBoxes")["week"] = nullptr, 0; });
	codeOf("/astrology", json::object());
	// One box is enough to pass the mark: 95 + 10 = 105.
	onServer([](Player& player) { return player.notes("starBoxes")["week"]["points"] = 95, 0; });
	Object& page = openPage();
	ASSERT_TRUE(wait([&] { return text(page, total) == "95"; }));
	const std::string chest = "horoscopeUIReword/rewords/01/";
	// Below its mark the chest takes the tap without lighting up.
	tap(page, chest + "box");
	EXPECT_FALSE(shows(page, chest + "dh_firstpay2"));

	// He pays, after a look at what it may hold.
	tap(page, first + "ban");
	tap(page, first + one);
	ASSERT_TRUE(wait([&] { return shows(page, first + "btn_goumai"); }));
	tap(page, first + "btn_goumai");
	Object& details = canvas.at("PopupRoot/ViewUIPackage(Clone)");
	save("star_boxes_details");
	EXPECT_EQ(text(details, "btn_goumai/text_value"), "300");
	tap(details, "btn_goumai");
	ASSERT_TRUE(wait([&] { return shows(page, "OpenBoxShow"); }));
	// The price of 300 is gone as soon as the box starts to open: 5000 - 300.
	EXPECT_EQ(onServer([](Player& player) { return player.owned(1, 100043); }), 4700);

	// The answer is lost: the box is paid for, and stays ready.
	server().script("/unbox", {.raw = R"({"code": 1012})", .times = 1});
	ASSERT_TRUE(wait([&] { return !shows(page, "OpenBoxShow") && shows(page, first + ready); }));
	tap(page, first + ready);
	ASSERT_TRUE(wait([&] { return shows(page, "OpenBoxShow"); }));
	EXPECT_EQ(page.at("OpenBoxShow").get<StartShow>()->num, 0);

	// He leaves while it opens; it opens all the same.
	UIPage::ShowPage<MainUIPage>();
	app->run(9);
	ASSERT_TRUE(wait([&] { return points() == 105; }));
	Object* reveal = nullptr;
	ASSERT_TRUE(wait([&] { return (reveal = canvas.find("PopupRoot/PublicUIRewardPage2(Clone)")); }));
	app->run(3);
	tap(*reveal, "collider");
	openPage();
	ASSERT_TRUE(wait([&] { return text(page, total) == "105"; }));
	EXPECT_TRUE(shows(page, chest + "dh_firstpay2"));
	save("star_boxes_chest");
	// Requests are counted so that the second tap on the chest can be shown to send nothing; the
	// short run after it gives a request the time to arrive. Asked directly, the server refuses a
	// second payment with 1039.
	int before = server().count("/unbox"), gold = onServer([](Player&player) { return player.owned(1, 100043); });
	tap(page, chest + "box");
	ASSERT_TRUE(wait([&] { return !shows(page, chest + "dh_firstpay2"); }));
	tap(page, chest + "box");
	app->run(.2);
	EXPECT_EQ(server().count("/unbox"), before + 1);
	EXPECT_EQ(onServer([](Player& player) { return player.owned(1, 100043); }), gold + 500);
	EXPECT_EQ(codeOf("/unbox", {{"stage", 3}, {"box_num", 1}}), 1039);

	// Next week's points are new.
	forward(24 * 7);
	// points() only reads the notes. It takes a request for the server to notice the new week and
	// start from 0.
	codeOf("/astrology", json::object());
	EXPECT_EQ(points(), 0);
}

TEST_F(StarBoxTest, WhoeverHasTooFewBuysSome) {
	// One box is too few for five at once, so the tap leads to the sale instead. The purchase adds
	// five: 1 + 5 = 6.
	has({{"fragment", boxes(1)}, {"userData", {{"gold", 6000}}}});
	Object& page = openPage();
	tap(page, first + "ban");
	tap(page, first + "btn_jiesuokaixiang5");
	Object& sale = canvas.at("PopupRoot/StoreUIFast(Clone)");
	ASSERT_TRUE(sale.isActiveInTree());
	save("star_boxes_sale");
	tap(sale, "ban/btn_goumai");
	ASSERT_TRUE(wait([&] { return text(page, first + "boxnum") == "+6"; }));
	tap(page, "BoxChangeSwitch/box_03/ban");
	// He has none of the third kind, and here a small tip comes up.
	tap(page, std::string("BoxChangeSwitch/box_03/") + one);
	EXPECT_TRUE(canvas.find("PopupRoot/PublicUISmallTips(Clone)"));
	save("star_boxes_earned");

	// Without a pass only so many kinds open at once.
	has({{"fragment",
	      {{{"surface", 1}, {"gsid", pine}, {"num", 1}},
	       {{"surface", 1}, {"gsid", 100176}, {"num", 1}},
	       {{"surface", 1}, {"gsid", 100177}, {"num", 1}}}}});
	// Two kinds may be on their way together. A kind that is opening already and an unknown one
	// get 500, and a third kind gets 2036 until the player owns the pass, which give(7, 1, 1)
	// hands him at the end.
	auto begin = [&](int box) { return codeOf("/unbox", {{"sid", box}, {"start", 1}, {"stage", 1}, {"position", 1}}); };
	EXPECT_EQ(begin(pine), 200);
	EXPECT_EQ(begin(pine), 500);
	EXPECT_EQ(begin(100176), 200);
	EXPECT_EQ(begin(4711), 500);
	EXPECT_EQ(begin(100177), 2036) << "nobody can buy a pass";
	RealMoney::isFree = true;
	openPage();
	ASSERT_TRUE(wait([&] { return text(page, "BoxChangeSwitch/box_03/boxnum") == "+1"; }));
	tap(page, std::string("BoxChangeSwitch/box_03/") + one);
	EXPECT_TRUE(wait([&] { return UIPage::registered("QuanXianUIPage") != nullptr; }));
	save("star_boxes_busy");
	onServer([](Player& player) { return player.give(7, 1, 1), 0; });
	EXPECT_EQ(begin(100177), 200);
}

TEST_F(StarBoxTest, TheOlderPageFillsAndEmptiesItsBalls) {
	has({{"fragment", boxes(3, 2)}});
	// Good for one answer only, so that the second visit gets the real one.
	server().script("/astrology", {.raw = R"({"code": 200})", .times = 1});
	UIPage::ShowPage("AstrologyUIPage");
	ASSERT_TRUE(wait([&] { return shows(canvas, "Home/AstrologyUIPage/bar"); })) << "an empty answer means no boxes";
	UIPage::ShowPage("AstrologyUIPage");
	Object& page = canvas.at("Home/AstrologyUIPage");
	const std::string left = "horoscope_tu_shijianqiu", empty = "horoscope_tu_shijianqiu_hui_0", put = "/lanqiu_02/btn";
	auto& bar = page.at<ScrollBar5Up>("bar");
	// Current changes as the column turns, so it is looked up on each call. It can be null at
	// first, which is why the wait tests it before calling this.
	auto centre = [&] { return ScrollBar5Up::Current->object().at<Text>("name").text(); };
	ASSERT_TRUE(wait([&] { return bar.isEnabled() && ScrollBar5Up::Current && centre() != ""; }));
	app->run(.1);
	EXPECT_EQ(centre(), "Silver Star Box");
	EXPECT_FALSE(shows(page, empty + "1" + put)) << "he has none of these";
	save("old_star_boxes");

	// The column turns without end, and stops in its places.
	auto drag = [&](float y) {
		// Five small moves with a frame after each, then half a second for the column to come to
		// rest.
		screen.press({-440, 0});
		for (int i = 1; i <= 5; ++i) screen.moveTo({-440, y * float(i) / 5}), app->step(.02);
		screen.release({-440, y});
		app->run(.5);
	};
	std::vector<std::string> seen;
	// A drag of 100 moves on by one kind, so four drags meet each of the four once. The order
	// doesn't matter, only that the column gets round.
	for (int i = 0; i < 4; ++i) drag(100), seen.push_back(centre());
	EXPECT_THAT(seen,
	            testing::UnorderedElementsAre("Silver Star Box", "Golden Star Box", "Pine Star Box", "Comet Star Box"));
	for (int i = 0; i < 4 && centre() != "Pine Star Box"; ++i) drag(-100);
	ASSERT_EQ(centre(), "Pine Star Box");

	// After an error he can go on.
	ASSERT_TRUE(shows(page, empty + "1" + put));
	// Taps again and again, because the ball may not take a tap while the page is still busy with
	// an error. The count is taken once, before the first tap.
	auto tapUntilSent = [&](const char* ball = "1") {
		return wait([&, before = server().count("/unbox")] {
			tap(page, empty + ball + put);
			return server().count("/unbox") > before;
		});
	};
	// An error code, a failed status and a broken connection. Each script stays until the next one
	// replaces it, and the next successful tap proves that the page has recovered.
	for (HttpServer::Script script :
	     {HttpServer::Script {.raw = R"({"code": 1012})"}, {.status = 500}, {.drop = true, .raw = "?"}}) {
		server().script("/unbox", script);
		ASSERT_TRUE(tapUntilSent());
	}
	// Keeps the request under way long enough for another tap to fall into the wait; that one
	// mustn't be sent.
	server().script("/unbox", {.delay = .1});
	ASSERT_TRUE(tapUntilSent());
	int sent = server().count("/unbox");
	tap(page, empty + "1" + put);
	ASSERT_TRUE(wait([&] { return shows(page, left + "/time"); }));
	EXPECT_EQ(server().count("/unbox"), sent);
	server().clearScripts();
	ASSERT_TRUE(tapUntilSent("2"));
	ASSERT_TRUE(wait([&] { return shows(page, "horoscope_tu_rongyaoqiu/time"); }));
	save("old_star_boxes_filled");

	// Twice, the second time after a look at the price, and with the other ball as it was.
	forward(1.01);
	// An hour is what one pine box takes, and the extra second lets the page catch up with the
	// clock.
	app->run(1.1);
	ASSERT_TRUE(shows(page, left + "/btn"));
	tap(page, left + "/btn/btn_kaiqi");
	ASSERT_TRUE(wait([&] { return shows(page, "Mask"); }));
	app->run(1.6);
	savePage(screen, "old_star_boxes_effect");
	Object* reveal = nullptr;
	ASSERT_TRUE(wait([&] { return (reveal = canvas.find("PopupRoot/PublicUIRewardPage(Clone)")); }));
	app->run(4);
	tap(*reveal, "collider");
	app->run(1.1);
	EXPECT_TRUE(wait([&] { return shows(page, "horoscope_tu_rongyaoqiu/btn") && shows(page, empty + "1" + put); }));
	tap(page, empty + "1" + put);
	ASSERT_TRUE(wait([&] { return shows(page, left + "/time"); }));
	tap(page, left + "/time/btn_kaiqi");
	save("old_star_boxes_price");
	EXPECT_EQ(text(page, "ViewUIPackage/btn_goumai/text_value"), "300");
	tap(page, "ViewUIPackage/btn_goumai");
	ASSERT_TRUE(wait([&] { return (reveal = canvas.find("PopupRoot/PublicUIRewardPage(Clone)")); }));
	// Two boxes were opened, one after the wait and one for coins, at 10 points each.
	EXPECT_EQ(points(), 20);

	struct {
		int month, day, stars;
	} days[] = {{5, 3, 1}, {5, 4, 2}, {5, 5, 1}, {5, 8, 3}, {3, 17, 3}};
	// The day is handed in as text, so the stars don't depend on when the test runs. Neighbouring
	// days can differ: 3 May gives one star and 4 May two.
	for (auto& one : days) EXPECT_EQ(AstrologyUIPage::fortune("2024-03-17 09:30:00", one.month, one.day), one.stars);
}

TEST_F(StarBoxTest, BothPagesExplainThemselves) {
	open();
	tap(page(), "btn_astrology");
	Object& newer = canvas.at("Home/AstrologyUIMain(Clone)");
	ASSERT_TRUE(newer.isActiveInTree());
	tap(newer, "TodayStar");
	save("star_boxes_lucky");
	tap(newer, "TodayStar/help_tips/exit");
	tap(newer, "horoscope_btn_help/ban");
	save("star_boxes_rules");
	tap(newer, "horoscope_btn_help/help_tips/exit");
	tap(newer, "btn_help");
	save("star_boxes_help");
	// The help has four steps. The first is saved above, three taps lead through the others, and
	// the tap after the loop closes it.
	for (int step = 2; step <= 4; ++step)
		tap(newer, "horoscope(Clone)/button"), save(fmt::format("star_boxes_help_{}", step));
	tap(newer, "horoscope(Clone)/button");
	tap(newer, "close");
	EXPECT_TRUE(page().isActiveInTree());

	// An animation of the lobby leads to the older one.
	page().at("assist1").setActive(true);
	Object* older = nullptr;
	ASSERT_TRUE(wait([&] { return (older = canvas.find("Home/AstrologyUIPage")); }));
	ASSERT_TRUE(wait([&] { return shows(*older, "bar"); }));
	tap(*older, "btn_help");
	save("old_star_boxes_help");
	tap(*older, "horoscope_zhanxing/return_btn");
	EXPECT_TRUE(page().isActiveInTree());
	EXPECT_THAT(errors, testing::IsEmpty());
}

}  // namespace
