/*
 * Fills the panel for trying on one outfit: two cards with a still model each, a large model of
 * the chosen card, and a button that hands the goods to the shop page. Show has to run first,
 * because it fills the ids that Select reads by card number. Select then puts up the large model
 * and keeps its animator, which Perform plays when that model is tapped.
 */
#include "shop/store_ui_skin.h"

#include "engine/core/random.h"
#include "framework/framework.h"
#include "framework/utils/text.h"
#include "shop/goods.h"
#include "shop/store_ui_page.h"
#include "tables/global_configure_table.h"
#include "widgets/models.h"

namespace {
constexpr std::string_view cards[] = {"ban_menu/ban_01", "ban_menu/ban_02"};
}  // namespace

void StoreUISkin::Show(StoreUIPage& page, const ValStore& row) {
	PATCHABLE(StoreUISkin::Show, this, page, row);
	goods = row;
	static constexpr Label labels[] = {{"ban_menu/ban_01/text_name", "StoreUIPage_yuanshipf"},
	                                   {"ban_menu/ban_02/text_name", "store_xinpifu"},
	                                   {"btn_goumai/text_goumai", "StoreUIPage_goumai"}};
	fillLabels(object(), labels);
	setText(object(), "btn_goumai/text_value", goods.price);
	object().at("btn_goumai").setActive(!isOwned(goods.reward));
	// The ids are parted by ";": "12;34" gives 12 to card 0 and 34 to card 1. A part that is no
	// number becomes 0.
	for (auto id : splitText(goods.special, ';')) skins.push_back(parseInt(id).value_or(0));
	// One id for each card, whatever the row held: missing ones become 0 and surplus ones are cut,
	// so the indexing below stays in range.
	skins.resize(std::size(cards));
	auto* hero = GlobalConfigureTable::GetGlobalById(ItemKind::Collection, skins[0]);
	setText(object(), "text_title", hero ? hero->name : goods.name);

	for (int card = 0; card < int(std::size(cards)); ++card) {
		Object& place = object().at(cards[card]);
		Object* model = showModel(place.at("model"), skins[size_t(card)]);
		if (auto* moves = model ? model->getInChildren<Animator>() : nullptr) moves->setEnabled(false);
		onClick(place, "ban_ditu", [this, card] { Select(card); });
	}
	Select(1);
	onClick(object(), "exit", [this] { object().destroy(); });
	// The row is copied because the reference ends with this call, and the page is checked because
	// it may be gone by the time of the tap.
	onClick(object(), "btn_goumai", [page = Ref(&page), row] {
		if (page) page->Purchase(row);
	});
}

void StoreUISkin::Select(int chosen) {
	PATCHABLE(StoreUISkin::Select, this, chosen);
	for (int card = 0; card < int(std::size(cards)); ++card) {
		Object& place = object().at(cards[card]);
		place.setScale(card == chosen ? 1.25f : 1.1f);
		place.at("ban_xuanzhong").setActive(card == chosen);
	}
	Object* model = showModel(object().at("zhanshi"), skins[size_t(chosen)]);
	if (!model) return;
	if (ComponentClass::find("RoleController")) model->add("RoleController");  // ends its attacks
	ani = model->getInChildren<Animator>();
	model->getOrAdd<Button>().onClick(this, &StoreUISkin::Perform);
}

void StoreUISkin::Perform() {
	PATCHABLE(StoreUISkin::Perform, this);
	if (!ani) return;
	switch (Random::below(3)) {
		case 0:
			ani->setBool("attack", true);
			break;
		case 1:
			ani->setTrigger("hit");
			break;
		case 2:
			ani->setBool("move", true);
			break;
	}
	// A bool stays set until it is cleared, unlike a trigger, so the walk has to be ended here.
	ani->object().delay(1, [moves = ani] {
		if (moves) moves->setBool("move", false);
	});
}
