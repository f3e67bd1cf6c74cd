/*
 * Lets a script put its own functions in place of named methods of the game, and gives it a few
 * helpers. A patch slot keeps a registry reference to the script's function. defineFunctions()
 * hands runInstalled() to runPatch; it pushes the arguments, calls that function and takes back
 * one result. When it answers false, the result has not been touched.
 */
#include <stdexcept>

#include "engine/core/app.h"
#include "engine/core/patch.h"
#include "engine/script/runtime.h"
#include "engine/script/script.h"
#include "engine/script/values.h"

// The functions that the game adds to Lua's own. The first three replace methods of the game.

namespace script_detail {
namespace {

PatchSlot& slotNamed(lua_State* L) {
	const char* name = luaL_checkstring(L, 1);
	if (PatchSlot* slot = PatchSlot::find(name)) return *slot;
	throw std::runtime_error(fmt::format("no method \"{}\" to patch", name));
}

void removePatch(PatchSlot& slot) {
	// The flag is cleared in the same step that tests it, so the reference is released only once
	// however often this is called.
	if (!std::exchange(slot.installed, false)) return;
	luaL_unref(runtime().main, LUA_REGISTRYINDEX, slot.script);
}

int installPatch(lua_State* L) {
	PatchSlot& slot = slotNamed(L);
	// Both checks come before removePatch(): a wrong name or a missing function ends the call
	// while the earlier patch is still in place.
	luaL_checktype(L, 2, LUA_TFUNCTION);
	// Cuts off surplus arguments, so that the function is on top, where luaL_ref takes it from.
	lua_settop(L, 2);
	removePatch(slot);
	slot.script = luaL_ref(L, LUA_REGISTRYINDEX);
	slot.installed = true;
	return 0;
}

int uninstallPatch(lua_State* L) {
	removePatch(slotNamed(L));
	return 0;
}

int callOriginal(lua_State* L) {
	PatchSlot& slot = slotNamed(L);
	std::vector<ScriptValue> arguments;
	for (int i = 2; i <= lua_gettop(L); ++i) arguments.push_back(take(L, i));
	push(L, slot.callOriginal(arguments));
	return 1;
}

int findObject(lua_State* L) {
	pushObject(L, App::exists() ? App::instance().root().find(luaL_checkstring(L, 1)) : nullptr);
	return 1;
}

int isAlive(lua_State* L) {
	Handle* h = handleAt(L, 1);
	lua_pushboolean(L, h && h->target);
	return 1;
}

int print(lua_State* L) {
	std::string line;
	for (int i = 1, n = lua_gettop(L); i <= n; ++i, lua_pop(L, 1)) {
		size_t size = 0;
		const char* text = luaL_tolstring(L, i, &size);
		line.append(i > 1 ? "\t" : "").append(text, size);
	}
	logInfo("script: {}", line);
	return 0;
}

constexpr luaL_Reg globals[] = {{"patch", guard<installPatch>},
                                {"unpatch", guard<uninstallPatch>},
                                {"original", guard<callOriginal>},
                                {"find", guard<findObject>},
                                {"alive", guard<isAlive>},
                                {"print", guard<print>},
                                {nullptr, nullptr}};

bool runInstalled(PatchSlot& slot, std::vector<ScriptValue>& arguments, ScriptValue& result) {
	Runtime& r = runtime();
	// A Lua state can't be used by two threads at once, so a method that runs on another thread
	// gets no patch.
	if (std::this_thread::get_id() != r.thread) return false;
	lua_State* L = r.current();
	if (!lua_checkstack(L, int(arguments.size()) + 8)) return false;
	lua_rawgeti(L, LUA_REGISTRYINDEX, slot.script);
	// Has to be open before the arguments are pushed: push() ties a value that came by reference
	// to calls.back(), and take() does the same with a table.
	Call call;
	for (auto& a : arguments) push(L, a);
	if (!callScript(L, int(arguments.size()), 1, slot.name)) return false;
	result = take(L, -1);
	lua_pop(L, 1);
	return true;
}

}  // namespace

void defineFunctions(lua_State* L) {
	lua_pushglobaltable(L);
	luaL_setfuncs(L, globals, 0);
	lua_pop(L, 1);
	runPatch = runInstalled;
}

}  // namespace script_detail

void Script::clearPatches() {
	for (PatchSlot* slot = PatchSlot::first(); slot; slot = slot->next)
		if (slot->installed) script_detail::removePatch(*slot);
	// Failures that were already logged count as new again.
	script_detail::runtime().told.clear();
}
