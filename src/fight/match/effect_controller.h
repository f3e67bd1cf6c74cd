#pragma once

#include <string>
#include <unordered_map>

#include "engine/assets/asset.h"
#include "engine/core/component.h"

class GameController;

// The layer of effects that follow somebody: a burn, a blessing. Each knows its player by uid and goes by itself.
class EffectController : public Component {
public:
	void SkillEffect(const std::string& magicEffect, const std::string& uid, int magicId, int64_t time);
	void DestroyEffect(const std::string& uid);  // all that follow that player
	// A template of the bundle "skills", read once a match; none where a table says so or there is no such one.
	const Object* GetEffect(const std::string& name);

private:
	void Awake() override;

	std::unordered_map<std::string, AssetPtr<Template>> effectSkin;
	Ref<GameController> gameController;
};
