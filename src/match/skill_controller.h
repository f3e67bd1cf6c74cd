#pragma once

#include <vector>

#include "engine/core/component.h"
#include "match/layers.h"

class BindSkillContorller;
class GameController;
class NormalSkillController;

// Turns attacks, casts and flashes that the server reports into what flies and stands on the map. What is needed is
// made before the fight begins and used again and again: a hidden object is a free one.
class SkillController : public Component {
public:
	void NormalSkills(int suid, Vec2 direction);  // a role's normal attack
	void UseNromSkill(const SkillData& cast);
	void StepObjects();  // everything in flight and every bound skill, once in each physics step
	void DestroyAll();

private:
	void Awake() override;
	void Start() override;
	void Update() override;
	void Flash();

	// A pool by template name; objects are never given back during a match.
	std::vector<Ref<NormalSkillController>> generalAttack, skillsFlyAttack;
	std::vector<Ref<BindSkillContorller>> skillsAttack;
	Ref<GameController> gameController;
};
