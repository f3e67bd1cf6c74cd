/*
 * Plays a training fight without a server: attacks and spells are shown through the skill
 * controller, and their damage goes straight into the target's hit points. Who is hurt follows
 * from the locked target or the current lesson, not from where a bolt lands. Each change of hit
 * points passes through UpdateHp to Death, which plays the death and for two of the uids starts
 * the Timer coroutine that hides the role. Crystals are scored here and queued as JSON in
 * crystalList.
 */
#include "match/role_bar_controller_guide.h"

#include <fmt/ranges.h>

#include <nlohmann/json.hpp>

#include "match/game_controller.h"
#include "match/skill_controller.h"

using Match = MapDataContent;

namespace {
constexpr int player = 1000, firstOpponent = 1001, secondOpponent = 1002;
}

// Takes hit points from a role that has more than `leave`.
void RoleBarControllerGuide::Strike(int id, int damage, int leave) {
	PATCHABLE(RoleBarControllerGuide::Strike, this, id, damage, leave);
	auto* other = gameController->GetRole(id);
	// The limit is compared before the hit. With damage 20 and leave 20, 40 falls to 20 and stays
	// there, but 21 still falls to 1. The default of -1 lets a role with 0 through.
	if (other && other->GetData().hp > leave) other->UpdateHp(0, other->GetData().hp - damage);
}

void RoleBarControllerGuide::SendAttack(Vec2 target) {
	PATCHABLE(RoleBarControllerGuide::SendAttack, this, target);
	MountAi attack;
	attack.rId = playerData->id;
	attack.dx = target.x;
	attack.dy = target.y;
	UseAttack(attack);
	// Without a locked target no case matches: the bolt flies, but nobody loses hit points.
	switch (playerData->lookAtId) {
		case firstOpponent:
			return Strike(firstOpponent, 20);
		case secondOpponent:
			return Strike(secondOpponent, 60);
		case player:
			return Strike(player, 20, 20);  // nobody loses a lesson
	}
}

void RoleBarControllerGuide::UseSkill() {
	PATCHABLE(RoleBarControllerGuide::UseSkill, this);
	auto& me = *playerData;
	if (isAttacking() || (me.magicSkill == Match::tornado && !me.lookAtId)) return;
	AnimAttackTrue();
	Soundplay(me.magicSkill);

	struct Lesson {
		int chapter, opponent, damage, level, lasts;
	};
	// In any other chapter the loop casts nothing, and a skill is just the animation and the
	// sound.
	constexpr Lesson lessons[] = {{GlobalVariables::Spells, firstOpponent, 100, 1, 0},
	                              {GlobalVariables::StrongerSpells, secondOpponent, 120, 3, 1000}};
	for (auto& lesson : lessons) {
		if (GlobalVariables::currentguide != lesson.chapter) continue;
		auto* opponent = gameController->GetRole(lesson.opponent);
		// Timer hides a beaten opponent. Leaving here keeps the spell from being cast at it and
		// from being taken off magicCount.
		if (lesson.opponent == secondOpponent && (!opponent || !opponent->object().isActive())) return;
		SkillData cast;
		cast.rId = me.id;
		cast.magicId = me.magicSkill;
		cast.otherId = me.lookAtId;
		cast.dx = ctrlVet.x;
		cast.dy = ctrlVet.y;
		cast.overTime = TimeUtils::GetServerTime() + lesson.lasts;
		cast.magicLv = lesson.level;
		gameController->GetSkillController().UseNromSkill(cast);
		Strike(lesson.opponent, lesson.damage);
		--me.magicCount;
	}
}

// One point a crystal at first, later what the crystal is worth. The crystals' layer takes them away as it does for the
// server.
void RoleBarControllerGuide::AddExp(int count) {
	PATCHABLE(RoleBarControllerGuide::AddExp, this, count);
	// Emptied before anything can return, or CollectExp would hand in the same crystals again on
	// its next call.
	auto taken = std::exchange(sendExpList, {});
	SoundPlay::fight_score();
	int chapter = GlobalVariables::currentguide;
	if (chapter > GlobalVariables::StrongerSpells) return;
	// In the later chapters an id without a row in coor2Dic adds no points, but is still named in
	// the message.
	if (chapter <= GlobalVariables::Walk)
		playerData->guidScore += count;
	else
		for (auto& id : taken)
			if (auto* row = GlobalConfigureTable::coor2Dic.find(std::atoi(id.c_str())))
				playerData->guidScore += row->score;
	// The ids go as one string, such as "12,15", and the score is the new total, not the gain.
	nlohmann::json message {{"crystal", fmt::format("{}", fmt::join(taken, ","))},
	                        {"score", playerData->guidScore},
	                        {"uid", SavedData::s_instance->m_user.m_uid}};
	Match::crystalList.push(message.dump());
}

void RoleBarControllerGuide::Flash() {
	PATCHABLE(RoleBarControllerGuide::Flash, this);
	// The record counts in hundredths, so this is the place 2005, 2208. PlaceAtRecord then moves
	// the object there.
	playerData->x = 200500;
	playerData->y = 220800;
	PlaceAtRecord();
	playerData->spirit = spReply = 0;
	UpdateSp();
}

void RoleBarControllerGuide::UpdateHp(int type, int hp) {
	PATCHABLE(RoleBarControllerGuide::UpdateHp, this, type, hp);
	// Death judges by playerData->hp, so the base class has to deal with the new value first.
	RoleBarController::UpdateHp(type, hp);
	Death();
}

void RoleBarControllerGuide::Death() {
	PATCHABLE(RoleBarControllerGuide::Death, this);
	// This runs at every change of hit points. The "death" flag that showDead sets keeps one death
	// from being played twice.
	if (!roleAnim || playerData->hp > 0 || GetAnim()->getBool("death")) return;
	if (playerData->uid == "2" || playerData->uid == "3") {
		Zoom(true);
		start(Timer(), "Timer");
	}
	showDead();
	ShowLevel();
}

Routine RoleBarControllerGuide::Timer() {
	PATCHABLE_ROUTINE(RoleBarControllerGuide::Timer, this);
	co_await seconds(2);
	GlobalVariables::guidefirst = true;
	Zoom(false);
	object().setActive(false);
}
