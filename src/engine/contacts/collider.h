#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "engine/core/math.h"

class Collider;

// What a component inherits from, besides Component, to hear of contacts of its object's colliders:
//
//	class RoleBarFootController : public Component, public ContactListener {
//		void OnTriggerEnter(Collider& other) override { if (other.object().tag() == "cao") ... }
//
// The calls come after the physics step in which two colliders begin or cease to touch. Ceasing includes that one is
// switched off, hidden or changes to a layer the other doesn't meet; when one is destroyed, the other hears at once.
class ContactListener {
public:
	virtual ~ContactListener() = default;
	virtual void OnTriggerEnter(Collider& other) { (void)other; }  // one of the two is a trigger, or both
	virtual void OnTriggerExit(Collider& other) { (void)other; }
	virtual void OnCollisionEnter(Collider& other) { (void)other; }  // both are solid
	virtual void OnCollisionExit(Collider& other) { (void)other; }
};

// The place a collider takes in the world: a point or the corners of a box, counter-clockwise, and a radius.
struct ContactShape {
	std::array<Vec2, 4> corners;
	int count = 1;
	float radius = 0;

	struct Nearest {
		Vec2 point, normal;  // on the surface, and outward there
		float distance;      // negative from inside
	};
	Nearest nearest(Vec2 from) const;
	Rect bounds() const;
	bool touches(const ContactShape& other) const;
	// How much of its way a circle goes until it touches; 1 when it gets through.
	float sweep(Vec2 from, float radius, Vec2 way) const;
};

// Makes an object noticeable for others and for casts. It follows the object; nothing is ever pushed by it.
class Collider : public Component {
public:
	void setTrigger(bool on) { trigger = on; }
	const ContactShape& shape() const { return placed; }  // as of the last physics step or query

	FIELDS(Collider, Component, trigger, offset, meets)

protected:
	virtual ContactShape place() const = 0;
	void changed() { seenPlace = 0; }
	void OnFieldsSet() override { changed(); }

	bool trigger = false;            // its touches are told as OnTrigger...
	Vec2 offset;                     // from the object's pivot, in canvas units
	std::vector<std::string> meets;  // the layers it touches; empty: all

private:
	friend class ContactWorld;
	void OnEnable() override;
	void OnDisable() override;
	void OnDestroy() override;
	bool meetsLayerOf(const Collider& other) const;

	ContactShape placed;
	uint32_t seenPlace = 0;  // of the object, when the shape was placed
	size_t seenParts = 0;    // how many components were asked whether they listen
	bool listening = false;
	bool moved = false;  // and not compared with its neighbours since
	int leaf = -1;       // in the search tree
	size_t index = 0;    // in the world's list
	std::vector<Collider*> touching;
};

class CircleCollider : public Collider {
public:
	void setRadius(float canvasUnits) {
		radius = canvasUnits;
		changed();
	}
	FIELDS(CircleCollider, Collider, radius)

private:
	ContactShape place() const override;
	float radius = 50;
};

class BoxCollider : public Collider {
public:
	void setSize(Vec2 canvasUnits) {
		size = canvasUnits;
		changed();
	}
	FIELDS(BoxCollider, Collider, size)

private:
	ContactShape place() const override;
	Vec2 size;  // none: as large as the object
};
