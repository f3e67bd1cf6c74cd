#pragma once

#include <vector>

#include "engine/canvas/widgets.h"
#include "engine/core/component.h"
#include "growth/hero_bonus.h"

// Three bonuses for a hero, of which he takes one. While an answer is awaited the others can't be taken; when it was a
// refusal, the player may choose again or leave it at that.
class BonusChoice : public Component {
public:
	void Show(const std::vector<HeroBonus>& bonuses);
	void SetWaiting(bool on);
	Signal<int> chosen;  // 0 to 2

private:
	void Awake() override;
	void Choose(int option);
};

// Three skills to learn by meditation. The first tap on one tells about it, the second one takes it.
class MeditationChoice : public Component {
public:
	void Show(const std::vector<int>& skills);
	Signal<int> chosen;  // 0 to 2

private:
	void Awake() override;
	void Tap(int option);
	std::vector<int> skills;
	int told = -1;  // the one that was tapped last
};

// The calm before a meditation: its animation calls Load when the skills may appear.
class LoadPanel : public Component {
public:
	void Load();
};

// Lets a holy light shine in its place when an animation calls AS2.
class assist2 : public Component {
public:
	void AS2();
};
