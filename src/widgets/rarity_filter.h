#pragma once

#include <array>

#include "engine/canvas/widgets.h"
#include "engine/core/component.h"

// The buttons that thin out a grid of heroes or of the collection by rarity. A lit one hides its rarity; the one for
// all is lit exactly when no other is, and puts the others out; lit itself, it hides everything.
class RarityFilter : public Component {
public:
	bool hides(int stars) const;
	void Reset();
	Signal<> changed;

	// Each has a child "on", shown while it is lit. The rarities are 3, 4 and 5 stars.
	Ref<Object> all, three, four, five;

	FIELDS(RarityFilter, Component, all, three, four, five)

private:
	void Awake() override;
	void Toggle(int stars);
	void Draw();
	std::array<bool, 3> lit {};
};
