#pragma once

#include <string_view>

#include "engine/canvas/graphic.h"
#include "engine/core/component.h"
#include "tables/rows/common_rows.h"

// The item's picture. An unknown item keeps the one that the template shows.
void showItemIcon(Image& icon, const DateVal* item);
// What lies behind an item and what frames it, by its stars. Below three they stay as the template has them.
void showRarity(Image* back, Image* frame, int stars);

// An item as pages show it in shops, lists and rows of rewards: its picture in a frame by its stars, how many, its
// name. A tap tells more about it. Put common/item_cell into a template, or name the widgets of one of your own:
//
//	<object name="item_1" class="ItemCell" icon="icon" frame="kuang" count="Text"> ... </object>
class ItemCell : public Component {
public:
	void Show(const ValReward& reward);  // of an item and a count: rewardOf(2, 201, 5)
	// A reward or item as texts name it: "1:100043:500". False, and the cell is hidden, when it names none.
	bool Show(std::string_view entry);

	Ref<Image> icon, back, frame;
	Ref<Text> count, label;
	bool tells = true;  // whether a tap opens the item page

	FIELDS(ItemCell, Component, icon, back, frame, count, label, tells)
};
