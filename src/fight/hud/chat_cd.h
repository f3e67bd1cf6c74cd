#pragma once

#include "engine/canvas/widgets.h"

// The chat button's rest after a line has been sent, counted down on it.
class ChatCd : public Component {
public:
	void BeginCD();

private:
	void Awake() override;
	void FixedUpdate() override;
	void Tick();

	Ref<Image> cdDi, cdCD;  // the shade that shrinks, and what lies in it
	Ref<Text> text;
	bool beginCD = false;
	int i = 0, left = 0;  // physics steps since the last tick; ticks to go
};
