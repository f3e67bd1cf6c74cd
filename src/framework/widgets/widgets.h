#pragma once

// The pieces that pages of all folders share: what an item looks like, what the player just got, short messages,
// portraits, ranks, currencies, models.
#include "framework/widgets/currency_bar.h"
#include "framework/widgets/item_cell.h"
#include "framework/widgets/item_msg_page.h"
#include "framework/widgets/league_rank.h"
#include "framework/widgets/links.h"
#include "framework/widgets/models.h"
#include "framework/widgets/notices.h"
#include "framework/widgets/public_ui_reward_page.h"
#include "framework/widgets/red_dots.h"
#include "framework/widgets/reward_text.h"
#include "framework/widgets/screen_effects.h"
#include "framework/widgets/show_item_msg.h"
#include "framework/widgets/ui_head_add.h"

// Pages by their names and component classes that templates name. The program calls it once at start.
void registerWidgets();
