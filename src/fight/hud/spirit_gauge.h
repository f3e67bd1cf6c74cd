#pragma once

#include "engine/canvas/graphic.h"

// What an action costs in spirit, drawn around its button: the ring fills as the spirit comes back, and the button
// lies in the shade until there is enough.
class SpiritGauge : public Component {
public:
	enum class Cost { Flash, Paint };
	FIELDS(SpiritGauge, Component, cost, ring, shade)

private:
	void Update() override;

	Cost cost = Cost::Flash;
	Ref<Image> ring;
	Ref<Object> shade;
};
