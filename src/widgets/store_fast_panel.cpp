#include "widgets/store_fast_panel.h"

#include "framework/framework.h"
#include "net/page_controller.h"
#include "net/records/shop.h"
#include "tables/global_configure_table.h"
#include "widgets/item_cell.h"
#include "widgets/notices.h"
#include "widgets/own_player.h"
#include "widgets/reward_text.h"

namespace {

enum Row { protection = 1, tarot = 2 };

constexpr Label labels[] = {{"ban/chance_num/text_01", "FastYiXuanz"},
                            {"ban/value_num/text_01", "FastDanJia"},
                            {"ban/use_num/text_01", "FastSuoXu"},
                            {"ban/btn_goumai/text_goumai", "StoreUIPage_goumai"},
                            {"ban/btn_cancel/text_cancel", "AwakenUIPage_quxiao"}};

}  // namespace

class StoreFastPanel::Controller : public PageController<StoreFastPanel> {
public:
	using PageController::PageController;

	void QuickShop(int goods, int num) {
		request("/quickshop", ReqThirdQuickShop {.goodsID = goods, .num = num}, &Controller::OnBought)
		    .lock(m_iview->object().at<Button>("ban/btn_goumai"))
		    .onRefused([this](int code) {
			    NoticeUtils::PromptTip(m_iview->object(), codeText(code));
			    m_iview->Close();
		    });
	}

private:
	void OnBought(const RespThirdQuickShop&) { m_iview->Bought(); }
};

StoreUIFastPage::StoreUIFastPage() : UIPage(UIType::PopUp, UIMode::DoNothing, UICollider::None) {
	uiPath = "storeui/StoreUIFast";
	isAssetBundle = true;
}

void StoreFastPanel::Offer(int row, Delegate<> ended, int quantity) {
	PATCHABLE(StoreFastPanel::Offer, row, ended, quantity);
	UIPage::ShowPage<StoreUIFastPage>("other");
	auto* page = UIPage::registered<StoreUIFastPage>();
	if (page && page->gameObject) page->gameObject->getOrAdd<StoreFastPanel>().SetDate(row, std::move(ended), quantity);
}

void StoreFastPanel::Awake() {
	PATCHABLE(StoreFastPanel::Awake, this);
	m_controller = std::make_shared<Controller>(this);
	fillLabels(object(), labels);
	onClick(object(), "ban/btn_huakuai/btn_jia", this, &StoreFastPanel::Plus);
	onClick(object(), "ban/btn_huakuai/btn_jian", this, &StoreFastPanel::Minus);
	onClick(object(), "ban/btn_goumai", this, &StoreFastPanel::Buy);
	onClick(object(), "ban/btn_cancel", this, &StoreFastPanel::Close);
	object().at<Slider>("ban/btn_huakuai/Slider").changed.add(this, &StoreFastPanel::Slide);
}

void StoreFastPanel::SetDate(int row, Delegate<> whenEnded, int quantity) {
	PATCHABLE(StoreFastPanel::SetDate, this, row, whenEnded, quantity);
	ended = std::move(whenEnded);
	goods = GlobalConfigureTable::StoreConDic.find(row);
	if (!goods) return Close();
	int currency = OwnPlayer::currencyOf(goods->pay_type);
	maxnum = goods->price > 0 ? OwnPlayer::balance(currency) / goods->price : 0;

	auto item = readReward(goods->sid);
	if (item) object().at<ItemCell>("ban/reword").Show(*item);
	setText(object(), "ban/reword/item/tx_count", "");
	auto coin = ABManager::LoadResSingle<Sprite>("rewards", fmt::format("icon_{}", currency));
	for (auto path : {"ban/value_num/tu_04", "ban/use_num/tu_04"}) object().at<Image>(path).setSprite(coin);
	setText(object(), "ban/value_num/text_03", std::to_string(goods->price));
	most = std::max(maxnum, quantity);
	object().at<Slider>("ban/btn_huakuai/Slider").setRange(1, float(std::max(most, 2)));
	Choose(quantity);
}

void StoreFastPanel::Choose(int quantity) {
	PATCHABLE(StoreFastPanel::Choose, this, quantity);
	if (!goods) return;
	nums = std::clamp(quantity, 1, most);
	setText(object(), "ban/chance_num/text_03", std::to_string(nums));
	setText(object(), "ban/use_num/text_03", std::to_string(nums * goods->price));
	object().at<Text>("ban/use_num/text_03").setColor(nums > maxnum ? Color {1, .52f, .58f, 1} : Color {1, 1, 1, 1});
	object().at<Image>("ban/btn_goumai").setGrey(nums > maxnum);
	object().at<Slider>("ban/btn_huakuai/Slider").setValue(float(nums));
}

// What can't be paid only closes the panel.
void StoreFastPanel::Buy() {
	PATCHABLE(StoreFastPanel::Buy, this);
	if (!goods || nums > maxnum) return Close();
	m_controller->QuickShop(goods->id, nums);
}

void StoreFastPanel::Bought() {
	PATCHABLE(StoreFastPanel::Bought, this);
	User& user = SavedData::s_instance->m_user;
	if (goods->id == protection) user.ProtectionCard += nums;
	if (goods->id == tarot) user.TarotCard += nums;
	NoticeUtils::PromptTip(object(), textOf("global_gouMai"));
	Close();
}

void StoreFastPanel::Close() {
	PATCHABLE(StoreFastPanel::Close, this);
	object().setActive(false);
	std::exchange(ended, nullptr)();
}
