#pragma once

#include <array>

#include "engine/canvas/widgets.h"
#include "engine/motion/animator.h"

struct ValPassive;

// The places for the player's own knacks. Each has a lock that trembles once its level is reached and falls off when a
// knack moves in. A tap on one tells what it does.
class SelfPassiveSkill : public Component {
public:
	static constexpr size_t places = 3;
	void SetData(int level);
	void Fill(size_t place, int id);
	void FillNext(int id);  // the first empty one, if there is any
	bool isFilled(size_t place) const { return slots[place].passive != nullptr; }

private:
	void Awake() override;
	void ShowMsg(const ValPassive& passive);
	Routine ViewText();

	struct Slot {
		int level;
		Ref<Object> button;
		Ref<Animator> lock;
		const ValPassive* passive = nullptr;
	};
	std::array<Slot, places> slots {{{3}, {5}, {8}}};
};
