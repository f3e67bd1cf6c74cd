#pragma once

#include "engine/core/component.h"

class Button;

// Escape and Enter tap for those who have keys: Escape the way out of what lies on top, Enter the one button there that
// the player wants most. What asks for a tap anywhere takes both. One lives on the main canvas.
class KeyTaps : public Component {
private:
	void Update() override;
	bool isPressed(size_t key);
	static Button* wayOut();
	static Button* wayOn();

	bool held[2] {};
};
