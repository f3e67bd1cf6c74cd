#pragma once

#include "engine/core/component.h"
#include "tables/rows/quests_rows.h"

// A step on the way to a stronger player: what to do, how far it is done, what it brings, and a button to go there.
class MainUIUPQuestItem : public Component {
public:
	void SetData(int pageid);
	void ShowJind(int done);
	void Preview(bool on);  // of a step that can't be taken yet

private:
	void ToPage();
	const ValStrongerUp* strongerUp = nullptr;
};
