#pragma once

#include <vector>

#include "engine/contacts/collider.h"
#include "match/role_bar_controller.h"

// A role's feet: they notice grass and traps. Every client shows what a trap does to a role; only who runs the role
// tells the server.
class RoleBarFootController : public Component, public ContactListener {
public:
	void OnTriggerEnter(Collider& other) override;
	void OnTriggerExit(Collider& other) override;

private:
	void Awake() override;
	void Step(const Object& ground, bool in);

	Ref<RoleBarController> roleBarController;
	std::vector<int> trapID;  // the placements of the traps it stands in
};
