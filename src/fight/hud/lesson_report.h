#pragma once

#include <functional>

#include "engine/core/component.h"
#include "engine/core/object.h"

// Tells the server that the chapter being played is done. Only then does it count, and `done` runs. Without an answer
// the player chooses whether to try again or to leave the battle.
class LessonReport : public Component {
public:
	static void send(Object& over, std::function<void()> done);
	// Chapters count in their order; after the tutorial was skipped, each of them whenever it is played.
	static bool isDue();

private:
	void Awake() override;
	void Send();
	void Leave();
	Routine Guide();
	std::function<void()> done;
};
