/*
 * Loads effect templates by name, keeps them for the match and hangs clones that follow a player
 * under its own object. Awake fills the cache from the skill and buff tables, so that SkillEffect
 * and other callers of GetEffect seldom load during play. DestroyEffect needs no list of its own:
 * it searches the children for the player's uid.
 */
#include "match/effect_controller.h"

#include "match/game_controller.h"
#include "match/skill_follow_controller.h"

void EffectController::Awake() {
	PATCHABLE(EffectController::Awake, this);
	gameController = object().getInParents<GameController>();
	// Nobody waits for them in the middle of a fight.
	for (auto& magic : GlobalConfigureTable::magicEffects) GetEffect(magic.victim);
	for (auto& buff : GlobalConfigureTable::buffUps) GetEffect(buff.buff_effect);
}

const Object* EffectController::GetEffect(const std::string& name) {
	PATCHABLE(EffectController::GetEffect, this, name);
	// These names stand for no effect and reach neither the bundle nor the cache.
	if (name.empty() || name == "0" || name == "1") return nullptr;
	auto [at, isNew] = effectSkin.try_emplace(name);
	// A failed load stays in the map as an empty entry, so the same name isn't looked for again.
	if (isNew) at->second = ABManager::LoadResSingle<Template>("skills", name);
	return at->second ? at->second->root.get() : nullptr;
}

void EffectController::SkillEffect(const std::string& magicEffect, const std::string& uid, int magicId, int64_t time) {
	PATCHABLE(EffectController::SkillEffect, this, magicEffect, uid, magicId, time);
	auto* effect = GetEffect(magicEffect);
	if (!effect) return;
	instantiate(*effect, &object()).add<SkillFollowController>().SetUid(*gameController, uid, magicId, time);
}

void EffectController::DestroyEffect(const std::string& uid) {
	PATCHABLE(EffectController::DestroyEffect, this, uid);
	for (auto* child : object().children())
		if (auto* effect = child->get<SkillFollowController>(); effect && effect->GetUid() == uid) child->destroy();
}
