/*
 * Does trigonometry on FixedNumber from a table of the first quarter turn's sines, one entry every
 * 5 degrees. Sin folds the other quarters onto it and interpolates, Asin searches it backwards,
 * and Fixed2 builds its rotations and direction angles on them. Fixed2::Angle works in floats
 * instead.
 */
#include "match/math_fixed.h"

#include <algorithm>

namespace {

constexpr int steps = 72, quarter = steps / 4;
constexpr double sines[quarter + 1] = {0,       0.08715, 0.17364, 0.25881, 0.34202, 0.42261, 0.5,
                                       0.57357, 0.64278, 0.7071,  0.76604, 0.81915, 0.86602, 0.9063,
                                       0.93969, 0.96592, 0.9848,  0.99619, 1};

// Of the first quarter, in steps.
FixedNumber sineAt(FixedNumber step) {
	int below = step.ToInt();
	if (below >= quarter) return sines[quarter];
	return FixedNumber::Lerp(sines[below], sines[below + 1], step - below);
}

// Finds the last entry below the sine and interpolates to the next. For 0.5 that is entry 5, plus
// a fraction of 1, so step 6 of 18, or PI / 6. Zero has no entry below it and answers 0.
FixedNumber angleOf(FixedNumber sine) {
	int below = quarter;
	while (below >= 0 && FixedNumber(sines[below]) >= sine) --below;
	if (below < 0) return 0;
	FixedNumber step = below;
	if (below < quarter) step += (sine - sines[below]) / (FixedNumber(sines[below + 1]) - FixedNumber(sines[below]));
	return step / quarter * MathFixed::PI / 2;
}

}  // namespace

const FixedNumber MathFixed::PI = 3.1415927;
const Fixed2 Fixed2::left {-1, 0}, Fixed2::right {1, 0}, Fixed2::up {0, 1}, Fixed2::down {0, -1}, Fixed2::zero {0, 0};

FixedNumber MathFixed::Sin(FixedNumber radians) {
	// Half a turn is 36 steps. For -PI / 2 the remainder is -18, which becomes 54 and falls to the
	// last case: -sineAt(18), or -1.
	FixedNumber step = radians * steps / 2 / PI % steps;
	if (step < 0) step += steps;
	if (step <= quarter) return sineAt(step);
	if (step < 2 * quarter) return sineAt(2 * quarter - step);
	if (step < 3 * quarter) return -sineAt(step - 2 * quarter);
	return -sineAt(steps - step);
}

FixedNumber MathFixed::Asin(FixedNumber sine) {
	if (sine < -1 || sine > 1) return 0;
	return sine < 0 ? -angleOf(-sine) : angleOf(sine);
}

// Divides by the length, so the zero vector must be ruled out beforehand, as ToRotation does.
Fixed2 Fixed2::normalized() const {
	FixedNumber length = Dot(*this).Sqrt();
	return {x / length, y / length};
}

// Turns counterclockwise with y pointing up: (1, 0) by 90 degrees gives (0, 1).
Fixed2 Fixed2::Rotate(FixedNumber degrees) const {
	FixedNumber sine = MathFixed::SinAngle(degrees), cosine = MathFixed::CosAngle(degrees);
	return {x * cosine - y * sine, y * cosine + x * sine};
}

FixedNumber Fixed2::ToRotation() const {
	if (*this == zero) return 0;
	// Asin covers just -90 to 90 degrees, so the left half is mirrored and moved by 180: (-1, 1)
	// gives -45 + 180 = 135. Results run from -90 to 270.
	FixedNumber height = normalized().y;
	return x >= 0 ? MathFixed::PiToAngel(MathFixed::Asin(height))
	              : MathFixed::PiToAngel(MathFixed::Asin(-height)) + 180;
}

FixedNumber Fixed2::Angle(Vec2 a, Vec2 b) {
	// Rounding can push the product slightly past 1, where acos would give NaN. The angle has no
	// sign: 0 to 180.
	return std::acos(std::clamp(a.normalized().dot(b.normalized()), -1.f, 1.f)) * 57.29578f;
}
