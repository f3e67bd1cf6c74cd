/*
 * Drives three kinds of event, in which rewards come by a code, a wheel or a draw. Bind fills the
 * fixed parts from the table's row, Build takes over the server's answer, and a tap goes through
 * Claim, whose callback runs once something is granted. That can be after the layout is gone, so
 * the wheel and the lottery hold a Ref to themselves and show the prize even without it. On the
 * wheel, RewardNum is set from the answer until Finish and keeps a second turn from starting.
 */
#include "events/activity_models.h"
#include "events/public_ui_activity_page.h"
#include "framework/framework.h"
#include "framework/utils/text.h"
#include "tables/global_configure_table.h"
#include "widgets/item_cell.h"
#include "widgets/online_reward.h"
#include "widgets/public_ui_reward_page.h"

// --- gift codes ---

void FirstModel::Bind() {
	PATCHABLE(FirstModel::Bind, this);
	constexpr Vec2 step {120, 0};
	constexpr size_t atOnce = 5;
	setText(object(), "lingqujiangli/text_jianglilingqu", textOf("PublicUIActivityPage_285"));
	rewards.bind(object().at("rewardlist/slidepanel/reward"));
	std::vector<Reward> all;
	for (auto& entry : readRewardRows(row->reward)) all.insert(all.end(), entry.begin(), entry.end());
	// The arrows appear only with more than 5 rewards; a tap then moves the strip by 120.
	object().at("change").setActive(all.size() > atOnce);
	auto& strip = object().at<ScrollView>("rewardlist");
	onClick(object(), "change/jiantou_01", [&strip, step] { strip.scroll(step); });
	onClick(object(), "change/jiantou_02", [&strip, step] { strip.scroll(-step); });
	auto& button = object().at<Button>("lingqujiangli");
	onClick(object(), "lingqujiangli",
	        [this, all, &button] { ClaimRewards({.cdk = object().at<InputField>("InputField").text()}, button, all); });
	rewards.show(all, [](ItemCell& cell, Reward& reward) { cell.Show(reward); });
}

void FirstModel::Build(const RespThirdActive&) {}

// --- the wheels ---

bool SecondModel::takesTickets() const {
	// Has to agree with the eighth entry of kinds in the activity page, which gives this class its
	// second layout. There a turn costs a ticket instead of waiting time.
	constexpr int ticketWheel = 8;
	return row->model == ticketWheel;
}

void SecondModel::Bind() {
	PATCHABLE(SecondModel::Bind, this);
	// A row without rewards still takes a place, since the server's prize number counts places
	// from 1.
	for (auto& entry : readRewardRows(row->reward, RewardForm::NeedItem))
		prizes.push_back(entry.empty() ? Reward() : entry[0]);
	prizes.resize(std::min(prizes.size(), slots));
	Object& wheel = object().at("choujiangchi");
	for (size_t i = 0; i < slots; ++i) {
		wheel.child(i)->at("reword").setActive(i < prizes.size());
		if (i < prizes.size()) wheel.child(i)->at<ItemCell>("reword").Show(prizes[i]);
	}
	setText(object(), "text_01", row->text);
	onClick(object(), "button_01", this, &SecondModel::Turn);
	if (takesTickets()) {
		setText(object(), "button_01/text_02", textOf("PublicUIActivityPage_yougesuipan"));
		object().at<Image>("button_01/tu_02").setSprite(ABManager::LoadResSingle<Sprite>("rewards", row->value1));
		return;
	}
	setText(object(), "button_01/text_01", textOf("PublicUIActivityPage_286"));
	setText(object(), "text_03", fmt::format("/{}", splitText(row->value1, ';').size()));
}

void SecondModel::Build(const RespThirdActive& answer) {
	PATCHABLE(SecondModel::Build, this, answer);
	countChoujiang = answer.RemaTimes;
	raffleTickets = answer.raffleTickets;
	ChangeNum();
	if (takesTickets()) return;
	// An answer without a timeslot goes on from the seconds that were left.
	int left = SurplusTime;
	if (!answer.timeslot.empty()) {
		auto seconds = [](const std::string& ms) { return parseInt<int64_t>(ms).value_or(0) / 1000; };
		// The wait in seconds, from times in milliseconds: start 1000000, timeslot 300000, now
		// 1120000 and Duration 60000 give 1000 + 300 - 1120 - 60 = 120. A field that can't be read
		// counts as 0.
		left = int(std::max<int64_t>(0, seconds(answer.startTimes) + seconds(answer.timeslot) - seconds(answer.utcMs) -
		                                    seconds(answer.Duration)));
		OnlineReward::restart(left);
	}
	CountDown(left);
}

void SecondModel::ChangeNum() {
	PATCHABLE(SecondModel::ChangeNum, this);
	if (takesTickets())
		setText(object(), "button_01/tu_02/text_num", fmt::format("*{}", raffleTickets));
	else
		setText(object(), "text_02", std::to_string(countChoujiang));
}

void SecondModel::CountDown(int seconds) {
	SurplusTime = seconds;
	// Two timers at once would both lower SurplusTime, so the old one is stopped first.
	stopRoutine("Timer1");
	start(Timer1(), "Timer1");
}

Routine SecondModel::Timer1() {
	PATCHABLE_ROUTINE(SecondModel::Timer1, this);
	// The pass for 0 still runs: it writes the zero and takes the grey off the button. The loop
	// then ends at -1, which Turn also accepts as ready.
	for (; SurplusTime >= 0; --SurplusTime) {
		setText(object(), "daojishi_01/text_01", TimeUtils::FormatTime2(SurplusTime));
		object().at<Image>("button_01").setGrey(SurplusTime > 0);
		co_await seconds(1);
	}
}

void SecondModel::Turn() {
	PATCHABLE(SecondModel::Turn, this);
	if (RewardNum || (!takesTickets() && SurplusTime > 0)) return;
	Claim({}, object().at<Button>("button_01"), [self = Ref(this), prizes = prizes](auto& answer) {
		if (self) return self->OnTurned(answer);
		if (answer.randomNum >= 1 && answer.randomNum <= int(prizes.size()))  // he has gone on to something else
			UIPage::ShowPage<PublicUIRewardPage>(rewardReference(prizes[size_t(answer.randomNum - 1)]));
	});
}

void SecondModel::OnTurned(const RespThirdActiveReward& answer) {
	PATCHABLE(SecondModel::OnTurned, this, answer);
	// A number outside the prizes can't be lit or shown, so the state is asked for again instead.
	if (answer.randomNum < 1 || answer.randomNum > int(prizes.size())) return Ask();
	RewardNum = answer.randomNum;
	object().at<Button>("button_01").setInteractable(false);
	if (takesTickets()) {
		// The number on the button follows in Finish, when the wheel has stopped; the dot changes
		// now.
		raffleTickets = std::max(0, raffleTickets - 1);
		ShowTicketDots(raffleTickets);
	} else {
		countChoujiang = std::max(0, countChoujiang - 1);
		ChangeNum();
		int left = answer.SurplusTime / 1000;
		OnlineReward::restart(left);
		CountDown(left);
		page->ShowDot(row->id, false);
	}
	start(ChouJiang());
}

// Twice round, then on to the one that was won; slower each time.
Routine SecondModel::ChouJiang() {
	PATCHABLE_ROUTINE(SecondModel::ChouJiang, this);
	constexpr int rounds = 2;
	// The last step lights index (steps - 1) % slots, which is RewardNum - 1: prize 3 stops on
	// index 2 after two full rounds. The pauses are 0.1, 0.15 and 0.2 seconds by round, and the
	// last light stays for 1.5.
	int steps = RewardNum + rounds * int(slots);
	page->Shade(true);
	for (int i = 0; i < steps; ++i) {
		Lights(size_t(i) % slots);
		bool isLast = i == steps - 1;
		co_await seconds(isLast ? 1.5 : .1 + .05 * (i / int(slots)));
	}
	Finish();
}

void SecondModel::Lights(size_t on) {
	Object& wheel = object().at("choujiangchi");
	for (size_t i = 0; i < slots; ++i) wheel.child(i)->child(0)->setActive(i == on);
}

void SecondModel::Finish() {
	PATCHABLE(SecondModel::Finish, this);
	// Needs a RewardNum of at least 1. Clearing it in the same step keeps Leave from finishing
	// this turn a second time.
	Reward won = prizes[size_t(std::exchange(RewardNum, 0) - 1)];
	if (page) page->Shade(false);
	// No place has the index slots, so this puts out the lights.
	Lights(slots);
	object().at<Button>("button_01").setInteractable(true);
	ChangeNum();
	UIPage::ShowPage<PublicUIRewardPage>(rewardReference(won));
}

// Leaving in the middle of a turn shows the prize at once, as it has been granted already.
void SecondModel::Leave() {
	if (RewardNum) Finish();
}

// --- the lottery ---

void SixthModel::Bind() {
	PATCHABLE(SixthModel::Bind, this);
	enum { one = 1, twelve = 2 };
	for (auto label :
	     {"button_1ci/button_01/text_02", "button_12ci/button_02/text_02", "button_free/button_03/text_02"})
		setText(object(), label, textOf("PublicUIActivityPage_287"));
	auto prices = splitText(row->price, ':');
	// The row gives the price of one draw and of twelve, parted by a colon; a missing one leaves
	// the number blank.
	auto cost = [&](size_t i) {
		return textOf("PublicUIActivityPage_300") + textOf("StoreUIMain_moFaShi") + "·" +
		       std::string(i < prices.size() ? prices[i] : "");
	};
	setText(object(), "button_1ci/tu_01/text", cost(0));
	setText(object(), "button_12ci/tu_02/text", cost(1));
	setText(object(), "button_free/tu_03/text",
	        textOf("PublicUIActivityPage_300") + textOf("PublicUIActivityPage_244") + "·1");
	// The free button asks for the same single draw as the first one; ShowTickets lets just one of
	// the two be seen.
	for (auto [button, choice] :
	     {std::pair("button_1ci/button_01", one), {"button_12ci/button_02", twelve}, {"button_free/button_03", one}})
		onClick(object(), button, [this, button = button, choice = choice] { Draw(choice, button); });
	ShowTickets();
}

void SixthModel::Build(const RespThirdActive& answer) {
	PATCHABLE(SixthModel::Build, this, answer);
	raffleTickets = answer.raffleTickets;
	ShowTickets();
}

void SixthModel::ShowTickets() {
	setText(object(), "text_time", textOf("PublicUIActivityPage_244") + " " + std::to_string(raffleTickets));
	object().at("button_free").setActive(raffleTickets > 0);
	object().at("button_1ci").setActive(raffleTickets <= 0);
}

void SixthModel::Draw(int choice, std::string_view button) {
	PATCHABLE(SixthModel::Draw, this, choice, button);
	Claim({.id = choice}, object().at<Button>(button), [self = Ref(this), choice](auto& answer) {
		// A single draw counts as paid by ticket whenever one is left, which matches the free
		// button being the one on show then.
		if (self && choice == 1 && self->raffleTickets > 0) {
			--self->raffleTickets;
			self->ShowTickets();
			self->ShowTicketDots(self->raffleTickets);
		}
		UIPage::ShowPage<PublicUIRewardPage>(answer.fragment);
	});
}
