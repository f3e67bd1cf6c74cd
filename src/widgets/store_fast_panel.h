#pragma once

#include <functional>
#include <memory>

#include "engine/canvas/widgets.h"
#include "framework/pages/ui_page.h"
#include "tables/rows/shop_rows.h"

// Sells one thing that the page at hand is short of, in any number that the player can pay: rank protection before a
// duel, tarot cards for quests, star boxes.
class StoreFastPanel : public Component {
public:
	// Shows a row of the table of quick sales over everything else. `ended` is told whatever comes of it, bought or not.
	static void Offer(int row, Delegate<> ended, int quantity = 1);

	void SetDate(int row, Delegate<> ended, int quantity);

private:
	class Controller;
	friend class Controller;
	void Awake() override;
	void Choose(int quantity);
	void Slide(float value) { Choose(int(value)); }
	void Plus() { Choose(nums + 1); }
	void Minus() { Choose(nums - 1); }
	void Buy();
	void Bought();
	void Close();

	const ValStoreConvenience* goods = nullptr;
	Delegate<> ended;
	int nums = 1, maxnum = 0, most = 1;  // chosen; what the player can pay; what can be chosen
	std::shared_ptr<Controller> m_controller;
};

// Holds the panel, over whatever page is open.
class StoreUIFastPage : public UIPage {
public:
	StoreUIFastPage();
};
