#include "hud/finger_key.h"

#include "engine/canvas/screen.h"
#include "engine/canvas/widgets.h"
#include "engine/platform/preferences.h"

void FingerKey::Awake() {
	cap->setActive(!Preferences::getInt("pref_key_" + key));
}

void FingerKey::Update() {
	auto* screen = Screen::current();
	bool now = screen && screen->isKeyDown(key);
	if (now == isDown) return;
	if (!now) return letGo();
	isDown = true;
	if (!Preferences::getInt("pref_key_" + key)) {  // the cap stays for this fight
		Preferences::setInt("pref_key_" + key, 1);
		Preferences::saveSoon();
	}
	if (!presses) return;
	pressedAt = screen->worldToCanvas(object().toWorld(object().localRect().center()));
	bool isFree = false;  // something else may lie over it
	for (Object* hit = screen->hit(pressedAt); hit && !isFree; hit = hit->parent()) isFree = hit == &object();
	if (!isFree) return;
	screen->press(pressedAt, finger());
	if (auto* button = object().get<Button>(); button && !InputHold::active()) button->click();
}

void FingerKey::letGo() {
	isDown = false;
	constexpr Vec2 beside {1e5, 0};  // what has been clicked already isn't clicked again
	bool isClicked = object().get<Button>();
	if (auto* screen = Screen::current(); screen && presses) screen->release(isClicked ? beside : pressedAt, finger());
}

void FingerKey::OnHide() {
	if (isDown) letGo();
}
