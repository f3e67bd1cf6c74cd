#include "engine/script/script.h"

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <cstring>
#include <lua.hpp>
#include <set>
#include <stdexcept>
#include <thread>

#include "engine/core/app.h"
#include "engine/core/patch.h"

// The script sees the game through two kinds of userdata. A Handle stands for an object, a component or a page, and
// reads as nil throughout once that is gone. A Place is a way to a record or list: from a Handle or from a value of
// the current call, field by field. It is followed anew at each access, so nothing it passes can have moved or died.
//
// Lua is the build that throws its errors as C++ exceptions.

namespace {

constexpr int longestRun = 20'000'000;	// instructions in one call from the game, about a quarter of a second
constexpr int hookStep = 10'000;
constexpr double longestMatch = 2e8;		// steps of one pattern, at worst
constexpr size_t mostMemory = 64 << 20;	// of all that scripts hold

struct Handle {
	Ref<Trackable> target;
	void* start = nullptr;				 // where its fields count from
	const RecordType* record = nullptr;	 // none when it names none
};

struct Spot {
	void* at = nullptr;
	const FieldInfo* type = nullptr;
	explicit operator bool() const { return at; }
};

struct Place {
	struct Step {
		const FieldInfo* field;	 // none: the element of a list
		size_t index;
	};
	Ref<Trackable> owner;		 // it lies in this object,
	std::shared_ptr<void> kept;	 // or the script holds it itself,
	uint64_t call = 0;			 // or it is there during this call of the game only
	void* start = nullptr;
	const FieldInfo* type = nullptr;  // of what lies at `start`, unless that is an object
	std::vector<Step> steps;
};

struct Runtime {
	lua_State* main = nullptr;
	lua_State* running = nullptr;  // the coroutine that called the game, while it does
	std::thread::id thread = std::this_thread::get_id();
	std::vector<uint64_t> calls;  // from the game into the script, the innermost last
	uint64_t lastCall = 0;
	int instructions = 0;
	size_t memory = 0;
	bool limited = false;  // while a script runs; the game's own part may always finish
	// Storage of lists that a script has replaced: the call that it stands for may be about one of the elements. Kept
	// until a later frame.
	std::vector<std::shared_ptr<void>> replaced;
	uint64_t replacedIn = 0;
	int handles = 0, anchors = 0;  // registry tables
	lua_State* current() const { return running ? running : main; }
	std::set<std::string> told;	   // a patch that fails every frame is logged once
};

Runtime& runtime();

// --- errors and limits ---

// Functions for the script are plain ones that may throw; this makes their exceptions errors of the script, with
// the line, and notes which coroutine is calling.
template <lua_CFunction F>
int guard(lua_State* L) {
	struct Running {
		lua_State* before;
		~Running() { runtime().running = before; }
	} running {std::exchange(runtime().running, L)};
	std::string failure;
	try {
		return F(L);
	} catch (const std::exception& e) {
		failure = e.what();
	}
	return luaL_error(L, "%s", failure.c_str());
}

// Stays after the script until it has given up, so that catching the error doesn't help it.
void onInstructions(lua_State* L, lua_Debug*) {
	Runtime& r = runtime();
	if ((r.instructions += hookStep) < longestRun) return;
	lua_sethook(L, onInstructions, LUA_MASKCOUNT, 1);
	lua_sethook(r.main, onInstructions, LUA_MASKCOUNT, 1);
	luaL_where(L, 0);
	lua_pushliteral(L, "stopped, because it ran too long");
	lua_concat(L, 2);
	lua_error(L);
}

void report(std::string_view what, const char* message) {
	std::string line = fmt::format("script, {}: {}", what, message ? message : "unknown error");
	if (runtime().told.insert(line).second) logError("{}", line);
}

// One call from the game into the script: what came by reference with it is there until it ends.
struct Call {
	Call() {
		Runtime& r = runtime();
		if (r.calls.empty()) {
			r.instructions = 0;
			uint64_t frame = App::exists() ? App::instance().frame() : 0;
			if (std::exchange(r.replacedIn, frame) != frame) r.replaced.clear();
			lua_sethook(r.main, onInstructions, LUA_MASKCOUNT, hookStep);
		}
		r.calls.push_back(++r.lastCall);
	}
	~Call() {
		runtime().calls.pop_back();
		runtime().limited = wasLimited;
	}

private:
	bool wasLimited = std::exchange(runtime().limited, false);
};

// Calls the function below its arguments on the stack, leaving `results` values. False, and nothing left, when it
// failed.
bool callScript(lua_State* L, int arguments, int results, std::string_view what) {
	bool before = std::exchange(runtime().limited, true);
	bool done = lua_pcall(L, arguments, results, 0) == LUA_OK;
	runtime().limited = before;
	if (done) return true;
	report(what, lua_tostring(L, -1));
	lua_pop(L, 1);
	return false;
}

// --- places ---

const RecordType* fieldsOf(const FieldInfo& type) {
	using record_detail::field;
	static const RecordType vector {"Vec2", {field<float>("x", offsetof(Vec2, x)), field<float>("y", offsetof(Vec2, y))}};
	static const RecordType color {"Color",
								   {field<float>("r", offsetof(Color, r)), field<float>("g", offsetof(Color, g)),
									field<float>("b", offsetof(Color, b)), field<float>("a", offsetof(Color, a))}};
	switch (type.kind) {
		case FieldKind::Record: return type.record();
		case FieldKind::Vector2: return &vector;
		case FieldKind::Colour: return &color;
		default: return nullptr;
	}
}

Spot fieldAt(void* record, const FieldInfo& field) { return {static_cast<char*>(record) + field.offset, &field}; }

Spot elementAt(const Spot& list, size_t index) {
	auto& type = *list.type->list;
	return index < type.size(list.at) ? Spot {type.at(list.at, index), type.element} : Spot {};
}

// None when something on the way is gone.
Spot follow(const Place& p) {
	auto& calls = runtime().calls;
	if (!p.owner && !p.kept && std::find(calls.begin(), calls.end(), p.call) == calls.end()) return {};
	Spot spot {p.start, p.type};
	for (auto& step : p.steps) {
		spot = step.field ? fieldAt(spot.at, *step.field) : elementAt(spot, step.index);
		if (!spot) return {};
	}
	return spot;
}

template <class T>
T* userdata(lua_State* L, int index, const char* kind) {
	return static_cast<T*>(luaL_testudata(L, index, kind));
}
Handle* handleAt(lua_State* L, int index) { return userdata<Handle>(L, index, "Handle"); }
Place* placeAt(lua_State* L, int index) { return userdata<Place>(L, index, "Place"); }

template <class T>
void pushUserdata(lua_State* L, T value, const char* kind) {
	new (lua_newuserdatauv(L, sizeof(T), 0)) T(std::move(value));
	luaL_setmetatable(L, kind);
}

// --- from the game to the script ---

// The same object is the same userdata, so that scripts can use it as a key.
void pushHandle(lua_State* L, Trackable* target, void* start, const RecordType* record) {
	if (!target) return lua_pushnil(L);
	if (auto* c = dynamic_cast<Component*>(target))
		if (auto* type = ComponentClass::typeOf(*c)) start = c, record = type->record;
	lua_rawgeti(L, LUA_REGISTRYINDEX, runtime().handles);
	if (lua_rawgetp(L, -1, target) == LUA_TUSERDATA) {
		Handle& known = *handleAt(L, -1);
		if (known.target) {
			// It may come as a page first and later as what kind of page it is.
			if (record && (!known.record || known.record->fields.size() < record->fields.size()))
				known.start = start, known.record = record;
			return lua_remove(L, -2);
		}
	}
	lua_pop(L, 1);
	pushUserdata(L, Handle {target, start, record}, "Handle");
	lua_pushvalue(L, -1);
	lua_rawsetp(L, -3, target);
	lua_remove(L, -2);
}

void pushObject(lua_State* L, Object* object) { pushHandle(L, object, object, nullptr); }
void pushComponent(lua_State* L, Component* c) { pushHandle(L, c, c, nullptr); }
void pushText(lua_State* L, std::string_view text) { lua_pushlstring(L, text.data(), text.size()); }

// Pushes what lies at a spot. Records and lists are pushed as the way to them.
void pushSpot(lua_State* L, const Spot& spot, const Place& way) {
	if (!spot) return lua_pushnil(L);
	switch (spot.type->kind) {
		case FieldKind::Bool: return lua_pushboolean(L, *static_cast<bool*>(spot.at));
		case FieldKind::Int32:
		case FieldKind::Enum: return lua_pushinteger(L, *static_cast<int32_t*>(spot.at));
		case FieldKind::Int64: return lua_pushinteger(L, *static_cast<int64_t*>(spot.at));
		case FieldKind::Float: return lua_pushnumber(L, *static_cast<float*>(spot.at));
		case FieldKind::Double: return lua_pushnumber(L, *static_cast<double*>(spot.at));
		case FieldKind::Text: return pushText(L, *static_cast<std::string*>(spot.at));
		case FieldKind::MaybeText: {
			auto& text = *static_cast<std::optional<std::string>*>(spot.at);
			return text ? pushText(L, *text) : lua_pushnil(L);
		}
		case FieldKind::ObjectRef: return pushObject(L, static_cast<Ref<Object>*>(spot.at)->get());
		case FieldKind::ComponentRef: return pushComponent(L, spot.type->component->get(spot.at));
		default: return pushUserdata(L, way, "Place");
	}
}

void push(lua_State* L, const ScriptValue& v) {
	switch (v.kind) {
		case ScriptValue::Kind::Bool: return lua_pushboolean(L, v.flag);
		case ScriptValue::Kind::Integer: return lua_pushinteger(L, v.integer);
		case ScriptValue::Kind::Number: return lua_pushnumber(L, v.number);
		case ScriptValue::Kind::Text: return pushText(L, v.text);
		case ScriptValue::Kind::Tracked: return pushHandle(L, static_cast<Trackable*>(v.pointer), v.start, v.record);
		case ScriptValue::Kind::Value:
			return pushSpot(L, {v.pointer, v.type},
							Place {{}, v.kept, runtime().calls.back(), v.pointer, v.type, {}});
		default: return lua_pushnil(L);
	}
}

// --- from the script to the game ---

[[noreturn]] void refuse(lua_State* L, const FieldInfo& type, int value) {
	throw std::runtime_error(
		fmt::format("{}: a {} doesn't fit", type.name.empty() ? "element" : type.name, luaL_typename(L, value)));
}

template <class T>
void storeNumber(lua_State* L, const Spot& to, int value) {
	int isNumber = 0;
	lua_Number number = lua_tonumberx(L, value, &isNumber);
	if (!isNumber) refuse(L, *to.type, value);
	T& target = *static_cast<T*>(to.at);
	if constexpr (std::is_floating_point_v<T>) target = T(number);
	else target = lua_isinteger(L, value) ? T(lua_tointeger(L, value)) : T(patch_detail::wholeNumber(number));
}

std::string textAt(lua_State* L, int index) {
	size_t size = 0;
	const char* text = lua_tolstring(L, index, &size);
	return {text, size};
}

void store(lua_State* L, const Spot& to, int value);

std::shared_ptr<void> newList(const ListType& type) { return {type.make(), type.drop}; }

// Size, capacity and storage of a std::vector lie the same whatever it holds. Nothing else of it is used here.
using AnyVector = std::vector<std::byte>;

// The next element of a full one moves all others.
bool isFull(const Spot& list) {
	auto& vector = *static_cast<AnyVector*>(list.at);
	return vector.size() == vector.capacity();
}

void replaceList(const Spot& to, std::shared_ptr<void> made) {
	static_cast<AnyVector*>(to.at)->swap(*static_cast<AnyVector*>(made.get()));
	runtime().replaced.push_back(std::move(made));
}

void storeTable(lua_State* L, const Spot& to, int table) {
	luaL_checkstack(L, 8, "tables too deep");
	if (to.type->kind == FieldKind::List) {
		// Into a new list first: the table may hold elements of the old one.
		auto& list = *to.type->list;
		auto made = newList(list);
		for (lua_Integer i = 1, n = luaL_len(L, table); i <= n; ++i, lua_pop(L, 1)) {
			lua_geti(L, table, i);
			store(L, {list.append(made.get()), list.element}, lua_gettop(L));
		}
		return replaceList(to, std::move(made));
	}
	auto* record = fieldsOf(*to.type);
	if (!record) refuse(L, *to.type, table);
	for (lua_pushnil(L); lua_next(L, table); lua_pop(L, 1)) {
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
	if (to.type->kind == FieldKind::Text) *static_cast<std::string*>(to.at) = std::move(text);
	else *static_cast<std::optional<std::string>*>(to.at) = std::move(text);
}

// Writes the value at the stack index.
void store(lua_State* L, const Spot& to, int value) {
	switch (to.type->kind) {
		case FieldKind::Bool: *static_cast<bool*>(to.at) = lua_toboolean(L, value); return;
		case FieldKind::Int32:
		case FieldKind::Enum: return storeNumber<int32_t>(L, to, value);
		case FieldKind::Int64: return storeNumber<int64_t>(L, to, value);
		case FieldKind::Float: return storeNumber<float>(L, to, value);
		case FieldKind::Double: return storeNumber<double>(L, to, value);
		case FieldKind::MaybeText:
			if (lua_isnil(L, value)) return static_cast<std::optional<std::string>*>(to.at)->reset();
			[[fallthrough]];
		case FieldKind::Text: return storeText(L, to, value);
		case FieldKind::ObjectRef:
		case FieldKind::ComponentRef: {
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
		default: break;
	}
	if (lua_istable(L, value)) return storeTable(L, to, value);
	Place* place = placeAt(L, value);
	Spot from = place ? follow(*place) : Spot();
	if (!from || !from.type->isSameType(*to.type) || !to.type->copy) refuse(L, *to.type, value);
	if (to.type->kind != FieldKind::List) return to.type->copy(to.at, from.at);
	auto made = newList(*to.type->list);
	to.type->copy(made.get(), from.at);
	replaceList(to, std::move(made));
}

// A table that C++ code reads after the script's function has returned.
struct Anchor {
	int reference;
	uint64_t call;	// what it holds may come from there
	~Anchor() {
		lua_State* L = runtime().current();
		lua_rawgeti(L, LUA_REGISTRYINDEX, runtime().anchors);
		luaL_unref(L, -1, reference);
		lua_pop(L, 1);
	}
};

ScriptValue take(lua_State* L, int index) {
	ScriptValue v;
	switch (lua_type(L, index)) {
		case LUA_TBOOLEAN: v.kind = ScriptValue::Kind::Bool, v.flag = lua_toboolean(L, index); break;
		case LUA_TNUMBER:
			if (lua_isinteger(L, index)) v.kind = ScriptValue::Kind::Integer, v.integer = lua_tointeger(L, index);
			else v.kind = ScriptValue::Kind::Number, v.number = lua_tonumber(L, index);
			break;
		case LUA_TSTRING: v.kind = ScriptValue::Kind::Text, v.text = textAt(L, index); break;
		case LUA_TTABLE: {
			lua_pushvalue(L, index);
			lua_rawgeti(L, LUA_REGISTRYINDEX, runtime().anchors);
			lua_insert(L, -2);
			auto anchor = std::shared_ptr<Anchor>(new Anchor {luaL_ref(L, -2), runtime().calls.back()});
			lua_pop(L, 1);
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
		default: break;
	}
	return v;
}

struct TableJob {
	const Anchor& table;
	Spot to;
};

int fillFromTable(lua_State* L) {
	auto& job = *static_cast<TableJob*>(lua_touserdata(L, 1));
	lua_rawgeti(L, LUA_REGISTRYINDEX, runtime().anchors);
	lua_rawgeti(L, -1, job.table.reference);
	storeTable(L, job.to, lua_gettop(L));
	return 0;
}

void readTable(const ScriptValue& table, void* to, const FieldInfo& type) {
	TableJob job {*static_cast<Anchor*>(table.pointer), {to, &type}};
	Call call;
	runtime().calls.back() = job.table.call;
	lua_State* L = runtime().current();
	lua_pushcfunction(L, guard<fillFromTable>);
	lua_pushlightuserdata(L, &job);
	callScript(L, 1, 0, "a table for the game");
}

// --- what objects and components offer ---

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

struct Property {
	std::string_view name;
	void (*read)(lua_State* L, Object& o);
	void (*write)(lua_State* L, Object& o);	 // from stack index 3
};

Component& textOf(Object& o) {
	if (Component* text = componentNamed(o, "Text")) return *text;
	throw std::runtime_error(o.path() + " shows no text");
}
Spot wordsOf(Component& text) {
	auto* content = ComponentClass::typeOf(text)->record->find("content");
	if (!content) throw std::runtime_error("a text without content");
	return fieldAt(&text, *content);
}

const Property properties[] = {
	{"name", [](lua_State* L, Object& o) { pushText(L, o.name()); }, nullptr},
	{"parent", [](lua_State* L, Object& o) { pushObject(L, o.parent()); }, nullptr},
	{"childCount", [](lua_State* L, Object& o) { lua_pushinteger(L, lua_Integer(o.childCount())); }, nullptr},
	{"active", [](lua_State* L, Object& o) { lua_pushboolean(L, o.isActive()); },
	 [](lua_State* L, Object& o) { o.setActive(lua_toboolean(L, 3)); }},
	{"position",
	 [](lua_State* L, Object& o) { push(L, patch_detail::resultToScript(o.position())); },
	 [](lua_State* L, Object& o) {
		 Vec2 place = o.position();
		 store(L, {&place, record_detail::typeOf<Vec2>()}, 3);
		 o.setPosition(place);
	 }},
	{"text", [](lua_State* L, Object& o) { pushSpot(L, wordsOf(textOf(o)), {}); },
	 [](lua_State* L, Object& o) {
		 Component& text = textOf(o);
		 store(L, wordsOf(text), 3);
		 ComponentClass::fieldsSet(text);
	 }},
};

const Property* propertyNamed(std::string_view name) {
	for (auto& p : properties)
		if (p.name == name) return &p;
	return nullptr;
}

// --- access to fields ---

void fieldsChanged(const Place& in) {
	if (auto* component = dynamic_cast<Component*>(in.owner.get()); component && ComponentClass::typeOf(*component))
		ComponentClass::fieldsSet(*component);
}

int readHandle(lua_State* L) {
	Handle& h = *handleAt(L, 1);
	const char* name = luaL_checkstring(L, 2);
	if (auto* field = h.target && h.record ? h.record->find(name) : nullptr) {
		pushSpot(L, fieldAt(h.start, *field), Place {h.target, {}, 0, h.start, nullptr, {{field, 0}}});
		return 1;
	}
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
	if (!property || !property->write) throw std::runtime_error(fmt::format("no field \"{}\" to set", name));
	property->write(L, *object);
	return 0;
}

// One step further: a field by its name, an element by its number, from 1.
std::optional<Place::Step> stepFrom(lua_State* L, const Spot& spot) {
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
	std::unique_ptr<void, void (*)(void*)> made(list.make(), list.drop);
	Spot element {list.append(made.get()), list.element};
	store(L, element, 3);
	if (!list.element->copy || !to.type->copy) refuse(L, *to.type, 3);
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

int sizeOfPlace(lua_State* L) {
	Spot spot = follow(*placeAt(L, 1));
	bool list = spot && spot.type->kind == FieldKind::List;
	lua_pushinteger(L, list ? lua_Integer(spot.type->list->size(spot.at)) : 0);
	return 1;
}

template <class T>
int drop(lua_State* L) {
	static_cast<T*>(lua_touserdata(L, 1))->~T();
	return 0;
}

// --- what a script can call ---

PatchSlot& slotNamed(lua_State* L) {
	const char* name = luaL_checkstring(L, 1);
	if (PatchSlot* slot = PatchSlot::find(name)) return *slot;
	throw std::runtime_error(fmt::format("no method \"{}\" to patch", name));
}

void removePatch(PatchSlot& slot) {
	if (!std::exchange(slot.installed, false)) return;
	luaL_unref(runtime().main, LUA_REGISTRYINDEX, slot.script);
}

int installPatch(lua_State* L) {
	PatchSlot& slot = slotNamed(L);
	luaL_checktype(L, 2, LUA_TFUNCTION);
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

constexpr luaL_Reg globals[] = {{"patch", guard<installPatch>},	  {"unpatch", guard<uninstallPatch>},
								{"original", guard<callOriginal>}, {"find", guard<findObject>},
								{"alive", guard<isAlive>},		   {"print", guard<print>},
								{nullptr, nullptr}};

bool runInstalled(PatchSlot& slot, std::vector<ScriptValue>& arguments, ScriptValue& result) {
	Runtime& r = runtime();
	if (std::this_thread::get_id() != r.thread) return false;
	lua_State* L = r.current();
	if (!lua_checkstack(L, int(arguments.size()) + 8)) return false;
	lua_rawgeti(L, LUA_REGISTRYINDEX, slot.script);
	Call call;
	for (auto& a : arguments) push(L, a);
	if (!callScript(L, int(arguments.size()), 1, slot.name)) return false;
	result = take(L, -1);
	lua_pop(L, 1);
	return true;
}

// --- what Lua's own functions may do ---

// Calls the function that this one stands for, with the same arguments.
int callReplaced(lua_State* L) {
	lua_pushvalue(L, lua_upvalueindex(1));
	lua_insert(L, 1);
	lua_call(L, lua_gettop(L) - 1, LUA_MULTRET);
	return lua_gettop(L);
}

// A finalizer would run at any time, without a limit, on what is already gone.
int setMetatable(lua_State* L) {
	if (lua_istable(L, 2)) {
		lua_pushliteral(L, "__gc");
		if (lua_rawget(L, 2) != LUA_TNIL) throw std::runtime_error("scripts have no finalizers");
		lua_pop(L, 1);
	}
	return callReplaced(L);
}

// How many steps a pattern may take on a text of that length: every repetition tries every length.
double stepsOf(std::string_view pattern, double length) {
	bool anchored = pattern.starts_with('^');
	double steps = anchored ? 1 : length, loops = anchored ? 0 : 1;
	auto repeat = [&] { steps *= std::max(1., length / ++loops); };
	for (size_t i = 0; i < pattern.size(); ++i) {
		char c = pattern[i];
		if (c == '%' && ++i < pattern.size()) {
			if (pattern[i] == 'b' || std::isdigit(static_cast<unsigned char>(pattern[i]))) repeat();
		} else if (c == '[') {
			size_t first = i + 1 + (pattern.substr(i + 1).starts_with('^'));
			for (i = first; i < pattern.size() && (pattern[i] != ']' || i == first); ++i)
				if (pattern[i] == '%') ++i;
		} else if (c == '*' || c == '+' || c == '-')
			repeat();
		else if (c == '?')
			steps *= 2;
	}
	return steps;
}

// Nothing can stop a search once it runs, so a hopeless one doesn't begin. The others count by their time.
int searchText(lua_State* L) {
	bool plain = lua_toboolean(L, lua_upvalueindex(2)) && lua_toboolean(L, 4);
	if (!plain && lua_isstring(L, 1) && lua_isstring(L, 2)) {
		size_t length = 0;
		lua_tolstring(L, 1, &length);
		if (stepsOf(textAt(L, 2), double(length)) > longestMatch)
			throw std::runtime_error("stopped, because the pattern would run too long");
	}
	auto began = std::chrono::steady_clock::now();
	int results = callReplaced(L);
	std::chrono::duration<double> took = std::chrono::steady_clock::now() - began;
	runtime().instructions += int(std::min(1., took.count() * 4) * longestRun);
	return results;
}

// These move elements in one go, which nothing can stop either: as many as the table says that it has.
int moveElements(lua_State* L) {
	bool isMove = lua_toboolean(L, lua_upvalueindex(2));
	if (isMove && lua_tonumber(L, 3) - lua_tonumber(L, 2) > longestRun)
		throw std::runtime_error("stopped, because that many elements would take too long");
	if (!isMove && lua_istable(L, 1) && luaL_getmetafield(L, 1, "__len") != LUA_TNIL)
		throw std::runtime_error("not for a table with a length of its own");
	return callReplaced(L);
}

void limitLibraries(lua_State* L) {
	lua_getglobal(L, "setmetatable");
	lua_pushcclosure(L, guard<setMetatable>, 1);
	lua_setglobal(L, "setmetatable");
	lua_getglobal(L, LUA_STRLIBNAME);
	for (std::string_view name : {"find", "match", "gmatch", "gsub"}) {
		lua_getfield(L, -1, name.data());
		lua_pushboolean(L, name == "find");	 // it can search for plain text
		lua_pushcclosure(L, guard<searchText>, 2);
		lua_setfield(L, -2, name.data());
	}
	lua_getglobal(L, LUA_TABLIBNAME);
	for (std::string_view name : {"move", "insert", "remove"}) {
		lua_getfield(L, -1, name.data());
		lua_pushboolean(L, name == "move");
		lua_pushcclosure(L, guard<moveElements>, 2);
		lua_setfield(L, -2, name.data());
	}
	lua_pop(L, 2);
}

void* allocate(void* data, void* block, size_t before, size_t size) {
	auto& r = *static_cast<Runtime*>(data);
	if (!block) before = 0;	 // it tells the kind of object then
	if (r.limited && size > before && r.memory + (size - before) > mostMemory) return nullptr;
	void* given = nullptr;
	if (size == 0) std::free(block);
	else if (!(given = std::realloc(block, size))) return nullptr;
	r.memory += size - before;
	return given;
}

// --- the environment ---

void defineType(lua_State* L, const char* name, std::initializer_list<luaL_Reg> functions) {
	luaL_newmetatable(L, name);
	for (auto& f : functions) {
		lua_pushcfunction(L, f.func);
		lua_setfield(L, -2, f.name);
	}
	lua_pushboolean(L, false);
	lua_setfield(L, -2, "__metatable");	 // out of the script's reach
	lua_pop(L, 1);
}

// Only what computes: no files, no processes, no other code.
void openLibraries(lua_State* L) {
	constexpr luaL_Reg libraries[] = {{LUA_GNAME, luaopen_base},		 {LUA_STRLIBNAME, luaopen_string},
									  {LUA_TABLIBNAME, luaopen_table},	 {LUA_MATHLIBNAME, luaopen_math},
									  {LUA_COLIBNAME, luaopen_coroutine}, {LUA_UTF8LIBNAME, luaopen_utf8}};
	for (auto& l : libraries) {
		luaL_requiref(L, l.name, l.func, 1);
		lua_pop(L, 1);
	}
	for (auto name : {"load", "loadfile", "dofile", "collectgarbage", "warn"}) {
		lua_pushnil(L);
		lua_setglobal(L, name);
	}
	limitLibraries(L);
}

int newRegistryTable(lua_State* L, const char* mode) {
	lua_newtable(L);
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
	defineType(L, "Handle",
			   {{"__index", guard<readHandle>}, {"__newindex", guard<writeHandle>}, {"__gc", drop<Handle>}});
	defineType(L, "Place",
			   {{"__index", guard<readPlace>},
				{"__newindex", guard<writePlace>},
				{"__len", guard<sizeOfPlace>},
				{"__gc", drop<Place>}});
	luaL_getmetatable(L, "Handle");
	lua_newtable(L);
	luaL_setfuncs(L, objectMethods, 0);
	lua_setfield(L, -2, "methods");
	lua_pop(L, 1);
	lua_pushglobaltable(L);
	luaL_setfuncs(L, globals, 0);
	lua_pop(L, 1);
}

// Made by the first chunk and there for the rest of the run.
Runtime& runtime() {
	static Runtime* made = nullptr;
	if (!made) {
		made = new Runtime;
		prepare(*made);
		runPatch = runInstalled;
		readScriptTable = readTable;
	}
	return *made;
}

class Chunk : public ScriptChunk {
public:
	Chunk() {
		lua_State* L = runtime().current();
		lua_newtable(L);
		lua_newtable(L);
		lua_pushglobaltable(L);
		lua_setfield(L, -2, "__index");
		lua_setmetatable(L, -2);
		environment = luaL_ref(L, LUA_REGISTRYINDEX);
	}
	~Chunk() override { luaL_unref(runtime().current(), LUA_REGISTRYINDEX, environment); }

	bool run(std::string_view text, const std::string& name) {
		lua_State* L = runtime().current();
		Call call;
		if (luaL_loadbufferx(L, text.data(), text.size(), ("=" + name).c_str(), "t") != LUA_OK) {
			report(name, lua_tostring(L, -1));
			lua_pop(L, 1);
			return false;
		}
		lua_rawgeti(L, LUA_REGISTRYINDEX, environment);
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

std::unique_ptr<ScriptChunk> chunk() { return std::make_unique<Chunk>(); }

bool run(ScriptChunk& in, std::string_view text, std::string_view name) {
	return static_cast<Chunk&>(in).run(text, std::string(name));
}

void clearPatches() {
	for (PatchSlot* slot = PatchSlot::first(); slot; slot = slot->next)
		if (slot->installed) removePatch(*slot);
	runtime().told.clear();
}

}  // namespace Script
