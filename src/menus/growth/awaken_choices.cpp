/*
 * Fills the two panels on which a player picks one of three, and the two animation hooks that go
 * with meditation. Both panels receive their list through Show, keep the options in fixed places
 * and report the position tapped through chosen, so whoever opened the panel must remember what
 * was offered. The bonus panel stays until somebody destroys it, while the meditation panel
 * destroys itself once a skill is taken.
 */
#include "growth/awaken_choices.h"

namespace {

constexpr int options = 3;

// Options count from 0 but the objects from 1: option 0 is awaken_dh_xuanze_01.
Object& optionOf(const Object& panel, int option) {
	return panel.at(fmt::format("awaken_dh_xuanze_0{}", option + 1));
}
// Any number outside 0 to 2, such as -1, clears all marks.
void mark(const Object& panel, int chosen) {
	for (int i = 0; i < options; ++i) optionOf(panel, i).at("mark").setActive(i == chosen);
}

}  // namespace

// --- bonuses ---

void BonusChoice::Awake() {
	setText(object(), "awaken_text_xuanze", textOf("AwakenUIDrop2_dianJi"));
	setText(object(), "awaken_text_fangqi/text", textOf("AwakenUIDrop_fangQi"));
	onClick(object(), "awaken_text_fangqi", [this] { object().destroy(); });
	for (int i = 0; i < options; ++i) onClick(optionOf(object(), i), "awaken_tu_icon", [this, i] { Choose(i); });
}

void BonusChoice::Show(const std::vector<HeroBonus>& bonuses) {
	for (int i = 0; i < options; ++i) {
		Object& option = optionOf(object(), i);
		option.setActive(size_t(i) < bonuses.size());
		if (size_t(i) >= bonuses.size()) continue;
		auto& bonus = bonuses[size_t(i)];
		option.at<Image>("awaken_tu_icon/icon").setSprite(ResourceMgr::Instance().Load<Sprite>(bonus.icon()));
		setText(option, "awaken_text_icon", bonus.words());
	}
}

void BonusChoice::SetWaiting(bool on) {
	for (int i = 0; i < options; ++i) optionOf(object(), i).at<Button>("awaken_tu_icon").setInteractable(!on);
	// Unlocking also takes the mark away, so a refused choice no longer looks taken.
	if (!on) mark(object(), -1);
}

void BonusChoice::Choose(int option) {
	SoundPlay::awaken_meditationSkills();
	mark(object(), option);
	chosen.fire(option);
}

// --- meditation ---

void MeditationChoice::Awake() {
	setText(object(), "Text", textOf("AwakenUIPage_ercixuanz"));
	onClick(object(), "return_btn", [this] { object().destroy(); });
	for (int i = 0; i < options; ++i) onClick(optionOf(object(), i), "awaken_tu_icon", [this, i] { Tap(i); });
}

void MeditationChoice::Show(const std::vector<int>& offered) {
	skills = offered;
	for (int i = 0; i < options; ++i) {
		Object& option = optionOf(object(), i);
		// Unknown skills hide their option instead of moving the others up, so an option stays the
		// index into skills.
		auto* skill = size_t(i) < skills.size() ? GlobalConfigureTable::MediDic.find(skills[size_t(i)]) : nullptr;
		option.setActive(skill != nullptr);
		if (!skill) continue;
		option.at<Image>("awaken_tu_icon/icon").setSprite(ABManager::LoadResSingle<Sprite>("rewards", skill->icon));
		setText(option, "awaken_text_icon", skill->name);
	}
}

void MeditationChoice::Tap(int option) {
	SoundPlay::awaken_meditationSkills();
	mark(object(), option);
	// Taps on 0, 1, 1 take option 1; taps on 0, 1, 0 take nothing, as each differs from the one
	// before.
	if (std::exchange(told, option) == option) {
		chosen.fire(option);
		return object().destroy();
	}
	if (auto* skill = GlobalConfigureTable::MediDic.find(skills[size_t(option)]))
		setText(object(), "awaken_text_xuanze", skill->text2);
	object().at("Text").setActive(true);
}

void LoadPanel::Load() {
	PATCHABLE(LoadPanel::Load, this);
	// OfferSkills has left this panel inactive under the same parent; it must be woken before this
	// object goes.
	if (Object* skills = object().parent()->find("AwakenUIDrop(Clone)")) skills->setActive(true);
	object().destroy();
}

void assist2::AS2() {
	PATCHABLE(assist2::AS2, this);
	ResourceMgr::Instance().CreateGameObject("NoHotFix/privateRes/prefabs/AwakenUI/gui_dh_shengguang",
	                                         *object().parent());
	object().setActive(false);
}
