#pragma once

#include <memory>
#include <vector>

#include "engine/canvas/widgets.h"
#include "framework/pages/ui_page.h"
#include "framework/resources/ab_manager.h"
#include "widgets/ui_reward_item.h"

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

	void DisPlay(const std::vector<ValReward>& l_val);
	void CreateItem(int count, const ValReward& val, Vec2 vec3);  // at that place: there are few
	void CreateItem(int count, const ValReward& val);			  // in the list
	void Add(Object& entry, int count, const ValReward& val);
	void SetLight();
	Routine IsShow();
	void Tapped();

	Ref<Object> itmeObj1, itmeObj2;	 // what entries are copied from: at places of their own, in the list
	std::vector<Ref<UIRewardItem>> Items;
	int num = 0;		  // of the latest display
	bool isShow = false;  // it may be closed
	ABManager::BundlePtr magicwand;
	Ref<Button> CloseBtn;
	std::unique_ptr<Controller> m_controller;
};
