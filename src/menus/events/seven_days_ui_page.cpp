/*
 * Shows the first week as seven cards with a detail block for the chosen day. Refresh and CatchUp
 * ask the server for the state; its answer goes through Load, which parses it, to LoadPanel, which
 * redraws the cards and calls Judge for the block. The button there claims a reward, buys the
 * seventh day's gift or jumps to where the task is done. A claim or purchase changes nothing
 * locally but asks for the state again, so what is shown follows the server.
 */
#include "events/seven_days_ui_page.h"

#include "framework/framework.h"
#include "framework/pages/jump_page.h"
#include "framework/utils/text.h"
#include "net/page_controller.h"
#include "net/records/events.h"
#include "net/records/shop.h"
#include "widgets/home_guide.h"
#include "widgets/own_player.h"
#include "widgets/public_ui_reward_page.h"
#include "widgets/reward_text.h"

namespace {
constexpr int lastDay = 7;

// The part of a list that belongs to a task; the last one for those beyond it.
std::string_view partOf(const std::string& list, int index) {
	// Tasks count from 1: of "a;b;c", index 1 gives "a" and index 5 gives "c". The result is a
	// view into the list, so the list must outlive it.
	auto parts = splitText(list, ';');
	return parts[size_t(std::clamp(index, 1, int(parts.size())) - 1)];
}
}  // namespace

// The defaults also describe a day without a row in the table: nothing to jump to, and one step
// that is the last.
struct SevenDaysUIPage::Step {
	int jump = 0, needed = 1;
	std::string title, words, reward;
	bool isLast = true;  // of its day
};

class SevenDaysUIPage::Controller : public PageController<SevenDaysUIPage> {
public:
	using PageController::PageController;

	void reqThirdSevenDays() {
		PATCHABLE(SevenDaysUIPage::Controller::reqThirdSevenDays, this);
		// A refusal is passed over without a message, and the page keeps the state it had.
		request("/magic", ReqThirdSevenDays {}, &Controller::OnState).onRefused([](int) {});
	}
	void reqThirdSevenDaysReward(int day, Button& button) {
		PATCHABLE(SevenDaysUIPage::Controller::reqThirdSevenDaysReward, this, day, button);
		request("/magicreward", ReqThirdSevenDaysReward {.day = day}, &Controller::OnReward).lock(button);
	}
	void reqThirdStore(int day, Button& button) {
		PATCHABLE(SevenDaysUIPage::Controller::reqThirdStore, this, day, button);
		constexpr int firstWeekGift = 7;
		// The day travels along to OnGift, which takes the reward from the table and not from the
		// answer.
		request("/goodsbuy", ReqThirdStore {.goodsID = day, .type = firstWeekGift}, &Controller::OnGift, day)
		    .lock(button);
	}

private:
	void OnState(const RespThirdSevenDays& answer) { m_iview->Load(answer.day, answer.task); }
	void OnReward(const RespThirdSevenDaysReward& answer) {
		ShowPage<PublicUIRewardPage>(answer.reward);
		reqThirdSevenDays();
	}
	void OnGift(const RespThirdStore&, int day) {
		ShowPage<PublicUIRewardPage>(stepOf(day, 1).reward);
		reqThirdSevenDays();
	}
};

SevenDaysUIPage::SevenDaysUIPage() : UIPage(UIType::Normal, UIMode::HideOther, UICollider::None) {
	uiPath = "NoHotFix/privateRes/prefabs/SevenDaysUI/SevenDaysUIMain";
	PATCHABLE_CONSTRUCTOR(SevenDaysUIPage);
}
SevenDaysUIPage::~SevenDaysUIPage() = default;

void SevenDaysUIPage::Awake(Object& go) {
	PATCHABLE(SevenDaysUIPage::Awake, this, go);
	m_controller = std::make_unique<Controller>(this);
	toast().InitToast(go);
	jiangli = at<ItemCell>("DataForDeal/jiangli");
	for (int i = 1; i <= lastDay; ++i) {
		// Six cards are children of the sliding panel; the seventh has a place of its own outside
		// it.
		Object& card = i < lastDay ? *at("ScrollPanel/SlidePanel").child(size_t(i - 1)) : at("7days_diban/diban_07");
		cards[size_t(i - 1)] = card;
		card.getOrAdd<Button>().onClick([this, i] {
			// Until the first answer there is no state to judge a day by, so clicks on the cards
			// do nothing.
			if (day == 0) return;
			SoundPlay::sevendays_card();
			Judge(i);
		});
	}
	onClick("return_btn", [] { UIPage::ClosePage(); });
	onClick("DataForDeal/lingqu", this, &SevenDaysUIPage::MissionBtn);
	at("DataForDeal").setActive(false);
	// The table alone is enough to draw the rewards. With day still 0, no card is framed as
	// today's or faded as past. The cards must be in their array by now.
	ShowCards();
}

void SevenDaysUIPage::Refresh() {
	PATCHABLE(SevenDaysUIPage::Refresh, this);
	CatchUp();
	ContinueGuide();
}

void SevenDaysUIPage::CatchUp() {
	PATCHABLE(SevenDaysUIPage::CatchUp, this);
	m_controller->reqThirdSevenDays();
}

// "1,2:0:0;3,1:1:1": the day, and of its task the place in the day's list, the progress and the state.
void SevenDaysUIPage::Load(int today, const std::string& tasks) {
	PATCHABLE(SevenDaysUIPage::Load, this, today, tasks);
	// The clamp also keeps day from going back to 0, which stands for no answer yet.
	day = std::clamp(today, 1, lastDay);
	task.clear();
	for (auto entry : splitText(tasks, ';')) {
		auto parts = splitText(entry, ',');
		auto numbers = splitText(parts.back(), ':');
		// Malformed entries are skipped. From "3,1:1:1", day 3 gets its first task with progress 1
		// and state Done. The state is clamped because Judge uses it as an index into three words.
		if (parts.size() != 2 || numbers.size() < 3) continue;
		auto number = [&](size_t i) { return parseInt(numbers[i]).value_or(0); };
		task[parseInt(parts[0]).value_or(0)] = {number(0), number(1), State(std::clamp(number(2), 0, 2))};
	}
	LoadPanel();
}

SevenDaysUIPage::Task SevenDaysUIPage::taskOf(int n) const {
	// A day that the answer leaves out counts as being at its first task, open and without
	// progress.
	auto found = task.find(n);
	return found == task.end() ? Task() : found->second;
}

SevenDaysUIPage::Step SevenDaysUIPage::stepOf(int day, int index) {
	auto* row = GlobalConfigureTable::daysDic.find(day);
	if (!row) return {};
	Step step {.title = row->text2,
	           .words = std::string(partOf(row->text1, index)),
	           .reward = std::string(partOf(row->reward, index))};
	// On the seventh day the type column holds the price that ShowCards prints, so it must not be
	// read as a jump.
	if (day == lastDay) return step;
	// With "12:3;5:1", index 1 gives jump 12 and 3 needed, with another task to come; index 2
	// gives jump 5 and is the last.
	auto numbers = splitText(partOf(row->type, index), ':');
	step.jump = parseInt(numbers[0]).value_or(0);
	if (numbers.size() > 1) step.needed = parseInt(numbers[1]).value_or(1);
	step.isLast = index >= int(splitText(row->type, ';').size());
	return step;
}

// --- the week ---

void SevenDaysUIPage::LoadPanel() {
	PATCHABLE(SevenDaysUIPage::LoadPanel, this);
	// Only the first answer chooses today; later ones keep the day that the player is looking at.
	if (dayFa == 0) dayFa = day;
	Task now = taskOf(day);
	bool isTodayDone = stepOf(day, now.index).isLast && now.state != Open;
	// Today counts only when its last task is done or claimed: on day 3 the bar stands at 3/7
	// then, and at 2/7 before.
	at<Image>("7days_jindu/jindutiao").setFillAmount(float(isTodayDone ? day : day - 1) / lastDay);
	at("7days_jindu/riqi/Image").setLocalPosition(at(fmt::format("7days_jindu/riqi/tianshu_0{}", day)).localPosition());
	ShowCards();
	at("DataForDeal").setActive(true);
	Judge(dayFa);
}

// Each with the first thing that its day brings.
void SevenDaysUIPage::ShowCards() {
	PATCHABLE(SevenDaysUIPage::ShowCards, this);
	constexpr std::string_view colors[] = {"a9cdff", "ec96fe", "ffc189"};  // three, four and five stars
	for (int i = 1; i <= lastDay; ++i) {
		Object& card = *cards[size_t(i - 1)];
		auto reward = readReward(stepOf(i, 1).reward);
		auto* item = reward ? GlobalConfigureTable::GetGlobalById(reward->m_surface, reward->id) : nullptr;
		if (item) {
			showItemIcon(card.at<Image>("reward_icon"), item);
			// Stars 3 to 5 map to colours 0 to 2; other items keep a plain name, which also keeps
			// the index within the array.
			bool isRare = item->star >= 3 && item->star <= 5;
			::setText(card, "reward_text",
			          isRare ? fmt::format("<color=#{}>{}</color>", colors[item->star - 3], item->name) : item->name);
			::setText(card, "content", fmt::format("+{}", reward->m_count));
		}
		card.at("biankuang").setActive(i == day);
		if (i >= day) continue;
		std::vector<Image*> past;
		card.collect(past);
		for (auto* part : past) part->setAlpha(.5f);
	}
	auto* gift = GlobalConfigureTable::daysDic.find(lastDay);
	auto hero = gift ? readReward(gift->reward) : std::nullopt;
	if (!hero) return;
	// The hero may have come from elsewhere, so owning it hides the price just as a claimed gift
	// does.
	bool isMine = taskOf(lastDay).state == Claimed || OwnPlayer::hasAlready(hero->m_surface, hero->id);
	::setText(*cards.back(), "Text_jiage",
	          isMine ? textOf("store_owned") : fillIn(textOf("7days_jinxu6yuan"), {gift->type}));
}

// --- one day ---

void SevenDaysUIPage::Judge(int n) {
	PATCHABLE(SevenDaysUIPage::Judge, this, n);
	// MissionBtn acts on this day, so the button always belongs to what the block shows.
	dayFa = n;
	Task now = taskOf(n);
	Step step = stepOf(n, now.index);
	for (int i = 1; i <= lastDay; ++i) cards[size_t(i - 1)]->at("chosen").setActive(i == n);
	// ShowCards fades the images it collects from a past card; the frame of the chosen one is
	// brought back to full strength. That is why LoadPanel calls this after ShowCards.
	cards[size_t(n - 1)]->at<Image>("chosen").setAlpha(1);
	setText("DataForDeal/MissionReq", step.title);
	setText("DataForDeal/MissionName", fmt::format("{} ({}/{})", step.words, now.progress, step.needed));
	jiangli->Show(step.reward);
	setText("DataForDeal/jiangli/content", fmt::format("+{}", readReward(step.reward).value_or(Reward()).m_count));

	constexpr std::string_view words[] = {"PublicUIActivity_qianWang", "global_lingQu",
	                                      "PublicUIactivityPage_yiLingQu"};
	Object& button = at("DataForDeal/lingqu");
	// Today's button is always there, an earlier day's only if its task is done or claimed, a
	// later day's never. On day 4, an open task of day 2 shows none.
	button.setActive(n == day || (n < day && now.state != Open));
	bool isGift = n == lastDay && now.state == Open;  // nowhere to go for that, and it has its price
	setText("DataForDeal/lingqu/Text", textOf(isGift ? "StoreUIPage_goumai" : words[now.state]));
	button.get<Image>()->setGrey(now.state == Claimed);
}

void SevenDaysUIPage::MissionBtn() {
	PATCHABLE(SevenDaysUIPage::MissionBtn, this);
	Task now = taskOf(dayFa);
	auto& button = at<Button>("DataForDeal/lingqu");
	// A claimed task matches no branch, so its grey button does nothing.
	if (now.state == Done)
		m_controller->reqThirdSevenDaysReward(dayFa, button);
	else if (now.state == Open && dayFa == lastDay)
		m_controller->reqThirdStore(dayFa, button);
	else if (now.state == Open)
		JumpPage::Jump(stepOf(dayFa, now.index).jump);
}

// The lesson about it goes on in here.
void SevenDaysUIPage::ContinueGuide() {
	PATCHABLE(SevenDaysUIPage::ContinueGuide, this);
	constexpr int stepInHere = 7;
	auto* guide = HomeGuide::during(HomeGuide::FirstWeek, *gameObject);
	// Outside this lesson there is no guide, and the page opens as usual.
	if (!guide) return;
	guide->StopPointing();
	guide->GoOn(stepInHere);
}
