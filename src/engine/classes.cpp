#include "engine/classes.h"

#include "engine/assets/click_binding.h"
#include "engine/canvas/pointer.h"
#include "engine/canvas/widgets.h"
#include "engine/motion/animator.h"
#include "engine/platform/sound.h"

void registerEngineClasses() {
	static const bool once = [] {
		REGISTER_COMPONENT(ClickBinding);
		REGISTER_COMPONENT(Animator);
		REGISTER_COMPONENT(AudioPlayer);
		REGISTER_COMPONENT(PointerTarget);
		REGISTER_COMPONENT(Button);
		REGISTER_COMPONENT(Mask);
		return true;
	}();
	(void)once;
}
