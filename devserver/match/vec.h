/*
 * Plain arithmetic on pairs of floats, passed by value, for places and ways alike; only += changes
 * its object.
 */
#pragma once

#include <algorithm>
#include <cmath>

namespace duel {

// A place on the map or a way across it, in map units.
struct Vec {
	constexpr Vec() = default;
	constexpr Vec(float x, float y) : x(x), y(y) {}
	float x = 0, y = 0;

	Vec operator+(Vec o) const { return {x + o.x, y + o.y}; }
	Vec operator-(Vec o) const { return {x - o.x, y - o.y}; }
	Vec operator*(float by) const { return {x * by, y * by}; }
	Vec& operator+=(Vec o) { return *this = *this + o; }
	bool operator==(const Vec&) const = default;
	float dot(Vec o) const { return x * o.x + y * o.y; }
	float length() const { return std::hypot(x, y); }
	// A zero way stays zero instead of dividing by 0.
	Vec normalized() const {
		float size = length();
		return size > 0 ? *this * (1 / size) : Vec();
	}
	// Turns (1, 0) by a quarter circle into (0, 1), up to rounding.
	Vec turned(float radians) const {
		float c = std::cos(radians), s = std::sin(radians);
		return {x * c - y * s, x * s + y * c};
	}
	// The same quarter turn, but exact and without sines.
	Vec across() const { return {-y, x}; }
};

inline float distance(Vec a, Vec b) {
	return (a - b).length();
}

}  // namespace duel
