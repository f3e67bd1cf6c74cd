#pragma once

class Object;

// The only way out of a match: ends it, goes home and takes down what stands on the map. Every end screen's last tap
// comes here.
void leaveMatch(const Object& endScreen);
