#pragma once

// The pieces that pages of all folders share: what an item looks like, what the player just got, short messages,
// portraits, ranks, currencies, models.
#include "widgets/claim_button.h"
#include "widgets/currency_bar.h"
#include "widgets/dialogue_view.h"
#include "widgets/guide_talk.h"
#include "widgets/help_ui_panel.h"
#include "widgets/hero_preview.h"
#include "widgets/home_guide.h"
#include "widgets/item_cell.h"
#include "widgets/item_msg_page.h"
#include "widgets/key_taps.h"
#include "widgets/league_rank.h"
#include "widgets/level_up.h"
#include "widgets/lineup_bar.h"
#include "widgets/links.h"
#include "widgets/models.h"
#include "widgets/notices.h"
#include "widgets/own_player.h"
#include "widgets/player_level.h"
#include "widgets/public_ui_reward_page.h"
#include "widgets/rarity_filter.h"
#include "widgets/red_dots.h"
#include "widgets/reward_reveal.h"
#include "widgets/reward_text.h"
#include "widgets/rows.h"
#include "widgets/screen_effects.h"
#include "widgets/seting_ui_panel.h"
#include "widgets/show_item_msg.h"
#include "widgets/spotlight.h"
#include "widgets/store_fast_panel.h"
#include "widgets/tab_row.h"
#include "widgets/ui_head_add.h"
#include "widgets/ui_reward_item.h"

// Pages by their names and component classes that templates name. The program calls it once at start.
void registerWidgets();
