/*
 * Notes that the local player has reached the place a lesson marks, hands out a spell in two of
 * the lessons and removes the place.
 */
#include "map/suoding_controller.h"

#include "match/role_bar_controller.h"

void SuodingController::OnTriggerEnter(Collider& other) {
	PATCHABLE(SuodingController::OnTriggerEnter, this, other);
	if (other.object().tag() != "foot") return;
	auto* role = other.object().parent()->get<RoleBarController>();
	// A foot without a role, or whose role has no data yet, gets past this test: it counts as an
	// arrival but earns no spell.
	if (role && role->hasData() && role->GetData().uid != SavedData::s_instance->m_user.m_uid) return;  // an opponent's
	GlobalVariables::isTriggerEnter = true;
	if (role && role->hasData()) {
		auto& data = role->GetData();
		if (GlobalVariables::currentguide == GlobalVariables::Spells) {
			data.magicSkill = 2;
			data.magicLev = 1;
			data.magicCount = 5;
		} else if (GlobalVariables::currentguide == GlobalVariables::StrongerSpells) {
			data.magicSkill = 9;
			++data.magicLev;
			data.magicCount = 5;
		}
	}
	object().destroy();
}
