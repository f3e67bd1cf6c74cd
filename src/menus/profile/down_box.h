#pragma once

#include "engine/canvas/pointer.h"
#include "engine/core/component.h"
#include "engine/core/object.h"

// Tells what a reward is while a finger rests on its icon. The icon sits on btn_gold, btn_stone or btn_grail, whose
// second child is the count.
class DownBox : public Component, public PointerHandler {
private:
	bool wants(PointerStep step) const override { return step == PointerStep::Down || step == PointerStep::Up; }
	void feel(PointerStep step, const PointerEvent& event) override;
	void OnDisable() override { Release(); }
	void ShowCard();
	void Release();

	Ref<Object> go;  // the card, while it is shown
	float posX = 0;  // of the finger, from the middle of the screen
	uint64_t press = 0;
};
