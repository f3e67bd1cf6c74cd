/*
 * Builds two pop-ups that lead on to a page of the shop. Their constructors choose the prefab and
 * the way the page behaves among others; Awake then fills the labels and wires the buttons. The
 * first pop-up also puts the rewards of a configuration row into a fixed set of cells.
 */
#include "shop/consumer_ui_page.h"

#include "framework/framework.h"
#include "tables/global_configure_table.h"
#include "widgets/item_cell.h"
#include "widgets/reward_text.h"

// --- the first purchase ---

ConsumerUIPage::ConsumerUIPage() : UIPage(UIType::PopUp, UIMode::NeedBack, UICollider::None) {
	uiPath = "NoHotFix/privateRes/prefabs/ConsumerUI/ConsumerUIPage";
	PATCHABLE_CONSTRUCTOR(ConsumerUIPage);
}

void ConsumerUIPage::Awake(Object& go) {
	PATCHABLE(ConsumerUIPage::Awake, this, go);
	static constexpr Label labels[] = {
	    {"consumer_text_jiazhilibao", "ConsumerUIPage_jiaZhi"},
	    {"consumer_text_renyijine", "ConsumerUIPage_chongzhirenyijine"},
	    {"consumer_btn_lijichongzhi/consumer_text_lijichongzhi", "ConsumerUIPage_lijichongz"}};
	constexpr int gift = 3;
	constexpr size_t slots = 4;
	fillLabels(go, labels);
	onClick("consumer_btn_exit", this, &ConsumerUIPage::Hide);
	onClick("consumer_btn_lijichongzhi", this, &ConsumerUIPage::ToShop);

	// A missing row is read as an empty reward text, so the pop-up still opens without it.
	auto* row = GlobalConfigureTable::StrDic.find(gift);
	auto rewards = readRewards(row ? row->num : "");
	// The cells are obj0 to obj3. With two rewards obj0 and obj1 are filled and the others stay as
	// the prefab has them; a fifth reward would not be shown.
	for (size_t i = 0; i < slots; ++i) {
		auto& cell = at<ItemCell>(fmt::format("consumer_ban_item/obj{}", i));
		if (i < rewards.size()) cell.Show(rewards[i]);
	}
}

void ConsumerUIPage::ToShop() {
	PATCHABLE(ConsumerUIPage::ToShop, this);
	// Hides itself first, so that the shop doesn't open beneath a pop-up that is still up.
	Hide();
	UIPage::ShowPage("StoreUIPage", 0);
}

// --- passes ---

QuanXianUIPage::QuanXianUIPage() : UIPage(UIType::PopUp, UIMode::DoNothing, UICollider::WithBg) {
	uiPath = "NoHotFix/publicRes/prefabs/InfoUI/InfoUIPageChangeName";
	PATCHABLE_CONSTRUCTOR(QuanXianUIPage);
}

void QuanXianUIPage::Awake(Object& go) {
	PATCHABLE(QuanXianUIPage::Awake, this, go);
	static constexpr Label labels[] = {{"text_name", "quanxian_jsbx"},
	                                   {"text_info/text_01", "quanxian_nxyqx"},
	                                   {"text_info/text_02", "quanxian_gaojiakxqx"},
	                                   {"btn_goumai/text_goumai", "SevenDaysUIMain_qianWang"},
	                                   {"btn_cancel/text_cancel", "AwakenUIPage_quxiao"}};
	fillLabels(go, labels);
	onClick("btn_goumai", this, &QuanXianUIPage::ToGifts);
	onClick("btn_cancel", this, &QuanXianUIPage::Hide);
}

void QuanXianUIPage::ToGifts() {
	PATCHABLE(QuanXianUIPage::ToGifts, this);
	Hide();
	UIPage::ShowPage("GiftUIPage");
}
