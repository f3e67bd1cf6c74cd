#pragma once

// Everything a page usually needs: the platform layer and the client's own framework.
#include "engine/engine.h"
#include "framework/audio/cues.h"
#include "framework/controls/countdown.h"
#include "framework/controls/long_press.h"
#include "framework/controls/tab_control.h"
#include "framework/pages/base_controller.h"
#include "framework/pages/binding.h"
#include "framework/pages/jump_page.h"
#include "framework/pages/ui_page.h"
#include "framework/pages/ui_root.h"
#include "framework/resources/ab_manager.h"
#include "framework/resources/resource_mgr.h"
#include "framework/state/global_variables.h"
#include "framework/state/saved_context.h"
#include "framework/state/saved_data.h"
#include "framework/utils/time_utils.h"
#include "framework/utils/utils.h"

// Component classes that templates name. The program calls it once at start.
void registerFramework();
// Lets go of all pages, of the player's state, the connection and everything loaded. The program calls it at its end,
// tests around each App.
void resetFramework();
