/*
 * Fills the closing screen of the watch mode once the match result is there. Awake sets the fixed
 * labels and hides what depends on the result; Update then polls MapDataContent::result and calls
 * ShowResult a single time, which writes the figures, marks a best score and lists the rewards.
 * Close works before that too and leads out through leaveMatch.
 */
#include "hud/magic_watchma_mode_over.h"

#include "framework/audio/cues.h"
#include "framework/utils/text.h"
#include "hud/battle.h"
#include "hud/leave_match.h"
#include "hud/rolling_number.h"
#include "widgets/item_cell.h"
#include "widgets/reward_text.h"

void MagicWatchmaModeOver::Awake() {
	PATCHABLE(MagicWatchmaModeOver::Awake, this);
	static constexpr Label labels[] = {
	    {"text_01", "ResultRankController_defen"},
	    {"btn_close/result_text_tuichu", "HeroUIPage_Goon"},
	    {"ban_value_02/jinrizuigao", "MagicWatchmaModeOver_38"},
	    {"ban_value_02/lishizuigao", "MagicWatchmaModeOver_39"},
	};
	fillLabels(object(), labels);
	object().at("text_01/tu").setActive(false);
	// The first child serves only as the model that ShowRewards copies, so it stays hidden.
	object().at("rewods").child(0)->setActive(false);
	onClick(object(), "btn_close", this, &MagicWatchmaModeOver::Close);
}

void MagicWatchmaModeOver::Update() {
	if (!isShow && MapDataContent::result) ShowResult();
}

void MagicWatchmaModeOver::ShowResult() {
	PATCHABLE(MagicWatchmaModeOver::ShowResult, this);
	// Set first, since Update asks every frame and a second pass would add the rewards again.
	isShow = true;
	auto& result = *MapDataContent::result;
	auto named = [](std::string_view key, std::string value) { return textOf(key) + ": " + value; };
	setText(object(), "ban_value_01/jibairenshu",
	        named("ResultRankController_jibairenshu", std::to_string(result.kill)));
	setText(object(), "ban_value_01/xingcunshijian",
	        named("ResultRankController_cunhuoshichang", TimeUtils::FormatTime2(result.keepTime)));
	for (auto [path, score] : {std::pair {"text_01/text_02", result.score},
	                           {"ban_value_02/jinrizuigao_value", result.dMaxScore},
	                           {"ban_value_02/lishizuigao_value", result.hMaxScore}})
		object().at(path).getOrAdd<RollingNumber>().Show(score);
	// Without a place from 1 up the line keeps what the template holds.
	if (result.place > 0)
		setText(object(), "tx_place",
		        fillIn(textOf("fight_place"), {std::to_string(result.place), std::to_string(result.userList.size())}));
	// The all-time best is asked first, because such a score usually equals the day's best as
	// well. A score of 500 with bests of 500 today and 800 ever gets the day's mark.
	if (result.score == result.hMaxScore)
		HistoryScore(false);
	else if (result.score == result.dMaxScore)
		HistoryScore(true);
	ShowRewards();
}

// True stands for the day's best, false for the best of all time.
void MagicWatchmaModeOver::HistoryScore(bool isHight) {
	PATCHABLE(MagicWatchmaModeOver::HistoryScore, this, isHight);
	Object& mark = object().at("text_01/tu");
	setText(mark, "text_03", textOf(isHight ? "MagicWatchmaModeOver_59" : "MagicWatchmaModeOver_60"));
	mark.setActive(true);
}

void MagicWatchmaModeOver::ShowRewards() {
	PATCHABLE(MagicWatchmaModeOver::ShowRewards, this);
	Object& row = object().at("rewods");
	Object& model = *row.child(0);
	for (auto& reward : MapDataContent::result->rewards) {
		Object& item = instantiate(model, &row);
		// A copy of the hidden model starts hidden too.
		item.setActive(true);
		item.get<ItemCell>()->Show(rewardOf(reward.surface, reward.gsid, reward.num));
	}
	if (!MapDataContent::result->rewards.empty()) SoundPlay::share_reward();
}

void MagicWatchmaModeOver::Close() {
	PATCHABLE(MagicWatchmaModeOver::Close, this);
	// Taps after the first do nothing, so the match is left only once from here.
	if (!std::exchange(isClose, true)) leaveMatch(object());
}
