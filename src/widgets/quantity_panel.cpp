/*
 * Lets the player choose a number with a slider or two buttons and shows the total price. Plus,
 * Minus and Slide all lead to Choose, which limits the number and redraws everything that depends
 * on it. Show must come first, as it sets the price and both limits: maxnum for what may be taken,
 * reach for what can be chosen. Derived classes supply Buy.
 */
#include "widgets/quantity_panel.h"

#include "framework/framework.h"
#include "net/changes.h"
#include "widgets/item_cell.h"
#include "widgets/reward_text.h"

void QuantityPanel::Awake() {
	static constexpr Label labels[] = {{"ban/chance_num/text_01", "FastYiXuanz"},
	                                   {"ban/value_num/text_01", "storeuipage_danJia"},
	                                   {"ban/use_num/text_01", "FastSuoXu"},
	                                   {"ban/btn_goumai/text_goumai", "StoreUIPage_goumai"},
	                                   {"ban/btn_cancel/text_cancel", "AwakenUIPage_quxiao"}};
	fillLabels(object(), labels);
	auto bind = [this](std::string_view path, void (QuantityPanel::*method)()) {
		object().at<Button>(path).onClick(this, method);
	};
	bind("ban/btn_huakuai/btn_jia", &QuantityPanel::Plus);
	bind("ban/btn_huakuai/btn_jian", &QuantityPanel::Minus);
	bind("ban/btn_goumai", &QuantityPanel::Buy);
	bind("ban/btn_cancel", &QuantityPanel::Cancel);
	object().at<Slider>("ban/btn_huakuai/Slider").changed.add(this, &QuantityPanel::Slide);
}

void QuantityPanel::Show(std::string_view item, int currency, int price, int most, int quantity) {
	PATCHABLE(QuantityPanel::Show, this, item, currency, price, most, quantity);
	prices = price;
	maxnum = most;
	// With most 3 and quantity 5 the slider reaches 5, so the wanted number can be shown though it
	// is more than the player may take.
	reach = std::max(most, quantity);
	// Must be reset before Choose below, which ignores a new quantity while isHeld is set.
	isHeld = false;
	if (auto goods = readReward(item)) object().at<ItemCell>("ban/reword").Show(*goods);
	// Comes after the cell's Show, so that a count written there is cleared.
	setText(object(), "ban/reword/item/tx_count", "");
	auto coin = ABManager::LoadResSingle<Sprite>("rewards", fmt::format("icon_{}", currency));
	for (auto path : {"ban/value_num/tu_04", "ban/use_num/tu_04"}) object().at<Image>(path).setSprite(coin);
	setText(object(), "ban/value_num/text_03", std::to_string(price));
	// With a reach of 1 the range would have no length, so it ends at 2 at least; Choose still
	// limits the number to 1.
	object().at<Slider>("ban/btn_huakuai/Slider").setRange(1, float(std::max(reach, 2)));  // the range before the value
	Choose(quantity);
	object().setActive(true);
}

void QuantityPanel::Choose(int quantity) {
	PATCHABLE(QuantityPanel::Choose, this, quantity);
	// While held the number stays, but all below is drawn again, which puts a moved slider back.
	// Otherwise 0 becomes 1 and anything above reach becomes reach.
	if (!isHeld) nums = std::clamp(quantity, 1, reach);
	setText(object(), "ban/chance_num/text_03", std::to_string(nums));
	// Multiplied in 64 bits: 50000 pieces at 50000 each come to 2500000000, too much for a 32-bit
	// int.
	setText(object(), "ban/use_num/text_03", std::to_string(int64_t(nums) * prices));
	object().at<Text>("ban/use_num/text_03").setColor(nums > maxnum ? Color {1, .52f, .58f, 1} : Color {1, 1, 1, 1});
	object().at<Image>("ban/btn_goumai").setGrey(nums > maxnum);
	object().at<Slider>("ban/btn_huakuai/Slider").setValue(float(nums));
}

void QuantityPanel::Plus() {
	PATCHABLE(QuantityPanel::Plus, this);
	// Stops at maxnum, while the slider may go on to reach.
	if (nums < maxnum) Choose(nums + 1);
}

void QuantityPanel::Cancel() {
	PATCHABLE(QuantityPanel::Cancel, this);
	// While a purchase is held, this closes the panel only if Changes reports that it is waiting.
	if (!isHeld || Changes::all().isWaiting()) Close();
}

void QuantityPanel::Close() {
	PATCHABLE(QuantityPanel::Close, this);
	object().setActive(false);
}
