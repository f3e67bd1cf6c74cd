#pragma once

#include <cstdint>
#include <string>
#include <vector>

// A WAV file with four bits a sample (IMA ADPCM): a quarter of the size, and as quick to open. Samples of several
// channels take turns.
std::string packedWave(const std::vector<int16_t>& samples, int channels, int rate);
