#include "tests/skills/skills_fixture.h"

namespace {

// For designers: every spell at each level, twice on its way, as build/pages/skill_*.png. It takes a while:
//
//	ninja -C build test_skills && build/test_skills --gtest_filter=*Gallery --gtest_also_run_disabled_tests
TEST_F(SkillsTest, DISABLED_Gallery) {
	std::vector<JsonObject> mages = {mage(5, "me", 1, {1500, 1000}, {{"skin", 6}}),
	                                 mage(2, "friend", 1, {1410, 930}, {{"skin", 3}}),
	                                 mage(3, "foe", 2, {1640, 1000}, {{"skin", 4}})};
	for (int i = 1; i <= 12; ++i)
		mages.push_back(
		    mage(10 + i, std::to_string(i), 1, {float(1160 + i % 2 * 60), float(1330 - 52 * i)}, {{"skin", i}}));
	fight(mages, "me001", {{"endTime", TimeUtils::GetServerTime() + 3'600'000}});
	step(40);
	for (int i = 1; i <= 12; ++i) shoot(10 + i, {1, 0});
	step(10);
	save("skill_attacks");
	step(60);
	for (int i = 1; i <= 12; ++i) put(10 + i, {300, 300});
	for (int level = 1; level <= 3; ++level)
		for (int skill = 2; skill <= 14; ++skill) {
			bool flies = GlobalConfigureTable::magics.find(skill)->type == 3;
			put(3, {flies ? 2050.f : 1640.f, 1000});
			cast(5, skill, level, skill == Match::tornado ? 3 : 0);
			for (int moment : {1, 2}) {
				step(flies ? 8 : moment == 1 ? 26 : 30);
				save(fmt::format("skill_{:02}_{}_{}", skill, level, moment));
			}
			step(600);
		}
}

}  // namespace
