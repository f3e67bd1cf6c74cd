#include "startup/bar_rider.h"

#include "engine/core/object.h"

void BarRider::LateUpdate() {
	constexpr float seat = 30;  // its middle stays this far from the bar's ends
	if (!bar) return;
	float way = bar->object().size().x - 2 * seat;
	object().setLocalPosition({(bar->fillAmount() - .5f) * way, object().localPosition().y});
}
