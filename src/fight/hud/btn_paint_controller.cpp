/*
 * Looks for the player's own entry with a footprint and picks one of two images by it; without one
 * it also turns off the gauge and hides the ring and the shade.
 */
#include "hud/btn_paint_controller.h"

#include "hud/battle.h"
#include "hud/spirit_gauge.h"

void BtnPaintController::Awake() {
	PATCHABLE(BtnPaintController::Awake, this);
	bool hasPaint = std::ranges::any_of(MapDataContent::players, [](auto& p) { return isOwn(*p) && p->footprint; });
	object().at("img_weixiedai").setActive(!hasPaint);
	object().at("img_xiedai").setActive(hasPaint);
	if (hasPaint) return;
	object().get<SpiritGauge>()->setEnabled(false);
	for (auto part : {"ring", "shade"}) object().at(part).setActive(false);
}
