/*
 * Steers a role toward the main player and lets it attack from nearby. Startd() finds the
 * controllers and starts Follow(), which measures way and distance every .8 s; between two
 * measurements Update() moves the role along the last one, frame by frame. Each move goes through
 * aroundWalls(), which remembers a detour until the straight way is free again.
 */
#include "lessons/guide_ai_controller.h"

#include "engine/core/random.h"
#include "framework/utils/time_utils.h"
#include "match/game_controller.h"
#include "match/role_bar_controller.h"

namespace {
constexpr int player = 1000;
constexpr float mapUnits = 100, closeEnough = 3;  // map units of a world unit; world units
}  // namespace

void GuideAIController::Startd() {
	PATCHABLE(GuideAIController::Startd, this);
	gameController = object().getInParents<GameController>();
	roleBarController = object().get<RoleBarController>();
	// A tenth of what he has at this moment: begun at 2500, the attacks stop once he is at 250.
	if (auto* target = gameController->GetRole(player)) hp = float(target->GetData().hp) / 10;
	startTime = TimeUtils::GetServerTime();
	time = 6000 + int(Random::below(1000));
	stopRoutine("Follow");
	start(Follow(), "Follow");
}

Routine GuideAIController::Follow() {
	PATCHABLE_ROUTINE(GuideAIController::Follow, this);
	for (;; co_await seconds(.8)) {
		if (!gameController || !gameController->mainPlayer) continue;
		Vec2 way = gameController->mainPlayer->localPosition() - object().localPosition();
		distance = way.length() / mapUnits;
		moveVec = way.normalized();
		ismove = distance >= closeEnough;
	}
}

// Past crates and walls, on the side taken first.
Vec2 GuideAIController::aroundWalls(Vec2 way) {
	Vec2 left = roleBarController->alongWalls(way);
	if (left == way) {
		detour = {};
		return way;
	}
	// If alongWalls() changed x, the detour is vertical, with the sign of y: (.6, -.8) gives (0,
	// -1). It is chosen only when there is none, or the role could turn back and forth in front of
	// the same wall.
	if (detour == Vec2 {})
		detour = left.x != way.x ? Vec2 {0, way.y < 0 ? -1.f : 1.f} : Vec2 {way.x < 0 ? -1.f : 1.f, 0};
	left = roleBarController->alongWalls(detour);
	if (left == Vec2 {}) detour = detour * -1;  // a corner
	return left;
}

void GuideAIController::Update() {
	if (!gameController || !gameController->mainPlayer || !roleBarController || !roleBarController->hasData()) return;
	auto& me = roleBarController->GetData();
	auto* target = gameController->GetRole(player);
	if (!target || me.hp < 1 || !MapDataContent::isGame) return;
	if (auto* model = roleBarController->GetRole())
		faceRight(*model, gameController->mainPlayer->localPosition().x > object().localPosition().x);
	if (auto* anim = roleBarController->GetAnim()) {
		constexpr float surelyAway = 3.05f;
		// Between 3 and 3.05 the animation stays as it was, so it doesn't flicker at the edge.
		if (distance < closeEnough)
			anim->setBool("move", false);
		else if (distance > surelyAway)
			anim->setBool("move", true);
	}
	if (ismove) {
		float pace = float(me.v) * .9f * mapUnits;  // its record has world units
		object().setLocalPosition(object().localPosition() +
		                          aroundWalls(moveVec) * (pace * App::instance().deltaTime()));
	} else if (TimeUtils::GetServerTime() - startTime > time && hp < float(target->GetData().hp)) {
		me.lookAtId = player;
		roleBarController->Attack(1);
		startTime = TimeUtils::GetServerTime();
	}
}
