#include "widgets/public_ui_reward_page.h"

#include "engine/core/app.h"
#include "engine/core/patch.h"
#include "engine/motion/tween.h"
#include "framework/audio/cues.h"
#include "framework/pages/ui_root.h"
#include "framework/state/global_variables.h"
#include "framework/state/saved_data.h"
#include "framework/utils/text.h"
#include "framework/utils/utils.h"
#include "widgets/reward_text.h"
#include "net/page_controller.h"
#include "net/records/player.h"

// The balances that come back are the player's, whether the pop-up is still there or not.
class PublicUIRewardPage::Controller : public PageController<PublicUIRewardPage> {
public:
	using PageController::PageController;

	void reqThirdGetData() {
		PATCHABLE(PublicUIRewardPage::Controller::reqThirdGetData, this);
		request("/getdata", ReqThirdGetData {.user = 1}, &Controller::OnData).onRefused([](int) {});
	}

private:
	Object* pageObject() const override { return nullptr; }

	void OnData(const RespThirdGetData& answer) {
		PATCHABLE(PublicUIRewardPage::Controller::OnData, this, answer);
		if (answer.userData.empty() || !SavedData::s_instance) return;
		auto data = Utils::StringToT<JsonThirdUserData>(answer.userData);
		User& user = SavedData::s_instance->m_user;
		user.m_stone = data.stone;
		user.m_gold = data.gold;
		user.m_grail = data.grail;
		user.m_skinTicket = data.skinTicket;
		user.candy = data.candy;
		user.crystal = data.crystal;
		user.m_isRecharge = data.isRecharge;
	}
};

PublicUIRewardPage::PublicUIRewardPage()
	: UIPage(UIType::PopUp, UIMode::DoNothing, UICollider::WithBg), m_controller(std::make_unique<Controller>(this)) {
	uiPath = "NoHotFix/publicRes/prefabs/PublicUI/PublicUIRewardPage";
	PATCHABLE_CONSTRUCTOR(PublicUIRewardPage);
}

PublicUIRewardPage::~PublicUIRewardPage() = default;

void PublicUIRewardPage::Awake(Object& go) {
	PATCHABLE(PublicUIRewardPage::Awake, this, go);
	// A scene switch may have taken the last object away without a Hide.
	Items.clear();
	isShow = false;
	App::instance().stopRoutinesOf(*this);
	magicwand = ABManager::LoadAB("magicwand");
	CloseBtn = at("collider").getOrAdd<Button>();
	CloseBtn->onClick(this, &PublicUIRewardPage::Tapped);
	itmeObj1 = at("content/items1/item");
	itmeObj2 = at("content/items2/Content/item");
	for (auto& entry : {itmeObj1, itmeObj2}) entry->setActive(false);
	static constexpr Label labels[] = {{"content/bg/reward_text_dianjirenyi", "PopupRoot_dianJi"},
									   {"content/bg/reward_ban_rewords/text", "PublicUIPage_huodejiangli"}};
	fillLabels(go, labels);
}

void PublicUIRewardPage::Refresh() {
	PATCHABLE(PublicUIRewardPage::Refresh, this);
	std::string text = data().text();
	auto rewards = readRewards(text);
	if (rewards.empty() && trimText(text) != "[]") {
		logWarning("rewards that can't be read: \"{}\"", text);
		if (Items.empty()) Hide();
		return;
	}
	std::vector<ValReward> l_val(rewards.begin(), rewards.end());
	num = int(l_val.size());
	DisPlay(l_val);
	m_controller->reqThirdGetData();
}

void PublicUIRewardPage::DisPlay(const std::vector<ValReward>& l_val) {
	PATCHABLE(PublicUIRewardPage::DisPlay, this, l_val);
	constexpr int mostInRow = 6;
	constexpr float distance = 120, height = 100;
	SoundPlay::share_reward();
	UIRoot::Instance->start(IsShow(), "IsShow", this);
	int count = int(l_val.size());
	at("content/bg/band").setActive(count <= mostInRow);
	for (int i = 0; i < count; ++i)
		if (count > mostInRow) CreateItem(i, l_val[size_t(i)]);
		else CreateItem(i, l_val[size_t(i)], {distance * (float(i) - float(count - 1) / 2), height});
	SetLight();
}

void PublicUIRewardPage::CreateItem(int count, const ValReward& val, Vec2 vec3) {
	PATCHABLE_OVERLOAD(void (PublicUIRewardPage::*)(int, const ValReward&, Vec2), PublicUIRewardPage::CreateItem, this,
					   count, val, vec3);
	Object& entry = instantiate(*itmeObj1, itmeObj1->parent());
	entry.setScale(0.72f);
	entry.setLocalPosition(vec3);
	Add(entry, count, val);
}

void PublicUIRewardPage::CreateItem(int count, const ValReward& val) {
	PATCHABLE_OVERLOAD(void (PublicUIRewardPage::*)(int, const ValReward&), PublicUIRewardPage::CreateItem, this, count,
					   val);
	Object& entry = instantiate(*itmeObj2, itmeObj2->parent());
	entry.setScale(1);
	Add(entry, count, val);
}

void PublicUIRewardPage::Add(Object& entry, int count, const ValReward& val) {
	entry.setActive(true);
	auto& item = entry.add<UIRewardItem>();
	item.Refresh(val, count);
	Items.push_back(item);
}

void PublicUIRewardPage::SetLight() {
	PATCHABLE(PublicUIRewardPage::SetLight, this);
	for (auto& item : Items)
		if (item->object().parent() == itmeObj2->parent()) item->BigSix();
		else item->MiniSix();
}

Routine PublicUIRewardPage::IsShow() {
	PATCHABLE_ROUTINE(PublicUIRewardPage::IsShow, this);
	co_await seconds((num + 1) * 0.2 + 1);
	isShow = true;
	if (gameObject) Tween::fade(at<Text>("content/bg/reward_text_dianjirenyi"), 1, 0.3f);
}

void PublicUIRewardPage::Tapped() {
	PATCHABLE(PublicUIRewardPage::Tapped, this);
	if (isShow || GlobalVariables::isEmail) Hide();
}

void PublicUIRewardPage::Hide() {
	PATCHABLE(PublicUIRewardPage::Hide, this);
	if (!gameObject) return;
	closing.fire();
	for (auto& item : Items)
		if (item) item->object().destroy();
	Items.clear();
	isShow = false;
	gameObject->destroy();
	if (!GlobalVariables::isEmail) App::instance().stopRoutinesOf(*this);  // one for each display
}
