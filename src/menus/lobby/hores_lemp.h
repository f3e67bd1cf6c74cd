#pragma once

#include "engine/canvas/graphic.h"
#include "engine/core/component.h"

// The ticker: takes one notice after the other from the queue and lets it run once across its strip. A tap on one opens
// the quests.
class HoresLemp : public Component {
private:
	void Awake() override;
	void Update() override;

	void Dic();  // the next one sets out
	void Move();
	void CSFalse();  // it has crossed

	Ref<Object> gamePre;  // the strip, hidden while nothing runs
	Ref<Text> game;       // the notice that runs; empty when there is none
	float reach = 0;      // how far from the middle it starts and ends
};

// Hides its object three seconds after it was shown.
class Code : public Component {
public:
	void CodeShow();

private:
	Routine Stop();
};
