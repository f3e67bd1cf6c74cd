#pragma once

#include "engine/canvas/graphic.h"
#include "engine/core/clock.h"

// The time left until something is ready, on the text of its own object: hours, minutes and seconds, then hidden.
// Boxes, bags and activities put one on theirs.
class CountDown : public Component {
public:
	Signal<> ended;

	void Begin(Milliseconds left);
	Milliseconds left() const;
	void setPrefix(std::string words) { prefix = std::move(words), shown = -1; }
	void setFormat(int type) { format = type, shown = -1; }  // as TimeUtils::FormatTime: 2 hours, 1 minutes

private:
	void Update() override;
	Milliseconds until = 0;
	int format = 2, shown = -1;
	std::string prefix;
};
