#pragma once

// The pieces that pages of all folders share: what an item looks like, what the player just got, short messages.
#include "framework/widgets/item_cell.h"
#include "framework/widgets/item_msg_page.h"
#include "framework/widgets/notices.h"
#include "framework/widgets/public_ui_reward_page.h"
#include "framework/widgets/reward_text.h"
#include "framework/widgets/screen_effects.h"
#include "framework/widgets/show_item_msg.h"

// Pages by their names and component classes that templates name. The program calls it once at start.
void registerWidgets();
