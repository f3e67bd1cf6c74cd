/*
 * Keeps an effect at a set offset from a role by copying the role's position in each physics step,
 * and destroys the object once the server's clock reaches the time given to SetUid.
 */
#include "match/skill_follow_controller.h"

#include "match/game_controller.h"
#include "match/glide.h"
#include "match/role_bar_controller.h"

void SkillFollowController::SetUid(GameController& game, const std::string& uid, int magicId, int64_t time) {
	PATCHABLE(SkillFollowController::SetUid, this, game, uid, magicId, time);
	this->uid = uid;
	this->magicId = magicId;
	this->time = time;
	player = game.GetRoleByUid(uid);
	// Places the effect at once, before the first physics step comes.
	Follow();
	glide(object());
}

void SkillFollowController::Update() {
	PATCHABLE(SkillFollowController::Update, this);
	if (TimeUtils::GetServerTime() >= time) object().destroy();
}

void SkillFollowController::FixedUpdate() {
	PATCHABLE(SkillFollowController::FixedUpdate, this);
	Follow();
}

// Without a player the effect stays where it is, and Update still ends it by time.
void SkillFollowController::Follow() {
	PATCHABLE(SkillFollowController::Follow, this);
	float high = magicId == MapDataContent::tornado ? 50 : 100;  // a tornado whirls around the feet
	if (player) object().setLocalPosition(player->object().localPosition() + MapDataContent::centerOffset * high);
}
