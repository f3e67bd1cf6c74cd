#pragma once

#include "engine/canvas/graphic.h"
#include "engine/core/component.h"

// How much the player has of a currency. It keeps in step with the player's state by itself.
class CurrencyBar : public Component {
public:
	int currency = 0;  // its item id: 100042 for magic stones
	Ref<Image> icon;
	Ref<Text> count;

	FIELDS(CurrencyBar, Component, currency, icon, count)

private:
	void Awake() override;
	void Update() override;
	int shown = -1;
};
