#pragma once

#include <string>

#include "engine/core/component.h"

class GameController;

// The layer of effects that follow somebody: a burn, a blessing. Each knows its player by uid and goes by itself.
class EffectController : public Component {
public:
	void SkillEffect(const std::string& magicEffect, const std::string& uid, int magicId, int64_t time);
	void DestroyEffect(const std::string& uid);  // all that follow that player

private:
	void Awake() override;

	Ref<GameController> gameController;
};
