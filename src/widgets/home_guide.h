#pragma once

#include <functional>

#include "engine/core/component.h"
#include "engine/core/object.h"
#include "framework/state/global_variables.h"
#include "widgets/spotlight.h"

// Leads new players through the menus. It stands on the root of the pages; the tutorial's AllGuide is one, and goes on
// where the player was as soon as it is added. The lobby asks it to go on at each showing.
class HomeGuide : public Component {
public:
	// Where the player is in the tutorial (GlobalVariables::guide). The last three tell about what has just been
	// unlocked.
	enum Stage {
		FirstDuel = GlobalVariables::StrongerSpells,  // all lessons are done
		StarBoxes,
		Heroes,
		Stronger,
		Duel,
		SignIn,
		FirstWeek,
		Done,
		Hearth = 199,
		Garden,
		Strength
	};

	// The one on that object; a new one when there is none. None while this build has no tutorial.
	static HomeGuide* on(Object& pages) {
		if (auto* there = pages.get<HomeGuide>()) return there;
		return ComponentClass::find("AllGuide") ? dynamic_cast<HomeGuide*>(pages.add("AllGuide")) : nullptr;
	}

	// The one that leads through that page just now; none while the player is at another stage.
	static HomeGuide* during(int stage, const Object& page) {
		return GlobalVariables::guide == stage ? page.parent()->get<HomeGuide>() : nullptr;
	}

	static inline int Step = 0;  // of the running lesson, as its table counts them

	// What the page has picked out for the lesson to be about: a card, a cell.
	Ref<Object> thing;

	virtual void JudgeGuide() = 0;        // begins the lesson that the player has come to, in the lobby
	virtual void Explain(int guide) = 0;  // tells about a feature that has just been unlocked
	// Everything else is dark, and an arrow points there. The dark holds nobody back.
	virtual void PointAt(Object& target, const Spotlight::Look& look = {}) = 0;
	virtual void StopPointing() = 0;
	virtual void StopExplaining() { StopPointing(); }  // the page is left: nothing of it stays
	virtual void GoOn(int step) { (void)step; }        // with the lesson, from that step on, in the page it has led to
	virtual void NextStep() {}                         // what the lesson waited for has been closed
	// The lesson is done: reports it, and goes on when the lobby is shown. What is to happen next waits for the
	// outcome, good or bad, since the player can do nothing until then.
	virtual void Guide(std::function<void()> next = nullptr) = 0;
};
