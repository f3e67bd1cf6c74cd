/*
 * Keeps three slots, each with a button, a lock and a passive that may still be missing. SetData
 * sets locks moving by level, Fill puts a passive in and opens its lock, and a tap shows the text
 * for three seconds.
 */
#include "hud/self_passive_skill.h"

#include "hud/battle.h"

void SelfPassiveSkill::Awake() {
	for (auto& slot : slots) {
		slot.button = object().at(fmt::format("lvl{}'s_skills", slot.level));
		slot.lock = slot.button->at<Animator>("Upgrading_Passive_Suo");
		slot.lock->setEnabled(false);
		::onClick(*slot.button, "", [this, &slot] {
			if (slot.passive) ShowMsg(*slot.passive);
		});
	}
	object().at("view").setActive(false);
}

void SelfPassiveSkill::SetData(int level) {
	// Level 5 starts the locks for 3 and 5. One already running is left alone.
	for (auto& slot : slots)
		if (level >= slot.level && !slot.lock->isEnabled()) slot.lock->setEnabled(true);
}

void SelfPassiveSkill::Fill(size_t place, int id) {
	auto& slot = slots[place];
	auto* passive = GlobalConfigureTable::PassiveDic.find(id);
	if (!passive) return;
	slot.passive = passive;
	// Filling doesn't look at the level, so the lock may still be disabled here.
	slot.lock->setEnabled(true);
	slot.lock->setBool("open", true);
	auto& picture = slot.button->at<Image>("skill");
	picture.setSprite(ABManager::LoadResSingle<Sprite>("magic", passive->icon));
	picture.object().setActive(true);
	object().at("view").setActive(false);
}

void SelfPassiveSkill::FillNext(int id) {
	// With all places taken, the id is dropped.
	for (size_t place = 0; place < places; ++place)
		if (!isFilled(place)) return Fill(place, id);
}

void SelfPassiveSkill::ShowMsg(const ValPassive& passive) {
	object().at("view").setActive(true);
	setText(object(), "view/text", passive.name + ": " + passive.text);
	// Without this, an earlier tap's routine would close the new text before its three seconds are
	// up.
	stopRoutine("ViewText");
	start(ViewText(), "ViewText");
}

Routine SelfPassiveSkill::ViewText() {
	co_await seconds(3);
	object().at("view").setActive(false);
}
