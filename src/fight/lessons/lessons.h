#pragma once

// The components of training battles by their names. The program calls it once at start.
void registerLessons();
