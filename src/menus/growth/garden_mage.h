#pragma once

#include <string>
#include <vector>

#include "engine/canvas/widgets.h"
#include "engine/motion/animator.h"

// A hero at home in the garden: in colour and busy when he is the player's, else a grey figure that waits.
class GardenMage : public Component {
public:
	void Show(bool isOwned);
	void Walk();  // his round, for ever
	void Say(const std::string& line);
	void Quiet();

	int hero = 0;
	int companion = 0;         // without whom he doesn't set out
	std::string habit;         // what he is always doing: a state of his figure
	std::vector<float> round;  // ends where it began: how far right, how far up, in how many seconds, and so on
	Signal<int> tapped;

	FIELDS(GardenMage, Component, hero, companion, habit, round)

private:
	void Awake() override;
	void Step(size_t at);
	bool isWalking = false;
};

// Practises on whatever stands to his left: swings, shoots, and swings again when it has hit.
class Role1Atk : public Component {
private:
	void Awake() override;
	void Update() override;
	void Atk();
	void OnDes();
	Ref<Animator> anim;
	Ref<Object> go;    // the bolt on its way
	bool flag = true;  // ready to shoot
};
