/*
 * Grows talents on the tree page and by raw requests to /genius and /wash, and fights duels to see
 * what they are worth. The server holds the levels, points and coins; the page lights a marker for
 * each level, and the tests read levels from those markers. Scripted answers come late, refuse or
 * get lost, to check that the page neither sends twice nor stays locked. Talents reach a duel when
 * fight() builds its fighter, so a match shows only what was learnt before it.
 */
#include <gmock/gmock.h>

#include "devserver/growth.h"
#include "devserver/tables.h"
#include "growth/dower_ui_plane.h"
#include "tests/growth/growth_fixture.h"
#include "widgets/own_player.h"

namespace {

constexpr int root = DowerUIPlane::root;

class TalentTest : public GrowthTest {
protected:
	Object& openTree() { return show("DowerUIPage", "HeroUIGenius2", "/getdata"); }
	// The highest marker that is lit; -1 while it is locked.
	static int level(const Object& tree, const std::string& node) {
		// Climbs until a marker is dark, so the lower ones have to stay lit: with 00, 01 and 02
		// lit it returns 2. It stops at 5, the highest level.
		int level = -1;
		while (level < 5 && shows(tree, fmt::format("{}{}/dianwei_level_0{}", nodes, node, level + 1))) ++level;
		return level;
	}
	static constexpr const char* nodes = "HeroGenius_tu_tianfu/btn_dianwei/dianwei_";
	static constexpr const char* one = "ban_xiangqing/btn_danci";
	static constexpr const char* name = "ban_xiangqing/tu_huan/text_icon";
	// A locked talent has no lit marker to tap, so its picture is tapped instead.
	static void look(Object& tree, const std::string& node) {
		tap(tree,
		    nodes + node + (level(tree, node) < 0 ? "/Image" : fmt::format("/dianwei_level_0{}", level(tree, node))));
	}
};

TEST_F(TalentTest, TheTalentThatWasTappedGrows) {
	has({{"userData", {{"level", 15}, {"talent", 60}, {"gold", 30000}, {"stone", 120}}}});
	Object& tree = openTree();
	EXPECT_EQ(level(tree, "01"), 0);
	EXPECT_EQ(level(tree, "02_a"), -1);
	save("talents_new");
	tap(tree, "btn_help");
	save("talents_help");
	tree.at("genius(Clone)").setActive(false);
	look(tree, "02_a");
	EXPECT_EQ(text(tree, name), "Sturdy Boots");
	EXPECT_FALSE(tree.at<Button>(one).isInteractable());
	save("talents_locked");
	// Reloading must not move the choice to another talent.
	UIPage::CatchUpAll();
	HttpTest::settle();
	EXPECT_EQ(text(tree, name), "Sturdy Boots") << "after midnight, too";

	// The first level of the root unlocks its neighbour, which goes from -1 to 0.
	look(tree, "01");
	tap(tree, one);
	ASSERT_TRUE(wait([&] { return level(tree, "02_a") == 0; }));
	save("talents_grown");
	tap(tree, "AwakenUIQianghua");

	// Another one is looked at before the answer comes.
	server().script("/genius", {.delay = .2});
	tap(tree, one);
	tap(tree, one);
	int asked = server().count("/genius");
	look(tree, "02_a");
	ASSERT_TRUE(wait([&] { return level(tree, "01") == 2; }));
	EXPECT_LE(server().count("/genius"), asked + 1);
	EXPECT_EQ(level(tree, "02_a"), 0);
	EXPECT_EQ(text(tree, name), "Sturdy Boots");
	server().clearScripts();

	tap(tree, "ban_xiangqing/btn_max");
	ASSERT_TRUE(wait([&] { return level(tree, "02_a") == 5; }));
	EXPECT_EQ(text(tree, "ban_xiangqing/text_dangqianxiaoguo/text_xiaoguo"), "Health +75");
	EXPECT_FALSE(shows(tree, "ban_xiangqing/btn_max"));
	tap(tree, "AwakenUIQianghua");

	// It's the same after a restart of everything.
	auto before = onServer([](Player& player) { return talentsOf(player); });
	// Each entry is number, level and effect: five levels are worth 75 health, 15 a level.
	EXPECT_EQ(before, "1001:5:75;1019:2:10");
	std::string file = testing::TempDir() + "talents.json";
	servers().players.save(file);
	Players restarted;
	restarted.load(file);
	EXPECT_EQ(talentsOf(*restarted.byUid(OwnPlayer::user().m_uid)), before);
	openTree();
	EXPECT_EQ(level(tree, "02_a"), 5);
	EXPECT_EQ(level(tree, "03_a"), 0);
	save("talents_learnt");

	// All points come back, one after the other; a tree that was asked for before that isn't shown any more.
	int points = OwnPlayer::user().m_talent;
	ASSERT_LT(points, 60);
	tap(tree, "HeroGenius_tu_tianfu/btn_xidian");
	save("talents_reset");
	// The first try is refused, which must leave the tree as it was and free the button for the
	// second.
	server().script("/wash", {.raw = R"({"code": 1021})", .times = 1});
	tap(tree, "wash/btn_wash1");
	ASSERT_TRUE(wait([&] { return tree.at<Button>("wash/btn_wash1").isInteractable(); }));
	EXPECT_EQ(level(tree, "01"), 2);
	tap(tree, "wash/btn_wash1");
	ASSERT_TRUE(wait([&] { return level(tree, "02_a") == -1; }));
	EXPECT_EQ(level(tree, "01"), 0);
	std::string count = "awaken_ban_zong/common_ban_huobi (7)/shengbei";
	// The points are counted up on the page, so right after the reset the number is still below
	// the 60 it reaches a second later.
	EXPECT_LT(std::stoi(text(tree, count)), 60);
	app->run(1);
	EXPECT_EQ(text(tree, count), "60");
	// Forgetting costs 50, and the refused try cost nothing: 120 - 50.
	EXPECT_EQ(OwnPlayer::user().m_stone, 70);
	tap(tree, "HeroGenius_tu_tianfu/btn_xidian");
	EXPECT_FALSE(shows(tree, "wash")) << "there is nothing to forget";
	EXPECT_THAT(errors, testing::IsEmpty());
}

TEST_F(TalentTest, ARefusalAndALostAnswerGiveTheButtonBack) {
	has({{"userData", {{"talent", 5}, {"gold", 1000}}}});
	Object& tree = openTree();
	for (HttpServer::Script script : {HttpServer::Script {.raw = R"({"code": 4711})"}, {.status = 500}, {.raw = "?"}}) {
		server().script("/genius", script);
		tap(tree, one);
		// The button is locked from the tap until the answer, whatever that is, so one tap can't
		// be paid for twice.
		EXPECT_FALSE(tree.at<Button>(one).isInteractable());
		EXPECT_TRUE(wait([&] { return tree.at<Button>(one).isInteractable(); }));
		EXPECT_EQ(level(tree, "01"), 0);
	}
	server().clearScripts();

	// It was done, and only the answer got lost.
	server().script("/genius", {.drop = true, .times = 1});
	tap(tree, one);
	EXPECT_TRUE(wait([&] { return level(tree, "01") == 1 && OwnPlayer::user().m_talent == 4; }));
}

TEST_F(TalentTest, TheServerKeepsAccounts) {
	change({{"userData", {{"talent", 2}, {"gold", 250}, {"stone", 0}}}});
	struct {
		std::string api;
		json request;
		int code, level;
	} cases[] = {{"/genius", {{"gsid", 1001}, {"type", 1}}, 500, 0},  // nothing has grown up to it
	             {"/genius", {{"gsid", 4711}, {"type", 1}}, 500, 0},  {"/wash", {}, 1046, 0},
	             {"/genius", {{"gsid", 1019}, {"type", 2}}, 200, 1},  // as far as the coins go
	             {"/genius", {{"gsid", 1019}, {"type", 1}}, 1020, 1}, {"/wash", {}, 1021, 1}};
	for (auto& one : cases) {
		SCOPED_TRACE(one.api + one.request.dump());
		// An empty request in the table is null, but the server is sent an object.
		EXPECT_EQ(codeOf(one.api, one.request.is_null() ? json::object() : one.request), one.code);
		EXPECT_EQ(onServer([](Player& player) { return talentLevel(player, root); }), one.level);
	}
	change({{"userData", {{"talent", 0}, {"gold", 5000}}}});
	EXPECT_EQ(codeOf("/genius", {{"gsid", 1019}, {"type", 1}}), 1045) << "it's the points that are missing";
}

TEST_F(TalentTest, DuelsAreFoughtWithTalents) {
	// fight() replaces the match, so the attack has to be read after it, and references to roles
	// of an earlier match are void.
	int health = fight().role(201)->maxHp, attack = match->combat.attackOf(*match->role(201));
	onServer([](Player& player) {
		for (int talent : {1, 4, 5, 14, root}) setTalentLevel(player, talent, 3);
		return 0;
	});
	duel::Role& own = *fight().role(201);
	duel::Role& other = *match->role(202);
	// At level 3 the health talent gives 3 * 15 = 45; the other 15 fit the root's 5 a level.
	EXPECT_EQ(own.maxHp, health + 45 + 15);
	EXPECT_EQ(match->combat.attackOf(own), attack + 3);
	EXPECT_FLOAT_EQ(own.bonus.flash, .3f);
	match->combat.hurt(own.id, other, 100, duel::Spells::bolt);
	match->combat.hurt(other.id, own, 100, duel::Spells::bolt);
	EXPECT_EQ(other.maxHp - other.hp, 100);
	// The same blow costs the player 3 less than the other one, who has no talents.
	EXPECT_EQ(own.maxHp - own.hp, 97);

	// Each one in the tree means something.
	for (auto& row : designTable("val_talent")) {
		// The others are forgotten first, so that a changed bonus can only come from this one.
		onServer([&](Player& player) { return forgetTalents(player), setTalentLevel(player, row["id"], 1), 0; });
		auto bonus = fight().role(201)->bonus;
		duel::Bonus none;
		EXPECT_NE(std::memcmp(&bonus, &none, sizeof(none)), 0) << row["name"];
	}
}

}  // namespace
