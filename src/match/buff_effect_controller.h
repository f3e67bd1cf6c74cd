#pragma once

#include "engine/core/component.h"
#include "match/buff_controller.h"

// What a role's buffs look like on it.
class BuffEffectController : public Component {
public:
	void ShowBuffEffect(const ValBuffUp& row);
	void HideBuffEffect(const ValBuffUp& row);
	// A skill that heals or protects for a while, by its own level row; shown again it lasts longer.
	void LoadSkillEffect(int skillID, int skillLev, const ValMagic& magic, const ValMagicEffect& effect);

private:
	void Awake() override;
	void FixedUpdate() override;

	Ref<RoleBarController> roleBarController;
};
