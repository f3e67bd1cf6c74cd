#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/core/component.h"
#include "engine/script/script.h"

// Runs the patch script of the bundle "luatxt", which can replace methods of the game for the rest of the run. Only
// one that was signed with the key that the settings trust ("patch.public_key") runs; without it the game goes on as
// it is.
class LuaBehaviour : public Component {
public:
	void SetLuaCS(std::string_view name);

private:
	void Start() override;
	void Update() override;
	void OnDestroy() override;

	std::unique_ptr<ScriptChunk> scriptEnv;
	bool updates = false;  // the script has something to do every frame
};
