/*
 * Registers the engine's component classes by running the list below a single time, whoever calls
 * first.
 */
#include "engine/classes.h"

#include "engine/assets/click_binding.h"
#include "engine/canvas/pointer.h"
#include "engine/canvas/screen.h"
#include "engine/canvas/widgets.h"
#include "engine/contacts/collider.h"
#include "engine/motion/animator.h"
#include "engine/motion/particles.h"
#include "engine/platform/sound.h"

void registerEngineClasses() {
	// The language runs a static's initializer once, and other threads that arrive meanwhile wait
	// for it. A new component class has to be added to this list to be registered here.
	static const bool once = [] {
		REGISTER_COMPONENT(ClickBinding);
		REGISTER_COMPONENT(Animator);
		REGISTER_COMPONENT(Particles);
		REGISTER_COMPONENT(BoxCollider);
		REGISTER_COMPONENT(CircleCollider);
		REGISTER_COMPONENT(AudioPlayer);
		REGISTER_COMPONENT(PointerTarget);
		REGISTER_COMPONENT(Canvas);
		REGISTER_COMPONENT(Camera);
		REGISTER_COMPONENT(Image);
		REGISTER_COMPONENT(Text);
		REGISTER_COMPONENT(Button);
		REGISTER_COMPONENT(Toggle);
		REGISTER_COMPONENT(Slider);
		REGISTER_COMPONENT(InputField);
		REGISTER_COMPONENT(ScrollView);
		REGISTER_COMPONENT(Layout);
		REGISTER_COMPONENT(Mask);
		return true;
	}();
	(void)once;
}
