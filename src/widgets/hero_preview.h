#pragma once

#include "engine/canvas/graphic.h"
#include "framework/state/player_records.h"

// A mage with everything that goes into a duel: the hero as he is dressed, his pet, his orb and his book. Rooms and
// lobbies show one on their stage; a tap makes the hero show off.
class HeroPreview : public Component {
public:
	void Show(TeamUser mage);
	void Wear(int skin);  // only the hero changes
	void Perform();
	int heroId() const { return hero; }  // whom it shows; 0 before the first one

	Ref<Object> role, pet, orb;  // holders
	Ref<Image> book;

	FIELDS(HeroPreview, Component, role, pet, orb, book)

private:
	int hero = 0;
};
