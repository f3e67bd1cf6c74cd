#pragma once

// Everything a page usually needs of the platform layer.
#include "engine/assets/assets.h"
#include "engine/canvas/graphic.h"
#include "engine/canvas/pointer.h"
#include "engine/canvas/screen.h"
#include "engine/canvas/widgets.h"
#include "engine/core/app.h"
#include "engine/core/json.h"
#include "engine/core/object.h"
#include "engine/core/patch.h"
#include "engine/motion/animator.h"
#include "engine/motion/tween.h"
