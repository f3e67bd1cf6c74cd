// Whom the local player aims at.

#include "match/build_data_controller.h"
#include "match/game_controller.h"
#include "match/role_bar_controller.h"

using Match = MapDataContent;

namespace {

// The range is a square around the point, edges included, not a circle. With a lockRang of 100,
// something 90 to the right and 90 up counts, though it is about 127 away.
bool isInRange(Vec2 point, const Object& target) {
	Vec2 away = target.localPosition() - point;
	return std::abs(away.x) <= float(Match::lockRang) && std::abs(away.y) <= float(Match::lockRang);
}

// A box without an animator counts as whole.
bool isBroken(const Object& box) {
	auto* animator = box.getInChildren<Animator>();
	return animator && animator->getBool("Triggerbox");
}

}  // namespace

// Without changeLock the nearest enemy role is answered; with it, each call moves on to the next
// of roles, boxes and boss. LockKey holds the keys already chosen in the current round. Null means
// that nobody is in range.
Object* GameController::GetEnemy(Vec2 point) {
	PATCHABLE(GameController::GetEnemy, this, point);
	// Both modes answer through this, which keeps the lock effect and LockKey in step with the
	// target returned.
	auto choose = [&](Object* target) {
		lockEffect->setActive(target);
		if (!target) return target;
		LockKey.push_back(GetKey(*target));
		markTarget(*target);
		return target;
	};
	std::vector<Object*> candidates;
	for (auto& [id, object] : playersDic) {
		if (!object || !isInRange(point, *object)) continue;
		auto* role = object->get<RoleBarController>();
		if (!role || role == mainController.get()) continue;
		auto& data = role->GetData();
		if (data.hp < 1 || data.group == SavedData::s_instance->room.group || data.invisible == Hidden) continue;
		candidates.push_back(object.get());
	}
	if (!changeLock) {
		auto distance = [&](Object* target) { return (target->localPosition() - point).length(); };
		auto nearest = std::ranges::min_element(candidates, {}, distance);
		if (nearest == candidates.end()) return choose(nullptr);
		// Leaves just the nearest one's key behind, so a switch that follows passes over this
		// target and goes to another.
		LockKey.clear();
		return choose(*nearest);
	}

	// Whoever switches targets goes through all there is, one after the other.
	for (auto& [id, box] : boxList)
		if (box && isInRange(point, *box) && !isBroken(*box)) candidates.push_back(box.get());
	// The boss can't be aimed at before its first record has arrived.
	if (boss && bossController->GetData() && isInRange(point, *boss)) candidates.push_back(boss.get());
	if (candidates.empty()) return choose(nullptr);
	auto wasChosen = [&](Object* target) { return std::ranges::find(LockKey, GetKey(*target)) != LockKey.end(); };
	// Once the last candidate has had its turn, the round starts over. With A, B and C in range,
	// the calls give A, B, C, and then, as C is in LockKey, the list is cleared and A comes again.
	if (wasChosen(candidates.back())) LockKey.clear();
	auto next = std::ranges::find_if_not(candidates, wasChosen);
	return choose(next != candidates.end() ? *next : candidates.front());
}

// True means that the lock is to be given up. As long as it holds, each call also moves the mark
// along with the target.
bool GameController::CheckEnemy(Vec2 point, Object* lockEnemy) {
	PATCHABLE(GameController::CheckEnemy, this, point, lockEnemy);
	if (!lockEnemy) return true;
	auto* role = lockEnemy->get<RoleBarController>();
	// Roles are judged by health and visibility, boxes by their animator. The boss is exempt from
	// the box test, so distance alone ends a lock on it.
	if (role ? role->GetData().hp <= 0 || role->GetData().invisible == Hidden
	         : lockEnemy != boss.get() && isBroken(*lockEnemy))
		return true;
	if (!isInRange(point, *lockEnemy)) return true;
	markTarget(*lockEnemy);
	return false;
}

void GameController::markTarget(const Object& target) {
	lockEffect->setActive(true);
	lockEffect->setLocalPosition(target.localPosition() + GetOffsetPosition(target));
}

// The role component is asked first, then the boss, then the building data. A target that is none
// of these gets an empty key, which all such targets share.
std::string GameController::GetKey(const Object& target) const {
	PATCHABLE(GameController::GetKey, this, target);
	if (auto* role = target.get<RoleBarController>()) return role->GetData().uid;
	if (&target == boss.get()) return bossController->uid;
	auto* build = target.get<BuildDataController>();
	return build ? std::to_string(build->GetData().id) : std::string();
}

Vec2 GameController::GetOffsetPosition(const Object& target) const {
	PATCHABLE(GameController::GetOffsetPosition, this, target);
	if (target.get<RoleBarController>()) return {28, 11};
	if (&target == boss.get()) return {130, 20};
	return {48, 18};
}
