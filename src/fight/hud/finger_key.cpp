#include "hud/finger_key.h"

#include "engine/canvas/screen.h"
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
	if (isFree) screen->press(pressedAt, finger());
}

void FingerKey::letGo() {
	isDown = false;
	if (auto* screen = Screen::current(); screen && presses) screen->release(pressedAt, finger());
}

void FingerKey::OnHide() {
	if (isDown) letGo();
}
