// What holds a role back, and how it shows.

#include "match/buff_controller.h"
#include "match/effect_controller.h"
#include "match/game_controller.h"
#include "match/role_bar_controller.h"
#include "match/stand_with_trap.h"

using Match = MapDataContent;

bool RoleBarController::IsCanMove() const {
	PATCHABLE(RoleBarController::IsCanMove, this);
	// REPEL is not asked for here, because a pushed role does move; SpeedMove and pace treat that
	// state on their own.
	return !isIn(RoleState::FLASH) && !isIn(RoleState::FROZEN) && !isIn(RoleState::BIND);
}

bool RoleBarController::IsCanAttack() const {
	PATCHABLE(RoleBarController::IsCanAttack, this);
	// Stricter than IsCanMove: a pushed role can't attack, nor can a dead one, nor anyone while
	// isGame is off. SILENCE doesn't stop plain attacks.
	return Match::isGame && !isIn(RoleState::DIE) && !isIn(RoleState::FLASH) && !isIn(RoleState::FROZEN) &&
	       !isIn(RoleState::BIND) && !isIn(RoleState::REPEL);
}

// --- buffs ---

void RoleBarController::BufferData(const ::BufferData& buffer) {
	PATCHABLE(RoleBarController::BufferData, this, buffer);
	constexpr int cleanse = 7, heal = 11, push = 13;
	// surHold is the new total of hit points, not the amount gained, so it is passed on as it is.
	// The otherId check keeps a heal meant for another role from changing this one.
	if ((buffer.magicId == Match::waterWish || buffer.buffer == heal) && buffer.otherId == playerData->id)
		UpdateHp(0, int(buffer.surHold));
	ShowBuff(buffer.buffer, buffer.bufferLv, buffer.overTime);

	auto* magic = buffer.magicId ? Match::GetMagicEffect(buffer.magicId, buffer.bufferLv) : nullptr;
	// An empty name, "0" and "1" all count as no effect to show.
	bool isSeen = magic && !magic->victim.empty() && magic->victim != "0" && magic->victim != "1";
	if (isSeen && gameController)
		gameController->GetEffectController().SkillEffect(magic->victim, playerData->uid, buffer.magicId,
		                                                  buffer.overTime);

	if (buffer.buffer == cleanse) UnDebuffer();
	if (buffer.buffer == push) {
		// The table's number becomes map units a second: "0.3" gives 300, which pace returns while
		// the role is in REPEL. Without a row the earlier speed stays.
		if (auto* row = Match::GetBuffUpByBuff(push, buffer.bufferLv))
			speedRepel = float(std::atof(row->num.c_str())) * 1000;
		// Move uses this in place of the joystick and multiplies it by the speed, so it needs
		// length 1; a longer vector would push faster.
		vector3Re = Vec2 {buffer.dx, buffer.dy}.normalized();
	}
}

void RoleBarController::ShowBuff(int buffId, int level, int64_t time) {
	PATCHABLE(RoleBarController::ShowBuff, this, buffId, level, time);
	auto* buff = GlobalConfigureTable::buffs.find(buffId);
	auto* row = Match::GetBuffUpByBuff(buffId, level);
	// Both rows are needed: without either, the role gets neither the state nor the buff's
	// display.
	if (!buff || !row) return;
	// Only these four types change the role's state. Buffs of other types just go to
	// buffController.
	constexpr std::pair<int, int> states[] = {{BuffType::FROZEN, RoleState::FROZEN},
	                                          {BuffType::BIND, RoleState::BIND},
	                                          {BuffType::REPEL, RoleState::REPEL},
	                                          {BuffType::SILENCE, RoleState::SILENCE}};
	for (auto [type, state] : states)
		if (buff->type == type) SetRoleState(state);
	// Other roles can be silenced too, but the screen belongs to the local player.
	if (buff->type == BuffType::SILENCE && isLocal())
		if (auto* screen = gameController ? gameController->GetScreen() : nullptr) screen->NoSkill();
	buffController->AddBuff(*row, time);
}

void RoleBarController::UnDebuffer() {
	PATCHABLE(RoleBarController::UnDebuffer, this);
	buffController->Undebuffer();
	if (gameController) gameController->GetEffectController().DestroyEffect(playerData->uid);
}

void RoleBarController::DisInvincible() {
	PATCHABLE(RoleBarController::DisInvincible, this);
	playerData->invincible = 0;
	if (invincible) invincible->destroy();
}

// --- how much of it is seen ---

void RoleBarController::SyncInvisible() {
	PATCHABLE(RoleBarController::SyncInvisible, this);
	// Indexed by the invisible code: 0 and 1 show the role fully, 2 at .46, 3 not at all, 4 at .2.
	// A negative code counts as 0, and one above 4 leaves the alpha unchanged.
	constexpr float alphas[] = {1, 1, .46f, 0, .2f};
	int code = std::max(playerData->invisible, 0);
	if (code < int(std::size(alphas))) Transparent(alphas[code]);
}

void RoleBarController::Transparent(float alpha) {
	PATCHABLE(RoleBarController::Transparent, this, alpha);
	std::vector<Image*> images;
	std::vector<Text*> texts;
	object().collect(images);
	object().collect(texts);
	for (auto* image : images) image->setAlpha(alpha);
	// A text that shares its object with an image is passed over.
	for (auto* text : texts)
		if (!text->object().get<Image>()) text->setAlpha(alpha);
}

void RoleBarController::StandTrap(bool stand) {
	PATCHABLE(RoleBarController::StandTrap, this, stand);
	if (stand && isHeard()) SoundPlay::fight_trap();
	// One effect for each of the two models, and either may be missing. Both are switched, so that
	// a change of model in the trap needs no extra step.
	for (auto& effect : {standWithTrap, standWithTrapStrong}) {
		if (!effect) continue;
		if (stand)
			effect->StartEffect();
		else
			effect->StopEffect();
	}
}
