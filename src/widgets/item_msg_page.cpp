/*
 * Shows an item named by a reference text, either in a panel or as a page of its own. Both leave
 * it to ItemDetails to find the table row and fill the widgets, while the number comes separately
 * from "/publictip" and goes into count. The panel asks for it in Guide, the page at each Refresh
 * through its controller.
 */
#include "widgets/item_msg_page.h"

#include "engine/core/patch.h"
#include "framework/audio/cues.h"
#include "framework/resources/ab_manager.h"
#include "net/http_client.h"
#include "net/page_controller.h"
#include "net/records/player.h"
#include "tables/global_configure_table.h"
#include "widgets/item_cell.h"
#include "widgets/reward_text.h"

// --- the widgets ---

void ItemDetails::Awake() {
	Object& go = object();
	itemK = go.at<Image>("item/group_type/img_bg");
	itemD = go.at<Image>("item/group_type/img_type");
	itemN = go.at<Image>("item/group_type/img_item");
	itemName = go.at<Text>("item/tx_name");
	itemC = go.at<Text>("item/tx_count");
	tps = go.at<Text>("main/Viewport/slide/Text");
	penQi = go.at("penQi");
	yongtu = go.at<Text>("main1/Viewport/slide/Text");
	count = go.at<Text>("item/text_num");
}

void ItemDetails::Fill(const std::string& reference) {
	PATCHABLE(ItemDetails::Fill, this, reference);
	auto reward = readReward(reference);
	auto* row = reward ? GlobalConfigureTable::GetGlobalById(reward->m_surface, reward->id) : nullptr;
	// An unknown reference becomes a row that has only an explanation, so the three steps below
	// always have one to read and need no check for null.
	dateVal = row ? *row : DateVal {.introduce = textOf("ItemMsgPage_unknown")};
	ItemImage();
	ItemText();
	PenQiIcon();
}

// Texts in a scroll view are as high as their words need.
static void fill(Text& text, const std::string& words) {
	text.setText(words);
	// Measured after the words are set, since the height depends on them; the width stays.
	text.object().setSize({text.object().size().x, text.preferredSize().y});
}

void ItemDetails::ItemImage() {
	PATCHABLE(ItemDetails::ItemImage, this);
	showItemIcon(*itemN, &dateVal);
	// itemD takes the back and itemK the frame.
	showRarity(itemD.get(), itemK.get(), dateVal.star);
}

void ItemDetails::ItemText() {
	PATCHABLE(ItemDetails::ItemText, this);
	itemName->setText(dateVal.name);
	// The number is shown by count instead.
	itemC->object().setActive(false);
	fill(*yongtu, dateVal.effect);
}

void ItemDetails::PenQiIcon() {
	PATCHABLE(ItemDetails::PenQiIcon, this);
	constexpr int spray = 6;
	penQi->destroyChildren();
	// For this type introduce names a template, not words. If it can't be loaded, introduce is
	// shown as text like that of other items.
	auto model = dateVal.type == spray ? ABManager::LoadResSingle<Template>("signature", dateVal.introduce) : nullptr;
	if (model)
		instantiate(*model->root, penQi.get());
	else
		fill(*tps, dateVal.introduce);
	// Just one of the two is seen, the model or the text.
	penQi->setActive(bool(model));
	tps->object().setActive(!model);
}

// --- the panel ---

void GameItemMsg::Awake() {
	// Has to come first, as it finds the count that is emptied below.
	ItemDetails::Awake();
	object().at("item/text_yongyou").setActive(false);
	count->setText("");
	setText(object(), "btn_queding/text_queding", textOf("PopupRoot_guanBi"));
	onClick(object(), "btn_queding", this, &GameItemMsg::Close);
}

void GameItemMsg::SetData(std::string reference) {
	PATCHABLE(GameItemMsg::SetData, this, reference);
	object().setActive(true);
	// Kept for Guide, which asks for the number of the item set last.
	data = std::move(reference);
	Fill(data);
}

Routine GameItemMsg::Guide(bool isRetry) {
	PATCHABLE_ROUTINE(GameItemMsg::Guide, this, isRetry);
	ReqThirdNumHave request {.formtype = data};
	auto answer = co_await HttpClient::Call<RespThirdNumHave>("/publictip", request);
	// With another code the text stays as it is.
	if (answer.code == 200) count->setText(std::to_string(answer.num));
}

void GameItemMsg::Close() {
	PATCHABLE(GameItemMsg::Close, this);
	object().setActive(false);
}

// --- the page ---

class ItemMsgPage::Controller : public PageController<ItemMsgPage> {
public:
	using PageController::PageController;

	void reqThirdNumHave(const std::string& item) {
		PATCHABLE(ItemMsgPage::Controller::reqThirdNumHave, this, item);
		// The item travels along with the request, so that OnCounted can tell whose number has
		// arrived.
		request("/publictip", ReqThirdNumHave {.formtype = item}, &Controller::OnCounted, item);
	}

private:
	void OnCounted(const RespThirdNumHave& answer, const std::string& item) {
		PATCHABLE(ItemMsgPage::Controller::OnCounted, this, answer, item);
		// The page may show another item by now; a number for the earlier one is dropped.
		if (m_iview->data().text() == item) m_iview->details->count->setText(std::to_string(answer.num));
	}
};

ItemMsgPage::ItemMsgPage() : UIPage(UIType::PopUp, UIMode::DoNothing, UICollider::WithBg) {
	uiPath = "NoHotFix/privateRes/prefabs/MainUI/MainUIItemPublicView";
	PATCHABLE_CONSTRUCTOR(ItemMsgPage);
}

// Stands here because a unique_ptr can only destroy a complete type, and Controller is complete
// only in this file.
ItemMsgPage::~ItemMsgPage() = default;

void ItemMsgPage::Awake(Object& go) {
	PATCHABLE(ItemMsgPage::Awake, this, go);
	m_controller = std::make_unique<Controller>(this);
	toast().InitToast(go);
	details = go.add<ItemDetails>();
	setText("btn_queding/text_queding", textOf("PopupRoot_guanBi"));
	setText("item/text_yongyou", textOf("CollectUIPage_yiyongyou") + ":");
	onClick("btn_queding", this, &ItemMsgPage::Close);
}

void ItemMsgPage::Refresh() {
	PATCHABLE(ItemMsgPage::Refresh, this);
	// Without data nothing is asked for and the widgets stay as they are.
	if (!data()) return;
	m_controller->reqThirdNumHave(data().text());
	details->Fill(data().text());
}

void ItemMsgPage::Close() {
	PATCHABLE(ItemMsgPage::Close, this);
	// The page is destroyed, unlike the panel, which is only hidden and can be filled again.
	gameObject->destroy();
}
