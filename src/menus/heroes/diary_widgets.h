#pragma once

#include <string>
#include <vector>

#include "engine/canvas/widgets.h"
#include "engine/core/component.h"

// An entry of a hero's diary: what has to happen before it can be read, and what it brings. It glints while that waits.
class RewardFlashing : public Component {
public:
	struct Entry {
		std::string title, task, reward;  // the task with "{0}" for how far it is
		int hold = 0, target = 0;
		bool isTaken = false;
	};
	void Show(int number, const Entry& entry);

	Signal<int> claim, read;  // its number

private:
	void Awake() override;
	void Lingqu();
	void ClickGoIn();
	int number = 0;
	bool isLQ = false;  // its reward has been taken, so it can be read
};

// The open pages of the diary. A text goes on from the left one to the right one, which scrolls when that isn't enough.
class ChangePage : public Component {
public:
	void SetDate(const std::string& text);
	// In lines of so many letters; words stay whole where they can.
	static std::vector<std::string> lines(const std::string& text, size_t width);
};
