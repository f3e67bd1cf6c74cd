// How the roles that this client runs move: the local player's by the joystick, a bot while it is pushed.

#include "engine/contacts/contacts.h"
#include "match/build_data_controller.h"
#include "match/format_util.h"
#include "match/game_controller.h"
#include "match/role_bar_controller.h"

using Match = MapDataContent;

namespace {

constexpr float reach = .4f, touch = .3f, ahead = 2;  // world units: how walls are felt for, and when one stops a role

int hundredths(float units) {
	return int(float(double(units) * 100));
}

int idOf(const Object& target) {
	if (auto* role = target.get<RoleBarController>()) return role->GetData().id;
	if (auto* build = target.get<BuildDataController>()) return build->GetData().id;
	auto* boss = target.get<Boss>();
	return boss && boss->GetData() ? boss->GetData()->rId : 0;
}

}  // namespace

void RoleBarController::Move(float mx, float my) {
	PATCHABLE(RoleBarController::Move, this, mx, my);
	if (!playerData || playerData->hp <= 0) return;
	Vec2 control {mx, my};
	bool pushed = !Match::isGuide && isIn(RoleState::REPEL);
	if (pushed) control = vector3Re;
	playerData->v = pace();
	if (control != Vec2 {}) ctrlVet = control;

	Vec2 way = alongWalls(control);
	ReportMove(way, pushed, isLocal() && LockTarget());
	SpeedMove(way, playerData->v);
	SetRoleState(control);
	SetRoleFace(lockEnemy ? lockEnemy->worldPosition() - object().worldPosition()
	                      : Vec2 {playerData->dx, playerData->dy});
	Vec2 place = object().localPosition();
	playerData->x = hundredths(place.x);
	playerData->y = hundredths(place.y);
}

int RoleBarController::pace() const {
	return isIn(RoleState::REPEL) && !Match::isGuide ? int(speedRepel) : speed;
}

Vec2 RoleBarController::middle() const {
	return object().worldPosition() + Match::centerOffset;
}

// What is left of a way when it leads into walls. Only the larger part of a wall's direction counts: along a row of
// boxes the next one answers with its corner, and a slanted answer would stop the role at every seam.
Vec2 RoleBarController::alongWalls(Vec2 way) const {
	PATCHABLE(RoleBarController::alongWalls, this, way);
	if (way == Vec2 {}) return way;
	Vec2 from = middle(), left = way;
	for (auto& hit : Contacts::castCircle(from, reach, way, ahead, "buildMask")) {
		if ((hit.point - from).length() > touch) continue;
		float Vec2::*part = std::abs(hit.normal.x) > std::abs(hit.normal.y) ? &Vec2::x : &Vec2::y;
		if (hit.normal.*part * way.*part < 0) left.*part = 0;
	}
	return left;
}

// --- the target it keeps an eye on ---

bool RoleBarController::LockTarget() {
	PATCHABLE(RoleBarController::LockTarget, this);
	if (!gameController) return false;
	auto& game = *gameController;
	Vec2 from = object().localPosition();
	if (game.changeLock) {
		lockEnemy = game.GetEnemy(from);
		game.changeLock = false;
	}
	if (!lockEnemy)
		lockEnemy = game.GetEnemy(from);
	else if (game.CheckEnemy(from, lockEnemy.get()))
		lockEnemy = nullptr;
	int before = std::exchange(playerData->lookAtId, lockEnemy ? idOf(*lockEnemy) : 0);
	return playerData->lookAtId != before;
}

// --- what the server is told ---

// Only what is new: dx and dy are what it heard last. A role that can't walk has stopped.
void RoleBarController::ReportMove(Vec2 way, bool pushed, bool lockChanged) {
	PATCHABLE(RoleBarController::ReportMove, this, way, pushed, lockChanged);
	bool free = !isAttacking() && IsCanMove();
	if (!free && !pushed) way = {};
	if (lockChanged) lockUnsent = true;
	bool isNew = way != Vec2 {playerData->dx, playerData->dy} || (free ? lockUnsent : pushed);
	if (!isNew) return;
	SendMove(object().localPosition(), way);
	playerData->dx = way.x;
	playerData->dy = way.y;
	lockUnsent = false;
}

void RoleBarController::SendMove(Vec2 pos, Vec2 distance) {
	PATCHABLE(RoleBarController::SendMove, this, pos, distance);
	int lockId = lockEnemy && !lockEnemy->get<Boss>() ? idOf(*lockEnemy) : 0;
	sendAction(FormatUtil::FormatMove(playerData->id, pos, distance, lockId));
}

// --- steps ---

void RoleBarController::SpeedMove(Vec2 way, int moveSpeed) {
	PATCHABLE(RoleBarController::SpeedMove, this, way, moveSpeed);
	bool held = !Match::isGuide && !isIn(RoleState::REPEL) && (isAttacking() || !IsCanMove());
	if (!held) SyncSpeedMove(way, moveSpeed, 1);
}

void RoleBarController::SyncSpeedMove(Vec2 way, int moveSpeed, float factor) {
	PATCHABLE(RoleBarController::SyncSpeedMove, this, way, moveSpeed, factor);
	if (way == Vec2 {}) return;
	object().setLocalPosition(object().localPosition() + way * (float(moveSpeed) * float(App::physicsStep) * factor));
}

void RoleBarController::SetRoleState(Vec2 way) {
	PATCHABLE_OVERLOAD(void(RoleBarController::*)(Vec2), RoleBarController::SetRoleState, this, way);
	bool walks = way != Vec2 {};
	if (auto* anim = GetAnim(); anim && anim->object().isActive()) {
		if (walks) anim->setBool("death", false);
		anim->setBool("move", walks);
	}
	if (roleShadowAnim) roleShadowAnim->setEnabled(walks);
}

void RoleBarController::SetRoleFace(Vec2 way) {
	PATCHABLE(RoleBarController::SetRoleFace, this, way);
	if (way.x == 0) return;
	bool right = way.x > 0;
	// Both: whichever shows next looks the same way.
	for (auto& model : {role, strong})
		if (model) faceRight(*model, right);
	normalSkillOffect = {right ? 80.f : -20.f, 40};
}

// --- a bot that is pushed ---

void RoleBarController::AiJiTuiMove() {
	PATCHABLE(RoleBarController::AiJiTuiMove, this);
	aiMove = true;
}

bool RoleBarController::isAtWall() const {
	Vec2 from = middle();
	auto walls = Contacts::castCircle(from, reach, {}, 0, "buildMask");
	return std::any_of(walls.begin(), walls.end(), [&](auto& wall) { return (wall.point - from).length() <= touch; });
}

// Tells the server where the push ended.
void RoleBarController::AiTransformTest() {
	PATCHABLE(RoleBarController::AiTransformTest, this);
	if (isIn(RoleState::REPEL) && !isAtWall()) return;
	aiMove = false;
	if (playerData->hp > 0) ReportMove({}, false, false);
}
