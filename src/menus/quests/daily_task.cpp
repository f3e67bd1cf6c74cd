/*
 * Runs the quest page with its three tabs: levels, daily cards and chat. Open sets the tab and
 * CatchUp asks the server for its state, which ShowDaily spreads over the panels, the balances and
 * the red dots; a claimed reward ends in the same request, so the page follows what the server
 * says. The chat loads its history over the page requests but sends words and cats over the
 * socket, and reports the outcome to its panel. The panels get a reference back to this page in
 * Awake and call it from there.
 */
#include "quests/daily_task.h"

#include "framework/state/pref_val_set.h"
#include "framework/utils/message_values.h"
#include "framework/utils/text.h"
#include "widgets/own_player.h"
#include "widgets/widgets.h"

namespace {

// The three tabs: their buttons, shown as chosen or not, and their panels.
struct TabLook {
	std::string_view name, on, off, panel, label;
};
// The position is the tab's number less one: Awake numbers the buttons from 1, and Open looks up
// tabs[tab - 1].
constexpr TabLook tabs[] = {
    {"dengji", "btn_main/btn_level/btn_mochong_on", "btn_main/btn_level/btn_mochong_off", "QuestUIMainLevel",
     "quest_dengji"},
    {"richang", "btn_main/btn_renwu/btn_faqiu_on", "btn_main/btn_renwu/btn_faqiu_off", "QuestUIMainRichang",
     "quest_richang"},
    {"hudong", "btn_main/btn_hudong/btn_mofashu_on", "btn_main/btn_hudong/btn_mofashu_off", "QuestUIMainHudong",
     "quest_hudong"},
};

// Matched by position with the flags in the answer's reddaily.
constexpr std::string_view slotDots[] = {"QuestUIMainRichang/btn_quest/xiaohongdian",
                                         "QuestUIMainRichang/btn_quest (1)/xiaohongdian",
                                         "QuestUIMainRichang/btn_quest (2)/xiaohongdian"};

struct ReqTalk {
	int type = 0;
	std::string content;
	FIELDS(ReqTalk, NoBase, type, content)
};
struct ReqRedPacket {
	std::string talkID;
	FIELDS(ReqRedPacket, NoBase, talkID)
};

}  // namespace

class DailyTask::Controller : public PageController<DailyTask> {
public:
	using PageController::PageController;

	void reqThirdGift(int type) { request("/daily", ReqValDaily {.type = type}, &Controller::OnDaily, ++asked); }

	PageRequest& reqThirdGiftReward(const ReqValDailyReward& what) {
		constexpr int noTarotCards = 2042;
		// Remembers the slot for the next ShowDaily, which hands it to SetDataList. Requests
		// without a task, such as that of CatGame, leave it as it was.
		if (what.taskID) m_iview->count = what.taskID;
		// Running out of tarot cards opens an offer instead of a message, and SetData goes with it
		// so the number of cards can be shown anew.
		return request("/dailyreward", what, &Controller::OnReward, what.taskID).onRefused([this](int code) {
			if (code == noTarotCards)
				StoreFastPanel::Offer(2, {m_iview.get(), &DailyTask::SetData});
			else
				showText(codeText(code));
		});
	}

	// The chat panel hears of each outcome: the lines when they come, NoHistory when the request
	// is refused or lost.
	void reqThirdTalk(int before) {
		request("/talk", ReqValTalk {.id = before}, &Controller::OnTalk)
		    .onRefused([this](int code) {
			    m_iview->taskHD->NoHistory();
			    showText(codeText(code));
		    })
		    .onLost([this] { m_iview->taskHD->NoHistory(); });
	}

private:
	void OnDaily(const RespValDaily& answer, int number) {
		// Suppose requests 1 and 2 are out and 2 is answered first: shown becomes 2, and when 1
		// arrives it isn't greater, so it's dropped and shown stays 2.
		if (number > std::exchange(shown, std::max(shown, number))) m_iview->ShowDaily(answer);
	}
	void OnReward(const RespValDailyReward& answer, int slot) { m_iview->ShowRewards(answer, slot); }
	void OnTalk(const RespValTalk& answer) {
		std::vector<TalkDatas> lines;
		readJson(answer.talkData, lines);
		m_iview->taskHD->ShowHistory(std::move(lines));
	}

	int asked = 0, shown = 0;  // times for the day's state; an answer that was overtaken is old news
};

DailyTask::DailyTask() : UIPage(UIType::Normal, UIMode::HideOther, UICollider::None) {
	uiPath = "NoHotFix/privateRes/prefabs/quest/QuestUIMain";
	PATCHABLE_CONSTRUCTOR(DailyTask);
}

DailyTask::~DailyTask() = default;

void DailyTask::Awake(Object& go) {
	PATCHABLE(DailyTask::Awake, this, go);
	m_controller = std::make_unique<Controller>(this);
	toast().InitToast(go);
	taLuoPai = at<Text>("awaken_ban_zong/common_ban_huobi (7)/shengbei");
	// Finds the part's object, adds the component if it is missing and tells it which page it
	// belongs to.
	auto panel = [&]<class T>(Ref<T>& part, std::string_view path) {
		part = go.at(path).getOrAdd<T>();
		part->SetThis(*this);
	};
	panel(taskLV, "QuestUIMainLevel");
	panel(taskED, "QuestUIMainRichang");
	panel(taskHD, "QuestUIMainHudong");
	panel(taskHDCat, "QuestUIMainZhaocaimao");
	onClick("return_btn", this, &DailyTask::Close);
	onClick("awaken_ban_zong/btn_help", this, &DailyTask::Helps);
	// Only the unchosen look gets a handler, as the chosen tab shows the other one. The number is
	// captured by value, since i goes on counting.
	for (int i = 0; auto& tab : tabs) onClick(tab.off, [this, tab = Tab(++i)] { Open(tab); });
}

void DailyTask::Refresh() {
	PATCHABLE(DailyTask::Refresh, this);
	count = 1;
	int wanted = data().number();
	// The page can be opened with the number of a tab. Any number outside the range falls back to
	// typeBtn, the tab of the last time, which Close sets back to Levels.
	Open(wanted >= Levels && wanted <= Chat ? Tab(wanted) : Tab(typeBtn));
	if (HelpUIPanel::isFirstVisit(PrefValSet::getQuest, PrefValSet::saveQuest)) Helps();
}

void DailyTask::CatchUp() {
	PATCHABLE(DailyTask::CatchUp, this);
	ShowCats();
	SetData();
	// The chat has no daily state to ask for.
	if (typeBtn != Chat) m_controller->reqThirdGift(typeBtn);
}

void DailyTask::Open(Tab tab) {
	PATCHABLE(DailyTask::Open, this, tab);
	// Has to be set before CatchUp, which asks for the state of this tab.
	typeBtn = tab;
	taskLV->InitDate();
	taskLV->isChange = true;
	BtnZhuangT(tabs[tab - 1].name);
	CatchUp();
}

void DailyTask::BtnZhuangT(std::string_view name) {
	PATCHABLE(DailyTask::BtnZhuangT, this, name);
	// Without this test an unknown name would switch off all three panels.
	if (std::ranges::find(tabs, name, &TabLook::name) == std::end(tabs)) return;
	for (auto& tab : tabs) {
		bool isChosen = tab.name == name;
		at(tab.on).setActive(isChosen);
		at(tab.off).setActive(!isChosen);
		at(tab.panel).setActive(isChosen);
		if (isChosen) setText("awaken_ban_zong/text_shouji", textOf(tab.label));
	}
}

void DailyTask::Close() {
	PATCHABLE(DailyTask::Close, this);
	typeBtn = Levels;
	ClosePage();
}

void DailyTask::Helps() {
	PATCHABLE(DailyTask::Helps, this);
	HelpUIPanel::over(*gameObject, "quest");
}

// --- quests ---

void DailyTask::DailyReward(const ReqValDailyReward& what, Selectable& button) {
	PATCHABLE(DailyTask::DailyReward, this, what, button);
	m_controller->reqThirdGiftReward(what).lock(button);
}

void DailyTask::CatGame(int num) {
	// Unlike DailyReward this has no button to lock while the answer is awaited.
	PATCHABLE(DailyTask::CatGame, this, num);
	constexpr int catGame = 3;
	m_controller->reqThirdGiftReward({.type = catGame, .number = num});
}

void DailyTask::ShowDaily(const RespValDaily& answer) {
	PATCHABLE(DailyTask::ShowDaily, this, answer);
	// The balances come first, because SetData prints the number of cards from the player's data.
	OwnPlayer::setBalances(answer);
	SetData();
	// An empty field in the answer leaves its part of the page as it is; this holds for the ones
	// below too.
	if (!answer.isopen.empty()) taskED->SetCanFanPai(answer.isopen);
	if (std::vector<FlopTask> cards; !answer.FlopTask.empty() && readJson(answer.FlopTask, cards))
		taskED->SetDataList(cards, count);
	if (!answer.daily.empty()) taskLV->NetDate(answer.daily);

	std::vector<int> dots;
	// This list names the tabs that have something waiting. The chat's dot isn't set from it but
	// from the player's cats, in Setxiaohongdian.
	if (!answer.reddot.empty() && readJson(answer.reddot, dots)) {
		at("btn_main/btn_level/xiaohongdian").setActive(std::ranges::count(dots, Levels));
		at("btn_main/btn_renwu/xiaohongdian").setActive(std::ranges::count(dots, Cards));
	}
	dots.clear();
	if (answer.reddaily.empty() || !readJson(answer.reddaily, dots)) return;
	// Here each entry is a flag for the slot at its position: [0,1,0] lights just the second dot.
	// Extra entries are ignored, and slots without one keep their dot.
	for (size_t i = 0; i < std::min(dots.size(), std::size(slotDots)); ++i) at(slotDots[i]).setActive(dots[i] == 1);
}

void DailyTask::ShowRewards(const RespValDailyReward& answer, int slot) {
	PATCHABLE(DailyTask::ShowRewards, this, answer, slot);
	if (!answer.reward.empty()) ShowPage<PublicUIRewardPage>(answer.reward);
	// The slot has a new task, which is shown at once, before the state asked for below arrives.
	if (answer.taskid) taskED->SetDate(slot, answer.taskid);
	if (typeBtn != Chat) m_controller->reqThirdGift(typeBtn);
	if (!answer.goldcoin.empty()) ShowPage<PublicUIRewardPage>(answer.goldcoin);
}

void DailyTask::SetData() {
	PATCHABLE(DailyTask::SetData, this);
	// May be called before Awake has found the text, and then does nothing.
	if (taLuoPai) taLuoPai->setText(std::to_string(user().TarotCard));
}

// --- the chat ---

void DailyTask::GetTalkData(int num) {
	PATCHABLE(DailyTask::GetTalkData, this, num);
	m_controller->reqThirdTalk(num);
}

std::string refusalOf(int code, const std::string& endTime) {
	std::string text = codeText(code);
	if (endTime.empty()) return text;
	constexpr Milliseconds day = 24 * 60 * 60 * 1000;
	auto end = TimeUtils::parseDateTime(endTime);
	// Whole days, rounded down: 50 hours give 2. Five hours, or a time that can't be read, give 0,
	// which the clamp below raises to 1.
	Milliseconds days = end ? std::abs(*end - TimeUtils::GetUtcTime()) / day : 0;
	return fillIn(text, {std::to_string(std::clamp<Milliseconds>(days, 1, 9999))});
}

// What the player typed is his again when nobody has read it.
void DailyTask::onTamberEvent_Send(int type, const std::string& content) {
	PATCHABLE(DailyTask::onTamberEvent_Send, this, type, content);
	// Holds its own copy of the words, as the answer comes after this call has returned. For
	// anything but words it gives back an empty text.
	auto giveBack = [this, words = type == DailyTaskHD::Words ? content : std::string()] {
		if (taskHD) taskHD->GiveBack(words);
	};
	ask("chat.chatHandler.talk", ReqTalk {type, content}, &DailyTask::OnSaid, type)
	    .onRefusal([this, giveBack](int code, const JsonObject& answer) {
		    // A refusal may carry the time at which it ends, which refusalOf turns into days;
		    // without one the plain text for the code is shown.
		    if (taskHD) taskHD->connect = refusalOf(code, MessageValues::text(answer, "endTime").value_or(""));
		    giveBack();
	    })
	    .onLost(giveBack);
}

void DailyTask::OnSaid(const SocketAnswer&, int type) {
	PATCHABLE(DailyTask::OnSaid, this, SocketAnswer {}, type);
	if (type == DailyTaskHD::Cat && taskHD) ++taskHD->isChange;
}

void DailyTask::onTamberEvent_LingQ(const std::string& talkID, Selectable& button) {
	PATCHABLE(DailyTask::onTamberEvent_LingQ, this, talkID, button);
	// The cat's button is locked for this request, and a refusal shows its text in the chat panel.
	ask("chat.chatHandler.redPacket", ReqRedPacket {talkID}, &DailyTask::OnCat)
	    .lock(button)
	    .onRefused([this](int code) {
		    if (taskHD) taskHD->connect = codeText(code);
	    });
}

void DailyTask::OnCat(const SocketAnswer&) {
	if (taskHD) ++taskHD->isShow;
}

void DailyTask::OtherInfo(const std::string& uid) {
	PATCHABLE(DailyTask::OtherInfo, this, uid);
	ShowPage("HomeUIPage", uid);
}

void DailyTask::ShowCats() {
	PATCHABLE(DailyTask::ShowCats, this);
	int cats = user().fortuneCat;
	// 99 cats are still shown as "x99", and from 100 on it's "x99+".
	setText("QuestUIMainHudong/room_ban_dialog/btn_hongbao/Text", cats >= 100 ? "x99+" : fmt::format("x{}", cats));
	Setxiaohongdian();
}

void DailyTask::Setxiaohongdian() {
	PATCHABLE(DailyTask::Setxiaohongdian, this);
	// Depends on the player's own data alone, so it can be set without waiting for an answer.
	at("btn_main/btn_hudong/xiaohongdian").setActive(user().fortuneCat > 0);
}
