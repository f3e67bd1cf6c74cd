#pragma once

#include <memory>
#include <string>

#include "engine/core/object.h"
#include "match_state/map_data_content.h"

// What the fight's core asks of what stands above it: the layers of the fight map (src/fight/map) and the screen over
// it (src/fight/hud). Their components implement these besides Component, and the fight makes them by class name:
//
//	class BuildController : public Component, public BuildLayer { ... };
//	auto& builds = attachAs<BuildLayer>(*buildPanel, "BuildController");

class GameController;

// The layer of roles, buildings and boxes.
struct BuildLayer {
	virtual ~BuildLayer() = default;
	virtual Object* BuildClone(const BuildMapEntity& placement, const BuildEntity& type) = 0;
	virtual void RoleClone(PlayerRecord player) = 0;
	virtual void SetTransIndex(Object& object) = 0;  // puts it in painter's order
	virtual void DestroyAll() = 0;
};

// Crystals and whatever else lies on the ground.
struct ExpLayer {
	virtual ~ExpLayer() = default;
	virtual void CrystalMine(Vec2 at) = 0;
	virtual void Eat() = 0;                                     // the first message about crystals
	virtual void CloneNewSomething() = 0;                       // the first about box items
	virtual Object* GetCrystalMine() const { return nullptr; }  // the one that is open, for the minimap
	virtual void DestroyAll() = 0;
};

// One of them, as the magnets of roles find it.
struct Collectable {
	virtual ~Collectable() = default;
	virtual const std::string& GetId() const = 0;
};

// Magic stages and the items on them.
struct MagicLayer {
	virtual ~MagicLayer() = default;
	virtual Object* BuildClone(const BuildMapEntity& placement, const BuildEntity& type) = 0;
	virtual void AddMagic() = 0;      // the first message about new items
	virtual void DestoryMagic() = 0;  // the first about one that was taken
	virtual void DestroyAll() = 0;
};

struct TrapLayer {
	virtual ~TrapLayer() = default;
	virtual void SetData(GameController& game) = 0;
	virtual Object* BuildClone(const BuildMapEntity& placement, const BuildEntity& type) = 0;
	virtual void DestroyAll() = 0;
};

struct FloorLayer {
	virtual ~FloorLayer() = default;
	virtual void DestroyAll() = 0;
};

struct Boss {
	virtual ~Boss() = default;
	virtual void SetData(const BossData& boss, GameController& game) = 0;
	virtual void SetHp(int hp) = 0;
	virtual void DropBlood(const HurtData& hurt) = 0;
	virtual void BossAtk(const SkillData& skill) = 0;
	virtual const BossData* GetData() const = 0;  // none before the first record
	std::string uid;                              // its role id as a text: what a lock on it is known by
};

struct Box {
	virtual ~Box() = default;
	virtual void Explode(float hold) = 0;
	virtual void HurtData(const CrystalData& drop) = 0;
};

struct Pet {
	virtual ~Pet() = default;
	virtual void ShowEffect() = 0;
};

// The screen over the fight.
struct BattleScreen {
	virtual ~BattleScreen() = default;
	virtual void Death() = 0;
	virtual void Revive() = 0;
	virtual void NoSkill() = 0;  // silenced
	virtual void OKSkill() = 0;
	virtual void SetPlayerLiveNum(int type) = 0;  // 1: one more lives, 2: one less
	virtual void HeiYiRenBoss() = 0;              // the watch mode's special role is coming
	virtual void BossNotice() = 0;                // the kill feed's banner
	virtual void ShowTask(int level, int count) = 0;
	virtual void ShowYj(bool on) = 0;                      // the minimap's mark of a crystal mine
	virtual void HitBox(int placement) = 0;                // the watch mode's minimap: a box is gone
	virtual void SetGoodsNum(int counter, int added) = 0;  // the watch mode's item counters
};

// A hint that floats over the fight.
struct Tip {
	virtual ~Tip() = default;
	virtual void SetData(const std::string& text) = 0;
};

// Adds a component by its class name and answers it as what it can do. Throws when the game doesn't have it.
template <class T>
T& attachAs(Object& object, std::string_view className) {
	auto* part = dynamic_cast<T*>(object.add(className));
	if (!part) throw std::runtime_error("the fight needs a " + std::string(className));
	return *part;
}

// Figures are drawn looking left and turned to the right by mirroring.
inline void faceRight(Object& model, bool right) {
	Vec2 scale = model.scale();
	model.setScale({right ? -std::abs(scale.x) : std::abs(scale.x), scale.y});
}
inline bool facesRight(const Object& model) {
	return model.scale().x < 0;
}
