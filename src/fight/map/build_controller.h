#pragma once

#include "map/template_shelf.h"
#include "match/layers.h"

class GameController;

// The layer of what stands on the map: mages, buildings and boxes, those further up drawn first.
class BuildController : public Component, public BuildLayer {
public:
	Object* BuildClone(const BuildMapEntity& placement, const BuildEntity& type) override;
	void RoleClone(PlayerRecord player) override;
	void SetTransIndex(Object& object) override;
	void DestroyAll() override;

private:
	void Awake() override;
	Object* cloneModel(int skin, Object& role);
	void makeLocal(const PlayerRecord& player, Object& role);
	Routine RefreshLevel();

	Ref<GameController> gameController;
	TemplateShelf buildings {"build"}, roles {"roles"}, shadows {"perfabshadow"}, skills {"skills"};
};
