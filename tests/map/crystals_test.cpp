/*
 * Checks how dropped crystals are split, numbered and placed, first on scatterCrystals alone and
 * then in a running fight. There, JSON messages go into MapDataContent::crystalList, and the
 * crystals are found on the ground by their number. A number is numStart plus a running count,
 * which lets a later message name the crystals to be picked up. Messages that are broken, repeated
 * or far too large must leave the ground as it was.
 */
#include "engine/contacts/contacts.h"
#include "map/crystal_scatter.h"
#include "tests/map/map_fixture.h"

namespace {

TEST(CrystalScatter, IsTheSameOnEveryClient) {
	// A value is paid out in pieces of 100, 10 and 1, largest first: 123 gives one of 100, two of
	// 10 and three of 1. The first place is for a circle of 75 around the origin.
	struct Case {
		int value, seed, start;
		std::vector<int> scores;
		Vec2 first;
	};
	const Case cases[] = {
	    {123, 60, 10, {100, 10, 10, 1, 1, 1}, {64.95f, 37.48f}},
	    {0, 60, 10, {}, {}},
	    {1000, 0, 0, std::vector<int>(10, 100), {75, 0}},
	    {2, 1 << 30, 5, {1, 1}, {-44.6f, 60.3f}},  // too large for a float's every digit, and it wraps later
	};
	for (auto& c : cases) {
		CrystalData drop;
		drop.rSeed = c.seed;
		drop.numStart = c.start;
		std::vector<int> scores;
		std::vector<Vec2> places;
		scatterCrystals(c.value, drop, {}, 75, [&](Vec2 at, int id, int score) {
			EXPECT_EQ(id, c.start + int(scores.size()) + 1);
			EXPECT_NEAR(at.length(), 75, .01);
			scores.push_back(score);
			places.push_back(at);
		});
		EXPECT_EQ(scores, c.scores);
		// The drop itself is moved on past the numbers used, here from 10 to 16 for six pieces, so
		// whatever is dropped next from it gets fresh ones.
		EXPECT_EQ(drop.numStart, c.start + int(c.scores.size()));
		// A value of 0 drops nothing, so there is no first place to look at.
		if (c.seed >= 1 << 30 || places.empty()) continue;
		EXPECT_NEAR(places[0].x, c.first.x, .02);
		EXPECT_NEAR(places[0].y, c.first.y, .02);
	}
}

class Crystals : public MapTest {};

TEST_F(Crystals, FallAndFlyToWhoPicksThemUp) {
	enter({mage(1001, "me", 1, {900, 900}, {{"pet", 27}}), mage(1002, "you", 2, {1500, 900})},
	      {{"crystal", {{"7", {{"x", 950}, {"y", 950}, {"score", 10}}}}}});
	ASSERT_TRUE(crystal(7));
	EXPECT_EQ(crystal(7)->layer(), "expMask");

	// 120 splits into 100, 10 and 10, which become 21, 22 and 23. What was put down follows as 24.
	// The surIntegral of 33 becomes the score of the role that dropped them.
	tellCrystals(fallen(1, 1002, 120, 20, {{"surIntegral", 33}, {"putDown", 1}}));
	tellCrystals(fallen(1, 4711, 100, 90));  // of somebody who isn't here
	step(2);
	EXPECT_EQ(role(1002).GetData().score, 33);
	EXPECT_EQ(rounded(crystal(21)->localPosition()), rounded({1500 + 64.95f, 900 + 37.48f}));
	EXPECT_TRUE(crystal(22) && crystal(23));
	EXPECT_EQ(rounded(crystal(24)->localPosition()), std::pair(1525, 920)) << "what was put down";
	EXPECT_FALSE(crystal(91));

	// 4711 is no crystal on the ground and must not keep the other two from being taken. The score
	// comes as text, and the new maxHp fills up hp as well.
	tellCrystals({{"crystal", "7,21,4711"}, {"uid", "1001"}, {"score", "400"}, {"maxHp", 150}, {"v", 320}});
	step();
	auto& me = role(1001).GetData();
	EXPECT_EQ(std::tuple(me.score, me.maxHp, me.hp, me.v), std::tuple(400, 150, 150, 320));
	EXPECT_EQ(me.level, GlobalConfigureTable::GetLevel(400));
	// The crystal still exists while it flies, but is already out of reach for a search on its
	// layer.
	EXPECT_TRUE(Contacts::overlapCircle(crystal(7)->worldPosition(), .01f, "expMask").empty())
	    << "nobody else may take it";
	std::set<std::string> shown;
	for (int i = 0; i < 150; ++i) {
		step();
		if (auto* text = role(1001).object().find("scoreTxt")) shown.insert(text->get<Text>()->text());
	}
	// The set keeps each text once, however many frames it shows: 10 + 5 for crystal 7 and 100 + 5
	// for crystal 21.
	EXPECT_EQ(shown, (std::set<std::string> {"+15", "+105"})) << "the pet adds 5";
	EXPECT_FALSE(crystal(7) || crystal(21) || role(1001).object().find("scoreTxt"));
}

TEST_F(Crystals, AreNeverMoreThanAMapHolds) {
	enter({mage(1001, "me", 1, {900, 900})});
	size_t before = ground().childCount();
	// In pieces of 100 this would be 20 million crystals. Such a drop is refused as a whole: of
	// the second message not even the single piece of 1 appears.
	tellCrystals(fallen(1, 1001, 2'000'000'000, 20));
	tellCrystals(fallen(1, 1001, 1, 20, {{"putDown", 2'000'000'000}}));
	step(2);
	EXPECT_EQ(ground().childCount(), before);
}

TEST_F(Crystals, SurviveStrangeMessages) {
	enter({mage(1001, "me", 1, {900, 900})}, {{"crystal", {{"7", {{"x", 950}, {"y", 950}, {"score", 10}}}}}});
	size_t before = ground().childCount();
	// Broken JSON, a drop without its numbers and a pickup without a uid, each followed by others
	// that still have to be read.
	MapDataContent::crystalList.push("{");
	MapDataContent::crystalList.push(R"({"type": 1, "rid": 1001})");
	MapDataContent::crystalList.push(R"({"crystal": "7"})");
	tellCrystals(fallen(1, 1001, 1, 6));  // number 7 again
	step(4);
	EXPECT_EQ(ground().childCount(), before);
	EXPECT_EQ(crystal(7)->localPosition(), (Vec2 {950, 950}));

	// There is no role to fly to, so the crystal stays for a while and is then removed all the
	// same.
	tellCrystals({{"crystal", "7"}, {"uid", "a stranger"}, {"score", 1}});
	step(30);
	EXPECT_TRUE(crystal(7));
	step(120);
	EXPECT_FALSE(crystal(7)) << "nobody could ever remove it";
}

TEST_F(Crystals, ComeOutOfMines) {
	enter({mage(1001, "me", 1, {900, 900})});
	// The message has to wait in its queue until a mine exists, or its crystals would be lost.
	MapDataContent::crystalMineList.push("500");
	step(3);
	EXPECT_EQ(MapDataContent::crystalMineList.size(), 1u) << "no mine is there yet";
	game->GetExpController().CrystalMine({1800, 1000});
	step(2);
	auto& row = *GlobalConfigureTable::CrystalMineDic.find(3);
	// Row 3 of the table gives crystal 500 + 3, offset from the mine by that row's x and y.
	ASSERT_TRUE(crystal(503));
	EXPECT_EQ(crystal(503)->localPosition(), (Vec2 {1800.f + float(row.x), 1000.f + float(row.y)}));
	Object& mine = ground().at("mineral_1(Clone)");
	step(150);
	EXPECT_TRUE(mine.isActive());
	step(60);
	EXPECT_FALSE(mine.isActive());
	EXPECT_TRUE(crystal(503));

	// After a stall all of it comes at once.
	MapDataContent::crystalMineList.push("600");
	// Takes 603 while the mine's message that brings it is still in its queue. It must not be left
	// lying there afterwards.
	tellCrystals({{"crystal", "603"}, {"uid", "1001"}, {"score", "400"}});
	step(150);
	EXPECT_TRUE(crystal(602));
	EXPECT_FALSE(crystal(603));
}

}  // namespace
