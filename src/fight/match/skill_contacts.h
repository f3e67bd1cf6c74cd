#pragma once

#include <cmath>

#include "engine/contacts/collider.h"
#include "match/role_bar_controller.h"

// What skills on the map have in common.

// The role whose foot or body that is; none when it isn't one's.
inline RoleBarController* roleOf(const Collider& part) {
	auto* above = part.object().parent();
	auto* role = above ? above->get<RoleBarController>() : nullptr;
	return role && role->hasData() ? role : nullptr;
}

// Skills are drawn flying to the left.
inline float turnOf(Vec2 direction) {
	return -std::atan2(direction.x, direction.y) * 57.29578f - 90;
}
