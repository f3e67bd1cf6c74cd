#pragma once

#include "engine/canvas/widgets.h"
#include "engine/core/component.h"

// One thing in a number of one's choice, its price and what it comes to: the template "storeui/StoreUIFast". Quick
// sales and the exchange each put their own kind on it.
class QuantityPanel : public Component {
protected:
	void Awake() override;
	// `item` as tables name it; `most` is what the player may take.
	void Show(std::string_view item, int currency, int price, int most, int quantity = 1);
	virtual void Buy() = 0;
	virtual void Close();

	int nums = 1, prices = 0, maxnum = 0;
	bool isHeld = false;  // what is chosen stays as it is while the server is asked

private:
	void Choose(int quantity);
	void Slide(float value) { Choose(int(value)); }
	void Plus();
	void Minus() { Choose(nums - 1); }
	void Cancel();
	int reach = 1;  // of the slider: what can be chosen, though perhaps not paid
};
