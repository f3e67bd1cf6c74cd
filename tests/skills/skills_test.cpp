#include "match/skill_controller.h"

#include "match/buff_controller.h"
#include "match/effect_controller.h"
#include "tests/match/fight_fixture.h"

namespace {

using Match = MapDataContent;

class SkillsTest : public FightTest {
protected:
	// Somebody casts, as the server relays it.
	void cast(int role, int skill, int level, Vec2 aim, int target = 0) {
		SkillData cast;
		cast.rId = role, cast.magicId = skill, cast.magicLv = level, cast.otherId = target;
		cast.dx = aim.x, cast.dy = aim.y;
		cast.x = role == 1 ? 1000 : 0, cast.y = 800;
		auto* up = Match::GetMagicUpByLevel(skill, level);
		cast.overTime = TimeUtils::GetServerTime() + (up ? up->num : 0);
		game->GetSkillController().UseNromSkill(cast);
	}
};

TEST_F(SkillsTest, Gallery) {
	std::vector<JsonObject> all;
	for (int i = 1; i <= 12; ++i)
		all.push_back(mage(i, i == 1 ? "me" : std::to_string(i), i, {float(500 + 180 * ((i - 1) % 4)), float(980 - 190 * ((i - 1) / 4))},
		                   {{"skin", i}}));
	Clock::useManual(1'000'000'000'000);
	fight(all);
	step(30);
	for (int i = 1; i <= 12; ++i) game->GetSkillController().NormalSkills(i, {1, 0});
	step(12);
	save("skills_attacks");
	step(60);
	for (int level = 1; level <= 3; ++level)
		for (int skill = 2; skill <= 14; ++skill) {
			cast(6, skill, level, {1, 0}, 7);
			for (int moment : {1, 2}) {
				step(moment == 1 ? 20 : 32);
				save(fmt::format("skill_{:02}_{}_{}", skill, level, moment));
			}
			step(600);
		}
	Clock::useSystem();
}

}  // namespace
