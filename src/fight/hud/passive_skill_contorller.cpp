/*
 * Links the server's messages about passive skills to the offer panel and the row of chosen ones.
 * Each frame passes on the level, takes at most one message, restores earlier choices if there are
 * some, and closes an offer that has come too late. Choices that change values on this side also
 * go through PassiveEffect, which writes them to MapDataContent.
 */
#include "hud/passive_skill_contorller.h"

#include "hud/battle.h"
#include "hud/change_passive_skill.h"
#include "hud/self_passive_skill.h"
#include "match/role_bar_controller.h"

void PassiveSkillContorller::Awake() {
	PATCHABLE(PassiveSkillContorller::Awake, this);
	changePassiveSkill = object().at("Upgrading_Passive_Skills").add<ChangePassiveSkill>();
	selfPassiveSkill = object().at("viewban").add<SelfPassiveSkill>();
	changePassiveSkill->object().setActive(false);
}

void PassiveSkillContorller::Update() {
	auto& player = gameOf(object()).mainData;
	if (!player) return;
	selfPassiveSkill->SetData(player->level);
	TakeNews();
	Restore();
	// Must follow TakeNews, so that an offer opened in this very frame is closed again as well.
	if (isTooLate()) changePassiveSkill->object().setActive(false);
}

void PassiveSkillContorller::TakeNews() {
	PATCHABLE(PassiveSkillContorller::TakeNews, this);
	if (MapDataContent::passiveList.empty()) return;
	auto news = MapDataContent::passiveList.take();
	// A confirmed choice wins over an offer in the same message. An offer needs just one id that
	// isn't 0.
	if (news.passiveSkillOK) {
		changePassiveSkill->object().setActive(false);  // the offer may have come twice
		selfPassiveSkill->FillNext(news.passiveSkillOK);
		PassiveEffect(news.passiveSkillOK);
	} else if (news.passiveSkill1 || news.passiveSkill2 || news.passiveSkill3)
		changePassiveSkill->ShowOncePassive({news.passiveSkill1, news.passiveSkill2, news.passiveSkill3});
}

// Once, for a player who comes back into a running match.
void PassiveSkillContorller::Restore() {
	PATCHABLE(PassiveSkillContorller::Restore, this);
	auto& known = gameOf(object()).mainData->passiveSkill;
	if (isHave || known.empty() || !known[0]) return;
	// Set before the effects are applied: Magnet and FlashDistance add up, so a second pass would
	// count them twice.
	isHave = true;
	for (size_t place = 0; place < std::min(known.size(), SelfPassiveSkill::places); ++place) {
		// Empty places are skipped but keep their index, so {7, 0, 9} fills the first and third.
		if (!known[place]) continue;
		selfPassiveSkill->Fill(place, known[place]);
		PassiveEffect(known[place]);
	}
}

// What the server doesn't do by itself.
void PassiveSkillContorller::PassiveEffect(int id) {
	PATCHABLE(PassiveSkillContorller::PassiveEffect, this, id);
	enum Effect { PaintCost = 9, FlashDistance, Magnet = 12 };
	auto* passive = GlobalConfigureTable::PassiveDic.find(id);
	if (!passive) return;
	int value = std::atoi(passive->num.c_str());
	switch (passive->type) {
		case Magnet:
			MapDataContent::realMagnetRang += value;
			break;
		case FlashDistance:
			MapDataContent::flashDist += float(value);
			break;
		case PaintCost:
			MapDataContent::paintCost = value;
			break;
	}
}

// Whoever dies with the second choice made and the third still far has nothing to choose.
bool PassiveSkillContorller::isTooLate() const {
	constexpr int lastLevel = 8;
	auto& player = *gameOf(object()).mainData;
	return selfPassiveSkill->isFilled(1) && !selfPassiveSkill->isFilled(2) && player.level < lastLevel &&
	       std::ranges::count(player.state, RoleState::DIE);
}
