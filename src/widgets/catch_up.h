#pragma once

#include <memory>

#include "engine/core/component.h"

// Asks the server how things stand, when an answer got lost or a new day has begun: first for the player's state, until
// there is an answer, then every open page for its own. On the root of the pages.
class CatchUp : public Component {
public:
	static void Begin();

private:
	class Controller;
	void Awake() override;
	Routine AskLater();
	std::shared_ptr<Controller> m_controller;
	int tries = 0;  // lost in a row
};
