#pragma once

#include <memory>

#include "engine/canvas/widgets.h"
#include "framework/pages/ui_page.h"
#include "net/records/shop.h"
#include "tables/rows/shop_rows.h"

struct DateVal;

// One of the goods of the exchange: its price, red when it is too dear, how often it may still be had, and how many
// pieces of it the player holds.
class StoreUIExchangeItem : public Component {
public:
	void SetData(const ValExchange& row);
	void ShowTimes(int used);
	void ShowSuiPianNum(int held);
	int GetExchangeGsid() const;

	ValExchange valExchange;

private:
	void HuiXian();
	void Tapped();
	const DateVal* dateVal = nullptr;
	int numTimes = 0;  // left within the limit
	bool isPayable = true, isSoldOut = false;
};

// The exchange: five currencies that are no use elsewhere, a tab each. Its data is the tab, 0 to 4.
class StoreUIExchange : public UIPage {
public:
	StoreUIExchange();
	~StoreUIExchange() override;
	void Awake(Object& go) override;
	void Refresh() override;
	void CatchUp() override;

private:
	class Controller;
	void InitGoods(int classify);
	void ShowGoods();
	void ListBtnStatic(int classify);
	void Apply(const std::vector<PurchaseTime>& used, const std::vector<FragmentTime>& held);

	std::unique_ptr<Controller> m_controller;
	std::vector<Ref<StoreUIExchangeItem>> items;
	int classifys = 0;
	bool isFresh = false;  // the goods were just built, with what he can pay, and none has been counted yet
};
