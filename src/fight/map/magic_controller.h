#pragma once

#include "map/template_shelf.h"
#include "match/layers.h"

class GameController;

// The magic stages of the map and the spells that wait on them.
class MagicController : public Component, public MagicLayer {
public:
	Object* BuildClone(const BuildMapEntity& placement, const BuildEntity& type) override;
	void AddMagic() override;
	void DestoryMagic() override;
	void DestroyAll() override;

private:
	void Awake() override;
	void MagicClone(int id, int magicCaltarId, Object& stage);

	std::unordered_map<int, Ref<Object>> builds, magicItems;  // by the stage's placement id
	Ref<GameController> gameController;
	TemplateShelf stages {"build"}, items {"fight_item"};
};
