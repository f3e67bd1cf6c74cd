#pragma once

#include "engine/motion/animator.h"

class ExpController;

// A vein of crystal that breaks out of the ground and spills what the server has numbered. It shows until its animation
// has played out.
class CrystalMineController : public Component {
public:
	void Spill();  // the next of what has been reported

private:
	void Awake() override;
	void Update() override;
	void ShowData(int num);
	void playOnce(std::string_view state);

	Ref<ExpController> expController;
	Ref<Animator> animator;
	bool isZ = false, isB = false;  // whose sounds have been heard: the cast's, the outbreak's
};
