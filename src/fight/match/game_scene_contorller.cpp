/*
 * Resets the placed fight map to scale 1 and position zero before adding the GameController to it.
 */
#include "match/game_scene_contorller.h"

#include "match/game_controller.h"
#include "match/place.h"

void GameSceneContorller::LoadMain() {
	PATCHABLE(GameSceneContorller::LoadMain, this);
	Object& map = placeAsset("perfabmaps", "map_fight", object());
	map.setScale(1);
	map.setLocalPosition({});
	map.add<GameController>();
}
