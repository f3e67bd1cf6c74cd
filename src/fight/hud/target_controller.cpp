/*
 * Follows a task of three steps and shows its count, bar, markers and reward. SetDate reads the
 * whole state from a text and SetDate2 updates step and count; both end in ShowTask. When a goal
 * is met, ShowTask moves on a step and Jindu runs the bar there, with `isleveup` set meanwhile.
 * While it runs, other updates only change the numbers, and All redraws everything at the end.
 */
#include "hud/target_controller.h"

#include "framework/utils/text.h"
#include "hud/battle.h"
#include "widgets/item_cell.h"
#include "widgets/reward_text.h"

static constexpr int lastStep = 3;

static std::vector<int> readNumbers(std::string_view list, char separator) {
	std::vector<int> out;
	// A part that isn't a number becomes 0 and keeps its position, so the later fields don't
	// shift.
	for (auto part : splitText(list, separator)) out.push_back(parseInt(part).value_or(0));
	return out;
}

void TargetController::Awake() {
	PATCHABLE(TargetController::Awake, this);
	icon = object().at<Image>("reward/icon");
	rewardNum = object().at<Text>("reward/TextNum");
	text = object().at<Text>("Quest_text");
	jindu = object().at<Image>("speed/jindu");
	lights = object().at<Animator>("diban");
	lights->setEnabled(false);
	for (int i = 0; i < lastStep; ++i) {
		Object& marker = object().at(fmt::format("speed/jindu01/tu{}", i + 1));
		liang[i] = marker.at("liang");
		an[i] = marker.at("an");
	}
}

void TargetController::SetDate(const std::string& description) {
	PATCHABLE(TargetController::SetDate, this, description);
	auto numbers = readNumbers(description, '_');
	// The text must hold exactly four numbers: task, step, count and reward. Anything else, or an
	// unknown task, hides the panel.
	task = numbers.size() == 4 ? GlobalConfigureTable::TaskBattlefieldDic.find(numbers[0]) : nullptr;
	object().setActive(task != nullptr);
	if (!task) return;
	goals = readNumbers(task->num, ';');
	targetLev = std::clamp(numbers[1], 1, lastStep);
	targetNum = numbers[2];
	RewardId = numbers[3];
	ShowTask();
}

void TargetController::SetDate2(int tasklev, int tasknum) {
	PATCHABLE(TargetController::SetDate2, this, tasklev, tasknum);
	if (!task) return;
	targetLev = std::clamp(tasklev, 1, lastStep);
	targetNum = tasknum;
	ShowTask();
}

int TargetController::goal(int step) const {
	// Steps count from 1. One without an entry in the task's list has goal 0.
	return size_t(step) <= goals.size() ? goals[step - 1] : 0;
}

void TargetController::ShowTask() {
	PATCHABLE(TargetController::ShowTask, this);
	if (targetNum != goal(targetLev)) {
		// The running bar ends with All, which draws the newest numbers then.
		if (isleveup) return;
		jindu->setFillAmount(progress());
		return All();
	}
	// Before the step moves on, so the finished count, such as 5/5, stays in view while the bar
	// runs.
	ShowCount();
	lights->setEnabled(true);
	if (targetLev == lastStep)
		done = 1;
	else
		++targetLev;
	// A routine already running reads progress() anew on each round and so carries on to the new
	// step by itself.
	if (!isleveup) start(Jindu());
	constexpr int countsAnew = 1;
	// For tasks that count each step from zero. The text isn't redrawn here, so the zero appears
	// only once All runs.
	if (task->countType == countsAnew && !done) targetNum = 0;
}

float TargetController::progress() const {
	// Steps 1, 2 and 3 stand at 0, .5 and 1 of the bar.
	return float(targetLev - 1) / (lastStep - 1);
}

// A step's worth of the bar, then the next step. Another one may be done while it runs.
Routine TargetController::Jindu() {
	PATCHABLE_ROUTINE(TargetController::Jindu, this);
	constexpr float step = .05f;
	isleveup = true;
	while (jindu->fillAmount() < progress()) {
		// Cut off at the target, so the bar doesn't overshoot. Half a bar takes about ten rounds,
		// or 1.5 seconds.
		jindu->setFillAmount(std::min(jindu->fillAmount() + step, progress()));
		co_await seconds(.15);
	}
	isleveup = false;
	lights->setEnabled(false);
	All();
}

void TargetController::All() {
	PATCHABLE(TargetController::All, this);
	for (int step = 1; step <= lastStep; ++step) {
		// At step 2, marker 2 has `liang` on, marker 3 has `an` on and marker 1 has neither. The
		// last marker loses `liang` too once its goal is reached.
		bool isNow = step == targetLev && !(step == lastStep && targetNum >= goal(lastStep));
		liang[step - 1]->setActive(isNow);
		an[step - 1]->setActive(step > targetLev);
	}
	ShowReward();
	ShowCount();
}

void TargetController::ShowCount() {
	text->setText(fillIn(task->text, {std::to_string(targetNum), std::to_string(goal(targetLev))}));
}

void TargetController::ShowReward() {
	PATCHABLE(TargetController::ShowReward, this);
	constexpr int scoreItem = 100887;  // looks like the arena's crystals
	auto* row = GlobalConfigureTable::RewardTaskDic.find(RewardId);
	auto rewards = readRewards(row ? row->reward : "");
	// If the list has no reward for this step, the icon and number from before stay.
	if (rewards.size() < size_t(targetLev)) return;
	auto& reward = rewards[targetLev - 1];
	if (reward.id == scoreItem && MapDataContent::map)
		icon->setSprite(ABManager::LoadResSingle<Sprite>(MapDataContent::map->Ab, MapDataContent::map->scoreIcon));
	else
		showItemIcon(*icon, GlobalConfigureTable::GetGlobalById(reward.m_surface, reward.id));
	rewardNum->setText("+" + std::to_string(reward.m_count));
}

std::string TargetController::GetDate() const {
	// GameRewardController::CountTaskRewards splits this at the colons and relies on the order of
	// the fields.
	return fmt::format("{}:{}:{}", targetLev, RewardId, done);
}
