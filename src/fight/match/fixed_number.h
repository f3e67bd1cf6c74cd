/*
 * Holds a number as a signed 64-bit count of 1/2^32 parts. Sums and comparisons work on these bits
 * directly, while products and quotients of two such numbers pass through 128 bits before they are
 * cut back. Floating-point operands go through double, so their results have its precision.
 */
#pragma once

#include <fmt/format.h>

#include <cmath>
#include <compare>
#include <concepts>
#include <cstdint>
#include <functional>
#include <limits>
#include <string>
#include <utility>

// A number with 32 bits before and 32 after the point, which is the same on every machine. Whole and decimal numbers
// take part in its sums; dividing by nothing gives Zero.
class FixedNumber {
	using Wide = __int128;

public:
	static constexpr int Fix_Fracbits = 32;
	static const FixedNumber Zero;

	constexpr FixedNumber() = default;
	// The number 3 is stored as 3 * 2^32 = 12884901888. Numbers outside the range of int32_t lose
	// their upper bits. The shift is done unsigned so that negative numbers keep their pattern.
	template <std::integral N>
	constexpr FixedNumber(N number) : m_Bits(int64_t(uint64_t(number) << Fix_Fracbits)) {}
	// Digits beyond the 32nd binary place are cut towards zero; 0.5 becomes 2147483648.
	template <std::floating_point F>
	constexpr FixedNumber(F number) : m_Bits(int64_t(double(number) * One)) {}
	// Takes the bits as they are: raw(1) is the smallest step, not one.
	static constexpr FixedNumber raw(int64_t bits) {
		FixedNumber out;
		out.m_Bits = bits;
		return out;
	}

	constexpr int64_t GetValue() const { return m_Bits; }
	constexpr FixedNumber SetValue(int64_t bits) { return *this = raw(bits); }
	constexpr float ToFloat() const { return float(double(m_Bits) / One); }
	// The shift turns -0.5 into -1, where a cast from float would give 0.
	constexpr int ToInt() const { return int(m_Bits >> Fix_Fracbits); }  // downwards
	std::string ToString() const { return fmt::format("{}", double(m_Bits) / One); }
	constexpr float ToRotation() const { return -ToFloat(); }  // degrees

	constexpr FixedNumber operator-() const { return raw(-m_Bits); }
	friend constexpr FixedNumber operator+(FixedNumber a, FixedNumber b) { return raw(a.m_Bits + b.m_Bits); }
	friend constexpr FixedNumber operator-(FixedNumber a, FixedNumber b) { return raw(a.m_Bits - b.m_Bits); }
	// The product carries 64 fraction bits, and the shift drops 32 of them: 1.5 * 2 gives 3 *
	// 2^64, then 3 * 2^32. In 64 bits it would overflow before the shift.
	friend constexpr FixedNumber operator*(FixedNumber a, FixedNumber b) {
		return raw(int64_t(Wide(a.m_Bits) * b.m_Bits >> Fix_Fracbits));
	}
	template <std::floating_point F>
	friend constexpr FixedNumber operator*(FixedNumber a, F f) {
		return raw(int64_t(double(a.m_Bits) * f));
	}
	template <std::floating_point F>
	friend constexpr FixedNumber operator*(F f, FixedNumber a) {
		return a * f;
	}
	// The dividend is widened first so that the quotient keeps its fraction: 1 / 2 is 2^64 / 2^33
	// = 2^31, which is 0.5.
	friend constexpr FixedNumber operator/(FixedNumber a, FixedNumber b) {
		return b.m_Bits ? raw(int64_t((Wide(a.m_Bits) << Fix_Fracbits) / b.m_Bits)) : FixedNumber();
	}
	// Divisors closer to zero than a millionth count as zero too.
	template <std::floating_point F>
	friend constexpr FixedNumber operator/(FixedNumber a, F f) {
		return f < 1e-6 && f > -1e-6 ? FixedNumber() : a / FixedNumber(f);
	}
	// A whole divisor has no fraction bits to cancel, so the dividend isn't shifted.
	template <std::integral N>
	friend constexpr FixedNumber operator/(FixedNumber a, N n) {
		return n ? raw(int64_t(Wide(a.m_Bits) / n)) : FixedNumber();
	}
	// A dividend that doesn't fit in the 32 bits before the point gives Zero instead of a cut
	// number.
	template <std::integral N>
	friend constexpr FixedNumber operator/(N n, FixedNumber a) {
		return std::in_range<int32_t>(n) ? FixedNumber(n) / a : FixedNumber();
	}
	// The result takes the sign of the left side: -5.5 % 2 is -1.5.
	friend constexpr FixedNumber operator%(FixedNumber a, int n) {
		return n ? raw(a.m_Bits % FixedNumber(n).m_Bits) : FixedNumber();
	}
	constexpr FixedNumber& operator+=(FixedNumber b) { return *this = *this + b; }
	constexpr FixedNumber& operator-=(FixedNumber b) { return *this = *this - b; }
	constexpr auto operator<=>(const FixedNumber&) const = default;

	constexpr FixedNumber Abs() const { return raw(m_Bits < 0 ? -m_Bits : m_Bits); }
	// The extra factor of 2^32 keeps the scale, since the root halves exponents: 4 is 2^34, times
	// 2^32 is 2^66, whose root 2^33 is 2.
	FixedNumber Sqrt() const { return raw(int64_t(std::sqrt(double(m_Bits) * One))); }
	template <class T>
	static constexpr FixedNumber Lerp(FixedNumber a, FixedNumber b, T part) {
		return a + (b - a) * part;
	}
	static constexpr FixedNumber Max(FixedNumber a, FixedNumber b) { return a > b ? a : b; }
	static constexpr FixedNumber Min(FixedNumber a, FixedNumber b) { return a < b ? a : b; }
	static constexpr FixedNumber MaxValue() { return raw(std::numeric_limits<int64_t>::max()); }
	static constexpr FixedNumber Precision() { return raw(1); }

private:
	static constexpr double One = 4294967296.0;
	int64_t m_Bits = 0;
};
// Defined out here because the class is still incomplete inside its own body.
inline constexpr FixedNumber FixedNumber::Zero;

template <>
struct std::hash<FixedNumber> {
	size_t operator()(FixedNumber number) const { return std::hash<int64_t>()(number.GetValue()); }
};
