/*
 * Puts buffs on two roles as data from the server would, lets time pass in steps and checks
 * movement, icons and effects. Durations are given in seconds but waiting is counted in steps, and
 * 65 of them last longer than one second and less than two.
 */
#include "match/buff_controller.h"
#include "match/buff_effect_controller.h"
#include "tests/skills/skills_fixture.h"

namespace {

class BuffsTest : public SkillsTest {
protected:
	BuffsTest() {
		fight({mage(1, "me", 1, {900, 900}), mage(2, "you", 2, {1200, 900})});
		step(2);
	}
	void buff(int id, int buffId, double seconds, int level = 1) {
		BufferData data;
		data.rId = 1, data.otherId = id, data.buffer = buffId, data.bufferLv = level;
		// The end is a point in server time in milliseconds: 1.5 seconds add 1500.
		data.overTime = TimeUtils::GetServerTime() + int64_t(seconds * 1000);
		role(id).BufferData(data);
	}
	std::string icons(int id) {
		std::string out;
		// There are three places for icons; a hidden one gives a dash, so the order shows too.
		for (int i = 1; i <= 3; ++i) {
			auto& icon = role(id).object().at(fmt::format("buff_bar/icon_0{}", i));
			out += icon.isActive() ? std::string(icon.get<Image>()->spriteName()) + " " : "- ";
		}
		return out;
	}
	size_t effects(int id) { return role(id).object().at("buff_effect").childCount(); }
};

// These have to agree with the buff ids in the game's tables, counting from 1.
enum { Burning = 1, Frozen, Rooted, Swift, Guarded, Numb, Cleansed, Hidden, Marked, Silenced, Healing };

TEST_F(BuffsTest, EachRoleHasItsOwnEndTimes) {
	role(2).Move(-1, 0);
	buff(1, Frozen, 1);
	buff(2, Frozen, 2);
	EXPECT_FALSE(role(1).IsCanMove() || role(2).IsCanMove());
	EXPECT_FALSE(role(1).GetRole() && role(1).GetRole()->isActive());  // the ice stands in its place
	step(65);
	EXPECT_TRUE(role(1).IsCanMove());
	EXPECT_TRUE(role(1).GetRole()->isActive());
	EXPECT_EQ(effects(1), 1u);  // it breaks
	EXPECT_FALSE(role(2).IsCanMove());
	step(60);
	EXPECT_TRUE(role(2).IsCanMove());
	EXPECT_FALSE(facesRight(*role(2).GetRole())) << "looks where it did";
	EXPECT_EQ(effects(1), 0u);
}

TEST_F(BuffsTest, TheFirstThreeHaveIcons) {
	buff(2, Burning, 1);
	buff(2, Swift, 3);
	buff(2, Numb, 3);
	buff(2, Healing, 3);
	EXPECT_EQ(icons(2), "buff_burning buff_swift buff_numb ");
	EXPECT_EQ(icons(1), "- - - ");
	buff(2, Burning, 2, 3);  // once more: it only lasts longer
	EXPECT_EQ(role(2).GetBuffController().GetBuffList().size(), 4u);
	step(90);
	EXPECT_EQ(icons(2), "buff_burning buff_swift buff_numb ");
	// After 130 steps the renewed Burning has run out, and Healing, so far in the list without an
	// icon, moves up.
	step(40);
	EXPECT_EQ(icons(2), "buff_swift buff_numb buff_healing ");
	step(70);
	EXPECT_EQ(icons(2), "- - - ");
	EXPECT_EQ(effects(2), 0u);
}

TEST_F(BuffsTest, ACleanseLeavesWhatStays) {
	for (int id : {Cleansed, Rooted, Silenced, Marked}) buff(1, id, 1);
	EXPECT_FALSE(role(1).IsCanMove());
	role(1).UnDebuffer();
	EXPECT_TRUE(role(1).GetData().state.empty());
	EXPECT_EQ(icons(1), "buff_cleansed buff_marked - ");
	// Far beyond the one second given, yet Marked is still there: it doesn't end by time.
	step(600);
	EXPECT_EQ(icons(1), "buff_marked - - ");
}

TEST_F(BuffsTest, ASkillOnARoleLastsAsLongAsItsLevelSays) {
	auto& tea = *GlobalConfigureTable::magics.find(12);
	auto show = [&] { role(1).GetBuffEffectController().LoadSkillEffect(12, 1, tea, *Match::GetMagicEffect(12, 1)); };
	show();
	step(60);
	// Shown again, it starts over instead of doubling: one effect 90 steps later, none after 130.
	show();
	step(90);
	EXPECT_EQ(effects(1), 1u);
	step(40);
	EXPECT_EQ(effects(1), 0u);
}

}  // namespace
