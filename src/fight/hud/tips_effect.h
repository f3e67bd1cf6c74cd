#pragma once

#include "engine/core/component.h"
#include "match/layers.h"

// Why something didn't work: a line that rises over the player's role and is gone in a moment. Half way it lets the
// window show the next one.
class TipsEffect : public Component, public Tip {
public:
	void SetData(const std::string& text) override;

private:
	void Awake() override { SetClolor(); }
	Routine StartEffect();
	void SetClolor();

	float alpha = .1f;
	int addT = 0;
};
