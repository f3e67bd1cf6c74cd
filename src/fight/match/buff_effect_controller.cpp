/*
 * Hangs effect objects under a role and takes them away again. Buff effects sit in a map by row id
 * from ShowBuffEffect until HideBuffEffect. Skill effects sit in a list with an end in server
 * time, which FixedUpdate checks in each physics step. Both kinds come from Load, which clones a
 * template that the match's effect controller supplies. Awake has to find the role's controller
 * first, as Load and the freezing code go through it.
 */
#include "match/buff_effect_controller.h"

#include "match/buff_ending_controller.h"
#include "match/effect_controller.h"
#include "match/game_controller.h"
#include "match/role_bar_controller.h"

void BuffEffectController::Awake() {
	PATCHABLE(BuffEffectController::Awake, this);
	roleBarController = object().getInParents<RoleBarController>();
}

Object* BuffEffectController::Load(const std::string& name) {
	PATCHABLE(BuffEffectController::Load, this, name);
	auto* effect = roleBarController->GetGameController().GetEffectController().GetEffect(name);
	return effect ? &instantiate(*effect, &object()) : nullptr;
}

// --- buffs ---

void BuffEffectController::ShowBuffEffect(const ValBuffUp& row) {
	PATCHABLE(BuffEffectController::ShowBuffEffect, this, row);
	auto& shown = buffUpIdDict[row.id];
	// When Load found nothing, the entry stays empty: a later report tries again, and a frozen
	// role isn't hidden behind ice that isn't there.
	if (shown) return;
	shown = Load(row.buff_effect);
	// Whoever is frozen stands inside the ice.
	if (shown && row.buffType == BuffType::FROZEN && roleBarController->GetData().hp > 0) roleBarController->RoleHide();
}

void BuffEffectController::HideBuffEffect(const ValBuffUp& row) {
	PATCHABLE(BuffEffectController::HideBuffEffect, this, row);
	// The entry is emptied first, so hiding the same row twice ends at the next line and a later
	// ShowBuffEffect loads afresh.
	auto shown = std::exchange(buffUpIdDict[row.id], nullptr);
	if (!shown) return;
	if (row.buffType == BuffType::FROZEN) roleBarController->ShowRole();
	if (row.end == 1 && shown->get<Animator>())
		shown->add<BuffEndingController>();
	else
		shown->destroy();
}

// --- skills ---

void BuffEffectController::LoadSkillEffect(int skillID, int skillLev, const ValMagic& magic,
                                           const ValMagicEffect& effect) {
	PATCHABLE(BuffEffectController::LoadSkillEffect, this, skillID, skillLev, magic, effect);
	constexpr int storm = 10, lastsByLevel = 2;
	if (skillID == storm && roleBarController->isHeard()) SoundPlay::skill_paralysis();
	auto* level = MapDataContent::GetMagicUpByLevel(skillID, skillLev);
	// A level row's num replaces the skill's speed as the duration: at server time 1000 a num of
	// 300 gives 1300. Without a level row, speed counts even for this up_type.
	int64_t until = TimeUtils::GetServerTime() + (magic.up_type == lastsByLevel && level ? level->num : magic.speed);

	for (auto& known : list)
		if (known.magicid == skillID) {
			known.endTime = until;
			return;
		}
	if (auto* shown = Load(effect.injurer)) list.push_back({skillID, *shown, until});
}

void BuffEffectController::FixedUpdate() {
	PATCHABLE(BuffEffectController::FixedUpdate, this);
	if (list.empty()) return;
	auto over = std::find_if(list.begin(), list.end(),
	                         [now = TimeUtils::GetServerTime()](auto& effect) { return effect.endTime <= now; });
	// One effect goes per step. Of two that run out together, the second goes in the next step.
	if (over == list.end()) return;
	if (over->object) over->object->destroy();
	list.erase(over);
}
