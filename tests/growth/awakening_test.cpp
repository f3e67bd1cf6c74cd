/*
 * Plays the awakening of heroes through the client's pages against the development server. Most
 * tests tap through the pages, wait for answers and compare what the widgets show with the
 * player's record on the server. Scripted answers that are dropped, delayed or empty stand for a
 * bad connection. The last two tests leave the pages aside: one sends requests that must be
 * refused, the other fights duels to see that bonuses and meditations do what they promise.
 */
#include <gmock/gmock.h>

#include "devserver/clock.h"
#include "devserver/growth.h"
#include "framework/state/hero_choice.h"
#include "growth/awaken_choices.h"
#include "tests/growth/growth_fixture.h"
#include "widgets/own_player.h"

namespace {

constexpr int pip = 1, bramble = 2;

class AwakeningTest : public GrowthTest {
protected:
	// All that Pip needs for his first two levels, and something for Bramble.
	static json pantry() {
		json items = json::array();
		for (auto [id, count] : {std::pair(501, 9), {502, 9}, {503, 9}, {504, 9}, {506, 9}, {201, 40}})
			items.push_back({{"surface", 2}, {"gsid", id}, {"num", count}});
		return items;
	}
	static json hero(int id, int level) { return {{"gsid", id}, {"level", level}, {"skin", 0}}; }
	// Goes by way of the garden because the hero page needs the list of heroes, and with an empty
	// list it would lead back to the garden. The place is an index into that list, from 0.
	Object& openPage(int place = 0) {
		show("AwakenHomeUIPage", "garden_ban_ditu", "/awaken");
		wait([] { return !HeroChoice::str_list.empty(); });
		return show("AwakenUIPage", "AwakenUIMain", "/hero", place);
	}
	// Reads the server's own record, so a page that merely shows the right thing isn't enough.
	Awakening awakening(int hero) {
		return onServer([&](Player& player) { return awakeningOf(player, hero); });
	}
	// A closed panel may still be found among the children, so one whose object is destroyed
	// counts as gone.
	template <class Panel>
	static Panel* panel(Object& page) {
		auto* found = page.getInChildren<Panel>();
		return found && !found->object().isDestroyed() ? found : nullptr;
	}
	// Options are counted from 1, as in the names of the widgets.
	static void take(Component& panel, int option) {
		tap(panel.object(), fmt::format("awaken_dh_xuanze_0{}/awaken_tu_icon", option));
	}

	static constexpr const char* controls = "awaken_btn_kongzhiban/";
	static constexpr const char* upgrade = "awaken_btn_kongzhiban/awaken_ban_shuxing/awaken_btn_jinjieanniu";
	static constexpr const char* level = "awaken_ban_titel/awaken_ban_juexingnum/awaken_text_num";
};

TEST_F(AwakeningTest, AHeroAwakensAlsoWhenTheConnectionBreaksInTheMiddle) {
	has({{"heroData", {hero(pip, 0), hero(bramble, 0)}}, {"fragment", pantry()}});
	Object& page = openPage();
	ASSERT_TRUE(wait([&] { return shows(page, std::string(upgrade) + "/awaken_dh_jinjiea"); }));
	save("awakening");
	tap(page, "btn_help");
	save("awakening_help");
	page.at("awaken(Clone)").setActive(false);

	// Tapped twice on purpose, and below two options are taken in a row: impatient fingers must
	// lead to a single /upgrade.
	tap(page, upgrade);
	tap(page, upgrade);
	ASSERT_TRUE(wait([&] { return panel<BonusChoice>(page); }));
	auto* choice = panel<BonusChoice>(page);
	save("awakening_choice");
	take(*choice, 2);
	take(*choice, 1);
	ASSERT_TRUE(wait([&] { return text(page, level) == "+1"; }));
	EXPECT_EQ(server().count("/upgrade"), 1) << "one choice only";
	EXPECT_EQ(awakening(pip).level(), 1);
	EXPECT_EQ(awakening(pip).text(), fmt::format("{}", awakening(pip).bonuses[0]));
	save("awakening_done");
	tap(page, "AwakenUIJinjie(Clone)/shade");

	server().script("/choiceskills", {.drop = true});
	tap(page, upgrade);
	// Counted after the tap, so the wait is for a further request. The 0.3 seconds then give a
	// panel that shouldn't come the time to appear.
	int asked = server().count("/choiceskills");
	wait([&] { return server().count("/choiceskills") > asked; });
	app->run(0.3);
	EXPECT_FALSE(panel<BonusChoice>(page));
	server().clearScripts();
	// Taps again on every try, since the page may still be busy with the request that was dropped.
	ASSERT_TRUE(wait([&] { return tap(page, upgrade), app->run(0.1), panel<BonusChoice>(page) != nullptr; }));
	// The answer is lost but not the deed. As /upgrade keeps being dropped, the page can't learn
	// of +2 from its answer and has to find out in another way.
	server().script("/upgrade", {.drop = true});
	choice = panel<BonusChoice>(page);
	take(*choice, 1);
	EXPECT_TRUE(wait([&] { return !panel<BonusChoice>(page) && text(page, level) == "+2"; }))
	    << "it was done all the same";
	EXPECT_THAT(errors, testing::IsEmpty());
}

TEST_F(AwakeningTest, FateAndMeditationBelongToTheHeroTheyWereAskedFor) {
	has({{"userData", {{"level", 15}, {"stone", 200}}},
	     {"heroData", {hero(pip, 3), hero(bramble, 7)}},
	     {"fragment", pantry()}});
	Object& page = openPage();
	ASSERT_TRUE(wait([&] { return text(page, level) == "+3"; }));
	const std::string fate = std::string(controls) + "awaken_ban_tianfu/";
	tap(page, std::string(controls) + "awaken_btn_tianfuanniu_02");
	// At level 3 the fourth slot has no fate to change yet, so the button stays away; the second
	// slot has one.
	tap(page, fate + "awaken_tu_fazhan/slot_4");
	EXPECT_FALSE(shows(page, fate + "awaken_btn_mingyunbianzhi"));
	tap(page, fate + "awaken_tu_fazhan/slot_2");
	save("fate");
	auto before = awakening(pip).bonuses;
	tap(page, fate + "awaken_btn_mingyunbianzhi");
	save("fate_price");
	// An answer from the past: it still says 200 stones and arrives 0.3 seconds late, after the
	// payment. The new fate costs 20, so the page must stay at 200 - 20 = 180 and not jump back.
	server().script("/getdata", {.answer = {{"userData", {{"stone", 200}}}}, .delay = 0.3, .times = 1});
	int asked = server().count("/getdata");
	tap(page, "AwakenUIMingyun(Clone)/content/btn_confirm");
	ASSERT_TRUE(wait([&] { return panel<BonusChoice>(page) && server().count("/getdata") > asked; }));
	take(*panel<BonusChoice>(page), 1);
	ASSERT_TRUE(wait([&] { return !panel<BonusChoice>(page) && OwnPlayer::user().m_stone == 180; }));
	// Lets the late answer arrive; without this the next check would prove nothing.
	HttpTest::settle();
	EXPECT_EQ(OwnPlayer::user().m_stone, 180) << "what was asked for before he paid comes late";
	auto after = awakening(pip).bonuses;
	// Slot 2 is bonuses[1], so its neighbours at 0 and 2 must be as before.
	EXPECT_EQ(after[0], before[0]);
	EXPECT_EQ(after[2], before[2]);
	EXPECT_THAT(errors, testing::IsEmpty());

	// Bramble has a fate of her own.
	tap(page, "awaken_btn_xuanzerenwu/awaken_btn_xuanze_right1");
	ASSERT_TRUE(wait([&] { return text(page, level) == "+7"; }));
	// The slot that was closed for Pip at +3 is open for her at +7.
	tap(page, fate + "awaken_tu_fazhan/slot_4");
	EXPECT_TRUE(shows(page, fate + "awaken_btn_mingyunbianzhi"));

	const std::string off = std::string(controls) + "awaken_ban_juexingOff",
	                  on = std::string(controls) + "awaken_ban_juexingOn";
	tap(page, std::string(controls) + "awaken_btn_tianfuanniu_03");
	save("meditation");
	// A success without any options, given once. The page must cope with it and ask the server
	// again at the next tap.
	server().script("/choiceskills", {.raw = R"({"code": 200})", .times = 1});
	int told = server().count("/getdata");
	tap(page, off + "/awaken_btn_minxiang");
	ASSERT_TRUE(wait([&] { return server().count("/getdata") > told; }));  // which follows the answer
	EXPECT_FALSE(page.find("AwakenUIDrop(Clone)")) << "there was nothing to choose from";
	tap(page, off + "/awaken_btn_minxiang");
	tap(page, off + "/awaken_btn_minxiang");
	ASSERT_TRUE(wait([&] { return panel<MeditationChoice>(page); }));
	// The panel is there but its options aren't yet: they appear after a short scene, of which a
	// picture is taken a second in.
	EXPECT_FALSE(shows(page, "AwakenUIDrop(Clone)"));
	app->run(1);
	savePicture(screen, "meditation_muse");
	ASSERT_TRUE(wait([&] { return shows(page, "AwakenUIDrop(Clone)"); }));
	tap(page, "AwakenUIDrop(Clone)/return_btn");
	EXPECT_FALSE(panel<MeditationChoice>(page)) << "he may think about it first";
	tap(page, off + "/awaken_btn_minxiang");
	ASSERT_TRUE(wait([&] { return panel<MeditationChoice>(page) && shows(page, "AwakenUIDrop(Clone)"); }));
	// The first tap on an option only marks it, so going from 1 to 2 sends nothing. Another tap on
	// the marked one confirms it.
	for (int option : {1, 2}) take(*panel<MeditationChoice>(page), option);
	save("meditation_choice");
	EXPECT_EQ(server().count("/meditation"), 0);
	take(*panel<MeditationChoice>(page), 2);
	ASSERT_TRUE(wait([&] { return shows(page, on); }));
	EXPECT_TRUE(awakening(bramble).isMeditating());
	EXPECT_EQ(awakening(pip).meditation, 0);
	tap(page, "AwakenUIMingxiang(Clone)/shade");
	// A meditation lasts 48 hours. Shortly after its start 47 whole hours are left, and 49 hours
	// later it must be over.
	ASSERT_TRUE(wait([&] { return text(page, on + "/awaken_text_xiaoshi") == "47"; }));
	save("meditation_on");
	ServerClock::setAhead(49 * 60 * 60 * 1000);
	EXPECT_FALSE(awakening(bramble).isMeditating());
	// The offset is global and would spoil the times that follow.
	ServerClock::setAhead(0);

	onServer([](Player& player) {
		auto longer = awakeningOf(player, bramble);
		// 150 days are 150 * 24 = 3600 hours. The five minutes on top keep the display from
		// slipping to 3599 while the test runs.
		longer.until = ServerClock::now() + 150 * ServerClock::day + 5 * ServerClock::minute;
		setAwakening(player, bramble, longer);
	});
	// Opens the page anew with place 1, Bramble, so that it fetches the changed record.
	show("AwakenUIPage", "AwakenUIMain", "/hero", 1);
	tap(page, std::string(controls) + "awaken_btn_tianfuanniu_03");
	EXPECT_TRUE(wait([&] { return text(page, on + "/awaken_text_xiaoshi") == "3600"; })) << "the clocks change before";
	EXPECT_THAT(errors, testing::IsEmpty());
}

TEST_F(AwakeningTest, WithoutAHeroThePageLeadsToTheGarden) {
	// The list is static and may still hold the heroes of an earlier test.
	HeroChoice::str_list.clear();
	open();
	UIPage::ShowPage("AwakenUIPage");
	ASSERT_TRUE(wait(
	    [&] { return canvas.find("Home/garden_ban_ditu(Clone)") && shows(canvas, "Home/garden_ban_ditu(Clone)"); }));
	EXPECT_FALSE(shows(canvas, "Home/AwakenUIMain(Clone)"));
	tap(canvas, "Home/garden_ban_ditu(Clone)/btn_return");
	EXPECT_TRUE(page().isActiveInTree());
}

TEST_F(AwakeningTest, TheGardenKnowsWhoseHeroesItHas) {
	has({{"heroData", {hero(pip, 0), hero(5, 0)}}, {"fragment", pantry()}});
	Object& garden = show("AwakenHomeUIPage", "garden_ban_ditu", "/awaken");
	Object& mages = garden.at("garden/renwu");
	auto isGrey = [&](const char* name) {
		return mages.at<Image>(fmt::format("{}_role/figure/body", name)).material().name == "grey";
	};
	// The colours depend on the server's answer, so the other heroes are checked only after one
	// that is owned has lost its grey.
	ASSERT_TRUE(wait([&] { return !isGrey("pip"); }));
	EXPECT_FALSE(isGrey("hazel"));
	EXPECT_TRUE(isGrey("bramble"));
	// One mage walks about and the other stands still, so both positions are noted before the
	// second passes.
	float from = mages.at("hazel_role").position().x, alone = mages.at("mirabel_role").position().x;
	app->run(1);
	EXPECT_GT(mages.at("hazel_role").position().x, from + 100);
	EXPECT_EQ(mages.at("mirabel_role").position().x, alone);
	save("garden");

	int lines = 0, most = 0;
	bool hasCat = false;
	// Looks once a second for 30 seconds. As no more than one mage may speak at a time, lines is
	// the number of seconds in which one did, and 9 to 15 are expected. The cat is noted
	// separately.
	for (int second = 0; second < 30; ++second) {
		int now = 0;
		for (auto* mage : mages.children()) now += shows(*mage, "bubble");
		lines += now;
		most = std::max(most, now);
		hasCat |= shows(garden, "garden/build/maps_dh_mao/bubble");
		if (now && second % 7 == 5) savePicture(screen, "garden_talk");
		if (second == 12) UIPage::ShowPage("AwakenHomeUIPage");  // a second answer starts no second routine
		app->run(1);
	}
	EXPECT_TRUE(hasCat);
	EXPECT_EQ(most, 1);
	EXPECT_GT(lines, 8);
	EXPECT_LT(lines, 16);

	// The map follows the finger up to its edge.
	Object& map = garden.at("garden");
	for (Vec2 corner : {Vec2 {-1, -1}, {1, 1}}) {
		// Each drag covers 1000 by 500, so five of them go far beyond the edge. The map must stop
		// at exactly 935 by 540 from the middle.
		for (int times = 0; times < 5; ++times) {
			screen.press(corner * Vec2 {-500, -240});
			for (int i = 0; i <= 5; ++i)
				screen.moveTo(corner * Vec2 {-500.f + 200.f * float(i), -240 + 100.f * float(i)}), app->run(.02);
			screen.release(corner * Vec2 {500, 260});
		}
		EXPECT_EQ(map.localPosition(), (corner * Vec2 {935, 540}));
		save(corner.x < 0 ? "garden_east" : "garden_west");
	}

	tap(mages, "hazel_role/touch");
	Object& page = canvas.at("Home/AwakenUIMain(Clone)");
	// Hazel isn't the first in the list, so this shows that the page opens for the mage who was
	// tapped.
	EXPECT_EQ(text(page, "awaken_ban_titel/awaken_text_nichen"), "Hazel Thunderpot");
	EXPECT_THAT(errors, testing::IsEmpty());
}

TEST_F(AwakeningTest, TheServerKeepsAccounts) {
	// Set so that requests fail for different reasons: there are no fragments at all, hero 9 isn't
	// owned, and 14 stones are fewer than the 20 a new fate cost above.
	change({{"userData", {{"stone", 14}}},
	        {"heroData", {hero(pip, 0), hero(bramble, 7), hero(4, 2)}},
	        {"fragment", json::array()}});
	struct {
		std::string api;
		json request;
		int code;
	} cases[] = {{"/choiceskills", {{"sid", pip}, {"type", 1}}, 1044},
	             {"/upgrade", {{"sid", pip}, {"index", 0}}, 500},  // nothing was offered
	             {"/choiceskills", {{"sid", 9}, {"type", 1}}, 1059},
	             {"/choiceskills", {{"sid", bramble}, {"type", 1}}, 1047},
	             {"/choiceskills", {{"sid", bramble}, {"type", 3}}, 1021},
	             {"/choiceskills", {{"sid", pip}, {"type", 3}}, 1057},
	             {"/choiceskills", {{"sid", 4}, {"type", 2}}, 1021},
	             {"/fate", {{"sid", 4}, {"index", 0}, {"lev", 1}}, 500},
	             {"/fate", {{"sid", 4}, {"index", 0}, {"lev", 3}}, 500},
	             {"/meditation", {{"sid", bramble}, {"index", 9}}, 500}};
	// The whole record is kept for comparison at the end: a refused request may not cost or change
	// anything.
	auto before = onServer([](Player& player) { return player.state; });
	for (auto& one : cases) {
		SCOPED_TRACE(one.api + one.request.dump());
		EXPECT_EQ(codeOf(one.api, one.request), one.code);
	}
	EXPECT_EQ(onServer([](Player& player) { return player.state; }), before);
}

// What the pages promise is what happens.
TEST_F(AwakeningTest, DuelsAreFoughtByWhomOneHasAwakened) {
	change({{"heroData", {hero(pip, 0)}}, {"lineupData", {{{"id", 1}, {"sid", 1}, {"flag", 1}}}}});
	// Measured without bonuses as the basis for what follows. The fight has to start first, as the
	// attack is read from its match.
	int health = fight().role(201)->maxHp, attack = match->combat.attackOf(*match->role(201));
	// Stores the awakening on the server and then starts a new fight, so that the duel begins with
	// it. The meditation has a minute left. Use the returned role, not one from an earlier fight.
	auto prepare = [&](int meditation) -> duel::Role& {
		onServer([&](Player& player) {
			Awakening awakening {{"1:20", "0:3", "1:12"}, meditation, ServerClock::now() + 60'000};
			return setAwakening(player, pip, awakening), 0;
		});
		return *fight().role(201);
	};
	auto& awake = prepare(0);
	// The bonuses "1:20" and "1:12" add up to 32 health, and "0:3" gives 3 attack.
	EXPECT_EQ(awake.maxHp, health + 32);
	EXPECT_EQ(match->combat.attackOf(awake), attack + 3);

	constexpr int breath = 1, water = 2, window = 3, afternoon = 4;
	{
		auto& own = prepare(breath);
		// A little below half health, which sets off the healing of a third of the maximum.
		own.hp = own.maxHp / 2 - 20;
		// Set a minute ahead, longer than this whole block takes, so the healing measured comes
		// from the meditation.
		own.lastHurt = match->now + 60'000;  // or he recovers by himself
		int hurt = own.hp;
		pass(.1);
		EXPECT_EQ(own.hp, hurt + own.maxHp / 3);
		// Back to the low value. After one second nothing may happen, after 19.5 more the 20
		// seconds are over and it heals again.
		own.hp = hurt;
		pass(1);
		EXPECT_EQ(own.hp, hurt) << "it takes 20 seconds to come back";
		pass(19.5);
		EXPECT_EQ(own.hp, hurt + own.maxHp / 3);
	}
	{
		auto& own = prepare(water);
		// The first hit sets off the protection, which gets a tenth of a second to take hold; of
		// the next 100 only 70 arrive.
		match->combat.hurt(202, own, 50, duel::Spells::bolt);
		pass(.1);
		int before = own.hp;
		match->combat.hurt(202, own, 100, duel::Spells::bolt);
		EXPECT_EQ(own.hp, before - 70);
	}
	{
		auto& own = prepare(window);
		match->combat.buff(own, 202, *match->rules.buff(2, 1));
		// Checked at once to show that the buff does hold him, or the release after the next step
		// would prove nothing.
		EXPECT_FALSE(match->combat.canMove(own));
		pass(.1);
		EXPECT_TRUE(match->combat.canMove(own));
	}
	{
		auto& own = prepare(afternoon);
		auto& other = *match->role(202);
		int speed = other.speed;
		pass(.1);
		EXPECT_EQ(other.speed, speed) << "too far away";
		// Moved within reach, 150 away. His speed is halved at once and returns after about three
		// seconds, though the test doesn't move him off again.
		other.at = own.at + duel::Vec {150, 0};
		pass(.1);
		EXPECT_EQ(other.speed, speed / 2);
		pass(3.1);
		EXPECT_EQ(other.speed, speed);
	}
}

}  // namespace
