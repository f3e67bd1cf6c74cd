#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/core/component.h"

// The embedded script runtime, which the patch script uses to replace methods of the game. A script that fails
// logs its error with the line; the game goes on.
class ScriptChunk {
public:
	virtual ~ScriptChunk() = default;
	// Calls a function that the script defined at its top level. False when it has none, or when it failed.
	virtual bool call(std::string_view function) = 0;
	virtual bool has(std::string_view function) const = 0;
	virtual void setGlobal(std::string_view name, Component& value) = 0;
};

namespace Script {
// Prepares a table of globals of its own that reads everything else from the shared ones.
std::unique_ptr<ScriptChunk> chunk();
// Runs text inside it. False when it doesn't compile or fails.
bool run(ScriptChunk& in, std::string_view text, std::string_view name);
// Removes every patch. For tests and a new start.
void clearPatches();
}  // namespace Script
