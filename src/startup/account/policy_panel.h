#pragma once

#include "startup/account/account_panel.h"

// Asks a new player to agree to the terms before anything is sent.
class PolicyPanel : public AccountPanel {
private:
	void Awake() override;
	void Agree();
};
