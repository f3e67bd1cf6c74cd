#pragma once

#include <string_view>

#include "engine/core/record.h"

// Writes a field from the words of a template: "12", "true", "3,4", "#FFCC00", "left", "icon_star", "1,2,3".
// False when they don't say such a value. References to objects and components are the reader's business.
bool setFromText(void* value, const FieldInfo& field, std::string_view text);

bool readNumber(std::string_view text, float& out);
// "3,4", or one number for both.
bool readVector(std::string_view text, Vec2& out);
bool readBool(std::string_view text, bool& out);
