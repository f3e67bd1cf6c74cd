/*
 * Loads a script and its signature from a bundle, runs it in a chunk of its own and passes the
 * component's life cycle on to the functions it defines. SetLuaCS has to come first; without a
 * chunk the other methods do nothing.
 */
#include "startup/lua_behaviour.h"

#include "engine/assets/decode.h"
#include "engine/core/log.h"
#include "engine/platform/settings.h"
#include "engine/platform/signature.h"
#include "framework/resources/ab_manager.h"

void LuaBehaviour::SetLuaCS(std::string_view name) {
	auto ab = ABManager::LoadAB("luatxt");
	std::string asset(withoutExtension(name));
	auto script = ABManager::LoadResSingle<TextAsset>(ab, asset);
	// For "luatxt.lua" the two assets are "luatxt" and "luatxt.sig".
	auto signature = ABManager::LoadResSingle<TextAsset>(ab, asset + ".sig");
	if (!script || !signature) return logWarning("no signed patch script: the game runs without patches");
	if (!isSignedWith(Settings::get("patch.public_key"), script->text, signature->text))
		return logError("the patch script's signature is wrong: it doesn't run");

	scriptEnv = Script::chunk();
	scriptEnv->setGlobal("self", *this);
	if (!Script::run(*scriptEnv, script->text, "LuaBehaviour")) return;
	// Looked up once, after the script has run, so an update function defined later isn't called.
	updates = scriptEnv->has("update");
	if (scriptEnv->has("awake")) scriptEnv->call("awake");
}

void LuaBehaviour::Start() {
	if (scriptEnv && scriptEnv->has("start")) scriptEnv->call("start");
}

void LuaBehaviour::Update() {
	if (updates) scriptEnv->call("update");
}

void LuaBehaviour::OnDestroy() {
	if (scriptEnv && scriptEnv->has("ondestroy")) scriptEnv->call("ondestroy");
	scriptEnv = nullptr;
}
