#pragma once

#include <memory>

#include "engine/canvas/widgets.h"
#include "framework/pages/ui_page.h"
#include "framework/resources/ab_manager.h"
#include "widgets/reward_reveal.h"

// Shows what the player just got, one thing after the other, and fetches the new balances. Its data are the rewards in
// any form that readRewards knows:
//
//	UIPage::ShowPage<PublicUIRewardPage>(answer.Receives);
//
// Once all have appeared a tap anywhere closes it. Opened again while it is open, it adds to what it shows.
class PublicUIRewardPage : public UIPage {
public:
	PublicUIRewardPage();
	~PublicUIRewardPage() override;

	// Whenever it closes, before its object goes: star boxes may be opened again, a guide goes on.
	static inline Signal<> closing;

	void Awake(Object& go) override;
	void Refresh() override;
	void Hide() override;

private:
	class Controller;

	void Tapped();

	Ref<RewardReveal> reveal;
	ABManager::BundlePtr magicwand;
	Ref<Button> CloseBtn;
	std::unique_ptr<Controller> m_controller;
};
