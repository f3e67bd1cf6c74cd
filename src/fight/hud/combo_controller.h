#pragma once

#include <array>

#include "engine/canvas/graphic.h"
#include "engine/motion/animator.h"

// The run of hits that the player's wand lands: it shows from the third on, and flashes with every fifth. A pause ends
// it, and so does dying; the longest of a match is reported at its end.
class ComboController : public Component {
	void Awake() override;
	void OnEnable() override;
	Routine Timer();
	Routine Combo();
	void Draw();
	void Reset();

	Ref<Object> comboPanel, combolightAnim, combolizitAnim;
	std::array<Ref<Image>, 4> digits;  // ones, tens and so on
	Ref<Animator> comboAnim;
	int lastcomboNum = 0;
};
