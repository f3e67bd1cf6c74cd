/*
 * Turns what a role's feet touch into trap effects and messages to the server. Enter and exit both
 * lead to Step, which first keeps the list of traps underfoot and switches the effect for any
 * role. Lesson damage and the message follow only for the client's own player or a bot.
 */
#include "match/role_bar_foot_controller.h"

#include "match/build_data_controller.h"
#include "match/format_util.h"
#include "match/game_controller.h"

void RoleBarFootController::Awake() {
	PATCHABLE(RoleBarFootController::Awake, this);
	roleBarController = object().getInParents<RoleBarController>();
}

void RoleBarFootController::OnTriggerEnter(Collider& other) {
	PATCHABLE(RoleBarFootController::OnTriggerEnter, this, other);
	Step(other.object(), true);
}

void RoleBarFootController::OnTriggerExit(Collider& other) {
	PATCHABLE(RoleBarFootController::OnTriggerExit, this, other);
	Step(other.object(), false);
}

void RoleBarFootController::Step(const Object& ground, bool in) {
	PATCHABLE(RoleBarFootController::Step, this, ground, in);
	if (SavedData::s_instance->room.roomNum.empty() || !roleBarController || !roleBarController->hasData()) return;
	bool trap = ground.tag() == "xianjing", grass = ground.tag() == "cao";
	auto* build = ground.get<BuildDataController>();
	if (!build || (!trap && !grass)) return;
	auto& role = *roleBarController;
	int place = build->GetData().id;
	if (trap) {
		if (in)
			trapID.push_back(place);
		else
			std::erase(trapID, place);
		// True for the first trap entered (size 1) and the last one left (size 0). Between two
		// overlapping traps the effect just goes on.
		if (trapID.size() == size_t(in)) role.StandTrap(in);
	}

	auto& me = role.GetData();
	if (me.uid != SavedData::s_instance->m_user.m_uid && !MapDataContent::GetIsAI(me.id)) return;
	constexpr int lessonDamage = 50;
	// A lesson's trap never kills: 60 falls to 10, while 50 stays.
	if (trap && in && MapDataContent::isGuide && me.hp > lessonDamage) role.UpdateHp(0, me.hp - lessonDamage);
	sendAction(FormatUtil::FormatInvisible(me.id, place, grass ? KeyNum::Invisible : KeyNum::Trap, in));
}
