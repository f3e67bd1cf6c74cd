#pragma once

#include <lua.hpp>
#include <string>
#include <string_view>

#include "engine/core/script_value.h"
#include "engine/script/place.h"

// Values that cross between Lua and the game. An `index` is one of Lua's stack.

namespace script_detail {

// --- from the game to the script, onto the stack ---

void push(lua_State* L, const ScriptValue& value);
void pushObject(lua_State* L, Object* object);
void pushComponent(lua_State* L, Component* component);
void pushText(lua_State* L, std::string_view text);
// Pushes what lies at a spot. Records and lists are pushed as the way to them.
void pushSpot(lua_State* L, const Spot& spot, const Place& way);

// --- from the script to the game ---

ScriptValue take(lua_State* L, int index);
std::string textAt(lua_State* L, int index);
Handle* handleAt(lua_State* L, int index);  // none when something else is there
Place* placeAt(lua_State* L, int index);
// Writes the value at the index to the spot; throws when it doesn't fit.
void store(lua_State* L, const Spot& to, int index);
[[noreturn]] void refuse(lua_State* L, const FieldInfo& type, int index);
// What `readScriptTable` calls.
void readTable(const ScriptValue& table, void* to, const FieldInfo& type);

}  // namespace script_detail
