#pragma once

#include "engine/canvas/graphic.h"

// The cat on a loading bar: it sits where the golden part ends, and so walks as far as the loading has come.
class BarRider : public Component {
public:
	Ref<Image> bar;

	FIELDS(BarRider, Component, bar)

private:
	void LateUpdate() override;
};
