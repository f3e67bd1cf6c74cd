/*
 * Works out damped movement, colours from hex text, and transforms of the plane.
 */
#include "engine/core/math.h"

#include <algorithm>
#include <charconv>

// Solves the motion of the spring exactly instead of stepping it, so two calls of half the time
// end where one call does, up to rounding, and a long frame can't overshoot into swinging.
Vec2 smoothDamp(Vec2 from, Vec2 target, Vec2& velocity, float smoothTime, float seconds) {
	if (seconds <= 0) return from;
	float stiffness = 2 / std::max(smoothTime, 1e-4f), fade = std::exp(-stiffness * seconds);
	Vec2 away = from - target, pull = (velocity + away * stiffness) * seconds;
	velocity = (velocity - pull * stiffness) * fade;
	return target + (away + pull) * fade;
}

Color Color::hex(std::string_view text) {
	if (!text.empty() && text[0] == '#') text.remove_prefix(1);
	uint32_t value = 0;
	auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value, 16);
	if (error != std::errc() || end != text.data() + text.size()) return {};
	// Six digits get full opacity appended: ff8000 becomes ff8000ff, which gives 1, about 0.5, 0
	// and 1.
	if (text.size() == 6)
		value = value << 8 | 0xff;
	else if (text.size() != 8)
		return {};
	auto part = [&](int shift) { return float(value >> shift & 0xff) / 255.f; };
	return {part(24), part(16), part(8), part(0)};
}

Affine Affine::operator*(const Affine& o) const {
	return {a * o.a + c * o.b, b * o.a + d * o.b,        a * o.c + c * o.d,
	        b * o.c + d * o.d, a * o.tx + c * o.ty + tx, b * o.tx + d * o.ty + ty};
}

Affine Affine::inverse() const {
	float det = a * d - b * c;
	// A scale of 0 flattens the plane and can't be undone; the zero matrix sends all points to the
	// origin instead of dividing by almost nothing.
	if (std::fabs(det) < 1e-12f) return {0, 0, 0, 0, 0, 0};
	float i = 1 / det;
	return {d * i, -b * i, -c * i, a * i, (c * ty - d * tx) * i, (b * tx - a * ty) * i};
}

Affine Affine::from(Vec2 position, float degrees, Vec2 scale) {
	if (degrees == 0) return {scale.x, 0, 0, scale.y, position.x, position.y};
	float r = degrees * 0.017453292519943295f, s = std::sin(r), k = std::cos(r);
	return {k * scale.x, s * scale.x, -s * scale.y, k * scale.y, position.x, position.y};
}
