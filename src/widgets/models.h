#pragma once

#include "engine/core/object.h"

struct TeamUser;

// What the player collects, as it stands and moves: heroes in their clothes, pets, orbs, sprays.

// Puts the model of a collection item (category 4) into the holder, in place of what was there. Id 0 only clears it.
// None when there is no such item or it has no model.
Object* showModel(Object& holder, int item);

// The hero that the player would go into a duel with, dressed as chosen.
Object* showOwnHero(Object& holder);
// The same for the others in a room.
TeamUser ownMember(bool isHost);

// The hero whom an outfit fits; 0 for none. Lineups name theirs by an outfit.
int wearerOf(int outfit);
