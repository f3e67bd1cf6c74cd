#pragma once

#include "engine/core/component.h"
#include "engine/core/object.h"

struct ValGuide;

// Somebody tells the player what a lesson is about: a row of the guide table whose value is a line of the table of
// dialogues. Put common/guide_talk into a template.
class GuideTalk : public Component {
public:
	bool Show(const ValGuide& row);  // false when there is no such line
	Signal<> wentOn;                 // the player has read it
	Signal<> skipped;                // he wants to go on with the row that this one names

private:
	void Awake() override;
	void Skip();
};

// The line; some of them call the player by name.
std::string guideLine(int dialogue);
