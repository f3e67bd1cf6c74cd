/*
 * Brings values from Lua into the game in two ways. store() writes into a field whose type is
 * known, and reaches itself again through storeTable() for nested tables. take() makes a
 * ScriptValue when there is no type to go by; it can't convert a table yet, so it anchors the
 * table, and readTable() fills the C++ data from it later. What doesn't fit is thrown as an
 * exception.
 */
#include <stdexcept>

#include "engine/core/component.h"
#include "engine/core/log.h"
#include "engine/script/runtime.h"
#include "engine/script/values.h"

namespace script_detail {
namespace {

template <class T>
void storeNumber(lua_State* L, const Spot& to, int value) {
	int isNumber = 0;
	// Text such as "12" passes as a number too. lua_isinteger doesn't count it as an integer, so
	// for a whole-number field it goes through wholeNumber() as 12.0.
	lua_Number number = lua_tonumberx(L, value, &isNumber);
	if (!isNumber) refuse(L, *to.type, value);
	T& target = *static_cast<T*>(to.at);
	// Integers are not read by way of lua_Number, by default a double: 9007199254740993 would
	// arrive as 9007199254740992.
	if constexpr (std::is_floating_point_v<T>)
		target = T(number);
	else
		target = lua_isinteger(L, value) ? T(lua_tointeger(L, value)) : T(patch_detail::wholeNumber(number));
}

void storeTable(lua_State* L, const Spot& to, int table) {
	// Each level of nesting leaves more values on the stack, and C++ code has to ask Lua for that
	// room itself.
	luaL_checkstack(L, 8, "tables too deep");
	if (to.type->kind == FieldKind::List) {
		// Into a new list first: the table may hold elements of the old one.
		auto& list = *to.type->list;
		// An element that doesn't fit throws before replaceList(), so the target then still has
		// its old elements.
		auto made = newList(list);
		for (lua_Integer i = 1, n = luaL_len(L, table); i <= n; ++i, lua_pop(L, 1)) {
			lua_geti(L, table, i);
			// Passes an absolute index: store() may push values of its own, after which -1 would
			// mean another one.
			store(L, {list.append(made.get()), list.element}, lua_gettop(L));
		}
		return replaceList(to, std::move(made));
	}
	auto* record = fieldsOf(*to.type);
	if (!record) refuse(L, *to.type, table);
	// Fields are written one by one in no fixed order. Those that the table doesn't name keep
	// their values, and when one throws, those before it stay written.
	for (lua_pushnil(L); lua_next(L, table); lua_pop(L, 1)) {
		// Only string keys are read as text: lua_tolstring would turn a number key into a string
		// in place, and lua_next would lose its way.
		std::string name = lua_type(L, -2) == LUA_TSTRING ? textAt(L, -2) : std::string();
		auto* field = record->find(name);
		if (!field) throw std::runtime_error(fmt::format("{} has no field \"{}\"", record->name, name));
		store(L, fieldAt(to.at, *field), lua_gettop(L));
	}
}

void storeText(lua_State* L, const Spot& to, int value) {
	if (!lua_isstring(L, value)) refuse(L, *to.type, value);
	lua_pushvalue(L, value);  // reading a number as text changes it in place
	std::string text = textAt(L, -1);
	lua_pop(L, 1);
	if (to.type->kind == FieldKind::Text)
		*static_cast<std::string*>(to.at) = std::move(text);
	else
		*static_cast<std::optional<std::string>*>(to.at) = std::move(text);
}

// A table that C++ code reads after the script's function has returned.
struct Anchor {
	int reference;
	uint64_t call;  // what it holds may come from there
	// Runs when the last ScriptValue that shares the anchor is gone; from then on Lua may collect
	// the table.
	~Anchor() {
		lua_State* L = runtime().current();
		lua_rawgeti(L, LUA_REGISTRYINDEX, runtime().anchors);
		luaL_unref(L, -1, reference);
		lua_pop(L, 1);
	}
};

// Passed to Lua as a bare pointer. It lives in readTable(), which doesn't return before the call
// is over.
struct TableJob {
	const Anchor& table;
	Spot to;
};

// Run as a Lua function, so that whatever storeTable() throws becomes an error that callScript()
// handles, and doesn't reach the game code that wanted the table.
int fillFromTable(lua_State* L) {
	auto& job = *static_cast<TableJob*>(lua_touserdata(L, 1));
	lua_rawgeti(L, LUA_REGISTRYINDEX, runtime().anchors);
	lua_rawgeti(L, -1, job.table.reference);
	storeTable(L, job.to, lua_gettop(L));
	return 0;
}

}  // namespace

Handle* handleAt(lua_State* L, int index) {
	return static_cast<Handle*>(luaL_testudata(L, index, "Handle"));
}
Place* placeAt(lua_State* L, int index) {
	return static_cast<Place*>(luaL_testudata(L, index, "Place"));
}

std::string textAt(lua_State* L, int index) {
	// The value must be a string or a number; for others Lua returns null, which can't become a
	// std::string. The size is passed on so that text with zero bytes stays whole.
	size_t size = 0;
	const char* text = lua_tolstring(L, index, &size);
	return {text, size};
}

// A table for a field `speed` gives "speed: a table doesn't fit"; a type without a name is called
// "element".
void refuse(lua_State* L, const FieldInfo& type, int value) {
	throw std::runtime_error(
	    fmt::format("{}: a {} doesn't fit", type.name.empty() ? "element" : type.name, luaL_typename(L, value)));
}

void store(lua_State* L, const Spot& to, int value) {
	switch (to.type->kind) {
		// Lua's rule of truth applies and nothing is refused: 0 and "" store true, only nil and
		// false store false.
		case FieldKind::Bool:
			*static_cast<bool*>(to.at) = lua_toboolean(L, value);
			return;
		case FieldKind::Int32:
		case FieldKind::Enum:
			return storeNumber<int32_t>(L, to, value);
		case FieldKind::Int64:
			return storeNumber<int64_t>(L, to, value);
		case FieldKind::Float:
			return storeNumber<float>(L, to, value);
		case FieldKind::Double:
			return storeNumber<double>(L, to, value);
		case FieldKind::MaybeText:
			if (lua_isnil(L, value)) return static_cast<std::optional<std::string>*>(to.at)->reset();
			[[fallthrough]];
		case FieldKind::Text:
			return storeText(L, to, value);
		case FieldKind::ObjectRef:
		case FieldKind::ComponentRef: {
			// A Handle whose target is gone gives null here, just as nil does. Anything that is
			// neither a Handle nor nil is refused.
			Handle* h = handleAt(L, value);
			Trackable* target = h ? h->target.get() : nullptr;
			if (!h && !lua_isnil(L, value)) refuse(L, *to.type, value);
			if (to.type->kind == FieldKind::ComponentRef) {
				auto* component = dynamic_cast<Component*>(target);
				if ((target && !component) || !to.type->component->set(to.at, component)) refuse(L, *to.type, value);
			} else {
				auto* object = dynamic_cast<Object*>(target);
				if (target && !object) refuse(L, *to.type, value);
				*static_cast<Ref<Object>*>(to.at) = object;
			}
			return;
		}
		default:
			break;
	}
	// The kinds left over take either a table or a Place. A Place that leads nowhere is refused
	// like one of the wrong type.
	if (lua_istable(L, value)) return storeTable(L, to, value);
	Place* place = placeAt(L, value);
	Spot from = place ? follow(*place) : Spot();
	if (!from || !from.type->isSameType(*to.type) || !to.type->copy) refuse(L, *to.type, value);
	if (to.type->kind != FieldKind::List) return to.type->copy(to.at, from.at);
	// The copy is complete before the swap, so the source may even lie inside the list that is
	// being replaced.
	auto made = newList(*to.type->list);
	to.type->copy(made.get(), from.at);
	replaceList(to, std::move(made));
}

ScriptValue take(lua_State* L, int index) {
	ScriptValue v;
	switch (lua_type(L, index)) {
		case LUA_TBOOLEAN:
			v.kind = ScriptValue::Kind::Bool, v.flag = lua_toboolean(L, index);
			break;
		case LUA_TNUMBER:
			if (lua_isinteger(L, index))
				v.kind = ScriptValue::Kind::Integer, v.integer = lua_tointeger(L, index);
			else
				v.kind = ScriptValue::Kind::Number, v.number = lua_tonumber(L, index);
			break;
		case LUA_TSTRING:
			v.kind = ScriptValue::Kind::Text, v.text = textAt(L, index);
			break;
		case LUA_TTABLE: {
			// Copied to the top while a negative index still points at it, then moved above the
			// anchors table, since luaL_ref takes the value on top and stores it in the table
			// below.
			lua_pushvalue(L, index);
			lua_rawgeti(L, LUA_REGISTRYINDEX, runtime().anchors);
			lua_insert(L, -2);
			auto anchor = std::shared_ptr<Anchor>(new Anchor {luaL_ref(L, -2), runtime().calls.back()});
			lua_pop(L, 1);
			// The pointer has to be read before the move, which empties `anchor`.
			v.kind = ScriptValue::Kind::Table, v.pointer = anchor.get(), v.kept = std::move(anchor);
			break;
		}
		case LUA_TUSERDATA:
			if (Handle* h = handleAt(L, index); h && h->target) {
				v.kind = ScriptValue::Kind::Tracked, v.pointer = h->target.get();
				v.start = h->start, v.record = h->record;
			} else if (Place* p = placeAt(L, index)) {
				if (Spot spot = follow(*p))
					v.kind = ScriptValue::Kind::Value, v.pointer = spot.at, v.type = spot.type, v.kept = p->kept;
			}
			break;
		// Nil, functions and the like leave v as it was constructed, and so do a Handle whose
		// target is gone and a Place that leads nowhere.
		default:
			break;
	}
	return v;
}

void readTable(const ScriptValue& table, void* to, const FieldInfo& type) {
	TableJob job {*static_cast<Anchor*>(table.pointer), {to, &type}};
	Call call;
	// Takes on the id of the call that the table came from, so that Places in it which belong to
	// that call pass the check in follow(). It must happen before the script function runs.
	runtime().calls.back() = job.table.call;
	lua_State* L = runtime().current();
	lua_pushcfunction(L, guard<fillFromTable>);
	lua_pushlightuserdata(L, &job);
	callScript(L, 1, 0, "a table for the game");
}

}  // namespace script_detail
