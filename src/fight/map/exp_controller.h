#pragma once

#include "map/crystal_glitter.h"
#include "map/template_shelf.h"
#include "match/layers.h"
#include "net/json_object.h"

class CrystalMineController;
class GameController;
class RoleBarController;

// The layer of what lies on the ground: crystals, items that somebody put down, box items and crystal mines. The server
// decides what falls and who gets it; each client reckons by itself where the crystals lie.
class ExpController : public Component, public ExpLayer {
public:
	void GetShuiJData(Vec2 at, int id, int score);                 // one crystal
	void GetDaoJuData(Vec2 at, int id);                            // something put down
	void InsCloneGame(int goodsID, int num, Vec2 at, int sendID);  // a box item

	void CrystalMine(Vec2 at) override;
	void Eat() override;
	void CloneNewSomething() override;
	void CrystalMineYj(bool on);  // the minimap's mark
	Object* GetCrystalMine() const override;
	CrystalMineController* GetCrystalMineController() const { return crystalMineController.get(); }  // the newest
	void DestroyAll() override;

private:
	void Awake() override;
	void drop(CrystalData data);
	void pickUp(const JsonObject& message);
	RoleBarController* pickerOf(const std::string& uid) const;
	void countForWatcher(int goodsId, int count);
	void CloneSomething(TemplateShelf& shelf, std::string_view name, std::string id, Vec2 at, int score);
	const std::string& crystalOf(int score) const;

	std::unordered_map<std::string, Ref<Object>> exps;  // by crystal id
	std::unordered_map<int, Ref<Object>> itemsGoods;    // box items, by the number they got
	Ref<CrystalMineController> crystalMineController;
	Ref<CrystalGlitter> glitter;
	Ref<GameController> gameController;
	std::array<std::string, 4> crystalNames;  // of the templates, by size
	TemplateShelf crystals {"build"}, putDowns {"fight_item"}, mines {"mineral"}, screenParts {"gameui"};
};
