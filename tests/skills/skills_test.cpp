/*
 * Places mages on a map, lets them shoot or cast, moves the match on step by step and compares
 * what is still to be seen and which hits and buffs were reported. Reading reports() also empties
 * it, so a check covers just the time since the one before. Ended skills are taken up again, which
 * is why some tests run further rounds on the same map. The last test plays nothing: it walks the
 * configuration tables and loads the assets they name.
 */
#include "match/bind_skill_contorller.h"
#include "match/build_data_controller.h"
#include "tests/skills/skills_fixture.h"

namespace {

constexpr Vec2 right {1, 0};
const JsonObject boxInTheWay {{"box", "2038"}};  // gone already

TEST_F(SkillsTest, AnAttackFliesUntilItMeetsSomebodyOfAnotherGroup) {
	fight({mage(1, "me", 1, {900, 900}), mage(2, "friend", 1, {1060, 900}), mage(3, "foe", 2, {1220, 900}),
	       mage(4, "late", 2, {1380, 900})},
	      "me001", boxInTheWay);
	step(2);
	shoot(1, right);
	ASSERT_EQ(seen().size(), 1u);
	auto* bolt = seen()[0];
	EXPECT_EQ(bolt->name(), "wand_bramble");  // he has no orb, so it is his wand's own
	float from = bolt->localPosition().x;
	// Six steps carry the bolt about 90, so 15 a step. The foe stands 320 away and is met within
	// the 30 steps run in all; the friend at 160 is passed without a report.
	step(6);
	EXPECT_NEAR(bolt->localPosition().x - from, 90, 20);
	step(24);
	EXPECT_EQ(reports(), "1 hurts 3 with 1");
	EXPECT_TRUE(seen().empty());

	// Who runs the shooter reports; everybody sees it stop.
	shoot(4, {-1, 0});
	step(40);
	EXPECT_EQ(reports(), "");
	EXPECT_TRUE(seen().empty());
	// With 4 in AiIDList his hits are reported here, which they weren't a moment ago. Mage 3
	// changes to group 1 as well, so the bolt that passed him before now ends on him.
	Match::AiIDList = {4};
	role(3).GetData().group = 1;
	shoot(4, {-1, 0});
	step(30);
	EXPECT_EQ(reports(), "4 hurts 3 with 1");

	// The dead are passed; its range ends it, and nothing new is made for the next one.
	role(3).GetData().hp = role(4).GetData().hp = 0;
	size_t made = map_->at("skillPanel").childCount();
	for (int i = 0; i < 5; ++i) {
		shoot(1, right);
		step(40);
		EXPECT_TRUE(seen().empty());
	}
	EXPECT_EQ(reports(), "");
	EXPECT_EQ(map_->at("skillPanel").childCount(), made);
	// All five are in flight at once here, so none may take up a bolt that is still flying.
	for (int i = 0; i < 5; ++i) shoot(1, right);
	EXPECT_EQ(seen().size(), 5u);
}

TEST_F(SkillsTest, OnlyAnAttackBreaksBoxes) {
	fight({mage(1, "me", 1, {900, 900})}, "me001", boxInTheWay);
	step(2);
	auto thing = [&](const char* tag) -> Object& {
		Object& made = map_->at("buildPanel").addChild(tag);
		made.setLocalPosition({1200, 940});
		made.setSize({90, 90});
		made.add<BoxCollider>();
		made.setTag(tag);
		return made;
	};
	// Each of these ends the bolt, but only a box struck by skill 1 is reported, under the id 77
	// of its placement. Skill 2 ends at the same box in silence.
	struct {
		const char* tag;
		int skill;
		const char* reported;
	} cases[] = {{"building", 1, ""}, {"xianjing01", 1, ""}, {"box", 1, "1 hurts 77 with 1"}, {"box", 2, ""}};
	for (auto& c : cases) {
		SCOPED_TRACE(fmt::format("{} {}", c.tag, c.skill));
		Object& solid = thing(c.tag);
		BuildMapEntity placement;
		placement.id = 77;
		solid.add<BuildDataController>().SetData(placement, {});
		c.skill == 1 ? shoot(1, right) : cast(1, c.skill);
		step(22);
		EXPECT_TRUE(seen().empty());
		EXPECT_EQ(reports(), c.reported);
		solid.destroy();
		step();
	}

	// The boss: dead it is no obstacle.
	Object& body = game->boss->addChild("body");
	body.setSize({200, 200});
	body.setTag("boss");
	body.add<BoxCollider>();
	// With hp 0 the bolt is still flying after 22 steps, and so it is in the air when the second
	// round begins. That round must end both bolts and report just one hit.
	for (int hp : {0, 500}) {
		BossData boss;
		boss.rId = 900, boss.x = 120000, boss.y = 94000, boss.hp = hp;
		game->LoadBoss(boss);
		shoot(1, right);
		step(22);
		EXPECT_EQ(seen().size(), hp ? 0u : 1u);
		EXPECT_EQ(reports(), hp ? "1 hurts 900 with 1" : "");
	}
}

TEST_F(SkillsTest, CirclesTouchWhomTheyAreFor) {
	// Mage 2 is 67 away from the caster, mage 3 is 63 and mage 4 is 400, so 4 may turn up in no
	// report. An empty text says that the skill reports nobody even with a foe this near.
	struct {
		int skill;
		const char* reported;
	} cases[] = {{3, ""},
	             {4, "1 hurts 3 with 4"},
	             {6, "1 hurts 3 with 6"},
	             {7, ""},
	             {9, "1 buffs 3 with 9"},
	             {10, "1 hurts 3 with 10"},
	             {11, "1 buffs 1 with 11, 1 buffs 2 with 11"},
	             {12, ""}};
	fight({mage(1, "me", 1, {900, 900}), mage(2, "friend", 1, {930, 960}), mage(3, "foe", 2, {960, 880}),
	       mage(4, "far", 2, {1300, 900})});
	step(2);
	for (auto& c : cases) {
		SCOPED_TRACE(c.skill);
		cast(1, c.skill, 1, 3);
		step(60);
		EXPECT_EQ(reports(), c.reported);
		step(60 * 8);
		EXPECT_TRUE(seen().empty() && seen({"effectPanel"}).empty());
		EXPECT_EQ(reports(), "");
	}
	// Others see the same and stay silent.
	cast(3, 10);
	step(60);
	EXPECT_EQ(reports(), "");
}

TEST_F(SkillsTest, ColdAndCometsStrikeAtTheEndOfTheirWarning) {
	fight({mage(1, "me", 1, {900, 900}), mage(2, "foe", 2, {960, 900})});
	step(2);
	cast(1, Match::frostmourne);
	// What counts is who is there when the warning ends: the foe starts 60 away and is moved off
	// after 20 steps, so nobody is hurt.
	step(20);
	EXPECT_EQ(reports(), "");
	put(2, {1500, 960});  // just in time
	step(70);
	EXPECT_EQ(reports(), "");

	for (int again = 0; again < 2; ++again) {
		cast(1, 14);
		EXPECT_EQ(seen()[0]->localPosition(), (Vec2 {1500, 1000}));  // where the server said
		step(44);
		EXPECT_EQ(reports(), "");
		step(10);
		EXPECT_EQ(reports(), "1 hurts 2 with 14");
		step(60);
		EXPECT_TRUE(seen().empty());
	}
}

TEST_F(SkillsTest, SixThornsBurstWhenTouchedAndInTheEnd) {
	fight({mage(1, "me", 1, {900, 900}), mage(2, "friend", 1, {1300, 900}), mage(3, "foe", 2, {1400, 900})});
	step(2);
	cast(1, Match::furyOfThorns);
	auto thorns = seen();
	ASSERT_EQ(thorns.size(), 6u);
	std::set<std::pair<int, int>> places;
	for (auto* thorn : thorns) {
		Vec2 off = thorn->localPosition() - Vec2 {925, 920};
		places.insert({int(off.x), int(off.y)});
	}
	EXPECT_EQ(places,
	          (std::set<std::pair<int, int>> {{-120, 0}, {120, 0}, {-60, 100}, {60, 100}, {-60, -100}, {60, -100}}));
	put(2, {1013, 912});
	step(30);
	EXPECT_EQ(seen().size(), 6u);
	// The nearest thorn, at (1045, 920), is 33 away and bursts; the next, at (985, 820), is 96
	// away and stays. The friend stood on the same spot without setting any off.
	put(3, {1013, 912});
	step(40);
	EXPECT_EQ(reports(), "1 hurts 3 with 5");
	EXPECT_EQ(seen().size(), 5u);
	// At the end each reaches as far as it can.
	put(3, {913, 962});
	// From (913, 962) the thorns at (865, 1020) and (985, 1020) are 75 and 92 away, the nearest of
	// the others left 116, hence two reports from five thorns.
	step(60 * 5);
	EXPECT_EQ(reports(), "1 hurts 3 with 5, 1 hurts 3 with 5");
	step(60);
	EXPECT_TRUE(seen().empty());
}

TEST_F(SkillsTest, AReusedSkillForgetsItsLastOwner) {
	fight({mage(1, "me", 1, {900, 900}), mage(2, "gone", 2, {1200, 900})});
	step(2);
	cast(1, 10);
	step(60 * 6);
	game->playersDic.erase(2);
	// Mage 1's skill has ended and may be taken up again for one of these ten casts, whose mage no
	// longer exists. Had it kept its owner, it would follow when mage 1 is moved to (1500, 1500).
	for (int i = 0; i < 10; ++i) cast(2, 10);
	Vec2 at = seen({"effectPanel"})[0]->localPosition();
	put(1, {1500, 1500});
	step(10);
	for (auto* skill : seen({"effectPanel"})) EXPECT_EQ(skill->localPosition(), at);
	EXPECT_EQ(at, (Vec2 {40, 40}));
	step(60 * 6);
	EXPECT_TRUE(seen({"effectPanel"}).empty());
}

TEST_F(SkillsTest, WhatWalksWithAMageEndsWithHim) {
	fight({mage(1, "me", 1, {900, 900}), mage(2, "foe", 2, {1500, 900})});
	step(2);
	for (int skill : {Match::tornado, 10, 9}) cast(2, skill);
	step(2);
	EXPECT_EQ(seen().size() + seen({"effectPanel"}).size(), 3u);
	role(2).Death();
	step(2);
	EXPECT_EQ(seen().size(), 1u) << "ink stays where it is";
	EXPECT_TRUE(seen({"effectPanel"}).empty());
}

TEST_F(SkillsTest, AHealingPoolShowsItOnFriendsInside) {
	fight({mage(1, "me", 1, {900, 900}), mage(2, "friend", 1, {950, 900}), mage(3, "foe", 2, {950, 860})});
	step(2);
	cast(1, Match::waterWish);
	step(3);
	EXPECT_EQ(seen({"effectPanel"}).size(), 2u);
	put(2, {1500, 900});
	step(3);
	EXPECT_EQ(seen({"effectPanel"}).size(), 1u);
	step(60 * 5);
	EXPECT_TRUE(seen({"effectPanel"}).empty());
}

TEST_F(SkillsTest, AFlashMovesTheRoleAndFreesIt) {
	fight({mage(1, "me", 1, {900, 900}), mage(2, "you", 2, {1200, 900})});
	step(2);
	// Type 0 costs spirit and shows two effects, type 2 does neither; both must clear the state.
	// The targets differ by 2, so the second flash is a move as well.
	for (int type : {0, 2}) {
		SCOPED_TRACE(type);
		auto& data = role(2).GetData();
		data.spirit = 80;
		data.state = {RoleState::FLASH};
		AttackData flash;
		flash.rId = 2, flash.dx = 1400 + float(type), flash.dy = 700, flash.type = type;
		Match::flashList.push(flash);
		step();
		EXPECT_TRUE(data.state.empty());
		EXPECT_EQ(role(2).object().localPosition(), (Vec2 {1400 + float(type), 700}));
		EXPECT_EQ(data.GetX(), 1400 + type);
		EXPECT_EQ(data.spirit, type ? 80 : 80 - Match::spCost);
		EXPECT_EQ(seen().size(), type ? 0u : 2u);
		step(60);
		EXPECT_TRUE(seen().empty());
	}
}

// --- content ---

TEST_F(SkillsTest, EverySkillAndBuffHasItsLook) {
	using Tables = GlobalConfigureTable;
	auto find = [](const char* bundle, const std::string& name) {
		auto made = ABManager::LoadResSingle<Template>(bundle, name);
		EXPECT_TRUE(made) << bundle << "/" << name;
		return made;
	};
	for (auto& item : Tables::collects)
		if (constexpr int orb = 7; item.type == orb) find("perfabattack", item.perfabs);
	for (auto& wand : Tables::SkinWeaponDic) {
		auto attack = find("perfabattack", wand.icon);
		EXPECT_TRUE(attack && attack->root->get<CircleCollider>()) << wand.icon;
	}
	for (auto& effect : Tables::magicEffects) {
		// Skill 1 takes its look from the orb or the wand, which the loops above have checked.
		if (effect.magicid == 1) continue;
		auto skill = find("skills", effect.injurer);
		// The collider must be there just when the skill touches: a missing one fails the test,
		// and so does a needless one.
		bool touches = Match::GetMagicUpByLevel(effect.magicid, effect.level)->radius > 0 &&
		               Tables::magics.find(effect.magicid)->type != 0;
		if (skill) EXPECT_EQ(skill->root->get<CircleCollider>() != nullptr, touches) << effect.injurer;
		if (effect.victim != "1") find("skills", effect.victim);
	}
	for (auto& buff : Tables::buffUps)
		if (buff.buff_effect != "1") find("skills", buff.buff_effect);
	for (auto& buff : Tables::buffs)
		EXPECT_TRUE(ABManager::LoadResSingle<Sprite>("debuff", buff.buff_icon)) << buff.buff_icon;
	for (auto name : {"100153_in", "100153_off", "Fight_dh_Invincible"}) find("skills", name);
}

}  // namespace
