/*
 * Makes the fight's component classes known, so that objects can be given them by class name as
 * attachAs does. It also ties the server's messages to a match: MapDataContent's two hooks add and
 * remove the listeners of MatchPushes.
 */
#include "match/match.h"

#include "match/boss_skill_contorller.h"
#include "match/effect_controller.h"
#include "match/game_controller.h"
#include "match/game_scene_contorller.h"
#include "match/joy_control.h"
#include "match/match_pushes.h"
#include "match/normal_skill_controller.h"
#include "match/role_bar_body_controller.h"
#include "match/role_bar_controller.h"
#include "match/role_bar_controller_guide.h"
#include "match/role_bar_foot_controller.h"
#include "match/role_controller.h"
#include "match/skill_controller.h"
#include "match/skill_sound.h"
#include "match/window_controller.h"
#include "match_state/map_data_content.h"

// Has to run before anything is made by one of these names, since a lookup by name finds just what
// is registered.
void registerMatch() {
	REGISTER_COMPONENT(GameController);
	REGISTER_COMPONENT(GameSceneContorller);
	REGISTER_COMPONENT(GuideGameSceneContorller);
	REGISTER_COMPONENT(JoyControl);
	REGISTER_COMPONENT(WindowController);
	REGISTER_COMPONENT(RoleBarController);
	REGISTER_COMPONENT(RoleBarControllerGuide);
	REGISTER_COMPONENT(RoleBarFootController);
	REGISTER_COMPONENT(RoleBarBodyController);
	REGISTER_COMPONENT(RoleController);
	REGISTER_COMPONENT(SkillController);
	REGISTER_COMPONENT(NormalSkillController);
	REGISTER_COMPONENT(BossSkillContorller);
	REGISTER_COMPONENT(EffectController);
	REGISTER_COMPONENT(SkillSound);
	// The instance is fetched inside the hooks, so registering doesn't create it, and both hooks
	// reach the same object, which removal depends on.
	MapDataContent::onStart = [] { MatchPushes::instance().AddListener(); };
	MapDataContent::onClose = [] { MatchPushes::instance().RemoveListener(); };
}
