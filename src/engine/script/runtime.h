#pragma once

#include <cstdint>
#include <exception>
#include <lua.hpp>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <thread>
#include <utility>
#include <vector>

// What the files of the script runtime share; only they include Lua, and nobody else includes this.
// It is the build of Lua that throws its errors as C++ exceptions.

namespace script_detail {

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
	std::set<std::string> told;  // a patch that fails every frame is logged once
};

Runtime& runtime();

// --- a run ---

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

// Logs a failure, each once.
void report(std::string_view what, const char* message);

// One call from the game into the script: what came by reference with it is there until it ends.
struct Call {
	Call();
	~Call();

private:
	bool wasLimited = std::exchange(runtime().limited, false);
};

// Calls the function below its arguments on the stack, leaving `results` values. False, and nothing left, when it
// failed.
bool callScript(lua_State* L, int arguments, int results, std::string_view what);

// --- what a new runtime is made of ---

void* allocate(void* data, void* block, size_t before, size_t size);  // memory, up to a limit
void limitLibraries(lua_State* L);   // keeps Lua's own functions to the limits of a run
void defineObjects(lua_State* L);    // what scripts read and write of the game
void defineFunctions(lua_State* L);  // `patch` and the others

}  // namespace script_detail
