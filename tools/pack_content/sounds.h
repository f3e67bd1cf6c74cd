#pragma once

#include "source.h"

// Plays the sounds and the music that content/sounds describes into WAV files, and adds them to their bundles.
// Those that were played before from the same description are taken as they are.
void addSounds(Source& source, const fs::path& cache);
