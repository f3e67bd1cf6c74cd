#pragma once

#include "engine/core/component.h"
#include "engine/core/object.h"

// Leads new players through the lobby. It stands on the root of the pages; the tutorial's AllGuide is one, and goes on
// where the player was as soon as it is added.
class HomeGuide : public Component {
public:
	// The one on that object; a new one when there is none. None while this build has no tutorial.
	static HomeGuide* on(Object& pages) {
		if (auto* there = pages.get<HomeGuide>()) return there;
		return ComponentClass::find("AllGuide") ? dynamic_cast<HomeGuide*>(pages.add("AllGuide")) : nullptr;
	}

	virtual void JudgeGuide() = 0;        // begins the step that the player has come to
	virtual void Explain(int guide) = 0;  // tells about a feature that has just been unlocked
};
