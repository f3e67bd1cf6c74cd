#pragma once

#include <string_view>

#include "engine/core/object.h"

// A copy of a bundle's template below the parent, as the template stands. A missing one is logged and stands for
// itself as an empty object, so that one missing picture never ends a fight.
Object& placeAsset(std::string_view bundle, std::string_view asset, Object& parent);
