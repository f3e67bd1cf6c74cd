#include <algorithm>
#include <cctype>
#include <chrono>
#include <cstdlib>
#include <stdexcept>

#include "engine/core/app.h"
#include "engine/core/log.h"
#include "engine/script/runtime.h"
#include "engine/script/values.h"

// A script can neither hold up the game nor fill its memory: every call from the game has so many instructions, and
// what Lua's own functions do in one go is measured before or after.

namespace script_detail {
namespace {

constexpr int longestRun = 20'000'000;  // instructions in one call from the game, about a quarter of a second
constexpr int hookStep = 10'000;
constexpr double longestMatch = 2e8;     // steps of one pattern, at worst
constexpr size_t mostMemory = 64 << 20;  // of all that scripts hold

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

}  // namespace

void report(std::string_view what, const char* message) {
	std::string line = fmt::format("script, {}: {}", what, message ? message : "unknown error");
	if (runtime().told.insert(line).second) logError("{}", line);
}

Call::Call() {
	Runtime& r = runtime();
	if (r.calls.empty()) {
		r.instructions = 0;
		uint64_t frame = App::exists() ? App::instance().frame() : 0;
		if (std::exchange(r.replacedIn, frame) != frame) r.replaced.clear();
		lua_sethook(r.main, onInstructions, LUA_MASKCOUNT, hookStep);
	}
	r.calls.push_back(++r.lastCall);
}
Call::~Call() {
	runtime().calls.pop_back();
	runtime().limited = wasLimited;
}

bool callScript(lua_State* L, int arguments, int results, std::string_view what) {
	bool before = std::exchange(runtime().limited, true);
	bool done = lua_pcall(L, arguments, results, 0) == LUA_OK;
	runtime().limited = before;
	if (done) return true;
	report(what, lua_tostring(L, -1));
	lua_pop(L, 1);
	return false;
}

void* allocate(void* data, void* block, size_t before, size_t size) {
	auto& r = *static_cast<Runtime*>(data);
	if (!block) before = 0;  // it tells the kind of object then
	if (r.limited && size > before && r.memory + (size - before) > mostMemory) return nullptr;
	void* given = nullptr;
	if (size == 0)
		std::free(block);
	else if (!(given = std::realloc(block, size)))
		return nullptr;
	r.memory += size - before;
	return given;
}

namespace {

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

// These go through elements in one go, which nothing can stop either: from one number to another one, or as many as the
// table says that it has.
int goThroughElements(lua_State* L) {
	int first = int(lua_tointeger(L, lua_upvalueindex(2)));  // which argument tells where to begin, if one does
	if (first && lua_tonumber(L, first + 1) - lua_tonumber(L, first) > longestRun)
		throw std::runtime_error("stopped, because that many elements would take too long");
	if (lua_istable(L, 1) && luaL_getmetafield(L, 1, "__len") != LUA_TNIL)
		throw std::runtime_error("not for a table with a length of its own");
	return callReplaced(L);
}

// Nothing, repeated for ever, needs no memory.
int repeatText(lua_State* L) {
	if (lua_tonumber(L, 2) > longestRun)
		throw std::runtime_error("stopped, because that many times would take too long");
	return callReplaced(L);
}

}  // namespace

void limitLibraries(lua_State* L) {
	lua_getglobal(L, "setmetatable");
	lua_pushcclosure(L, guard<setMetatable>, 1);
	lua_setglobal(L, "setmetatable");
	lua_getglobal(L, LUA_STRLIBNAME);
	for (std::string_view name : {"find", "match", "gmatch", "gsub"}) {
		lua_getfield(L, -1, name.data());
		lua_pushboolean(L, name == "find");  // it can search for plain text
		lua_pushcclosure(L, guard<searchText>, 2);
		lua_setfield(L, -2, name.data());
	}
	lua_getfield(L, -1, "rep");
	lua_pushcclosure(L, guard<repeatText>, 1);
	lua_setfield(L, -2, "rep");
	lua_getglobal(L, LUA_TABLIBNAME);
	for (auto [name, first] :
	     {std::pair {"move", 2}, {"concat", 3}, {"unpack", 2}, {"insert", 0}, {"remove", 0}, {"sort", 0}}) {
		lua_getfield(L, -1, name);
		lua_pushinteger(L, first);
		lua_pushcclosure(L, guard<goThroughElements>, 2);
		lua_setfield(L, -2, name);
	}
	lua_pop(L, 2);
}

}  // namespace script_detail
