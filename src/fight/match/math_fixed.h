#pragma once

#include "engine/core/math.h"
#include "match/fixed_number.h"

// Angles in fixed numbers, from a table of sines with a step of 5 degrees.
struct MathFixed {
	static const FixedNumber PI;

	static FixedNumber Sin(FixedNumber radians);
	static FixedNumber Cos(FixedNumber radians) { return Sin(radians + PI / 2); }
	static FixedNumber SinAngle(FixedNumber degrees) { return Sin(degrees / 180 * PI); }
	static FixedNumber CosAngle(FixedNumber degrees) { return Cos(degrees / 180 * PI); }
	static FixedNumber Asin(FixedNumber sine);  // in radians; 0 for what no angle has
	static FixedNumber PiToAngel(FixedNumber radians) { return radians / PI * 180; }
};

// A place or direction in fixed numbers.
struct Fixed2 {
	FixedNumber x, y;

	static const Fixed2 left, right, up, down, zero;
	static Fixed2 Parse(FixedNumber degrees) { return {MathFixed::CosAngle(degrees), MathFixed::SinAngle(degrees)}; }

	Vec2 ToVector() const { return {x.ToFloat(), y.ToFloat()}; }
	friend Fixed2 operator+(Fixed2 a, Fixed2 b) { return {a.x + b.x, a.y + b.y}; }
	friend Fixed2 operator-(Fixed2 a, Fixed2 b) { return {a.x - b.x, a.y - b.y}; }
	friend Fixed2 operator*(Fixed2 a, FixedNumber f) { return {a.x * f, a.y * f}; }
	Fixed2 operator-() const { return {-x, -y}; }
	bool operator==(const Fixed2&) const = default;

	FixedNumber Dot(Fixed2 o) const { return x * o.x + y * o.y; }
	Fixed2 normalized() const;
	Fixed2 Rotate(FixedNumber degrees) const;
	FixedNumber ToRotation() const;  // degrees, -90 to 270
	static FixedNumber Distance(Vec2 a, Vec2 b) { return (a - b).length(); }
	static FixedNumber Angle(Vec2 a, Vec2 b);  // between them, in degrees
	std::string ToString() const { return "{" + x.ToString() + "," + y.ToString() + "}"; }
};
