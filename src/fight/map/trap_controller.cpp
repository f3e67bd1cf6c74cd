/*
 * Sets traps on their cells of the map and gives flower traps the part that reacts to feet.
 * SetData must run before the first flower is built, because BuildClone hands the stored game
 * controller on by dereferencing it.
 */
#include "map/trap_controller.h"

#include "map/flower_trap_controller.h"
#include "match/build_data_controller.h"
#include "match/game_controller.h"

void TrapController::SetData(GameController& game) {
	PATCHABLE(TrapController::SetData, this, game);
	gameController = game;
}

Object* TrapController::BuildClone(const BuildMapEntity& placement, const BuildEntity& type) {
	PATCHABLE(TrapController::BuildClone, this, placement, type);
	// Placements count in cells, objects in map units, hence the factor.
	Vec2 at = Vec2 {float(placement.x), float(placement.y)} * MapDataContent::size;
	Object* trap = traps.copy(type.name_nk, object(), at);
	if (!trap) return nullptr;
	trap->getOrAdd<BuildDataController>().SetData(placement, type);
	if (type.id == MapDataContent::FlowerTrapId)
		trap->at("center").add<FlowerTrapController>().SetData(*gameController);
	return trap;
}

void TrapController::DestroyAll() {
	PATCHABLE(TrapController::DestroyAll, this);
	object().destroyChildren();
}
