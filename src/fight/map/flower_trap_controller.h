#pragma once

#include "engine/contacts/collider.h"
#include "match/layers.h"

// The middle of a flower that snaps at feet. Who runs the role tells the server.
class FlowerTrapController : public Component, public ContactListener {
public:
	void SetData(GameController& game);

private:
	void OnTriggerEnter(Collider& other) override;
	void OnTriggerExit(Collider& other) override;
	void tell(Collider& foot, bool inside);

	Ref<GameController> gameController;
};
