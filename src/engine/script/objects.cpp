/*
 * Lets Lua reach game data through two kinds of userdata, whose metatables defineObjects sets up.
 * A Handle stands for an object or component; readHandle tries its record's fields, then the
 * methods, then the object's properties. A Place holds an owner and the steps to something inside
 * it, and each access follows them anew. Field writes go through store and then tell the component
 * through fieldsChanged. Writing to something that is gone is ignored, while an unknown name
 * raises an error.
 */
#include <cstring>
#include <optional>
#include <stdexcept>

#include "engine/canvas/graphic.h"
#include "engine/core/patch.h"
#include "engine/script/runtime.h"
#include "engine/script/values.h"

// What a script reads, writes and calls on the objects, components, records and lists of the game.

namespace script_detail {
namespace {

// Null when the target is gone, and for a component that ComponentClass has no type for.
Object* objectOf(const Handle& h) {
	Trackable* target = h.target.get();
	if (auto* object = dynamic_cast<Object*>(target)) return object;
	auto* component = dynamic_cast<Component*>(target);
	return component && ComponentClass::typeOf(*component) ? &component->object() : nullptr;
}

Component* componentNamed(const Object& object, std::string_view className) {
	for (auto& c : object.components())
		if (c->className() == className) return c.get();
	return nullptr;
}

// Raises an argument error when the first argument isn't a handle, as in o.find("x") instead of
// o:find("x"). The result is null when the target is gone, so callers must check it.
Object* selfObject(lua_State* L) {
	Handle* h = handleAt(L, 1);
	luaL_argexpected(L, h, 1, "object");
	return objectOf(*h);
}

int findBelow(lua_State* L) {
	Object* self = selfObject(L);
	pushObject(L, self ? self->find(luaL_checkstring(L, 2)) : nullptr);
	return 1;
}
int getComponent(lua_State* L) {
	Object* self = selfObject(L);
	pushComponent(L, self ? componentNamed(*self, luaL_checkstring(L, 2)) : nullptr);
	return 1;
}
int getChild(lua_State* L) {
	Object* self = selfObject(L);
	lua_Integer index = luaL_checkinteger(L, 2);
	// Scripts count from 1, so 1 asks for child 0. Without the check, 0 would wrap round to a huge
	// size_t.
	pushObject(L, self && index >= 1 ? self->child(size_t(index) - 1) : nullptr);
	return 1;
}
int destroyObject(lua_State* L) {
	if (Object* self = selfObject(L)) self->destroy();
	return 0;
}

constexpr luaL_Reg objectMethods[] = {{"find", guard<findBelow>},
                                      {"get", guard<getComponent>},
                                      {"child", guard<getChild>},
                                      {"destroy", guard<destroyObject>},
                                      {nullptr, nullptr}};

// A null `write` makes the name read-only: writeHandle raises an error for it.
struct Property {
	std::string_view name;
	void (*read)(lua_State* L, Object& o);
	void (*write)(lua_State* L, Object& o);  // from stack index 3
};

Text& textOf(Object& o) {
	if (auto* text = o.get<Text>()) return *text;
	throw std::runtime_error(o.path() + " shows no text");
}

const Property properties[] = {
    {"name", [](lua_State* L, Object& o) { pushText(L, o.name()); }, nullptr},
    {"parent", [](lua_State* L, Object& o) { pushObject(L, o.parent()); }, nullptr},
    {"childCount", [](lua_State* L, Object& o) { lua_pushinteger(L, lua_Integer(o.childCount())); }, nullptr},
    {"active", [](lua_State* L, Object& o) { lua_pushboolean(L, o.isActive()); },
     [](lua_State* L, Object& o) { o.setActive(lua_toboolean(L, 3)); }},
    {"position", [](lua_State* L, Object& o) { push(L, patch_detail::resultToScript(o.position())); },
     [](lua_State* L, Object& o) {
	     // store works on a local copy that begins as the present position, so setPosition gets
	     // one complete value and isn't reached when store raises an error.
	     Vec2 place = o.position();
	     store(L, {&place, record_detail::typeOf<Vec2>()}, 3);
	     o.setPosition(place);
     }},
    {"text", [](lua_State* L, Object& o) { pushText(L, textOf(o).text()); },
     [](lua_State* L, Object& o) {
	     Text& text = textOf(o);
	     std::string words;
	     store(L, {&words, record_detail::typeOf<std::string>()}, 3);
	     text.setText(std::move(words));
     }},
};

const Property* propertyNamed(std::string_view name) {
	for (auto& p : properties)
		if (p.name == name) return &p;
	return nullptr;
}

// --- fields ---

void fieldsChanged(const Place& in) {
	if (auto* component = dynamic_cast<Component*>(in.owner.get()); component && ComponentClass::typeOf(*component))
		ComponentClass::fieldsSet(*component);
}

int readHandle(lua_State* L) {
	Handle& h = *handleAt(L, 1);
	const char* name = luaL_checkstring(L, 2);
	// A field hides a method or property of the same name. The Place handed along leads to the
	// same field, one step from h.start.
	if (auto* field = h.target && h.record ? h.record->find(name) : nullptr) {
		pushSpot(L, fieldAt(h.start, *field), Place {h.target, {}, 0, h.start, nullptr, {{field, 0}}});
		return 1;
	}
	// Doesn't ask for a living target, so a call on a gone object still reaches the method, which
	// handles the null itself. What stays on the stack after a miss does no harm: Lua takes only
	// as many values from the top as are returned.
	if (luaL_getmetafield(L, 1, "methods") && lua_getfield(L, -1, name)) return 1;
	Object* object = objectOf(h);
	if (!object) return 0;
	if (std::strcmp(name, "object") == 0) return pushObject(L, object), 1;
	auto* property = propertyNamed(name);
	if (!property) return 0;
	property->read(L, *object);
	return 1;
}

int writeHandle(lua_State* L) {
	Handle& h = *handleAt(L, 1);
	const char* name = luaL_checkstring(L, 2);
	if (!h.target) return 0;
	if (auto* field = h.record ? h.record->find(name) : nullptr) {
		store(L, fieldAt(h.start, *field), 3);
		fieldsChanged(Place {h.target});
		return 0;
	}
	Object* object = objectOf(h);
	auto* property = object ? propertyNamed(name) : nullptr;
	// Names of methods end up here too, so a script can't replace them on a handle.
	if (!property || !property->write) throw std::runtime_error(fmt::format("no field \"{}\" to set", name));
	property->write(L, *object);
	return 0;
}

// One step further: a field by its name, an element by its number, from 1.
std::optional<Place::Step> stepFrom(lua_State* L, const Spot& spot) {
	// Index 3 of a script becomes 2 here. The length isn't checked, since writePlace needs the
	// step just past the end in order to append.
	if (spot.type->kind == FieldKind::List) {
		int isIndex = 0;
		lua_Integer index = lua_tointegerx(L, 2, &isIndex);
		if (isIndex && index >= 1) return Place::Step {nullptr, size_t(index) - 1};
	} else if (auto* record = fieldsOf(*spot.type); record && lua_type(L, 2) == LUA_TSTRING) {
		if (auto* field = record->find(lua_tostring(L, 2))) return Place::Step {field, 0};
	}
	return {};
}

int readPlace(lua_State* L) {
	Place next = *placeAt(L, 1);
	Spot spot = follow(next);
	auto step = spot ? stepFrom(L, spot) : std::nullopt;
	if (!step) return 0;
	next.steps.push_back(*step);
	pushSpot(L, follow(next), next);
	return 1;
}

void append(lua_State* L, const Spot& to) {
	auto& list = *to.type->list;
	// The value is first stored in a separate list of one element, so one that store refuses never
	// reaches the real list.
	std::unique_ptr<void, void (*)(void*)> made(list.make(), list.drop);
	Spot element {list.append(made.get()), list.element};
	store(L, element, 3);
	if (!list.element->copy || !to.type->copy) refuse(L, *to.type, 3);
	// Room is made before the last append: a full list of 4 gets room for 12, an empty one for 4.
	if (isFull(to)) {
		auto grown = newList(list);
		to.type->copy(grown.get(), to.at);
		list.reserve(grown.get(), list.size(to.at) * 2 + 4);  // after copying, which takes just what it needs
		replaceList(to, std::move(grown));
	}
	list.element->copy(list.append(to.at), element.at);
}

int writePlace(lua_State* L) {
	Place next = *placeAt(L, 1);
	Spot spot = follow(next);
	if (!spot) return 0;
	auto step = stepFrom(L, spot);
	if (!step) throw std::runtime_error(fmt::format("no field \"{}\" to set", luaL_tolstring(L, 2, nullptr)));
	// Writing just behind the last element appends: with 3 elements, index 4 gives step 3, which
	// equals the size. Index 5 gives step 4, where follow finds nothing, and that raises the error
	// below.
	if (!step->field && step->index == spot.type->list->size(spot.at)) {
		append(L, spot);
		return fieldsChanged(next), 0;
	}
	next.steps.push_back(*step);
	Spot target = follow(next);
	if (!target) throw std::runtime_error("past the end of the list");
	store(L, target, 3);
	fieldsChanged(next);
	return 0;
}

// A place that is gone or isn't a list has length 0, so a loop up to it doesn't run.
int sizeOfPlace(lua_State* L) {
	Spot spot = follow(*placeAt(L, 1));
	bool list = spot && spot.type->kind == FieldKind::List;
	lua_pushinteger(L, list ? lua_Integer(spot.type->list->size(spot.at)) : 0);
	return 1;
}

// Lua frees the userdata's memory itself but knows nothing of C++ destructors, so __gc has to run
// them.
template <class T>
int drop(lua_State* L) {
	static_cast<T*>(lua_touserdata(L, 1))->~T();
	return 0;
}

void defineType(lua_State* L, const char* name, std::initializer_list<luaL_Reg> functions) {
	luaL_newmetatable(L, name);
	for (auto& f : functions) {
		lua_pushcfunction(L, f.func);
		lua_setfield(L, -2, f.name);
	}
	lua_pushboolean(L, false);
	lua_setfield(L, -2, "__metatable");  // out of the script's reach
	lua_pop(L, 1);
}

}  // namespace

void defineObjects(lua_State* L) {
	defineType(L, "Handle",
	           {{"__index", guard<readHandle>}, {"__newindex", guard<writeHandle>}, {"__gc", drop<Handle>}});
	defineType(L, "Place",
	           {{"__index", guard<readPlace>},
	            {"__newindex", guard<writePlace>},
	            {"__len", guard<sizeOfPlace>},
	            {"__gc", drop<Place>}});
	luaL_getmetatable(L, "Handle");
	// readHandle looks these up in the metatable that all handles share, so a component's handle
	// has them as well and they act on its object.
	lua_newtable(L);
	luaL_setfuncs(L, objectMethods, 0);
	lua_setfield(L, -2, "methods");
	lua_pop(L, 1);
}

}  // namespace script_detail
