#pragma once

#include "engine/motion/animator.h"
#include "map/template_shelf.h"
#include "match/layers.h"

class GameController;

// The map's one large enemy. The server decides when it comes, what it does and when it has had enough; this shows it.
// Between two visits it is parked far off the map.
class BossController : public Component, public Boss {
public:
	void SetData(const BossData& boss, GameController& game) override;
	void SetHp(int hp) override;
	void DropBlood(const HurtData& hurt) override;
	void BossAtk(const SkillData& skill) override;
	const BossData* GetData() const override { return bossData ? &*bossData : nullptr; }
	void DownCrystal(CrystalData drop);  // crystals while it lives, one last item after

private:
	void Awake() override;
	void Update() override;
	void showBar();
	void castEffect(std::string_view name, Vec2 at, float scale);
	void ReSet();
	Routine Timer();

	Ref<GameController> gameController;
	Ref<Animator> animator;
	std::optional<BossData> bossData;
	int hp = 0, perhp = 0, fenshu = 0;  // full; where it gets angry; what the crystals of a drop are worth
	int sBload = 0;                     // hit points it last came with
	float remainBlood = 0;
	std::string jNnage, jNnage2;  // what its attacks look like, calm and angry
	bool isfirst = true;          // it hasn't been angry yet
	TemplateShelf skills {"skills"};
};
