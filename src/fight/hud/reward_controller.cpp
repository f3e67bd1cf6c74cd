/*
 * Lists the rewards of the match and takes the player out of it on a tap. The order in Awake
 * matters: FindBest sets `isMvp` and CountTaskRewards sets `num`, and ShowRewards needs both to
 * tell which entries are extras. Tapped then splits the way out: a lesson may send its report and
 * clears the guide's state, while an ordinary match reports its combo first.
 */
#include "hud/reward_controller.h"

#include "framework/utils/text.h"
#include "hud/battle.h"
#include "hud/game_ui_controller.h"
#include "hud/leave_match.h"
#include "hud/lesson_report.h"
#include "hud/target_controller.h"
#include "net/http_client.h"
#include "net/records/social.h"
#include "widgets/item_msg_page.h"
#include "widgets/notices.h"
#include "widgets/reward_reveal.h"
#include "widgets/reward_text.h"

using Match = MapDataContent;

void GameRewardController::Awake() {
	PATCHABLE(GameRewardController::Awake, this);
	fillLabel(object(), {"shousheng/text_01", "main_shoushengshuangbei"});
	object().at("collider").getOrAdd<Button>().onClick(this, &GameRewardController::Tapped);
	if (Object* details = ResourceMgr::Instance().CreateGameObject(
	        "NoHotFix/privateRes/prefabs/MainUI/MainUIItemPublicView", object())) {
		details->setActive(false);
		gameItemMsg = details->add<GameItemMsg>();
	}
	FindBest();
	CountTaskRewards();
	ShowRewards();
}

void GameRewardController::FindBest() {
	PATCHABLE(GameRewardController::FindBest, this);
	auto* own = ownResult();
	object().at("shousheng").setActive(own && own->rewardDouble == 1);
	// Compared by address: the player is best when both calls give the same line. A guide match
	// names no best.
	isMvp = own && own == bestOfAll() && !Match::isGuide;
}

// Of the rewards for tasks only some are given after the match; the rest was handed out during it.
void GameRewardController::CountTaskRewards() {
	PATCHABLE(GameRewardController::CountTaskRewards, this);
	auto* task = object().getInParents<GameUIController>()->GetTargetController();
	if (Match::isGuide || !task) return;
	std::string date = task->GetDate();
	// The text comes from TargetController::GetDate and has its three fields in this order: step,
	// reward id, done.
	auto state = splitText(date, ':');
	int level = parseInt(state[0]).value_or(1), rewardId = parseInt(state[1]).value_or(0);
	bool isDone = state[2] != "0";
	auto* row = GlobalConfigureTable::RewardTaskDic.find(rewardId);
	if (!row) return;
	auto steps = splitText(row->reward, ';');
	// The step given is the one in progress, so it counts only once the task is done: step 2
	// unfinished looks at one reward, step 3 finished at three. The row's own length is the upper
	// limit.
	for (int step = 0; step < std::min(isDone ? level : level - 1, int(steps.size())); ++step) {
		auto fields = splitText(steps[step], ':');
		if (fields.size() > 3 && fields[3] == "2") ++num;
	}
}

void GameRewardController::ShowRewards() {
	PATCHABLE(GameRewardController::ShowRewards, this);
	std::vector<ValReward> rewards;
	if (Match::result)
		for (auto& reward : Match::result->reward) rewards.push_back(rewardOf(reward.surface, reward.gsid, reward.num));
	logInfo("rewards of the match: {}", rewardText(rewards));
	auto& reveal = object().getOrAdd<RewardReveal>();
	// Task rewards stand at the end of the list. With 5 rewards and `num` 2, entries 3 and 4 are
	// marked as tasks and entry 2, the last before them, as the best player's.
	reveal.dress = [this, firstOfTasks = int(rewards.size()) - num](Object& entry, size_t index) {
		setText(entry, "Task", textOf("RewardEWai"));
		entry.at("Mvp").setActive(isMvp && int(index) == firstOfTasks - 1);
		entry.at("Task").setActive(int(index) >= firstOfTasks);
	};
	reveal.Show(rewards, gameItemMsg.get());
}

void GameRewardController::Tapped() {
	PATCHABLE(GameRewardController::Tapped, this);
	// Set before anything is sent, since Leave waits for an answer and a second tap meanwhile
	// would report the match again.
	if (std::exchange(isClose, true)) return;
	if (!Match::isGuide)
		start(Leave());
	else if (LessonReport::isDue())
		LessonReport::send(object(), [this] { LeaveLesson(); });
	else
		LeaveLesson();
}

// Whatever becomes of the report, the player goes on.
Routine GameRewardController::Leave() {
	PATCHABLE_ROUTINE(GameRewardController::Leave, this);
	ReqThirdBattleField request {.type = 1, .number = Match::comboNumMax};
	auto answer = co_await HttpClient::Call<RespThirdBattleField>("/battlefield", request);
	// The highest combo is cleared only when the report was accepted; otherwise it is kept and a
	// notice shows the code.
	if (answer.code == 200)
		Match::comboNumMax = 0;
	else
		NoticeUtils::PromptTip(object(), codeText(answer.code));
	if (roomType() == RoomType::League)
		object().getInParents<GameUIController>()->ShowRanking();
	else
		leaveMatch(object());
}

void GameRewardController::LeaveLesson() {
	PATCHABLE(GameRewardController::LeaveLesson, this);
	using G = GlobalVariables;
	G::currentguide = G::isAdd = 0;
	G::isTriggerEnter = false;
	leaveMatch(object());
}
