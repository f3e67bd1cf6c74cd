#pragma once

#include "engine/contacts/collider.h"
#include "match/role_bar_controller.h"
#include "net/socket_requests.h"

struct MagicStageAnswer;

// A role's body: the local player's takes what lies on magic stages and what fell out of boxes by touching it.
class RoleBarBodyController : public Component, public ContactListener {
public:
	void OnTriggerEnter(Collider& other) override;

private:
	void Awake() override;
	void OnMagicStage(const MagicStageAnswer& answer);

	Ref<RoleBarController> roleBarController;
	SocketRequests ask {this};
};
