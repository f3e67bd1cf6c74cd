#pragma once

#include <cmath>
#include <cstdint>
#include <string>
#include <string_view>

struct Vec2 {
	float x = 0, y = 0;

	Vec2 operator+(Vec2 o) const { return {x + o.x, y + o.y}; }
	Vec2 operator-(Vec2 o) const { return {x - o.x, y - o.y}; }
	Vec2 operator-() const { return {-x, -y}; }
	Vec2 operator*(float f) const { return {x * f, y * f}; }
	Vec2 operator*(Vec2 o) const { return {x * o.x, y * o.y}; }
	Vec2 operator/(float f) const { return {x / f, y / f}; }
	Vec2& operator+=(Vec2 o) { return *this = *this + o; }
	Vec2& operator-=(Vec2 o) { return *this = *this - o; }
	Vec2& operator*=(float f) { return *this = *this * f; }
	bool operator==(const Vec2&) const = default;

	float dot(Vec2 o) const { return x * o.x + y * o.y; }
	float length() const { return std::sqrt(dot(*this)); }
	Vec2 normalized() const {
		float l = length();
		return l > 1e-6f ? *this / l : Vec2 {};
	}
};

// Moves a point towards a target like a spring that doesn't swing, in about `smoothTime` seconds. The speed is kept
// from call to call.
Vec2 smoothDamp(Vec2 from, Vec2 target, Vec2& velocity, float smoothTime, float seconds);

struct Rect {
	Vec2 min, max;

	Vec2 size() const { return max - min; }
	Vec2 center() const { return (min + max) * 0.5f; }
	bool contains(Vec2 p) const { return p.x >= min.x && p.x <= max.x && p.y >= min.y && p.y <= max.y; }
	bool operator==(const Rect&) const = default;
};

// Red, green, blue and opacity, each 0 to 1.
struct Color {
	float r = 1, g = 1, b = 1, a = 1;

	bool operator==(const Color&) const = default;
	Color operator*(Color o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
	Color withAlpha(float alpha) const { return {r, g, b, alpha}; }

	// "#RRGGBB" or "#RRGGBBAA"; white for anything else.
	static Color hex(std::string_view text);
};

// Moves, turns and scales points of the plane. Points are column vectors.
struct Affine {
	float a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;

	Vec2 apply(Vec2 p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }
	Vec2 applyDirection(Vec2 p) const { return {a * p.x + c * p.y, b * p.x + d * p.y}; }
	// First `o`, then this.
	Affine operator*(const Affine& o) const;
	Affine inverse() const;
	static Affine from(Vec2 position, float degrees, Vec2 scale);
};
