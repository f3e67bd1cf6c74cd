#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "match/layers.h"

class BindSkillContorller;
class GameController;
class NormalSkillController;

// The wand that goes with a hero's clothes; none when they are unknown.
const ValSkinWeapon* wandOf(int skin);

// Turns attacks, casts and flashes that the server reports into what flies and stands on the map. What is needed is
// made before the fight begins and used again and again: a hidden object is a free one.
class SkillController : public Component {
public:
	void NormalSkills(int suid, Vec2 direction);  // a role's normal attack
	void UseNromSkill(const SkillData& cast);
	void Flash();        // as the first record says
	void StepObjects();  // everything in flight and every bound skill, once in each physics step
	void DestroyAll();

private:
	// Copies of templates, told apart by their names. None is given back during a match.
	template <class T>
	using Pool = std::vector<Ref<T>>;

	void Awake() override;
	void Start() override;

	void LevelGeneralAttack(const std::string& perFabsName);
	void LockSkill(const ValMagic& magic, const ValMagicEffect& effect);
	template <class T>
	Object& panelOf(int tier) const;
	template <class T>
	void fill(Pool<T>& pool, const char* bundle, const std::string& name, int tier, int count);
	template <class T>
	T* take(Pool<T>& pool, const char* bundle, const std::string& name, int tier, bool& isNew);

	void launch(Pool<NormalSkillController>& pool, const char* bundle, const std::string& name, int tier,
	            const ValMagic& magic, int suid, Vec2 from, Vec2 direction);
	BindSkillContorller* bind(const ValMagic& magic, const ValMagicEffect& effect, const SkillData& cast, Vec2 self);
	void UseKuangNuSkill(const ValMagic& magic, const ValMagicEffect& effect, const SkillData& cast, Vec2 self);

	void ShowFlash(const Template* effect, Vec2 at);

	Pool<NormalSkillController> generalAttack, skillsFlyAttack;
	Pool<BindSkillContorller> skillsAttack;
	AssetPtr<Template> effectIn, effectOut;
	Ref<Object> groundPanel;
	Ref<GameController> gameController;
};
