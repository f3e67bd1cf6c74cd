#pragma once

#include <memory>
#include <vector>

#include "framework/pages/ui_page.h"
#include "net/records/shop.h"
#include "tables/rows/shop_rows.h"

class GiftPanel;

// Gift packs: passes on one tab, month cards on the other. Every day that is bought is a point, and points open the
// boxes of the tea trolley beside them.
class GiftUIPage : public UIPage {
public:
	GiftUIPage();
	~GiftUIPage() override;
	void Awake(Object& go) override;
	void Refresh() override;
	void CatchUp() override;
	void GetBtnDown(const valGiftbag& pack);  // buys it
	void LingqBox(int boxId);

private:
	class Controller;
	enum Tab { Passes, MonthCards };

	void Select(Tab tab);
	void Leave();
	void ShowPacks(const RespValGifts& answer);
	void ChooseBox(const std::string& states, int points);
	void ShowBox(const valMonthCard& box, char state, int points, const std::string& next);
	void Received(const std::string& rewards, int payType, int price);

	std::unique_ptr<Controller> m_controller;
	Tab giftType = Passes;
	int boxID = 0;  // the one that can be opened
	Ref<GiftPanel> panels[2];
};
