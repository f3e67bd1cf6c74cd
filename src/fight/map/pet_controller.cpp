/*
 * Gives each player who brought a pet a copy of it, placed to the upper left of him. PetController
 * also enters the copy in the game controller's pets under the player's id.
 */
#include "map/pet_controller.h"

#include "map/pet_data_controller.h"
#include "match/game_controller.h"

void PetController::Awake() {
	PATCHABLE(PetController::Awake, this);
	gameController = object().parent()->get<GameController>();
	for (auto& player : MapDataContent::players) PetClone(*player);
}

void PetController::PetClone(const PlayerData& player) {
	PATCHABLE(PetController::PetClone, this, player);
	auto* row = player.pet ? GlobalConfigureTable::GetGlobalById(ItemKind::Collection, player.pet) : nullptr;
	Object* pet = row ? pets.copy(row->perfabs, object(), {player.GetX() - 50, player.GetY() + 60}) : nullptr;
	if (!pet) return;
	if (auto* moves = pet->getInChildren<Animator>()) moves->setEnabled(true);
	// SetId searches the parents for the game controller, so the copy must already hang below this
	// layer.
	pet->add<PetDataController>().SetId(player.id);
	gameController->pets[player.id] = *pet;
}
