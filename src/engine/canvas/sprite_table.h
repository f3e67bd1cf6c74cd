#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/asset.h"

// What each named picture looks like: emoji, shapes, colours, frame. A name without an entry still gives a sprite;
// it draws a tile with its name, so that a gap is seen and not a crash.
namespace SpriteTable {
void load(const std::string& folder);  // every file in it
SpritePtr sprite(std::string_view name, std::string_view texture = {});
bool has(std::string_view name);
std::vector<std::string> names();
}  // namespace SpriteTable
