#pragma once

#include "engine/core/component.h"

// Events have new dates after midnight, in tables that come with the update files. Whoever leaves the game open gets
// them all the same; a new release waits for the next start. On the main canvas.
class DayTables : public Component {
private:
	void Awake() override;
	Routine Watch();
	Routine Fetch();
	void Read();

	int day = 0;  // of the month, whose tables are known
};
