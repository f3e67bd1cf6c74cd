#pragma once

#include "engine/canvas/graphic.h"

// A key that presses the button it sits on as one more finger would: the mouse has only one. Since players hold keys
// down, a button is clicked at once, and not when the key is let go; that of the spell casts, and doesn't explain it.
// A cap beside the button shows which key it is.
class FingerKey : public Component {
public:
	FIELDS(FingerKey, Component, key, cap, presses)

private:
	void Awake() override;
	void Update() override;
	void OnHide() override;
	std::int64_t finger() const { return -2 - std::int64_t(key[0]); }  // the mouse's is -1
	void letGo();

	std::string key;  // SDL's name of it
	Ref<Object> cap;
	bool presses = true;  // or the fight reads it by itself, and only the cap is missing
	bool isDown = false;
};
