/*
 * Shows a number or a word that pops up and goes: SetData() picks text and colour and starts
 * ChangeSize(), which grows the object, holds it and hides it through ResetTime().
 */
#include "hud/ten_con_down.h"

#include "hud/battle.h"

void TenConDown::Awake() {
	PATCHABLE(TenConDown::Awake, this);
	downText = object().get<Text>();
	object().setScale(0);
}

void TenConDown::SetData(int time) {
	PATCHABLE(TenConDown::SetData, this, time);
	// Warmer every two seconds.
	static constexpr Color colors[] {{1, .9f, .8f}, {1, .9f, .5f}, {1, .8f, .4f}, {1, .6f, .5f}, {1, .4f, .3f}};
	object().setActive(true);
	ResetTime();
	stopRoutine("ChangeSize");
	if (time > 10) {
		downText->setColor({});
		downText->setText(textOf(time == 60 ? "TenConDown_27" : "TenConDown_32"));
	} else {
		// 10, 9 and 8 share the first colour, as -1 / 2 is 0 too; 7 gives 1, and 1 and 0 give 4.
		downText->setColor(colors[std::clamp((9 - time) / 2, 0, 4)]);
		downText->setText(std::to_string(time));
	}
	start(ChangeSize(), "ChangeSize");
}

void TenConDown::ResetTime() {
	PATCHABLE(TenConDown::ResetTime, this);
	wait = 0;
	object().setScale(0);
}

Routine TenConDown::ChangeSize() {
	PATCHABLE_ROUTINE(TenConDown::ChangeSize, this);
	constexpr int held = 11;
	// Four steps to full size, eleven more to hold: about .75 s, less than a second.
	for (; wait <= held; co_await seconds(.05)) {
		object().setScale(std::min(object().scale().x + .25f, 1.f));
		if (object().scale().x >= 1) ++wait;
	}
	ResetTime();
}
