#pragma once

#include <map>
#include <memory>

#include "framework/pages/ui_page.h"
#include "shop/store_ui_item.h"

// The shop: magic stones, coins, what is recommended, and outfits. Its data is the tab, 0 to 3; without any it opens
// where the player last was. A tap buys; outfits are tried on first.
class StoreUIPage : public UIPage {
public:
	StoreUIPage();
	~StoreUIPage() override;
	void Awake(Object& go) override;
	void Refresh() override;
	void CatchUp() override;
	void Helps();
	void Purchase(const ValStore& goods);

private:
	class Controller;
	enum Tab { Stones, Coins, Recommended, Outfits, tabCount };

	void Choose(int tab);
	void StyleChange(int tab);
	void ShowCurrency();
	void ShowItem(const Object& page, int slot, int currency);
	void Add(int slot);
	void InitShop();
	void Tapped(const ValStore& goods);
	void Bought(const ValStore& goods, int count);
	void ShowCounts();
	void ChangeTransWz();

	std::unique_ptr<Controller> m_controller;
	int SelectNum = Coins;
	std::map<int, int> countInfo;  // how often the player has bought what, by the goods' sid
	std::vector<Ref<StoreUIItem>> shelf;
	int slotCurrency[5] = {};  // by the number of the slot in the header
	Ref<Object> confirmMain;   // where an outfit is tried on
	Color colorA, colorB;      // of a tab's words: chosen, or not
};
