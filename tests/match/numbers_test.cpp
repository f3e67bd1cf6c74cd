/*
 * Checks the numbers below the fight without building a scene: the bytes of the packages,
 * fixed-point arithmetic, the seeded random numbers and the damage formula. Results are compared
 * exactly where they must not differ by a bit, and within a small tolerance for angles and damage.
 * The packages need a room number in SavedData, and the formula needs the tables loaded.
 */
#include <gtest/gtest.h>

#include "engine/platform/paths.h"
#include "framework/framework.h"
#include "match/attack_formula.h"
#include "match/format_util.h"
#include "match/math_fixed.h"
#include "match/s_random.h"
#include "tables/global_configure_table.h"

namespace {

TEST(FormatUtil, EveryActionByteForByte) {
	SavedData::s_instance = std::make_unique<SavedData>();
	SavedData::s_instance->room.roomNum = "123456";
	// A package is 06, three bytes of length for what follows, the room, the low two bytes of the
	// id, the kind and its fields. Places are cut to hundredths: 12.345 becomes 1234, or 4D2.
	// Directions are thousandths behind a sign byte, 01 for plus: -.8 becomes 00000320, while
	// -.0004 shrinks to zero and counts as plus. Too large values lose their upper bytes: id 70000
	// becomes 1170 and a hurt of 300 becomes 2C.
	struct {
		const char* name;
		std::string package;
		std::string_view hex;
	} cases[] = {
	    {"move", FormatUtil::FormatMove(7, {12.345f, -3.2f}, {.6f, -.8f}, 0),
	     "06000018 01E240 0007 01 01000258 00000320 000004D2 FFFFFEC0 0000"},
	    {"attack", FormatUtil::FormatAttack(7, {-.0004f, 1}), "0600000E 01E240 0007 02 01000000 010003E8"},
	    {"skill", FormatUtil::FormatSkill(7, 258, 5, {1, -1}), "06000011 01E240 0007 03 05 0102 010003E8 000003E8"},
	    {"flash", FormatUtil::FormatFlash(7, {1, -1}), "0600000F 01E240 0007 04 00000064 FFFFFF9C 00"},
	    {"revive", FormatUtil::FormatReceive(7), "06000006 01E240 0007 06"},
	    {"hurt", FormatUtil::FormatHurt(70000, 258, 300), "06000009 01E240 1170 07 0102 2C"},
	    {"buffer", FormatUtil::FormatBuffer(7, 258, 3), "06000009 01E240 0007 08 0102 03"},
	    {"trap", FormatUtil::FormatInvisible(7, 258, KeyNum::Trap, 1), "06000009 01E240 0007 0D 0102 01"},
	    {"loaded", FormatUtil::FormatInvincible(7), "06000006 01E240 0007 14"},
	    {"passive", FormatUtil::FormatPassiveSkill(7, 9), "06000007 01E240 0007 15 09"},
	    {"item", FormatUtil::EatGoodsGame(7, 258), "06000008 01E240 0007 18 0102"},
	    {"positions", FormatUtil::packPositions(FormatUtil::FormatSyncPos(7, {1, 2})),
	     "0600000E 01E240 0007 0A 00000064 000000C8"},
	    {"no positions", FormatUtil::packPositions(""), "06000000"},
	};
	for (auto& c : cases) {
		std::string hex, expected(c.hex);
		for (unsigned char byte : c.package) hex += fmt::format("{:02X}", byte);
		// The spaces merely set the fields apart for the reader.
		std::erase(expected, ' ');
		EXPECT_EQ(hex, expected) << c.name;
	}
	// Without a room number no package can be built.
	SavedData::s_instance->room.roomNum = "";
	EXPECT_ANY_THROW(FormatUtil::FormatReceive(7));
	SavedData::s_instance = nullptr;
}

TEST(FixedNumber, CountsTheSameEverywhere) {
	EXPECT_EQ((FixedNumber(12345) / 100).ToFloat(), 123.45f);
	EXPECT_EQ((FixedNumber(-250) / 100).ToFloat(), -2.5f);
	EXPECT_EQ(FixedNumber(3.7f).ToInt(), 3);
	// ToInt rounds down, not towards zero, whereas the remainder below keeps the sign of the
	// dividend.
	EXPECT_EQ(FixedNumber(-3.7f).ToInt(), -4);
	// Dividing by zero gives zero instead of failing.
	EXPECT_EQ(FixedNumber(5) / 0, FixedNumber::Zero);
	EXPECT_EQ(FixedNumber(5) / -1, -5);
	EXPECT_EQ(FixedNumber(5) / FixedNumber(), 0);
	EXPECT_EQ(1 / FixedNumber(4), .25f);
	EXPECT_EQ(FixedNumber(100000) * FixedNumber(1.5f) * .5f, 75000);
	EXPECT_EQ(FixedNumber(-7) % 4, -3);
	EXPECT_EQ(FixedNumber(9).Sqrt(), 3);

	auto near = [](FixedNumber a, double b) { return std::abs(double(a.ToFloat()) - b) < 1e-5; };
	EXPECT_TRUE(near(MathFixed::SinAngle(30), .5));
	EXPECT_TRUE(near(MathFixed::SinAngle(95), MathFixed::SinAngle(85).ToFloat()));
	EXPECT_TRUE(near(MathFixed::SinAngle(90), 1) && near(MathFixed::SinAngle(-90), -1));
	EXPECT_TRUE(near(MathFixed::CosAngle(720), 1));
	EXPECT_NEAR(Fixed2({-1, 1}).ToRotation().ToFloat(), 135, .01);
	EXPECT_NEAR(Fixed2::right.Rotate(90).ToVector().y, 1, .0001);

	// One is 4096 in raw form, so a half is 2048, and a division has to keep that scale.
	EXPECT_EQ(Fix64(.5f).m_rawValue, 2048);
	EXPECT_EQ((Fix64(.5f) / Fix64(1)).m_rawValue, 2048);
	EXPECT_EQ(SRandom(1).Next(), 16838u);
	// A fresh generator with the same seed, so this is again the first draw.
	EXPECT_EQ(SRandom(1).Range(10, 20), 18);
	EXPECT_ANY_THROW(SRandom(1).Range(2, 1));
}

TEST(AttackFormula, ReadsTheTables) {
	ABManager::LocalAddress = Paths::shippedBundles() + "/";
	ABManager::LoadAB("data");
	GlobalConfigureTable::InitTable();
	float atk = float(GlobalConfigureTable::valRoleBattles[0].atk), hurt = float(GlobalConfigureTable::magics[1].hurt);
	// Id 2 is expected to use magics[1], so ids count from one, and id 0 has to throw at the end.
	// Type 3 grows with distance: 600 adds 40.
	struct {
		int type, id, level;
		float distance;
		int skillLevel;
		float expected;
	} cases[] = {{0, 2, 1, 0, 0, 0},    {0, 1, 1, 0, 0, atk}, {1, 2, 1, 0, 0, hurt + atk},
	             {2, 2, 1, 0, 0, hurt}, {4, 2, 1, 0, 1, 0},   {3, 2, 1, 600, 0, hurt + atk + 40},
	             {5, 2, 1, 0, 0, hurt}, {6, 2, 1, 0, 0, 0}};
	for (auto& c : cases)
		EXPECT_NEAR(AttackFormula::Attack(c.type, c.id, c.level, c.distance, c.skillLevel).ToFloat(), c.expected, .001)
		    << c.type;
	EXPECT_ANY_THROW(AttackFormula::Attack(5, 0, 1, 0, 0));
}

}  // namespace
