#pragma once

#include <array>

#include "engine/canvas/widgets.h"

// Three knacks to choose from, below the fight so that it stays in view.
class ChangePassiveSkill : public Component {
public:
	void ShowOncePassive(const std::array<int, 3>& offered);

private:
	void Awake() override;
	void Choose(int id);

	struct Offer {
		Ref<Button> button;
		int id = 0;
	};
	std::array<Offer, 3> offers;
};
