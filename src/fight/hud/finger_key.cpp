#include "hud/finger_key.h"

#include "engine/canvas/screen.h"
#include "engine/canvas/widgets.h"
#include "framework/controls/long_press.h"
#include "framework/utils/text.h"

// The cap's text has the letters of an English keyboard. Others may have their own in the same places.
void FingerKey::Awake() {
	auto* screen = Screen::current();
	auto& text = cap->at<Text>("text");
	std::string names;
	for (auto place : splitText(text.text(), ' ')) {
		std::string letter = screen ? screen->letterOn(place) : "";
		if (letter.empty()) return;
		names += (names.empty() ? "" : " ") + letter;
	}
	text.setText(names);
}

void FingerKey::Update() {
	auto* screen = Screen::current();
	bool now = screen && screen->isKeyDown(key);
	if (now == isDown) return;
	if (!now) return letGo();
	isDown = true;
	if (!presses) return;
	Vec2 pressedAt = screen->worldToCanvas(object().toWorld(object().localRect().center()));
	bool isFree = false;  // something else may lie over it
	for (Object* hit = screen->hit(pressedAt); hit && !isFree; hit = hit->parent()) isFree = hit == &object();
	if (!isFree || InputHold::active()) return;
	if (auto* trigger = object().get<LongPressOrClickEventTrigger>()) {
		if (trigger->isRunning()) trigger->onClick.fire();
		return;
	}
	screen->press(pressedAt, finger());
	if (auto* button = object().get<Button>()) button->click();
}

void FingerKey::letGo() {
	isDown = false;
	constexpr Vec2 beside {1e5, 0};  // what has been clicked already isn't clicked again
	if (auto* screen = Screen::current(); screen && presses) screen->release(beside, finger());
}

void FingerKey::OnHide() {
	if (isDown) letGo();
}
