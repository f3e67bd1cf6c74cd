#pragma once

#include <string_view>
#include <vector>

#include "engine/contacts/collider.h"

// Questions about the colliders around a place. Everything is in world units; an empty layer means all.
namespace Contacts {

std::vector<Collider*> overlapCircle(Vec2 center, float radius, std::string_view layer = {});

struct Hit {
	Collider* collider;
	Vec2 point, normal;  // on the collider's surface, and outward there
	float distance;      // the circle's way until it touches
};
// All colliders that a moving circle meets, each once, nearest first. One that it touches from the start has distance
// 0 and answers its surface point closest to the circle's centre. Without a direction only those are found.
std::vector<Hit> castCircle(Vec2 from, float radius, Vec2 direction, float distance, std::string_view layer = {});

}  // namespace Contacts
