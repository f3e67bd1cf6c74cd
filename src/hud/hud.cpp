/*
 * Makes the four component classes known, so that they can be made by name.
 */
#include "hud/hud.h"

#include "hud/game_ui_controller.h"
#include "hud/rolling_number.h"
#include "hud/spirit_gauge.h"
#include "hud/tips_effect.h"

void registerHud() {
	REGISTER_COMPONENT(GameUIController);
	REGISTER_COMPONENT(TipsEffect);
	REGISTER_COMPONENT(RollingNumber);
	REGISTER_COMPONENT(SpiritGauge);
}
