/*
 * Runs script texts, each chunk with a table of globals of its own, and lets the game call the
 * functions defined there. The constructor makes the table and run() sets it as the environment of
 * the text, so top-level definitions land in it; call(), has() and setGlobal() then work on that
 * same table.
 */
#include "engine/script/script.h"

#include "engine/script/runtime.h"
#include "engine/script/values.h"

using namespace script_detail;

namespace {

class LuaChunk : public ScriptChunk {
public:
	LuaChunk() {
		lua_State* L = runtime().current();
		lua_newtable(L);
		lua_newtable(L);
		lua_pushglobaltable(L);
		lua_setfield(L, -2, "__index");
		lua_setmetatable(L, -2);
		environment = luaL_ref(L, LUA_REGISTRYINDEX);
	}
	~LuaChunk() override { luaL_unref(runtime().current(), LUA_REGISTRYINDEX, environment); }

	bool run(std::string_view text, const std::string& name) {
		lua_State* L = runtime().current();
		Call call;
		// Mode "t" accepts source text only, no precompiled chunks. The "=" makes Lua show the
		// name unchanged in its messages.
		if (luaL_loadbufferx(L, text.data(), text.size(), ("=" + name).c_str(), "t") != LUA_OK) {
			report(name, lua_tostring(L, -1));
			lua_pop(L, 1);
			return false;
		}
		lua_rawgeti(L, LUA_REGISTRYINDEX, environment);
		// The first upvalue of a loaded chunk is its _ENV. Setting it also pops the table, which
		// leaves the function on top for callScript().
		lua_setupvalue(L, -2, 1);
		return callScript(L, 0, 0, name);
	}
	bool call(std::string_view function) override {
		if (!pushFunction(function)) return false;
		Call call;
		return callScript(runtime().current(), 0, 0, function);
	}
	bool has(std::string_view function) const override {
		bool there = pushFunction(function);
		if (there) lua_pop(runtime().current(), 1);
		return there;
	}
	void setGlobal(std::string_view name, Component& value) override {
		lua_State* L = runtime().current();
		lua_rawgeti(L, LUA_REGISTRYINDEX, environment);
		pushText(L, name);
		pushComponent(L, &value);
		lua_rawset(L, -3);
		lua_pop(L, 1);
	}

private:
	// Only what the script itself defined.
	bool pushFunction(std::string_view name) const {
		lua_State* L = runtime().current();
		lua_rawgeti(L, LUA_REGISTRYINDEX, environment);
		pushText(L, name);
		// A raw read doesn't ask __index, so a shared function such as `print` isn't taken for one
		// of the chunk's own.
		lua_rawget(L, -2);
		lua_remove(L, -2);
		if (lua_isfunction(L, -1)) return true;
		lua_pop(L, 1);
		return false;
	}

	int environment;
};

}  // namespace

namespace Script {

std::unique_ptr<ScriptChunk> chunk() {
	return std::make_unique<LuaChunk>();
}

bool run(ScriptChunk& in, std::string_view text, std::string_view name) {
	// The cast isn't checked at run time, so `in` must be a chunk that chunk() made.
	return static_cast<LuaChunk&>(in).run(text, std::string(name));
}

}  // namespace Script
