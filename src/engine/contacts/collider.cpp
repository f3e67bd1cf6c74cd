/*
 * Places colliders in the world and answers how near a point is, whether two shapes touch and how
 * far a moving circle gets. CircleCollider::place gives one corner with a radius,
 * BoxCollider::place four corners without one, and ContactShape tells the two apart by count.
 * Tests with a resting circle go through nearest; two boxes and moving circles go to box2d.
 */
#include "engine/contacts/collider.h"

#include <box2d/b2_distance.h>

#include <algorithm>
#include <limits>

#include "engine/core/object.h"

namespace {
float cross(Vec2 a, Vec2 b) {
	return a.x * b.y - a.y * b.x;
}

// Two shapes as box2d takes them: in place, the second one possibly on its way.
b2ShapeCastInput pairOf(const ContactShape& a, const ContactShape& b, Vec2 way = {}) {
	b2ShapeCastInput input;
	auto fill = [](b2DistanceProxy& proxy, const ContactShape& s) {
		static_assert(sizeof(Vec2) == sizeof(b2Vec2) && alignof(Vec2) == alignof(b2Vec2));
		// The proxy keeps this pointer instead of copying the corners, so both shapes have to
		// outlive the input. The corners are in world units already, hence the identity transforms
		// below.
		proxy.Set(reinterpret_cast<const b2Vec2*>(s.corners.data()), s.count, s.radius);
	};
	fill(input.proxyA, a);
	fill(input.proxyB, b);
	input.transformA.SetIdentity();
	input.transformB.SetIdentity();
	input.translationB = {way.x, way.y};
	return input;
}
}  // namespace

ContactShape::Nearest ContactShape::nearest(Vec2 from) const {
	if (count == 1) {
		Vec2 out = from - corners[0];
		float length = out.length();
		// From the very centre no direction is nearer than another, so it settles for up.
		Vec2 normal = length > 1e-6f ? out / length : Vec2 {0, 1};
		return {corners[0] + normal * radius, normal, length - radius};
	}
	Nearest best {{}, {}, std::numeric_limits<float>::max()};
	bool inside = true;
	for (size_t i = 0; i < 4; ++i) {
		Vec2 a = corners[i], edge = corners[(i + 1) % 4] - a;
		float along = std::clamp((from - a).dot(edge) / std::max(edge.dot(edge), 1e-12f), 0.f, 1.f);
		Vec2 point = a + edge * along;
		float distance = (from - point).length();
		// Inside means left of all four edges, which only holds for counter-clockwise corners. In
		// a box from 0, 0 to 2, 2 the point 1, 0.5 is nearest to the bottom edge: normal 0, -1 and
		// distance -0.5.
		inside &= cross(edge, from - a) > 0;
		if (distance < best.distance) best = {point, Vec2 {edge.y, -edge.x}.normalized(), distance};
	}
	if (inside)
		best.distance = -best.distance;
	else if (best.distance > 1e-6f)
		best.normal = (from - best.point) / best.distance;
	return best;
}

Rect ContactShape::bounds() const {
	Rect r {corners[0], corners[0]};
	for (int i = 1; i < count; ++i) {
		Vec2 p = corners[size_t(i)];
		r = {{std::min(r.min.x, p.x), std::min(r.min.y, p.y)}, {std::max(r.max.x, p.x), std::max(r.max.y, p.y)}};
	}
	return {r.min - Vec2 {radius, radius}, r.max + Vec2 {radius, radius}};
}

bool ContactShape::touches(const ContactShape& o) const {
	// A circle wholly inside the other shape touches as well, since its distance is negative.
	if (count == 1) return o.nearest(corners[0]).distance <= radius;
	if (o.count == 1) return nearest(o.corners[0]).distance <= o.radius;
	auto pair = pairOf(*this, o);
	b2DistanceInput input {pair.proxyA, pair.proxyB, pair.transformA, pair.transformB, false};
	b2SimplexCache cache {};
	b2DistanceOutput output;
	b2Distance(&output, &cache, &input);
	return output.distance <= 0;
}

float ContactShape::sweep(Vec2 from, float radius, Vec2 way) const {
	ContactShape circle {{from}, 1, radius};
	auto input = pairOf(*this, circle, way);
	b2ShapeCastOutput output;
	return b2ShapeCast(&output, &input) ? output.lambda : 1;
}

bool Collider::meetsLayerOf(const Collider& other) const {
	return meets.empty() || std::find(meets.begin(), meets.end(), other.object().layer()) != meets.end();
}

ContactShape CircleCollider::place() const {
	auto& world = object().worldTransform();
	// A circle stays a circle when stretched and takes the larger scale: radius 50 at 2 by 1
	// becomes 100.
	float scale = std::max(Vec2 {world.a, world.b}.length(), Vec2 {world.c, world.d}.length());
	return {{world.apply(offset)}, 1, radius * scale};
}

ContactShape BoxCollider::place() const {
	Vec2 extent = size, middle = offset;
	if (size == Vec2()) {
		extent = object().size();
		middle += object().localRect().center();
	}
	auto& world = object().worldTransform();
	Vec2 half = extent * .5f, other {half.x, -half.y};
	ContactShape s {{world.apply(middle - half), world.apply(middle + other), world.apply(middle + half),
	                 world.apply(middle - other)},
	                4,
	                0};
	// A mirrored object turns the corners clockwise; swapping two opposite ones restores the order
	// that nearest needs.
	if (world.a * world.d < world.b * world.c) std::swap(s.corners[1], s.corners[3]);  // mirrored
	return s;
}
