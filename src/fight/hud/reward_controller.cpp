#include "hud/reward_controller.h"

#include "engine/motion/tween.h"
#include "framework/audio/cues.h"
#include "framework/utils/text.h"
#include "hud/battle.h"
#include "hud/game_ui_controller.h"
#include "hud/leave_match.h"
#include "hud/target_controller.h"
#include "net/http_client.h"
#include "net/records/player.h"
#include "net/records/social.h"
#include "phone/analytics.h"
#include "widgets/item_msg_page.h"
#include "widgets/notices.h"
#include "widgets/reward_text.h"
#include "widgets/ui_reward_item.h"

using Match = MapDataContent;

void GameRewardController::Awake() {
	PATCHABLE(GameRewardController::Awake, this);
	static constexpr Label labels[] = {
	    {"content/bg/reward_text_dianjirenyi", "PopupRoot_dianJi"},
	    {"content/bg/reward_ban_rewords/text", "PublicUIPage_huodejiangli"},
	    {"shousheng/text_01", "main_shoushengshuangbei"},
	};
	fillLabels(object(), labels);
	itmeObj1 = object().at("content/items1/item");
	itmeObj2 = object().at("content/items2/Content/item");
	for (auto& model : {itmeObj1, itmeObj2}) model->setActive(false);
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
	isMvp = own && own == bestOfAll() && !Match::isGuide;
}

// Of the rewards for tasks only some are given after the match; the rest was handed out during it.
void GameRewardController::CountTaskRewards() {
	PATCHABLE(GameRewardController::CountTaskRewards, this);
	auto* task = object().getInParents<GameUIController>()->GetTargetController();
	if (Match::isGuide || !task) return;
	std::string date = task->GetDate();
	auto state = splitText(date, ':');
	int level = parseInt(state[0]).value_or(1), rewardId = parseInt(state[1]).value_or(0);
	bool isDone = state[2] != "0";
	auto* row = GlobalConfigureTable::RewardTaskDic.find(rewardId);
	if (!row) return;
	auto steps = splitText(row->reward, ';');
	for (int step = 0; step < std::min(isDone ? level : level - 1, int(steps.size())); ++step) {
		auto fields = splitText(steps[step], ':');
		if (fields.size() > 3 && fields[3] == "2") ++num;
	}
}

void GameRewardController::ShowRewards() {
	PATCHABLE(GameRewardController::ShowRewards, this);
	constexpr int mostInRow = 6;
	if (Match::result)
		for (auto& reward : Match::result->reward)
			l_reward.push_back(rewardOf(reward.surface, reward.gsid, reward.num));
	int all = int(l_reward.size());
	logInfo("rewards of the match: {}", rewardText(l_reward));
	object().at("content/bg/band").setActive(all <= mostInRow);
	for (int i = 0; i < all; ++i) CreateItem(i, all);
	if (all) SoundPlay::share_reward();
	for (auto& item : Items)
		if (all <= mostInRow) item->MiniSix();
	Tween::fade(object().at<Text>("content/bg/reward_text_dianjirenyi"), 1, .3f).after(float(all + 1) * .2f + 1);
}

void GameRewardController::CreateItem(int count, int all) {
	PATCHABLE(GameRewardController::CreateItem, this, count, all);
	constexpr int mostInRow = 6;
	constexpr float distance = 120, height = 100;
	bool isRow = all <= mostInRow;
	Object& model = isRow ? *itmeObj1 : *itmeObj2;
	Object& entry = instantiate(model, model.parent());
	entry.setScale(isRow ? .72f : 1);
	if (isRow) entry.setLocalPosition({distance * (float(count) - float(all - 1) / 2), height});
	int firstOfTasks = all - num;
	setText(entry, "Task", textOf("RewardEWai"));
	entry.at("Mvp").setActive(isMvp && count == firstOfTasks - 1);
	entry.at("Task").setActive(count >= firstOfTasks);
	entry.setActive(true);
	auto& item = entry.add<UIRewardItem>();
	item.Refresh(l_reward[size_t(count)], count, gameItemMsg.get());
	Items.push_back(item);
}

void GameRewardController::Tapped() {
	PATCHABLE(GameRewardController::Tapped, this);
	if (std::exchange(isClose, true)) return;
	start(Match::isGuide ? LeaveLesson() : Leave());
}

// Whatever becomes of the report, the player goes on.
Routine GameRewardController::Leave() {
	PATCHABLE_ROUTINE(GameRewardController::Leave, this);
	ReqThirdBattleField request {.type = 1, .number = Match::comboNumMax};
	auto answer = co_await HttpClient::Call<RespThirdBattleField>("/battlefield", request);
	if (answer.code == 200)
		Match::comboNumMax = 0;
	else
		NoticeUtils::PromptTip(object(), codeText(answer.code));
	if (roomType() == RoomType::League)
		object().getInParents<GameUIController>()->ShowRanking();
	else
		leaveMatch(object());
}

// A finished chapter counts only when the server knows of it, so until then the player may tap again.
Routine GameRewardController::LeaveLesson() {
	PATCHABLE_ROUTINE(GameRewardController::LeaveLesson, this);
	using G = GlobalVariables;
	bool isSkipped = G::guidetype == 1;
	if (isSkipped || G::guide == 4 || G::guide == 9) {
		ReqThirdGuide request {.type = G::guidetype, .guide = G::currentguide};
		auto answer = co_await HttpClient::Call<RespThirdGuide>("/guide", request);
		if (answer.code != 200) {
			isClose = false;
			NoticeUtils::PromptTip(object(), codeText(answer.code));
			co_return;
		}
		if (isSkipped)
			G::guides = answer.guide;
		else
			++G::guide;
		if (AnalyticsReporter::instance) AnalyticsReporter::instance->SetCourse(answer.guide);
	}
	G::currentguide = G::isAdd = 0;
	G::isTriggerEnter = false;
	leaveMatch(object());
}
