/*
 * Turns the page data into rewards, gives them to RewardReveal to show, and then asks the server
 * for the user's state, which PlayerRefresh::Take stores. Awake must have found the reveal before
 * Refresh can use it. Closing goes through Hide, which fires the signal while the object still
 * exists.
 */
#include "widgets/public_ui_reward_page.h"

#include "engine/core/patch.h"
#include "framework/state/global_variables.h"
#include "framework/utils/text.h"
#include "framework/utils/utils.h"
#include "net/page_controller.h"
#include "net/records/player.h"
#include "widgets/own_player.h"
#include "widgets/player_refresh.h"
#include "widgets/reward_text.h"

// The balances that come back are the player's, whether the pop-up is still there or not.
class PublicUIRewardPage::Controller : public PageController<PublicUIRewardPage> {
public:
	using PageController::PageController;

	// Asks for the user part. A refusal is passed to an empty handler, so the old balances simply
	// stay.
	void reqThirdGetData() {
		PATCHABLE(PublicUIRewardPage::Controller::reqThirdGetData, this);
		request("/getdata", ReqThirdGetData {.user = 1}, &Controller::OnData).onRefused([](int) {});
	}

private:
	Object* pageObject() const override { return nullptr; }

	void OnData(const RespThirdGetData& answer) {
		PATCHABLE(PublicUIRewardPage::Controller::OnData, this, answer);
		PlayerRefresh::Take(answer);
	}
};

PublicUIRewardPage::PublicUIRewardPage()
    : UIPage(UIType::PopUp, UIMode::DoNothing, UICollider::WithBg), m_controller(std::make_unique<Controller>(this)) {
	uiPath = "NoHotFix/publicRes/prefabs/PublicUI/PublicUIRewardPage";
	PATCHABLE_CONSTRUCTOR(PublicUIRewardPage);
}

PublicUIRewardPage::~PublicUIRewardPage() = default;

void PublicUIRewardPage::Awake(Object& go) {
	PATCHABLE(PublicUIRewardPage::Awake, this, go);
	magicwand = ABManager::LoadAB("magicwand");
	reveal = go.getOrAdd<RewardReveal>();
	CloseBtn = at("collider").getOrAdd<Button>();
	CloseBtn->onClick(this, &PublicUIRewardPage::Tapped);
}

void PublicUIRewardPage::Refresh() {
	PATCHABLE(PublicUIRewardPage::Refresh, this);
	std::string text = data().text();
	auto rewards = readRewards(text);
	// "[]" is a proper list without rewards and goes on to the reveal. Another text that yields
	// nothing, even an empty one, ends in the warning.
	if (rewards.empty() && trimmed(text) != "[]") {
		logWarning("rewards that can't be read: \"{}\"", text);
		// When the page was opened again, earlier rewards are still on it, so it stays; with
		// nothing to show it closes at once.
		if (reveal->items().empty()) Hide();
		return;
	}
	// Copies each Reward as its ValReward base, so need, most and type don't reach the reveal.
	reveal->Show({rewards.begin(), rewards.end()});
	m_controller->reqThirdGetData();
}

void PublicUIRewardPage::Tapped() {
	PATCHABLE(PublicUIRewardPage::Tapped, this);
	// A tap before the reveal is over does nothing, unless isEmail is set.
	if (reveal->isOver() || GlobalVariables::isEmail) Hide();
}

void PublicUIRewardPage::Hide() {
	PATCHABLE(PublicUIRewardPage::Hide, this);
	// Without an object nothing is left to close, and closing doesn't fire.
	if (!gameObject) return;
	closing.fire();
	gameObject->destroy();
}
