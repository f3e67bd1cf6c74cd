/*
 * Connects the skip button and picks the scene that follows the story.
 */
#include "startup/skip_plot.h"

#include "framework/framework.h"
#include "framework/scene_switch.h"
#include "framework/state/pref_val_set.h"

void SkipPlot::Start() {
	PATCHABLE(SkipPlot::Start, this);
	// Children are found by position, so the template's order matters.
	constexpr size_t controls = 1, skipButton = 4, tapMarker = 2;
	Object* page = object().parent()->child(controls);
	if (Object* button = page ? page->child(skipButton) : nullptr)
		button->getOrAdd<Button>().onClick(this, &SkipPlot::Load);
	if (Object* marker = object().child(tapMarker)) marker->setActive(false);
}

// The graphics choice comes once, after the first story.
void SkipPlot::Load() {
	PATCHABLE(SkipPlot::Load, this);
	// Read before savefirst stores 1: the first time leads to Tuning, later ones to Login.
	bool seen = PrefValSet::getfirst() == 1;
	SceneSwitch::Load(SceneSwitch::Movie, seen ? SceneSwitch::Login : SceneSwitch::Tuning);
	if (!seen) PrefValSet::savefirst(1);
}
