/*
 * Reveals a set of rewards and closes on a tap once the reveal is over. Refresh parts the page's
 * data into the rewards and the number of who opened it. Hide destroys the page's object and,
 * after a star box, moves the guide on and starts the animation of the points.
 */
#include "social/email_ui_reward_page.h"

#include "engine/core/patch.h"
#include "framework/framework.h"
#include "framework/utils/text.h"
#include "widgets/home_guide.h"
#include "widgets/reward_text.h"

EmailUIRewardPage::EmailUIRewardPage() : UIPage(UIType::PopUp, UIMode::DoNothing, UICollider::WithBg) {
	uiPath = "NoHotFix/publicRes/prefabs/PublicUI/PublicUIRewardPage2";
	PATCHABLE_CONSTRUCTOR(EmailUIRewardPage);
}

void EmailUIRewardPage::Awake(Object& go) {
	PATCHABLE(EmailUIRewardPage::Awake, this, go);
	magicwand = ABManager::LoadAB("magicwand");
	reveal = go.getOrAdd<RewardReveal>();
	at("collider").getOrAdd<Button>().onClick(this, &EmailUIRewardPage::Tapped);
}

void EmailUIRewardPage::Refresh() {
	PATCHABLE(EmailUIRewardPage::Refresh, this);
	std::string text = data().text();
	type = Other;
	// For "[...];1" the rest after the last "]" is ";1", which splits into an empty part and "1",
	// so part 1 is the opener. The text is then cut after the "]", leaving the bare list for
	// readRewards.
	if (size_t end = text.rfind(']'); text.starts_with('[') && end != text.npos) {
		auto after = splitText(std::string_view(text).substr(end + 1), ';');
		if (after.size() > 1) type = parseInt(after[1]).value_or(Other);
		text.resize(end + 1);
	}
	auto rewards = readRewards(text);
	for (auto& reward : rewards) reward.m_type = reward.type;
	reveal->Show({rewards.begin(), rewards.end()});
}

void EmailUIRewardPage::Tapped() {
	PATCHABLE(EmailUIRewardPage::Tapped, this);
	if (reveal->isOver()) Hide();
}

void EmailUIRewardPage::Hide() {
	PATCHABLE(EmailUIRewardPage::Hide, this);
	// The object is destroyed below, so a second call has to end here.
	if (!gameObject || gameObject->isDestroyed()) return;
	// Fetched before the page's object is destroyed, since the way up leads through it. The canvas
	// itself remains and is searched again afterwards.
	Object& canvas = *gameObject->parent()->parent();
	Object* home = canvas.find("Home");
	auto* guide = home ? home->get<HomeGuide>() : nullptr;
	if (guide && GlobalVariables::guide == HomeGuide::StarBoxes && type == StarBox) guide->NextStep();
	UIPage::Hide();
	gameObject->destroy();
	Object* points = canvas.find("Home/AstrologyUIMain(Clone)/horoscopeUIReword");
	if (type == StarBox && points) callMethod(*points, "AstrogyReward.Showanimation");
}
