#pragma once

// Whether some talent is open to the player that isn't fully grown, and he has the points and coins for its next level:
// what the red dots on the way to the talents tell.
bool canGrowTalent();
