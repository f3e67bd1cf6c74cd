/*
 * Puts three offered passive skills on three buttons and sends off the one that is tapped, then
 * closes. The click handlers are bound once, in Awake, and read the id from offers when the tap
 * comes, so ShowOncePassive can bring new offers without binding again.
 */
#include "hud/change_passive_skill.h"

#include "hud/battle.h"
#include "match/format_util.h"

void ChangePassiveSkill::Awake() {
	for (size_t i = 0; i < offers.size(); ++i) {
		Object& button = object().at(fmt::format("img_quan_0{}", i + 1));
		::onClick(button, "", [this, i] { Choose(offers[i].id); });
		offers[i].button = button.get<Button>();
	}
}

void ChangePassiveSkill::ShowOncePassive(const std::array<int, 3>& offered) {
	object().setActive(true);
	SoundPlay::fight_passive();
	for (size_t i = 0; i < offers.size(); ++i) {
		auto& [button, id] = offers[i];
		id = offered[i];
		auto* passive = GlobalConfigureTable::PassiveDic.find(id);
		// An id that PassiveDic doesn't know leaves its button disabled and skips the filling
		// below.
		button->setInteractable(passive != nullptr);
		if (!passive) continue;
		setText(button->object(), "tx_name", passive->name);
		setText(button->object(), "tx_text", passive->text);
		button->object().at<Image>("img_skill").setSprite(ABManager::LoadResSingle<Sprite>("magic", passive->icon));
	}
}

void ChangePassiveSkill::Choose(int id) {
	sendAction(FormatUtil::FormatPassiveSkill(gameOf(object()).mainData->id, id));
	object().setActive(false);
}
