// How a role follows what the server relays of it.

#include "match/game_controller.h"
#include "match/role_bar_controller.h"
#include "match/skill_controller.h"

using Match = MapDataContent;

namespace {
enum RecordState { Standing, Moving, Acting };  // MountAi::state

template <class Record>
RecordQueue<Record>* queueOf(std::unordered_map<int, RecordQueue<Record>>& queues, int id) {
	auto found = queues.find(id);
	return found == queues.end() ? nullptr : &found->second;
}
}  // namespace

// Homes in on where it was seen, a little ahead of it, then goes on in the direction it had.
void RoleBarController::SyncPlayerMove() {
	PATCHABLE(RoleBarController::SyncPlayerMove, this);
	auto& me = *playerData;
	auto* records = queueOf(Match::moveList, me.id);
	if (!records) return;
	int v = pace();
	float lead = float(App::physicsStep) * float(v) * 6;
	bool own = isLocal();
	if (!records->empty()) {
		auto record = records->take();
		if (record.state == Acting) return Act(record);
		// Its own moves come back rounded, and without the boss it may have locked: it knows better.
		if (!own) {
			me.dx = record.dx;
			me.dy = record.dy;
			me.mx = record.mx + record.dx * lead;
			me.my = record.my + record.dy * lead;
			me.lookAtId = record.fId;
			isMoveTarget = false;
		}
	}
	if (own) return;

	constexpr float jump = 300, far = 100, there = 5;  // map units
	constexpr float hurry = 1.2f;
	Vec2 way {me.dx, me.dy}, target {me.mx, me.my};
	float distance = (target - object().localPosition()).length();
	if (distance > jump && !isMoveTarget) {
		object().setLocalPosition(target - way * lead);
		isMoveTarget = true;
	}
	if (distance <= there) isMoveTarget = true;
	if (isMoveTarget) {
		SyncSpeedMove(way, v, 1);
	} else {
		way = (target - object().localPosition()).normalized();
		float step = float(v) * float(App::physicsStep) * (distance > far || records->size() >= 3 ? hurry : 1);
		object().setLocalPosition(object().localPosition() + way * std::min(step, distance));
	}
	FaceTargetOr(way);
	SetRoleState(way);
}

// A bot does one thing after the other and arrives before it takes the next record.
void RoleBarController::SyncAIMove() {
	PATCHABLE(RoleBarController::SyncAIMove, this);
	auto& me = *playerData;
	auto* records = queueOf(Match::aiList, me.id);
	if (!records) return;
	if (!records->empty() && isSyncOver) {
		auto record = records->take();
		if (record.state == Acting) return Act(record);
		me.lookAtId = record.fId;
		me.mx = record.mx;
		me.my = record.my;
		_aiState = record.state;
		isSyncOver = false;
	}
	Vec2 target {me.mx, me.my}, left = target - object().localPosition();
	if (!isSyncOver && left != Vec2 {}) d = left.normalized();
	FaceTargetOr(d);
	if (isSyncOver) return;

	constexpr float jump = 300, far = 100, there = 10;  // map units
	float distance = left.length();
	if (distance > jump || records->size() >= 6) {
		object().setLocalPosition(target);
	} else if (distance > there) {
		SyncSpeedMove(d, pace(), distance > far ? 1.8f : records->size() < 2 ? 1.2f : 1.5f);
		return SetRoleState(d);
	}
	isSyncOver = true;
	if (_aiState == Moving)
		SetRoleState(d);
	else if (_aiState == Standing)
		SetRoleState(Vec2 {});
}

void RoleBarController::Act(const MountAi& action) {
	PATCHABLE(RoleBarController::Act, this, action);
	constexpr int attack = 1;
	if (!isLocal()) {
		// The last one may not have played out yet.
		if (isAttacking()) GetAnim()->play("attack");
		AnimAttackTrue();
	}
	if (!gameController) return;
	if (action.type == attack)
		UseAttack(action);
	else
		gameController->GetSkillController().UseNromSkill(action);
}

void RoleBarController::UseAttack(const MountAi& attack) {
	PATCHABLE(RoleBarController::UseAttack, this, attack);
	gameController->GetSkillController().NormalSkills(attack.rId, {attack.dx, attack.dy});
}

void RoleBarController::FaceTargetOr(Vec2 way) {
	PATCHABLE(RoleBarController::FaceTargetOr, this, way);
	Object* target = playerData->lookAtId && gameController ? gameController->GetPlayer(playerData->lookAtId) : nullptr;
	SetRoleFace(target ? target->localPosition() - object().localPosition() : way);
}
