/*
 * Puts sprays on the ground and takes each off when its time has passed. Awake lays those that the
 * map's data already holds; later ones wait as messages until the game is set up, and Update then
 * hands on one a frame. Both ways end in PaintClone, which gives the copied picture a
 * PaintDataController to wait out the time.
 */
#include "map/paint_controller.h"

#include <nlohmann/json.hpp>

#include "framework/utils/message_values.h"
#include "match/game_controller.h"
#include "match/role_bar_controller.h"
#include "net/json_object.h"

void PaintController::Awake() {
	PATCHABLE(PaintController::Awake, this);
	gameController = object().parent()->get<GameController>();
	// The picture follows from the player's footprint, so a spray whose player isn't listed is
	// left out.
	for (auto& paint : MapDataContent::paints)
		for (auto& player : MapDataContent::players)
			if (player->uid == paint.uid) {
				PaintClone(player->footprint, {paint.GetX(), paint.GetY()}, paint.time);
				break;
			}
}

void PaintController::Update() {
	PATCHABLE(PaintController::Update, this);
	if (MapDataContent::gameInitOver) Add();
}

void PaintController::Add() {
	PATCHABLE(PaintController::Add, this);
	if (MapDataContent::footPrintList.empty()) return;
	auto message = parseObject(MapDataContent::footPrintList.take());
	auto x = message ? numberIn(*message, "x") : std::nullopt, y = message ? numberIn(*message, "y") : std::nullopt,
	     time = message ? numberIn(*message, "time") : std::nullopt;
	auto uid = message ? MessageValues::text(*message, "uid") : std::nullopt;
	if (!uid || !x || !y || !time) {
		logWarning("an incomplete message about a spray");
		return;
	}
	auto* role = gameController->GetRoleByUid(*uid);
	if (!role) return;
	if (role->isHeard()) SoundPlay::fight_sprayPaint();
	// Messages give the place in hundredths: an x of 1250 becomes 12.5.
	PaintClone(role->GetData().footprint, Vec2 {float(*x), float(*y)} / 100, *time);
}

void PaintController::PaintClone(int footprint, Vec2 at, Milliseconds time) {
	PATCHABLE(PaintController::PaintClone, this, footprint, at, time);
	auto* row = GlobalConfigureTable::GetGlobalById(ItemKind::Collection, footprint);
	if (Object* spray = row ? sprays.copy(row->perfabs, object(), at) : nullptr)
		spray->add<PaintDataController>().SetTime(time);
}

void PaintDataController::SetTime(Milliseconds time) {
	PATCHABLE(PaintDataController::SetTime, this, time);
	start(Fade(time));
}

// The time is a moment on the server's clock, not a span. If it has already passed, the spray goes
// without a wait; otherwise it may outstay its time by about a second, the pause between two
// looks.
Routine PaintDataController::Fade(Milliseconds time) {
	while (TimeUtils::GetServerTime() < time) co_await seconds(1);
	object().destroy();
}
