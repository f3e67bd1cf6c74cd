#pragma once

#include <memory>

#include "framework/controls/countdown.h"
#include "framework/pages/ui_page.h"
#include "tables/rows/shop_rows.h"

// The lucky bags that are on offer for a while, each with what is in it and the time left.
class LuckGift : public UIPage {
public:
	LuckGift();
	~LuckGift() override;
	void Awake(Object& go) override;
	void Refresh() override;
	void CatchUp() override;
	void Rewards(const valLuckyBag& bag);
	void ShowEmpty();  // or not, if there is a bag left

private:
	class Controller;
	void ShowBags(const std::string& offers);
	std::unique_ptr<Controller> m_controller;
};

// One of them.
class LuckGiftItem : public Component {
public:
	void SetDate(const valLuckyBag& bag, Milliseconds left, LuckGift& page);

private:
	void GetReward();
	valLuckyBag bag;
	Ref<LuckGift> luckGift;
};

// A bag that comes to the player, one after the other when the lobby opens. Its data is the bag and the milliseconds
// left: "2;86400000". Ticked, it stays away for the day.
class PushGift : public UIPage {
public:
	PushGift();
	~PushGift() override;
	void Awake(Object& go) override;
	void Refresh() override;
	void Hide() override;

private:
	class Controller;
	void Buy();
	void Back();
	void ShowNext();
	std::unique_ptr<Controller> m_controller;
	int giftID = 0;
	uint64_t closing = 0;  // the delayed close after buying
};
