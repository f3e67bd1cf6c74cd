// Hits, death and revival, as the server decides them.

#include "match/game_controller.h"
#include "match/role_bar_controller.h"

using Match = MapDataContent;

void RoleBarController::HurtData(const ::HurtData& hurt) {
	PATCHABLE(RoleBarController::HurtData, this, hurt);
	PlayAntor();
	UpdateHp(0, int(hurt.surHold));
}

void RoleBarController::PlayAntor() {
	PATCHABLE(RoleBarController::PlayAntor, this);
	if (auto* anim = GetAnim(); anim && !isAttacking() && !isIn(RoleState::DIE)) anim->setTrigger("hit");
}

void RoleBarController::showDead() {
	auto* anim = GetAnim();
	if (!anim) return;
	anim->resetTrigger("hit");
	anim->setBool("attack", false);
	anim->setBool("move", false);
	anim->setBool("death", true);
}

// The voices of the heroes, by whose clothes a mage wears.
static void sigh(int skin) {
	constexpr int women[] = {2, 3, 5, 7, 9, 10, 11};
	auto* clothes = GlobalConfigureTable::collectDic.find(skin);
	if (clothes && std::ranges::count(women, clothes->rel))
		SoundPlay::deadWoman();
	else
		SoundPlay::deadMan();
}

// No hit points alone kill nobody: the server says who is dead.
void RoleBarController::Death() {
	PATCHABLE(RoleBarController::Death, this);
	if (!roleAnim) return;
	if (!isIn(RoleState::DIE) && isHeard()) sigh(playerData->skin);
	if (isIn(RoleState::FROZEN)) UnDebuffer();
	showDead();
	// After a gap in the connection, what it did in its next life may be waiting behind that.
	if (auto moves = Match::moveList.find(playerData->id); moves != Match::moveList.end())
		moves->second.forgetBefore(Match::newsNumber);
	if (auto moves = Match::aiList.find(playerData->id); moves != Match::aiList.end())
		moves->second.forgetBefore(Match::newsNumber);
	ShowLevel();
	SetRoleState(RoleState::DIE);
}

void RoleBarController::Revive(const MoveData& data) {
	PATCHABLE(RoleBarController::Revive, this, data);
	auto& me = *playerData;
	me.x = int(data.mx);
	me.y = int(data.my);
	me.v = speed;
	me.dx = me.dy = 0;
	PlaceAtRecord();
	me.spirit = me.maxSpirit;
	UpdateHp(1, me.maxHp);
	UpdateSp();
	if (me.uid == Match::strongUid)
		SetStrong();
	else
		ShowModel(false);
	if (auto* anim = GetAnim()) anim->setBool("death", false);
	if (isLocal()) {
		Match::comboNum = 0;
		if (auto* screen = gameController ? gameController->GetScreen() : nullptr) screen->Revive();
	}
	for (int state : {RoleState::DIE, RoleState::FLASH, RoleState::FROZEN, RoleState::BIND, RoleState::SILENCE})
		RemoveRoleState(state);
	UnDebuffer();
}

void RoleBarController::PlaceAtRecord() {
	Vec2 place {playerData->GetX(), playerData->GetY()};
	object().setLocalPosition(place);
	playerData->mx = place.x;
	playerData->my = place.y;
}
