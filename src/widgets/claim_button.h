#pragma once

#include "engine/canvas/widgets.h"
#include "engine/core/component.h"

// A button that hands out a reward once: not yet earned, ready, claimed. Put it on the button; what the template has
// for each state is shown in turn, and what it leaves out isn't needed. common/claim_button is one with everything:
//
//	<use template="common/claim_button" name="btn_claim" at="320,0"/>
//
// Only a ready one can be pressed, unless `isOpen` says that a tap on one not yet earned tells what it will bring.
class ClaimButton : public Component {
public:
	enum State { NotYet, Ready, Claimed };
	void Show(State state);
	State state() const { return now; }
	// Ready when that much was done, unless it is among those claimed.
	static State of(bool isDone, bool isClaimed) { return isClaimed ? Claimed : isDone ? Ready : NotYet; }

	Ref<Object> waiting, ready, claimed;  // shown in one state each
	Ref<Text> label;                      // says it in words: "claim_not_yet", "claim_ready", "claim_claimed"
	bool isOpen = false;

	FIELDS(ClaimButton, Component, waiting, ready, claimed, label, isOpen)

private:
	State now = NotYet;
};
