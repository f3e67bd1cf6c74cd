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

private:
	void Update() override;
	Milliseconds until = 0;
	int shown = -1;
	std::string prefix;
};
