/*
 * Lets the local player's role take things by touching them. An item is reported as a game action
 * and nothing more happens here. A magic stage is requested by its id, and OnMagicStage writes the
 * skill from the answer into the record that the role bar holds. Contacts before that record is
 * set, or during the guide, are ignored.
 */
#include "match/role_bar_body_controller.h"

#include "match/format_util.h"
#include "match/game_controller.h"
#include "match/magic_item_controller.h"

struct MagicStageRequest {
	std::string roomNum, magicStage;
	FIELDS(MagicStageRequest, NoBase, roomNum, magicStage)
};

// The skill that the stage gave; what it leaves out stays as it was.
struct MagicStageAnswer : SocketAnswer {
	// -1 marks what the answer left out, so 0 stays a value that the server can set.
	int magicSkill = -1, magicLev = -1, magicCount = -1;
	FIELDS(MagicStageAnswer, SocketAnswer, magicSkill, magicLev, magicCount)
};

void RoleBarBodyController::Awake() {
	PATCHABLE(RoleBarBodyController::Awake, this);
	roleBarController = object().getInParents<RoleBarController>();
}

void RoleBarBodyController::OnTriggerEnter(Collider& other) {
	PATCHABLE(RoleBarBodyController::OnTriggerEnter, this, other);
	if (MapDataContent::isGuide || !roleBarController || !roleBarController->hasData()) return;
	auto& me = roleBarController->GetData();
	bool stage = other.object().tag() == "mofatai", item = other.object().tag() == "items";
	// Every role's body gets here, but those of other users stop, so a client asks just for its
	// own player.
	if (me.uid != SavedData::s_instance->m_user.m_uid || (!stage && !item)) return;
	// Played on touching, before it is known whether the server grants it.
	SoundPlay::fight_manaStone();
	auto* thing = other.object().get<MagicItemController>();
	if (!thing) return;
	if (item) return sendAction(FormatUtil::EatGoodsGame(me.id, thing->GetBuildId()));
	ask("area.playHandler.magicStage",
	    MagicStageRequest {SavedData::s_instance->room.roomNum, std::to_string(thing->GetBuildId())},
	    &RoleBarBodyController::OnMagicStage)
	    .onRefused([](int) {});  // somebody else was faster
}

void RoleBarBodyController::OnMagicStage(const MagicStageAnswer& answer) {
	PATCHABLE(RoleBarBodyController::OnMagicStage, this, answer);
	// The role may have gone between the request and its answer.
	if (!roleBarController) return;
	auto& me = roleBarController->GetData();
	if (answer.magicSkill >= 0) me.magicSkill = answer.magicSkill;
	if (answer.magicLev >= 0) me.magicLev = answer.magicLev;
	if (answer.magicCount >= 0) me.magicCount = answer.magicCount;
}
