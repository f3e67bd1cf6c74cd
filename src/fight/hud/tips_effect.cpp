/*
 * Lifts a tip by 5 units in each of 10 steps while it fades in, holds it for 5 more and destroys
 * it after about .3 s.
 */
#include "hud/tips_effect.h"

#include "hud/battle.h"
#include "hud/fading.h"
#include "match/window_controller.h"

void TipsEffect::SetData(const std::string& text) {
	PATCHABLE(TipsEffect::SetData, this, text);
	object().at<Text>("text_tishi").setText(text);
	start(StartEffect());
}

Routine TipsEffect::StartEffect() {
	PATCHABLE_ROUTINE(TipsEffect::StartEffect, this);
	constexpr int risen = 10, gone = 15;
	for (; addT < gone; ++addT, co_await seconds(.02)) {
		if (addT < risen) {
			alpha = std::min(alpha + .1f, 1.f);
			SetClolor();
			object().setPosition(object().position() + Vec2 {0, 5});
		}
		// True on one step only, the first after the rise, so the window is asked once.
		if (addT == risen)
			if (auto* window = object().getInParents<WindowController>()) window->SetNextTip();
	}
	object().destroy();
}

void TipsEffect::SetClolor() {
	PATCHABLE(TipsEffect::SetClolor, this);
	fadeChildren(object(), alpha);
}
