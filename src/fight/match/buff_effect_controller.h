#pragma once

#include <map>

#include "engine/core/component.h"
#include "engine/core/object.h"
#include "match/buff_controller.h"

// What a role's buffs look like on it, and skills that heal or protect it for a while.
class BuffEffectController : public Component {
public:
	void ShowBuffEffect(const ValBuffUp& row);
	void HideBuffEffect(const ValBuffUp& row);
	// Shown again it only lasts longer.
	void LoadSkillEffect(int skillID, int skillLev, const ValMagic& magic, const ValMagicEffect& effect);

private:
	struct SkillEffect {
		int magicid;
		Ref<Object> object;
		int64_t endTime;
	};
	void Awake() override;
	void FixedUpdate() override;
	Object* Load(const std::string& name);

	std::map<int, Ref<Object>> buffUpIdDict;  // by the buff's level row
	std::vector<SkillEffect> list;
	Ref<RoleBarController> roleBarController;
};
