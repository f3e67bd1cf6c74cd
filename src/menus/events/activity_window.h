#pragma once

#include <optional>
#include <string>

#include "engine/core/clock.h"
#include "tables/rows/events_rows.h"

// When an event takes place, on the device's own clock. The table says "0" for always, "1" for so many days from the
// day on which the player was created, or two dates.
struct ActivityWindow {
	// None while it isn't open, or when a date can't be read.
	static std::optional<ActivityWindow> of(const ValActivity& row, const std::string& createDate);

	static std::string nameOf(int activity);  // as buttons call it

	bool isEndless = false;
	Milliseconds until = 0;

	std::string label() const;     // "4 days left", counting today; or that it is always open
	std::string timeLeft() const;  // " 3 days 5 hours"
};
