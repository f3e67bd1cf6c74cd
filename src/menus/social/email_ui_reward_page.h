#pragma once

#include "engine/canvas/widgets.h"
#include "framework/pages/ui_page.h"
#include "framework/resources/ab_manager.h"
#include "widgets/reward_reveal.h"

// Everything that came out of the mailbox or a star box, one thing every tenth of a second. Its data are the rewards in
// any form that readRewards knows; a list as servers send it may be followed by ";" and who opened the page: 1 is a
// star box, whose points fly to their bar when this closes.
class EmailUIRewardPage : public UIPage {
public:
	EmailUIRewardPage();
	void Awake(Object& go) override;
	void Refresh() override;
	void Hide() override;

private:
	enum Type { Other, StarBox };
	void Tapped();

	int type = Other;
	Ref<RewardReveal> reveal;
	ABManager::BundlePtr magicwand;
};
