#pragma once

#include <memory>

#include "framework/pages/ui_page.h"
#include "tables/rows/shop_rows.h"
#include "widgets/quantity_panel.h"

// Sells one thing that the page at hand is short of, in any number that the player can pay: rank protection before a
// duel, tarot cards for quests, star boxes.
class StoreFastPanel : public QuantityPanel {
public:
	// Shows a row of the table of quick sales over everything else. `ended` is told once it is bought; a duel that
	// waits for its protection goes on whatever comes of it.
	static void Offer(int row, Delegate<> ended, int quantity = 1);

	void SetDate(int row, Delegate<> ended, int quantity);

private:
	class Controller;
	friend class Controller;
	void Awake() override;
	void Buy() override;
	void Close() override;
	void Bought(int row, int count, int soldIn);
	void Refused(int code);

	const ValStoreConvenience* goods = nullptr;
	Delegate<> ended;
	int sale = 0;  // which one is open: an answer may come when that is over
	std::shared_ptr<Controller> m_controller;
};

// Lets the player choose how often to exchange something. The exchange is the page's business, for the panel is gone
// before the answer comes.
class StoreUIFastPagePanel : public QuantityPanel {
public:
	void ShowData(const ValExchange& goods, int timesLeft);

private:
	void Buy() override;
	const ValExchange* goods = nullptr;
};

// Holds one of the two over whatever page is open: for the data "other" the quick sale, which Offer then fills; for
// goods, exchanges left and tab, "7:3:1", the exchange.
class StoreUIFastPage : public UIPage {
public:
	StoreUIFastPage();
	~StoreUIFastPage() override;
	void Awake(Object& go) override;
	void Refresh() override;
	void Goumai(const ValExchange& goods, int count);

private:
	class Controller;
	template <class Wanted, class Other>
	Wanted& Use();
	std::unique_ptr<Controller> m_controller;
};
