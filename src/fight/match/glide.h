#pragma once

#include "engine/core/object.h"

// Lets an object that moves in physics steps be drawn on its way between them. There are fifty steps a second and sixty
// pictures: drawn as it stands, everything would halt ten times a second. The game itself never sees the difference.
void glide(Object& object);
