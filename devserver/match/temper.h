#pragma once

namespace duel {

// What kind of mage a bot is; 0.5 is like most people.
struct Temper {
	float bold = 0.5f;      // fights when the odds are poor
	float greedy = 0.5f;    // leaves a quarrel for crystals
	float patient = 0.5f;   // keeps its distance, waits for the good shot
	float vengeful = 0.5f;  // remembers who did that
	float tricky = 0.5f;    // spells, flashes, grass
};

Temper temperOf(int hero);

}  // namespace duel
