#pragma once

#include <string>

class Object;

// Puts the map preview on a canvas of its own and shows that arena, read from the folder as far as it has its tables.
Object& openPreview(const std::string& mapId, const std::string& folder);

// The classes that their templates name.
void registerMapTools();
