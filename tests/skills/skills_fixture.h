/*
 * Feeds spells and shots straight into the skill controller and reads back which hits the client
 * reported. The clock is set by hand for the whole test, so end times depend only on the steps
 * taken.
 */
#pragma once

#include "match/effect_controller.h"
#include "match/skill_controller.h"
#include "tests/match/fight_fixture.h"

// A fight in which the test casts and shoots, as the server relays it.
class SkillsTest : public FightTest {
protected:
	using Match = MapDataContent;

	SkillsTest() { Clock::useManual(1'000'000'000'000); }
	~SkillsTest() override { Clock::useSystem(); }

	void shoot(int role, Vec2 direction) { game->GetSkillController().NormalSkills(role, direction); }
	void cast(int role, int skill, int level = 1, int target = 0, Vec2 aim = {1, 0}) {
		SkillData cast;
		cast.rId = role, cast.magicId = skill, cast.magicLv = level, cast.otherId = target;
		cast.dx = aim.x, cast.dy = aim.y;
		cast.x = 1500, cast.y = 1000;
		// The level's num is a duration in milliseconds, added to the present server time.
		cast.overTime = TimeUtils::GetServerTime() + Match::GetMagicUpByLevel(skill, level)->num;
		game->GetSkillController().UseNromSkill(cast);
	}
	// What this client reported since the last time: "1 hurts 2 with 5".
	std::string reports() {
		std::string out;
		for (auto& a : client().actions) {
			// Byte 12 is the last one read, hence the minimum of 13. Roles take two bytes, high
			// one first: 1 and 44 are role 300.
			if (a.size() < 13 || (a[9] != char(KeyNum::Hurt) && a[9] != char(KeyNum::Buffer))) continue;
			auto at = [&](size_t i) { return int(uint8_t(a[i])); };
			out += fmt::format("{}{} {} {} with {}", out.empty() ? "" : ", ", at(7) * 256 + at(8),
			                   a[9] == char(KeyNum::Hurt) ? "hurts" : "buffs", at(10) * 256 + at(11), at(12));
		}
		// Emptied, so the next call tells only what is new.
		client().actions.clear();
		return out;
	}
	// Those in use.
	std::vector<Object*> seen(std::vector<const char*> panels = {"skillPanel", "groundPanel"}) {
		std::vector<Object*> out;
		for (auto* panel : panels)
			for (auto* child : map_->at(panel).children())
				if (child->isActive()) out.push_back(child);
		return out;
	}
	void put(int id, Vec2 at) {
		role(id).object().setLocalPosition(at);
		// The position is kept in the object and in the role's data, and both must agree.
		role(id).GetData().mx = at.x, role(id).GetData().my = at.y;
	}
};
