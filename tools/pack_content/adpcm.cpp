/*
 * Turns 16-bit samples into a complete WAV file in memory: the header first, then blocks of equal
 * size. Each block opens with one uncoded sample for each channel, and the rest goes through
 * Channel::next, four bits at a time. A Channel follows what a player will have decoded so far, so
 * its calls must come in the order of the samples.
 */
#include "adpcm.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdlib>

namespace {

// The format's step widths: each about a tenth wider than the last.
constexpr std::array<int, 89> steps {
    7,    8,     9,     10,    11,    12,    13,    14,    16,    17,    19,    21,    23,    25,   28,
    31,   34,    37,    41,    45,    50,    55,    60,    66,    73,    80,    88,    97,    107,  118,
    130,  143,   157,   173,   190,   209,   230,   253,   279,   307,   337,   371,   408,   449,  494,
    544,  598,   658,   724,   796,   876,   963,   1060,  1166,  1282,  1411,  1552,  1707,  1878, 2066,
    2272, 2499,  2749,  3024,  3327,  3660,  4026,  4428,  4871,  5358,  5894,  6484,  7132,  7845, 8630,
    9493, 10442, 11487, 12635, 13899, 15289, 16818, 18500, 20350, 22385, 24623, 27086, 29794, 32767};

struct Channel {
	int value = 0, step = 0;

	// The four bits that come closest to the sample; what a player will hear becomes the next starting point.
	uint8_t next(int sample) {
		// From value 0 and step 0 the width is 7. Sample 10 takes bit 4 (3 remains), then bit 2 at
		// width 3 (0 remains), so the code is 6, value becomes 10 and step moves to 6.
		int width = steps[size_t(step)], rest = std::abs(sample - value), change = width >> 3;
		uint8_t code = sample < value ? 8 : 0;
		for (int bit = 4; bit; bit >>= 1, width >>= 1)
			if (rest >= width) code |= uint8_t(bit), rest -= width, change += width;
		value = std::clamp(value + (code & 8 ? -change : change), -32768, 32767);
		static constexpr int moves[] {-1, -1, -1, -1, 2, 4, 6, 8};
		step = std::clamp(step + moves[code & 7], 0, int(steps.size()) - 1);
		return code;
	}
};

}  // namespace

std::string packedWave(const std::vector<int16_t>& samples, int channels, int rate) {
	const size_t wide = size_t(channels), frames = samples.size() / wide;
	// Each channel has 1024 bytes in a block, 4 of them its header. That makes 1 + 1020 * 2 = 2041
	// frames.
	const size_t block = 1024 * wide, inBlock = 1 + (1024 - 4) * 2;
	const size_t blocks = (frames + inBlock - 1) / inBlock;
	std::string out;
	out.reserve(60 + blocks * block);
	auto add = [&](auto value) { out.append(reinterpret_cast<const char*>(&value), sizeof(value)); };
	out += "RIFF";
	// The 60 bytes before the samples, less the 8 of "RIFF" and this size.
	add(uint32_t(52 + blocks * block));
	out += "WAVEfmt ";
	add(uint32_t(20)), add(uint16_t(0x11)), add(uint16_t(channels)), add(uint32_t(rate));
	add(uint32_t(size_t(rate) * block / inBlock)), add(uint16_t(block)), add(uint16_t(4));
	add(uint16_t(2)), add(uint16_t(inBlock));
	out += "fact";
	add(uint32_t(4)), add(uint32_t(frames));
	out += "data";
	add(uint32_t(blocks * block));

	// Frames past the end repeat the last one, which fills up the final block. The "fact" chunk
	// keeps the true count.
	auto sample = [&](size_t frame, size_t channel) { return samples[std::min(frame, frames - 1) * wide + channel]; };
	std::vector<Channel> all(wide);
	for (size_t first = 0; first < frames; first += inBlock) {
		// Value starts afresh from the exact sample, while step carries over from the block
		// before.
		for (size_t c = 0; c < wide; ++c) {
			all[c].value = sample(first, c);
			add(int16_t(all[c].value)), add(uint8_t(all[c].step)), add(uint8_t(0));
		}
		for (size_t eight = first + 1; eight < first + inBlock; eight += 8)
			for (size_t c = 0; c < wide; ++c)
				for (size_t i = eight; i < eight + 8; i += 2) {
					int low = all[c].next(sample(i, c));
					add(uint8_t(low | all[c].next(sample(i + 1, c)) << 4));
				}
	}
	return out;
}
