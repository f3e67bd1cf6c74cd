#include "quests/liveness_ui_page.h"

#include "framework/state/pref_val_set.h"
#include "framework/utils/text.h"
#include "widgets/own_player.h"
#include "widgets/widgets.h"

namespace {

constexpr int tarotCard = 100860;

}  // namespace

class LivenessUIPage::Controller : public PageController<LivenessUIPage> {
public:
	enum Kind { Task = 1, Chest };
	using PageController::PageController;

	void Liveness() {
		forget("/liveness");  // an older answer doesn't know of the latest reward
		request("/liveness", ReqThirdLiveness {}, &Controller::OnLiveness).onRefused(told());
	}
	void LivenessReward(Kind kind, int id, Selectable& button) {
		request("/livenessreward", ReqThirdLivenessReward {.type = kind, .id = id}, &Controller::OnReward)
		    .lock(button)
		    .onRefused(told());
	}

private:
	std::function<void(int)> told() {
		return [this](int code) { NoticeUtils::PromptTip(*m_iview->gameObject, codeText(code)); };
	}
	void OnLiveness(const RespThirdLiveness& answer) { m_iview->Show(answer); }
	void OnReward(const RespThirdLivenessReward& answer) { m_iview->Claimed(answer.reward); }
};

LivenessUIPage::LivenessUIPage() : UIPage(UIType::Normal, UIMode::HideOther, UICollider::None) {
	uiPath = "NoHotFix/privateRes/prefabs/MainUI/MainUILiveness";
}

LivenessUIPage::~LivenessUIPage() = default;

void LivenessUIPage::Awake(Object& go) {
	m_controller = std::make_unique<Controller>(this);
	isClick = false;
	str.clear();
	Items.bind(at("Plane/conect/01"));
	static constexpr Label labels[] = {{"title/text", "LivenessUIPage_huoyuedurenwu"},
	                                   {"MainUITips/text_tishi", "LivenessUIPage_jieShao"}};
	fillLabels(go, labels);
	onClick("close", [this] {
		Items.clear();
		ClosePage();
	});
	onClick("duihuan/text_qianghua", [] { ShowPage("StoreUIExchange", 0); });
	onClick("Speed_of_progress/liveness/img", this, &LivenessUIPage::Explain);
	LoadReward();
}

void LivenessUIPage::Refresh() {
	at<ScrollView>("Plane").setPosition({0, 1});
	CatchUp();
	BeginGuide();
}

void LivenessUIPage::CatchUp() {
	setText("duihuan/text_value", std::to_string(user().TarotCard));
	m_controller->Liveness();
}

void LivenessUIPage::Hide() {
	auto* guide = HomeGuide::during(HomeGuide::Hearth, *gameObject);
	if (guide) guide->StopExplaining();
	UIPage::Hide();
}

// --- the chests ---

void LivenessUIPage::LoadReward() {
	for (int i = 0; i < int(obj.size()); ++i) {
		Object& chest = at(fmt::format("Speed_of_progress/liveness/obj{}", i));
		obj[size_t(i)] = chest;
		auto* row = GlobalConfigureTable::LivenessDayDic.find(i + 1);
		if (!row) continue;
		if (auto reward = readReward(row->reward)) {
			showRarity(&chest.at<Image>("ban"), &chest.at<Image>("pinzhiban"), reward->m_star);
			showItemIcon(chest.at<Image>("icon"), GlobalConfigureTable::GetGlobalById(reward->m_surface, reward->id));
			::setText(chest, "Text", std::to_string(reward->m_count));
		}
		::setText(chest, "num", std::to_string(row->score));
		::onClick(chest, "icon", [this, i] { ClaimChest(i); });
	}
}

void LivenessUIPage::SetState() {
	for (size_t i = 0; i < obj.size(); ++i) {
		int state = i < str.size() ? str[i] : UILivenessItem::Open;
		obj[i]->at("xiaohongdian").setActive(state == UILivenessItem::Ready);
		obj[i]->at("light").setActive(state == UILivenessItem::Ready);
		obj[i]->at("tips").setActive(state == UILivenessItem::Claimed);
	}
}

void LivenessUIPage::ClaimChest(int chest) {
	if (size_t(chest) >= str.size() || str[size_t(chest)] != UILivenessItem::Ready) return;
	m_controller->LivenessReward(Controller::Chest, chest + 1, obj[size_t(chest)]->at<Button>("icon"));
}

// --- the day ---

void LivenessUIPage::Show(const RespThirdLiveness& answer) {
	std::vector<JsonTask> tasks;
	if (!readJson(answer.task, tasks)) return;
	str.clear();
	for (auto state : splitText(answer.state, ':')) str.push_back(parseInt(state).value_or(0));
	setText("Speed_of_progress/liveness/Text", std::to_string(answer.integral));
	auto* last = GlobalConfigureTable::LivenessDayDic.find(int(obj.size()));
	if (last && last->score > 0)
		at<Image>("Speed_of_progress/jindu").setFillAmount(float(answer.integral) / float(last->score));
	LoadTask(std::move(tasks));
	SetState();
}

void LivenessUIPage::LoadTask(std::vector<JsonTask> tasks) {
	std::erase_if(tasks, [](auto& task) { return !GlobalConfigureTable::LivenessDic.find(task.id); });
	Items.show(
	    std::move(tasks),
	    [this](UILivenessItem& item, JsonTask& task) {
		    item.Refresh(*this, task, *GlobalConfigureTable::LivenessDic.find(task.id));
	    },
	    true);
}

void LivenessUIPage::OnClickItem(const UILivenessItem& item, Selectable& button) {
	if (item.task.state == UILivenessItem::Ready)
		return m_controller->LivenessReward(Controller::Task, item.task.id, button);
	if (item.task.state != UILivenessItem::Open) return;
	if (user().m_level >= item.data->limitLev) return JumpPage::Jump(item.data->num);
	std::string text = textOf("MainUIPage_jiJieSuo", "Opens at level _");
	if (auto blank = text.find('_'); blank != text.npos) text.replace(blank, 1, std::to_string(item.data->limitLev));
	NoticeUtils::PromptTip(*gameObject, text);
}

void LivenessUIPage::Claimed(const std::string& reward) {
	ShowPage<PublicUIRewardPage>(reward);
	for (auto& got : readRewards(reward))
		if (got.id == tarotCard) OwnPlayer::change(tarotCard, got.m_count);
	setText("duihuan/text_value", std::to_string(user().TarotCard));
	m_controller->Liveness();
}

// --- explanations ---

void LivenessUIPage::Explain() {
	if (std::exchange(isClick, true)) return;
	at("MainUITips").setActive(true);
	gameObject->delay(3, [this] {
		isClick = false;
		at("MainUITips").setActive(false);
	});
}

void LivenessUIPage::BeginGuide() {
	if (PrefValSet::getLiveness() == 1) return;
	auto* guide = HomeGuide::on(*gameObject->parent());
	if (!guide) return;  // the next build may have a tutorial
	PrefValSet::saveLiveness(1);
	guide->Explain(HomeGuide::Hearth);
}

// --- a task ---

void UILivenessItem::Awake() {
	onClick(object(), "btn_lingqu", [this] {
		if (page) page->OnClickItem(*this, object().at<Selectable>("btn_lingqu"));
	});
}

void UILivenessItem::Refresh(LivenessUIPage& owner, const JsonTask& now, const ValLiveness& row) {
	page = owner;
	task = now;
	data = &row;
	setText(object(), "text_name", fmt::format("{}({}/{})", row.text, task.times, row.times));
	auto rewards = splitText(row.rewards, ';');
	for (size_t i = 0; i < 3; ++i) {
		auto& cell = object().at<ItemCell>(fmt::format("reword_0{}", i + 1));
		cell.object().setActive(i < rewards.size());
		if (i < rewards.size()) cell.Show(rewards[i]);
	}
	struct Look {
		std::string_view style, label;
	};
	constexpr Look looks[] = {{"secondary", "PublicUIActivity_qianWang"},
	                          {"primary", "global_lingQu"},
	                          {"quiet", "PublicUIactivityPage_yiLingQu"}};
	auto& look = looks[std::clamp(task.state, 0, 2)];
	object().at<Image>("btn_lingqu").setStyle(std::string(look.style));
	setText(object(), "btn_lingqu/Text", textOf(look.label));
}
