/*
 * Puts values of the game on the Lua stack, one for each call. push() goes by the kind of a
 * ScriptValue: plain values are copied, tracked things become a Handle, and a value passed by
 * reference goes to pushSpot(), which copies simple fields and pushes a Place for the others.
 * Handles are found again by address in a weak table, so a script that still holds one gets the
 * same userdata back.
 */
#include <new>

#include "engine/core/component.h"
#include "engine/script/runtime.h"
#include "engine/script/values.h"

namespace script_detail {
namespace {

template <class T>
void pushUserdata(lua_State* L, T value, const char* kind) {
	// Built in memory that Lua owns, so nothing here frees it. The metatable is what handleAt()
	// and placeAt() recognise it by.
	new (lua_newuserdatauv(L, sizeof(T), 0)) T(std::move(value));
	luaL_setmetatable(L, kind);
}

// The same object is the same userdata, so that scripts can use it as a key.
void pushHandle(lua_State* L, Trackable* target, void* start, const RecordType* record) {
	if (!target) return lua_pushnil(L);
	// For a component whose class is known, that class's record replaces whatever the caller
	// passed, and the fields count from the component itself.
	if (auto* c = dynamic_cast<Component*>(target))
		if (auto* type = ComponentClass::typeOf(*c)) start = c, record = type->record;
	lua_rawgeti(L, LUA_REGISTRYINDEX, runtime().handles);
	if (lua_rawgetp(L, -1, target) == LUA_TUSERDATA) {
		Handle& known = *handleAt(L, -1);
		// The key is a bare address, which a new object may get after an old one has died. A
		// Handle without a target is therefore not reused but replaced below.
		if (known.target) {
			// It may come as a page first and later as what kind of page it is.
			if (record && (!known.record || known.record->fields.size() < record->fields.size()))
				known.start = start, known.record = record;
			return lua_remove(L, -2);
		}
	}
	// Drops the nil or the dead Handle. The new one is stored under the address, then the table
	// beneath it is removed, so that only the Handle stays.
	lua_pop(L, 1);
	pushUserdata(L, Handle {target, start, record}, "Handle");
	lua_pushvalue(L, -1);
	lua_rawsetp(L, -3, target);
	lua_remove(L, -2);
}

}  // namespace

void pushObject(lua_State* L, Object* object) {
	pushHandle(L, object, object, nullptr);
}
void pushComponent(lua_State* L, Component* c) {
	pushHandle(L, c, c, nullptr);
}
void pushText(lua_State* L, std::string_view text) {
	lua_pushlstring(L, text.data(), text.size());
}

void pushSpot(lua_State* L, const Spot& spot, const Place& way) {
	if (!spot) return lua_pushnil(L);
	switch (spot.type->kind) {
		case FieldKind::Bool:
			return lua_pushboolean(L, *static_cast<bool*>(spot.at));
		case FieldKind::Int32:
		case FieldKind::Enum:
			return lua_pushinteger(L, *static_cast<int32_t*>(spot.at));
		case FieldKind::Int64:
			return lua_pushinteger(L, *static_cast<int64_t*>(spot.at));
		case FieldKind::Float:
			return lua_pushnumber(L, *static_cast<float*>(spot.at));
		case FieldKind::Double:
			return lua_pushnumber(L, *static_cast<double*>(spot.at));
		case FieldKind::Text:
			return pushText(L, *static_cast<std::string*>(spot.at));
		case FieldKind::MaybeText: {
			auto& text = *static_cast<std::optional<std::string>*>(spot.at);
			return text ? pushText(L, *text) : lua_pushnil(L);
		}
		case FieldKind::ObjectRef:
			return pushObject(L, static_cast<Ref<Object>*>(spot.at)->get());
		case FieldKind::ComponentRef:
			return pushComponent(L, spot.type->component->get(spot.at));
		default:
			return pushUserdata(L, way, "Place");
	}
}

void push(lua_State* L, const ScriptValue& v) {
	switch (v.kind) {
		case ScriptValue::Kind::Bool:
			return lua_pushboolean(L, v.flag);
		case ScriptValue::Kind::Integer:
			return lua_pushinteger(L, v.integer);
		case ScriptValue::Kind::Number:
			return lua_pushnumber(L, v.number);
		case ScriptValue::Kind::Text:
			return pushText(L, v.text);
		case ScriptValue::Kind::Tracked:
			return pushHandle(L, static_cast<Trackable*>(v.pointer), v.start, v.record);
		case ScriptValue::Kind::Value:
			// Needs an open Call, since calls.back() may not be used on an empty list. The Place
			// has no owner: without v.kept it is good only until that call ends.
			return pushSpot(L, {v.pointer, v.type}, Place {{}, v.kept, runtime().calls.back(), v.pointer, v.type, {}});
		default:
			return lua_pushnil(L);
	}
}

}  // namespace script_detail
