#pragma once

#include "engine/contacts/collider.h"

// A place that a lesson wants the player to walk to. Two lessons have a spell waiting there.
class SuodingController : public Component, public ContactListener {
	void OnTriggerEnter(Collider& other) override;
};
