/*
 * Compares the player's spirit with the chosen cost on each update: 30 of 40 fills .75 and keeps
 * the shade, and a cost of 0 counts as met.
 */
#include "hud/spirit_gauge.h"

#include "hud/battle.h"

void SpiritGauge::Update() {
	auto& player = gameOf(object()).mainData;
	if (!player) return;
	int needed = cost == Cost::Flash ? MapDataContent::spCost : MapDataContent::paintCost;
	float part = needed > 0 ? std::clamp(float(player->spirit) / float(needed), 0.f, 1.f) : 1;
	ring->setFillAmount(part);
	shade->setActive(part < 1);
}
