#pragma once

#include <set>

// Starts a chapter as a fight on this device; no server takes part.
void startLesson(int chapter);

// The chapters that count as done, however the player came by them.
std::set<int> finishedLessons();
