#pragma once

#include "map/template_shelf.h"
#include "match/layers.h"

class GameController;

// The layer of the pets that players took along.
class PetController : public Component {
public:
	void PetClone(const PlayerData& player);

private:
	void Awake() override;

	Ref<GameController> gameController;
	TemplateShelf pets {"perfabpets"};
};
