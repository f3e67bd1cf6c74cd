/*
 * Turns a foot that enters or leaves the middle of a flower into a change of the role's state and,
 * for a role that this client runs, into a message to the server. Both handlers react only to
 * colliders tagged "foot" and share tell; entering also sets off the flower's animation.
 */
#include "map/flower_trap_controller.h"

#include "engine/motion/animator.h"
#include "match/build_data_controller.h"
#include "match/format_util.h"
#include "match/game_controller.h"
#include "match/role_bar_controller.h"

void FlowerTrapController::SetData(GameController& game) {
	PATCHABLE(FlowerTrapController::SetData, this, game);
	gameController = game;
}

void FlowerTrapController::OnTriggerEnter(Collider& other) {
	PATCHABLE(FlowerTrapController::OnTriggerEnter, this, other);
	if (other.object().tag() != "foot") return;
	if (auto* flower = object().parent()->get<Animator>()) flower->setTrigger("onTrap");
	tell(other, true);
}

void FlowerTrapController::OnTriggerExit(Collider& other) {
	PATCHABLE(FlowerTrapController::OnTriggerExit, this, other);
	if (other.object().tag() == "foot") tell(other, false);
}

void FlowerTrapController::tell(Collider& foot, bool inside) {
	auto* role = foot.object().parent()->get<RoleBarController>();
	// Without a room number neither the role nor the server hears of it, though the animation has
	// started by then.
	if (!role || !role->hasData() || SavedData::s_instance->room.roomNum.empty()) return;
	role->StandTrap(inside);
	int id = role->GetData().id, trap = object().parent()->get<BuildDataController>()->GetData().id;
	if (gameController->isOwn(id)) sendAction(FormatUtil::FormatInvisible(id, trap, KeyNum::Trap, inside));
}
