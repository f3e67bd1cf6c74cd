/*
 * Makes the components of the fight's screen known by their class names, so that templates can
 * name them. Helpers that the code attaches itself with add or getOrAdd, such as KillNoticeEffect,
 * need no entry unless something asks for them by name.
 */
#include "hud/hud.h"

#include "hud/finger_key.h"
#include "hud/game_ui_controller.h"
#include "hud/lesson_report.h"
#include "hud/magic_watchma_mode_over.h"
#include "hud/ranking_ui_controller.h"
#include "hud/result_group_rank_controller.h"
#include "hud/result_rank_controller.h"
#include "hud/reward_controller.h"
#include "hud/rolling_number.h"
#include "hud/spirit_gauge.h"
#include "hud/tips_effect.h"

void registerHud() {
	REGISTER_COMPONENT(GameUIController);
	REGISTER_COMPONENT(TipsEffect);
	REGISTER_COMPONENT(ResultGroupRankController);
	REGISTER_COMPONENT(ResultRankController);
	REGISTER_COMPONENT(GameRewardController);
	REGISTER_COMPONENT(LessonReport);
	REGISTER_COMPONENT(RankingUIController);
	REGISTER_COMPONENT(MagicWatchmaModeOver);
	REGISTER_COMPONENT(RollingNumber);
	REGISTER_COMPONENT(SpiritGauge);
	REGISTER_COMPONENT(FingerKey);
}
