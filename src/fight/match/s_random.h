#pragma once

#include <fmt/format.h>

#include <concepts>
#include <cstdint>
#include <stdexcept>

// A fixed number with 12 bits after the point, as SRandom draws them.
struct Fix64 {
	static constexpr int FRACTIONAL_PLACES = 12;
	static constexpr int64_t ONE = 1 << FRACTIONAL_PLACES, Pi = 12868, PiTimes2 = 25736;

	constexpr Fix64() = default;
	template <std::integral N>
	constexpr Fix64(N whole) : m_rawValue(int64_t(whole) << FRACTIONAL_PLACES) {}
	constexpr Fix64(float number) : m_rawValue(int64_t(number * float(ONE))) {}
	static constexpr Fix64 FromRaw(int64_t raw) {
		Fix64 out;
		out.m_rawValue = raw;
		return out;
	}
	friend constexpr Fix64 operator+(Fix64 a, Fix64 b) { return FromRaw(a.m_rawValue + b.m_rawValue); }
	friend constexpr Fix64 operator/(Fix64 a, Fix64 b) {
		return b.m_rawValue ? FromRaw((a.m_rawValue << FRACTIONAL_PLACES) / b.m_rawValue) : Fix64();
	}
	constexpr auto operator<=>(const Fix64&) const = default;

	int64_t m_rawValue = 0;
};

// Draws the same numbers on every client that starts from the same seed.
class SRandom {
public:
	static inline int count = 0;  // whole numbers drawn by Range

	explicit SRandom(uint32_t seed) : randSeed(seed) {}

	uint32_t Next() {
		randSeed = randSeed * 1103515245 + 12345;
		return uint32_t(randSeed >> 16);
	}
	uint32_t Next(uint32_t max) {
		uint32_t drawn = Next();
		return max ? drawn % max : drawn;
	}
	// From min to below max; throws when they are the wrong way round.
	int Range(int min, int max) {
		++count;
		return int(drawBetween(min, max));
	}
	Fix64 Range(Fix64 min, Fix64 max) { return Fix64::FromRaw(drawBetween(min.m_rawValue, max.m_rawValue)); }

private:
	int64_t drawBetween(int64_t min, int64_t max) {
		if (max < min) throw std::out_of_range(fmt::format("minValue: '{}' cannot be greater than {}.", min, max));
		uint32_t drawn = Next();
		return max == min ? min : min + drawn % (max - min);
	}

	uint64_t randSeed;
};
