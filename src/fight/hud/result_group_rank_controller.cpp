/*
 * Shows the picture for the place the player's group took, with a sound to match, and leads on to
 * the next view. OnEnable also keeps the place in MapDataContent::PlayerRank, where the ranking
 * screen reads it. The buttons only note a choice in `showType`, and the next Update acts on it.
 */
#include "hud/result_group_rank_controller.h"

#include "framework/audio/cues.h"
#include "hud/battle.h"
#include "hud/game_ui_controller.h"

void ResultGroupRankController::Awake() {
	PATCHABLE(ResultGroupRankController::Awake, this);
	static constexpr Label labels[] = {
	    {"result_dh_first/ranking_tu_maotouying/result_tu_duiwupaiming01/text_miaoshu", "ResultGroupRank_ydsl"},
	    {"result_dh_secend/ranking_tu_maotouying/result_tu_duiwupaiming01/text_miaoshu", "ResultGroupRank_lsyc"},
	    {"result_dh_third/ranking_tu_maotouying/result_tu_duiwupaiming01/text_miaoshu", "ResultGroupRank_zjzl"},
	    {"btn_skill/text_DateView", "ResultGroupRank_hgsj"},
	    {"btn_reward/text_DateView", "ResultGroupRank_ckjl"},
	};
	fillLabels(object(), labels);
	places = {object().at("result_dh_first"), object().at("result_dh_secend"), object().at("result_dh_third")};
	for (auto& place : places) place->setActive(false);
	onClick(object(), "btn_skill", [this] { showType = 1; });
	onClick(object(), "btn_reward", [this] { showType = 2; });
}

void ResultGroupRankController::OnEnable() {
	PATCHABLE(ResultGroupRankController::OnEnable, this);
	if (auto* own = ownResult()) ShowPlace(MapDataContent::PlayerRank = own->gRanking);
}

void ResultGroupRankController::ShowPlace(int place) {
	PATCHABLE(ResultGroupRankController::ShowPlace, this, place);
	// A place outside 1 to 3 leaves all three pictures off and plays no sound.
	for (int i = 0; i < int(places.size()); ++i) places[i]->setActive(place == i + 1);
	if (place == 1) SoundPlay::fight_happy();
	if (place == 2) SoundPlay::fight_amazed();
	if (place == 3) SoundPlay::fight_cry();
}

void ResultGroupRankController::Update() {
	// Reading and clearing in one step opens the view once per choice. Of two taps before the same
	// Update, the later one counts.
	if (int type = std::exchange(showType, 0))
		object().getInParents<GameUIController>()->ShowRank(std::to_string(type));
}
