#pragma once

#include "map/template_shelf.h"
#include "match/layers.h"

// The layer of traps and grass: what one walks over, and may regret.
class TrapController : public Component, public TrapLayer {
public:
	void SetData(GameController& game) override;
	Object* BuildClone(const BuildMapEntity& placement, const BuildEntity& type) override;
	void DestroyAll() override;

private:
	Ref<GameController> gameController;
	TemplateShelf traps {"build"};
};
