/*
 * Draws the day's three quest cards and, below them, the box for the chosen one. Callers count
 * slots from 1, the card array from 0, and card() converts between them. Taps on a card or on the
 * box go through the panel to the page's DailyReward, while quests and progress are put on the
 * cards through SetCanFanPai, SetDataList and SetDate. The box gets its values only in Select, so
 * after a card changes, Select has to run again before the box shows it.
 */
#include "framework/utils/text.h"
#include "quests/daily_task.h"
#include "widgets/item_cell.h"
#include "widgets/own_player.h"

namespace {

enum { cardSlot = 2 };  // the kind of "/dailyreward"
enum Receive { Claim = 1, Flip };

constexpr std::string_view slots[] = {"btn_quest", "btn_quest (1)", "btn_quest (2)"};
constexpr int gates[] = {0, 6, 7};  // buttons of the table of openings

// The level that opens a slot, counted from 0. Gate 0 stands for no gate, so the first slot gives
// 0, and so does a gate the table doesn't have.
int levelFor(size_t slot) {
	auto* gate = gates[slot] ? GlobalConfigureTable::GetOpenBybuttonId(gates[slot]) : nullptr;
	return gate ? gate->num : 0;
}

}  // namespace

// --- the panel ---

void DailyTaskED::SetThis(DailyTask& page) {
	PATCHABLE(DailyTaskED::SetThis, this, page);
	dailyTask = page;
	eDReward = object().at("rankreward").getOrAdd<DailyTaskEDReward>();
	eDReward->SetThis(*this);
	for (size_t i = 0; i < cards.size(); ++i) {
		Object& place = object().at(slots[i]);
		cards[i] = place.getOrAdd<DailyTaskEDItem>();
		cards[i]->SetThis(*this, int(i) + 1);
		std::string text = textOf("quest_jijiesuo", "Level _");
		// Only the first blank is filled: with a gate of 12, "Level _" becomes "Level 12". A text
		// without a blank stays as it is.
		if (auto blank = text.find('_'); blank != text.npos) text.replace(blank, 1, std::to_string(levelFor(i)));
		setText(place, "ban_suo/text", text);
	}
}

void DailyTaskED::OnEnable() {
	PATCHABLE(DailyTaskED::OnEnable, this);
	// The cards are made in SetThis, so a panel that is enabled before it has nothing to reset.
	if (!dailyTask) return;
	// The old quests go first. Select then finds an empty card and shows text_nothing until new
	// data is set.
	for (auto& card : cards) card->Forget();
	GetLevel();
	Select(1);
}

// The cover it switches is what isLocked() reads, so this decides which cards react to taps.
void DailyTaskED::GetLevel() {
	PATCHABLE(DailyTaskED::GetLevel, this);
	for (size_t i = 0; i < cards.size(); ++i) {
		bool isLocked = OwnPlayer::user().m_level < levelFor(i);
		cards[i]->object().at("ban_suo").setActive(isLocked);
		if (isLocked) cards[i]->object().at("btn_mianfei").setActive(false);
	}
}

// With "1:0:0" the first card offers the replacement for tarot cards and the other two the free
// turn. A short list leaves the remaining cards as they were, and entries past the third are
// ignored.
void DailyTaskED::SetCanFanPai(const std::string& isopen) {
	PATCHABLE(DailyTaskED::SetCanFanPai, this, isopen);
	auto used = splitText(isopen, ':');
	for (size_t i = 0; i < std::min(cards.size(), used.size()); ++i) cards[i]->SetCanFanPai(used[i] == "1");
	// Has to come last: the loop also switches on the free button of locked cards, and this hides
	// it again.
	GetLevel();
}

void DailyTaskED::SetDataList(const std::vector<FlopTask>& tasks, int slot) {
	PATCHABLE(DailyTaskED::SetDataList, this, tasks, slot);
	for (int i = 1; i <= int(cards.size()); ++i) {
		auto task = std::ranges::find(tasks, i, &FlopTask::taskID);
		// Before FlishNum, because a new quest resets the card's progress and would wipe what was
		// just set.
		card(i).SetDate(task == tasks.end() ? 0 : task->id);  // yesterday's are gone
		if (task != tasks.end()) card(i).FlishNum(task->CurrentTimes, task->status, task->demandcard);
	}
	// card() doesn't check its index, so a slot of 0 becomes 1 and one of 7 becomes 3.
	Select(std::clamp(slot, 1, int(cards.size())));
}

void DailyTaskED::SetDate(int slot, int id) {
	PATCHABLE(DailyTaskED::SetDate, this, slot, id);
	if (slot < 1 || slot > int(cards.size())) return;
	card(slot).SetDate(id);
	card(slot).object().at("btn_mianfei").setActive(false);  // another turn isn't free
}

// Expects a slot from 1 to 3. A card without a quest hides the box, as there is no table row to
// fill it from.
void DailyTaskED::Select(int slot) {
	PATCHABLE(DailyTaskED::Select, this, slot);
	typeItem = slot;
	if (dailyTask) dailyTask->count = slot;  // the next answer stays with it
	for (int i = 1; i <= int(cards.size()); ++i) card(i).object().at("xuanzhong").setActive(i == slot);
	auto& chosen = card(slot);
	eDReward->object().setActive(chosen.taskDaily);
	object().at("text_nothing").setActive(!chosen.taskDaily);
	if (chosen.taskDaily) eDReward->SetData(*chosen.taskDaily, chosen.flish, chosen.states);
}

void DailyTaskED::FanPai(int slot, Selectable& button) {
	PATCHABLE(DailyTaskED::FanPai, this, slot, button);
	dailyTask->DailyReward({.type = cardSlot, .taskID = slot, .Receive = Flip}, button);
}

// The box doesn't know its slot, so the claim is for the card that was selected last.
void DailyTaskED::Lingq(Selectable& button) {
	PATCHABLE(DailyTaskED::Lingq, this, button);
	dailyTask->DailyReward({.type = cardSlot, .taskID = typeItem, .Receive = Claim}, button);
}

int DailyTaskED::TaLuoPaiNum() const {
	return OwnPlayer::user().TarotCard;
}

// --- a card ---

void DailyTaskEDItem::SetThis(DailyTaskED& panel, int number) {
	PATCHABLE(DailyTaskEDItem::SetThis, this, panel, number);
	dailyTaskED = panel;
	slot = number;
	animator = object().at<Animator>("QuestUIMainRichang_dh_fanpai");
	onClick(object(), "", [this] {
		if (!isLocked()) dailyTaskED->Select(slot);
	});
	onClick(object(), "btn_mianfei", this, &DailyTaskEDItem::Flip);
	object().at("btn_goumai").getOrAdd<Button>().onClick(this, &DailyTaskEDItem::Replace);
}

// The turn is ended before SetDate, which otherwise would leave the card undrawn.
void DailyTaskEDItem::Forget() {
	PATCHABLE(DailyTaskEDItem::Forget, this);
	isPlaying = false;
	SetDate(0);
}

void DailyTaskEDItem::SetCanFanPai(bool isFreeUsed) {
	PATCHABLE(DailyTaskEDItem::SetCanFanPai, this, isFreeUsed);
	object().at("btn_goumai").setActive(isFreeUsed);
	object().at("btn_mianfei").setActive(!isFreeUsed);
}

void DailyTaskEDItem::SetDate(int id) {
	PATCHABLE(DailyTaskEDItem::SetDate, this, id);
	auto* quest = GlobalConfigureTable::TaskDailyDic.find(id);
	// Progress belongs to the quest, so it is dropped only when the table row changes. Setting the
	// same id again keeps it.
	if (std::exchange(taskDaily, quest) != quest) flish = 0, states = Open;
	// A quest that arrives during the turn is kept but not drawn yet; Update draws it when the
	// animation is over.
	if (!isPlaying) ShowData();
}

// Shows one of three looks: the animation alone while the card turns, else the face when there is
// a quest, else the back.
void DailyTaskEDItem::ShowData() {
	PATCHABLE(DailyTaskEDItem::ShowData, this);
	object().at("QuestUIMainRichang_dh_fanpai").setActive(isPlaying);
	object().at("tu_imageOff").setActive(!taskDaily && !isPlaying);
	for (auto part : {"tu_image", "text_name"}) object().at(part).setActive(taskDaily && !isPlaying);
	if (!taskDaily) return;
	enum { easy = 1, normal };
	// Any difficulty other than 1 and 2 gets the third text.
	auto difficulty = taskDaily->difficulty == easy     ? "PopupRoot_jiandan"
	                  : taskDaily->difficulty == normal ? "PopupRoot_puTong"
	                                                    : "PopupRoot_kunnan";
	setText(object(), "text_name", textOf(difficulty));
	object()
	    .at<Image>("tu_image")
	    .setSprite(ResourceMgr::Instance().Load<Sprite>("NoHotFix/privateRes/images/room/" + taskDaily->signName));
}

void DailyTaskEDItem::FlishNum(int num, int state, int money) {
	PATCHABLE(DailyTaskEDItem::FlishNum, this, num, state, money);
	flish = num;
	states = state;
	// The label is also where Replace reads the price from, so it must stay a plain number.
	setText(object(), "btn_goumai/text_value", std::to_string(money));
	object().at<Image>("btn_goumai").setGrey(state == Done);
}

void DailyTaskEDItem::Flip() {
	PATCHABLE(DailyTaskEDItem::Flip, this);
	if (isLocked()) return;
	Fp("btn_mianfei");
	// The turn doesn't wait for the answer. It covers the time until the new quest is known.
	Turn();
}

// The request goes out whatever he has: its refusal offers him cards.
void DailyTaskEDItem::Replace() {
	PATCHABLE(DailyTaskEDItem::Replace, this);
	if (isLocked() || isPlaying || states == Done) return;  // what is done is claimed first
	SoundPlay::sevendays_card();
	Fp("btn_goumai");
	// With a price of 3 and two tarot cards the request is sent, but the card doesn't turn. A
	// label that isn't a number counts as a price of 0.
	if (dailyTaskED->TaLuoPaiNum() >= parseInt(object().at<Text>("btn_goumai/text_value").text()).value_or(0)) Turn();
}

void DailyTaskEDItem::Fp(std::string_view button) {
	PATCHABLE(DailyTaskEDItem::Fp, this, button);
	dailyTaskED->FanPai(slot, object().at<Button>(button));
	// Makes the page's count this slot, even if another card was chosen before the tap.
	dailyTaskED->Select(slot);
}

void DailyTaskEDItem::Turn() {
	PATCHABLE(DailyTaskEDItem::Turn, this);
	isPlaying = true;
	ShowData();
}

// Whatever has become of it meanwhile, the card ends with its face when there is a quest, or else with its back.
void DailyTaskEDItem::Update() {
	if (!isPlaying || !animator || animator->normalizedTime() < 1) return;
	isPlaying = false;
	ShowData();
}

// --- what it asks for ---

void DailyTaskEDReward::SetThis(DailyTaskED& panel) {
	PATCHABLE(DailyTaskEDReward::SetThis, this, panel);
	dailyTaskED = panel;
	onClick(object(), "button_lingqu", this, &DailyTaskEDReward::Claim);
}

void DailyTaskEDReward::SetData(const ValTaskDaily& quest, int done, int status) {
	PATCHABLE(DailyTaskEDReward::SetData, this, quest, done, status);
	state = status;
	setText(object(), "title_01/text_quest", quest.text);
	setText(object(), "title_01/text_num", fmt::format("({}/{})", done, quest.times));
	constexpr std::string_view cells[] = {"reword_01", "reword_01 (1)", "reword_01 (2)"};
	auto rewards = splitText(quest.reward, ';');
	// There are three cells: two rewards hide the last one, and a fourth reward would not be
	// shown.
	for (size_t i = 0; i < std::size(cells); ++i) {
		object().at(cells[i]).setActive(i < rewards.size());
		if (i < rewards.size()) object().at<ItemCell>(cells[i]).Show(rewards[i]);
	}
	// Grey covers both an unfinished and a claimed quest; the button's text tells them apart.
	object().at<Image>("button_lingqu").setGrey(state != DailyTaskEDItem::Done);
	setText(object(), "button_lingqu/text_lingqu",
	        textOf(state == DailyTaskEDItem::Claimed ? "PublicUIactivityPage_yiLingQu" : "global_lingQu"));
}

void DailyTaskEDReward::Claim() {
	PATCHABLE(DailyTaskEDReward::Claim, this);
	// Checked here as well, so a tap in another state sends nothing.
	if (state == DailyTaskEDItem::Done) dailyTaskED->Lingq(object().at<Button>("button_lingqu"));
}
