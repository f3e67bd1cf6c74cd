#pragma once

#include "framework/scene_controller.h"
