/*
 * Shows which spell the player holds, its level and the share of casts left. Awake() has to come
 * first, as it finds the images that Draw() uses. UpdateMagicInfo() compares new data with the
 * three values kept by the last Draw() and redraws only when one differs.
 */
#include "hud/btn_skill_controller.h"

#include "hud/battle.h"

void BtnSkillController::Awake() {
	PATCHABLE(BtnSkillController::Awake, this);
	noskill = object().at("img_noskill");
	skill = object().at<Image>("img_skill");
	level = object().at("ima_level");
	skillLevelImg = level->at<Image>("text_level");
	for (size_t i = 0; i < powers.size(); ++i) powers[i] = object().at<Image>(fmt::format("img_power_0{}", i + 1));
	Draw({});
}

void BtnSkillController::UpdateMagicInfo(const PlayerData& playerData) {
	PATCHABLE(BtnSkillController::UpdateMagicInfo, this, playerData);
	// Comes before Draw(), which overwrites magicLev. A change from level 1 to 2 sounds, a change
	// to 1 is silent.
	if (playerData.magicLev != magicLev && playerData.magicLev != 1) SoundPlay::fight_skillUp();
	if (std::tie(playerData.magicCount, playerData.magicLev, playerData.magicSkill) !=
	    std::tie(magicCount, magicLev, magicSkill))
		Draw(playerData);
}

// How often a spell can be cast after it has been picked up; one kind of pet carries a spare.
static int capacityOf(const PlayerData& player) {
	constexpr int carrier = 3;
	auto* magic = GlobalConfigureTable::magics.find(player.magicSkill);
	auto* pet = player.pet ? GlobalConfigureTable::GetPetInfo(player.pet) : nullptr;
	// A spell with 2 casts and such a pet give 3. An unknown spell counts as 0, which is why
	// Draw() divides by at least 1.
	return (magic ? magic->count : 0) + (pet && pet->type == carrier);
}

void BtnSkillController::Draw(const PlayerData& playerData) {
	PATCHABLE(BtnSkillController::Draw, this, playerData);
	magicCount = playerData.magicCount;
	magicLev = playerData.magicLev;
	magicSkill = playerData.magicSkill;
	bool isHeld = magicCount > 0;
	noskill->setActive(!isHeld);
	skill->object().setActive(isHeld);
	level->setActive(isHeld);
	for (int i = 0; i < int(powers.size()); ++i) powers[i]->object().setActive(isHeld && magicLev == i + 1);
	if (!isHeld) return;

	constexpr std::string_view digits[] {"one", "two", "three"};
	// Any level but 2 and 3 shows "one", so the index stays inside the array.
	auto digit = digits[magicLev == 2 || magicLev == 3 ? magicLev - 1 : 0];
	skillLevelImg->setSprite(ABManager::LoadResSingle<Sprite>("dh", fmt::format("fight_text_{}", digit)));
	// With 1 cast left of 3 the bar is a third full; a count above the capacity is capped at a
	// full bar.
	float part = float(magicCount) / float(std::max(capacityOf(playerData), 1));
	if (magicLev >= 1 && magicLev <= int(powers.size())) powers[magicLev - 1]->setFillAmount(std::min(part, 1.f));
	if (auto* altar = MapDataContent::GetMagicCaltarByMagic(magicSkill))
		skill->setSprite(ABManager::LoadResSingle<Sprite>("magic", altar->button));
}
