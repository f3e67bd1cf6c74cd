/*
 * Shows the entrance to the talents, with a dot for when one can grow, and a second page for
 * skills that only sets two texts. Refresh works out the dot and the guide's pointer each time,
 * while opening the talents sets isTalent, which keeps the dot off from then on.
 */
#include "heroes/strengthen_ui_page.h"

#include "framework/framework.h"
#include "widgets/home_guide.h"
#include "widgets/own_player.h"
#include "widgets/talents.h"

namespace {
constexpr std::string_view newTalents = "option/btn_01/xiaoaohongdian";
}  // namespace

StrengthenUIPage::StrengthenUIPage() : UIPage(UIType::Normal, UIMode::HideOther, UICollider::None) {
	uiPath = "NoHotFix/privateRes/prefabs/StrengthenUI/StrengthenUIPage";
}

void StrengthenUIPage::Awake(Object& go) {
	static constexpr Label labels[] = {{"StrengthenUIPage_dh_center/text", "AwakenUIMain_qiangHua"},
	                                   {"option/btn_01/text", "NormalRoot_tianFu"},
	                                   {"option/btn_02/text", "StrengthenUIPage_duanZao"},
	                                   {"option/btn_03/text", "StrengthenUIPage_lianJin"}};
	fillLabels(go, labels);
	onClick("option/btn_01/img", this, &StrengthenUIPage::OpenTalents);
	// Both take taps but do nothing yet.
	for (auto soon : {"option/btn_02/img", "option/btn_03/img"}) onClick(soon, [] {});
	onClick("btn_close", [this] { ClosePage(this); });
}

void StrengthenUIPage::Refresh() {
	at(newTalents).setActive(!OwnPlayer::user().isTalent && canGrowTalent());
	auto* guide = HomeGuide::during(HomeGuide::Strength, *gameObject);
	// Outside the guide's Strength stage there is nothing to point at.
	if (!guide) return;
	guide->PointAt(at("option/btn_01/img"), {.arrow = false});
}

void StrengthenUIPage::OpenTalents() {
	OwnPlayer::user().isTalent = true;
	at(newTalents).setActive(false);
	ShowPage("DowerUIPage");
}

UISkillPage::UISkillPage() : UIPage(UIType::Normal, UIMode::HideOther, UICollider::None) {
	uiPath = "Prefab/UI/UISkillPage";
}

void UISkillPage::Awake(Object& go) {
	showObj1 = go.at("tx1");
	showObj2 = go.at("tx2");
	onClick("tx2", this, &UISkillPage::OnClickUpgrade);
	setText("tx1", "1");
	setText("tx2/Text", "2");
}

Routine UISkillPage::Timer() {
	// Has no end of its own and waits before refreshing, so the first refresh comes a second after
	// the start.
	for (;;) {
		co_await seconds(1);
		Refresh();
	}
}
