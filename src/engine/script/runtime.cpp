/*
 * Builds the one Lua state that the scripts share, at the first call of runtime(). The libraries
 * are opened first, because defineFunctions() later puts its own `print` over Lua's.
 */
#include "engine/script/runtime.h"

#include <new>

#include "engine/script/values.h"

namespace script_detail {
namespace {

// Only what computes: no files, no processes, no other code.
void openLibraries(lua_State* L) {
	constexpr luaL_Reg libraries[] = {{LUA_GNAME, luaopen_base},          {LUA_STRLIBNAME, luaopen_string},
	                                  {LUA_TABLIBNAME, luaopen_table},    {LUA_MATHLIBNAME, luaopen_math},
	                                  {LUA_COLIBNAME, luaopen_coroutine}, {LUA_UTF8LIBNAME, luaopen_utf8}};
	for (auto& l : libraries) {
		luaL_requiref(L, l.name, l.func, 1);
		lua_pop(L, 1);
	}
	// luaopen_base defines these along with the rest, so they can only be taken out afterwards.
	for (auto name : {"load", "loadfile", "dofile", "collectgarbage", "warn"}) {
		lua_pushnil(L);
		lua_setglobal(L, name);
	}
	limitLibraries(L);
}

int newRegistryTable(lua_State* L, const char* mode) {
	lua_newtable(L);
	// Mode "v" makes the values weak: a Handle that no script holds can be collected although it
	// is listed here. Without a mode the table keeps its entries alive.
	if (mode) {
		lua_newtable(L);
		lua_pushstring(L, mode);
		lua_setfield(L, -2, "__mode");
		lua_setmetatable(L, -2);
	}
	return luaL_ref(L, LUA_REGISTRYINDEX);
}

void prepare(Runtime& r) {
	lua_State* L = r.main = lua_newstate(allocate, &r);
	if (!L) throw std::bad_alloc();
	openLibraries(L);
	r.handles = newRegistryTable(L, "v");
	r.anchors = newRegistryTable(L, nullptr);
	defineObjects(L);
	defineFunctions(L);
	readScriptTable = readTable;
}

}  // namespace

// Made by the first chunk and there for the rest of the run.
Runtime& runtime() {
	static Runtime* made = nullptr;
	if (!made) {
		// Assigned before prepare() runs, so that code called from there can already use runtime()
		// without starting a second one.
		made = new Runtime;
		prepare(*made);
	}
	return *made;
}

}  // namespace script_detail
